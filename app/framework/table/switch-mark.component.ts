/*
 * Draws a track and a knob purely in CSS, from one boolean. It is hidden from assistive
 * technology, so a control that uses it must announce the state itself. In forced-colors mode
 * automatic recolouring is turned off, which is why that block names system colours for both
 * states.
 */
import { Component, input } from '@angular/core';

/** The look of a switch. The control around it has the role, the name and the state. */
@Component({
  selector: 'app-switch-mark',
  template: '',
  host: { '[class.on]': 'isOn()', 'aria-hidden': 'true' },
  styles: `
    :host {
      position: relative;
      display: block;
      flex: none;
      width: 34px;
      height: 20px;
      border: 1px solid var(--mat-sys-outline);
      border-radius: 10px;
      background: var(--quiet-color);
      transition: background-color 120ms;
    }
    :host::before {
      content: '';
      position: absolute;
      inset: 3px auto 3px 3px;
      width: 12px;
      border-radius: 50%;
      background: var(--muted-text-color);
      transition: translate 120ms;
    }
    :host(.on) {
      border-color: transparent;
      background: var(--accent-color);
    }
    :host(.on)::before {
      translate: 14px;
      background: var(--button-primary-text-color);
    }
    @media (forced-colors: active) {
      :host {
        forced-color-adjust: none;
        border-color: ButtonText;
        background: ButtonFace;
      }
      :host::before {
        background: ButtonText;
      }
      :host(.on) {
        border-color: Highlight;
        background: Highlight;
      }
      :host(.on)::before {
        background: HighlightText;
      }
    }
  `,
})
export class SwitchMarkComponent {
  /**
   * True puts the class "on" on the host, which recolours the track and slides the knob by 14px,
   * from 3px to 17px.
   */
  readonly isOn = input.required<boolean>();
}
