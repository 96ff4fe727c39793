/*
 * Draws a button with the switch role that never changes its own state. The state comes in through
 * isOn, a press goes out as an event, and the mark moves only once the parent passes a new value.
 */
import { Component, input, output } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';
import { TranslatePipe } from '@ngx-translate/core';
import { SwitchMarkComponent } from './switch-mark.component.ts';

/** A controlled switch: a press only requests the change. */
@Component({
  selector: 'app-status-switch',
  imports: [MatTooltip, SwitchMarkComponent, TranslatePipe],
  template: `
    <button
      type="button"
      role="switch"
      [attr.aria-checked]="isOn()"
      [attr.aria-disabled]="isInert()"
      [attr.aria-label]="'COMMON_FIELDS.ENABLED' | translate"
      [matTooltip]="name()"
      (click)="isInert() || pressed.emit()"
    >
      <app-switch-mark [isOn]="isOn()" />
    </button>
  `,
  styles: `
    :host {
      display: inline-flex;
    }
    button {
      padding: calc((var(--touch-dense) - 20px) / 2) 5px;
      border: 0;
      border-radius: 10px;
      background: none;
      cursor: pointer;
    }
    [aria-disabled='true'] {
      opacity: 0.5;
      cursor: default;
    }
  `,
})
export class StatusSwitchComponent {
  readonly isOn = input.required<boolean>();
  /** What a press does. The control itself is named by what its state tells. */
  readonly name = input.required<string>();
  /**
   * Sets aria-disabled, not disabled, so the button can still be focused and show its tooltip. The
   * browser therefore still delivers clicks, and the click handler has to hold them back.
   */
  readonly isInert = input(false);
  readonly pressed = output<void>();
}
