import { Directive, input, viewChildren } from '@angular/core';
import type { FieldMessage } from '../controls/field-control.ts';
import type { FieldState } from './field-state.ts';
import type { Checked } from './form-store.ts';

/**
 * A lazy control: it shows `field().value()` and reports through `field().change()`. The controls that its template
 * marks with `#control` are checked and focused for it. Further inputs come from the field's `inputs`.
 */
@Directive()
export abstract class BoundControl implements Checked {
  readonly field = input.required<FieldState>();
  protected readonly controls = viewChildren<Checked>('control');
  #faulty?: Checked;

  isValid(): boolean {
    this.#faulty = this.controls().find((control) => !control.isValid());
    return !this.#faulty;
  }
  showMessage(message: FieldMessage, at: string): boolean | void {
    const [first] = this.controls();
    return first?.showMessage ? first.showMessage(message, at) : false;
  }
  focus(): void {
    (this.#faulty ?? this.controls()[0])?.focus?.();
  }
}
