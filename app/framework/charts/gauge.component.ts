import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { figureText } from '../../core/amounts.ts';

export interface GaugeRing {
  /** Of the ring's element. */
  readonly id?: string;
  /** A translation key. */
  readonly label: string;
  /** Stands in place of the label. */
  readonly name?: string;
  readonly value?: number;
  readonly max: number;
  /** Relative to the other rings'; the largest fills the box. */
  readonly radius: number;
  readonly color: string;
}

/** Rings around one centre that fill up to their values, with those as text below. */
@Component({
  selector: 'app-gauge',
  imports: [TranslatePipe],
  template: `
    <svg [attr.viewBox]="shape() === 'half' ? '-106 -106 212 114' : '-106 -106 212 212'" aria-hidden="true">
      @for (ring of drawn(); track ring.label) {
        <g [attr.id]="ring.id" [style.color]="ring.color">
          <path class="track" pathLength="100" [attr.d]="ring.path" />
          <path pathLength="100" [attr.d]="ring.path" [style.stroke-dasharray]="ring.share * 100 + ' 200'" />
          <circle [attr.cx]="ring.start.x" [attr.cy]="ring.start.y" [style.transform]="ring.turn" />
        </g>
      }
    </svg>
    <dl>
      @for (ring of rings(); track ring.label) {
        <div>
          <dt><i [style.background]="ring.color"></i>{{ ring.name || (ring.label | translate) }}</dt>
          <dd>{{ ring.value === undefined ? '--' : figureText(ring.value) }}</dd>
        </div>
      }
    </dl>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-rows: minmax(0, 1fr) auto;
    }
    svg {
      width: 100%;
      height: 100%;
    }
    path {
      fill: none;
      stroke: currentColor;
      stroke-width: 10;
      transition: stroke-dasharray 600ms ease-out;
    }
    .track {
      stroke: var(--line-color);
    }
    circle {
      r: 10px;
      fill: currentColor;
      stroke: var(--surface-color);
      stroke-width: 4;
      transition: transform 600ms ease-out;
    }
    dl {
      display: flex;
      justify-content: space-evenly;
      gap: 8px;
      margin: 0;
      text-align: center;
    }
    dt {
      color: var(--muted-text-color);
      font-size: 0.75rem;
    }
    dd {
      margin: 0;
      font-size: 1.25rem;
      font-weight: 700;
    }
    i {
      display: inline-block;
      width: 8px;
      height: 8px;
      margin-inline-end: 4px;
      border-radius: 50%;
    }
  `,
})
export class GaugeComponent {
  protected readonly figureText = figureText;
  readonly rings = input.required<readonly GaugeRing[]>();
  /** A full circle starts at the top; a half is the upper one. */
  readonly shape = input<'full' | 'half'>('full');

  protected readonly drawn = computed(() => {
    const isHalf = this.shape() === 'half';
    const largest = Math.max(...this.rings().map(({ radius }) => radius));
    return this.rings().map((ring) => {
      const r = (ring.radius / largest) * 94;
      const share = Math.max(0, Math.min(1, (ring.value ?? 0) / ring.max));
      const start = isHalf ? { x: -r, y: 0 } : { x: 0, y: -r };
      const arc = `A${r} ${r} 0 0 1`;
      const path = `M${start.x} ${start.y}${arc} ${-start.x} ${-start.y}${isHalf ? '' : `${arc} ${start.x} ${start.y}`}`;
      return { ...ring, share, start, path, turn: `rotate(${share * (isHalf ? 180 : 360)}deg)` };
    });
  });
}
