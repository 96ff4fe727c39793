import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ChartComponent } from './chart.component.ts';

export interface GaugeRing {
  /** A translation key. */
  readonly label: string;
  readonly value?: number;
  readonly max: number;
  /** Relative to the other rings'; the largest fills the box. */
  readonly radius: number;
  readonly color: string;
}

const TRACK = 4;
const HANDLE = 16;
const HIDDEN = { show: false };

/** Rings around one centre that fill up to their values, with those as text below. */
@Component({
  selector: 'app-gauge',
  imports: [ChartComponent, TranslatePipe],
  template: `
    <app-chart [options]="options()" />
    <dl>
      @for (ring of rings(); track ring.label) {
        <div>
          <dt><i [style.background]="ring.color"></i>{{ ring.label | translate }}</dt>
          <dd>{{ ring.value?.toLocaleString() ?? '--' }}</dd>
        </div>
      }
    </dl>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-rows: minmax(0, 1fr) auto;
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
  readonly rings = input.required<readonly GaugeRing[]>();
  /** A full circle starts at the top; a half is the upper one. */
  readonly shape = input<'full' | 'half'>('full');

  protected readonly options = computed(() => {
    const isHalf = this.shape() === 'half';
    const largest = Math.max(...this.rings().map(({ radius }) => radius));
    const series = this.rings().map(({ value = 0, max, radius, color }) => ({
      type: 'gauge',
      silent: true,
      max,
      data: [{ value: Math.min(value, max) }],
      radius: `${(radius / largest) * (isHalf ? 130 : 86)}%`,
      ...(isHalf ? { startAngle: 180, endAngle: 0, center: ['50%', '82%'] } : { startAngle: 90, endAngle: -270 }),
      itemStyle: { color },
      progress: { show: true, width: TRACK },
      axisLine: { lineStyle: { width: TRACK, color: [[1, 'var(--line-color)']] } },
      pointer: { icon: 'circle', width: HANDLE, length: HANDLE, offsetCenter: [0, '-86%'] },
      ...Object.fromEntries(['axisTick', 'splitLine', 'axisLabel', 'title', 'detail'].map((part) => [part, HIDDEN])),
    }));
    return { series };
  });
}
