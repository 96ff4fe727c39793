import { Component, input, output } from '@angular/core';
import { MatTooltip } from '@angular/material/tooltip';

/** Switches a record on and off. It shows what it is given: a press only asks for the change. */
@Component({
  selector: 'app-status-switch',
  imports: [MatTooltip],
  template: `
    <button
      type="button"
      role="switch"
      [attr.aria-checked]="isOn()"
      [attr.aria-disabled]="isInert()"
      [attr.aria-label]="name()"
      [matTooltip]="name()"
      (click)="isInert() || pressed.emit()"
    ></button>
  `,
  styles: `
    :host { display: inline-flex; padding: 0 4px; }
    button {
      position: relative;
      width: 34px;
      height: 20px;
      padding: 0;
      border: 1px solid var(--mat-sys-outline);
      border-radius: 10px;
      background: var(--quiet-color);
      cursor: pointer;
      transition: background-color 120ms;
    }
    button::before {
      content: '';
      position: absolute;
      inset: 3px auto 3px 3px;
      width: 12px;
      border-radius: 50%;
      background: var(--muted-text-color);
      transition: translate 120ms;
    }
    [aria-checked='true'] { border-color: transparent; background: var(--accent-color); }
    [aria-checked='true']::before { translate: 14px; background: var(--button-primary-text-color); }
    [aria-disabled='true'] { opacity: 0.5; cursor: default; }
  `,
})
export class StatusSwitchComponent {
  readonly isOn = input.required<boolean>();
  readonly name = input.required<string>();
  readonly isInert = input(false);
  readonly pressed = output<void>();
}
