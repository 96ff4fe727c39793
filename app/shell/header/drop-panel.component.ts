import { A11yModule } from '@angular/cdk/a11y';
import { OverlayModule } from '@angular/cdk/overlay';
import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChild, input, signal, type TemplateRef } from '@angular/core';

const BELOW = [
  { originX: 'end', originY: 'bottom', overlayX: 'end', overlayY: 'top', offsetY: 4 },
  { originX: 'start', originY: 'bottom', overlayX: 'start', overlayY: 'top', offsetY: 4 },
] as const;

/**
 * A button of the bar and the panel that it opens: `<app-drop-panel><i opener></i><ng-template #panel>…</ng-template></app-drop-panel>`.
 * Escape, a click elsewhere and whatever is chosen in the panel close it.
 */
@Component({
  selector: 'app-drop-panel',
  imports: [A11yModule, NgTemplateOutlet, OverlayModule],
  template: `
    <button
      type="button"
      class="opener"
      cdkOverlayOrigin
      #origin="cdkOverlayOrigin"
      aria-haspopup="dialog"
      [attr.aria-expanded]="open()"
      [attr.aria-label]="label()"
      [title]="label()"
      (click)="open.set(!open())"
    >
      <ng-content />
    </button>
    <ng-template
      cdkConnectedOverlay
      cdkConnectedOverlayPush
      [cdkConnectedOverlayOrigin]="origin"
      [cdkConnectedOverlayOpen]="open()"
      [cdkConnectedOverlayPositions]="positions"
      [cdkConnectedOverlayViewportMargin]="8"
      (overlayOutsideClick)="closeBeside($event, origin.elementRef.nativeElement)"
      (detach)="open.set(false)"
    >
      <section
        class="panel"
        role="dialog"
        [attr.aria-label]="label()"
        cdkTrapFocus
        cdkTrapFocusAutoCapture
        (click)="closeAfterChoice($event)"
      >
        <ng-container [ngTemplateOutlet]="content()" />
      </section>
    </ng-template>
  `,
  styles: `
    :host {
      display: inline-flex;
      min-width: 0;
    }
    .opener {
      display: inline-flex;
      align-items: center;
      gap: 8px;
      min-width: var(--touch);
      max-width: 100%;
      height: var(--touch);
      padding: 0 8px;
      justify-content: center;
      border: 0;
      border-radius: var(--radius);
      background: none;
      color: inherit;
      cursor: pointer;
      white-space: nowrap;
    }
    .opener:hover,
    .opener[aria-expanded='true'] {
      background: color-mix(in srgb, currentcolor 14%, transparent);
    }
    .opener:focus-visible {
      outline-color: currentcolor;
      outline-offset: -2px;
    }
    .panel {
      width: min(320px, calc(100vw - 16px));
      max-height: min(640px, calc(100dvh - 80px));
      overflow: auto;
      overscroll-behavior: contain;
      border: 1px solid var(--line-color);
      border-radius: 12px;
      background: var(--surface-color);
      color: var(--body-text-color);
      box-shadow: 0 8px 28px rgb(0 0 0 / 18%);
    }
  `,
})
export class DropPanelComponent {
  readonly label = input.required<string>();
  protected readonly content = contentChild.required<TemplateRef<unknown>>('panel');
  protected readonly open = signal(false);
  protected readonly positions = [...BELOW];

  close(): void {
    this.open.set(false);
  }

  /** The opener itself closes the panel with its own click. */
  protected closeBeside(event: MouseEvent, opener: HTMLElement): void {
    if (!opener.contains(event.target as Node)) this.close();
  }
  protected closeAfterChoice(event: MouseEvent): void {
    if ((event.target as Element).closest('a, button:not([aria-expanded])')) this.close();
  }
}
