/*
 * Wraps a number input in phone mode and binds it to a form field, moving a country code out of
 * the number into the field named by the code input. Typing goes through change() to the form
 * field, and number() brings the value back to the input. The code is parted after a paste, on
 * leaving the field, when the list of codes arrives late, and before validation, but not while the
 * person is still typing.
 */
import { Component, computed, effect, input, untracked, viewChild } from '@angular/core';
import { isPhoneNumber, NOT_A_PHONE } from '../../../domain/records/phone-number.ts';
import { withoutCode } from '../blocks/phone-text.ts';
import { BoundControl } from '../forms/bound-control.ts';
import { asText, isBlank, REQUIRED } from './field-control.ts';
import { InputnumberComponent } from './input-number.component.ts';

/** A phone number. Where its country's code has a field of its own, a code that was typed or pasted along goes there. */
@Component({
  selector: 'app-phone-field',
  imports: [InputnumberComponent],
  template: `<app-inputnumber
    #control
    phone
    [label]="field().label()"
    [value]="number()"
    [mandatory]="field().required()"
    [disabled]="field().locked()"
    (paste)="isPasted = true"
    (valueChange)="change($event.value)"
    (focusin)="isLeft = false"
    (focusout)="isLeft = true; partCode()"
  />`,
})
export class PhoneFieldComponent extends BoundControl {
  /** The name of the field with the country's code. */
  readonly code = input('');
  protected readonly input = viewChild.required(InputnumberComponent);
  protected readonly number = computed(() => asText(this.field().value()));
  /**
   * Set by the paste event, which comes before the input's own change; change() then parts the
   * code at once and resets this.
   */
  protected isPasted = false;
  protected isLeft = false;
  readonly #codes = computed(() => this.field().form().member(this.code())?.offered?.() ?? []);

  constructor() {
    super();
    // On a slow connection they come after the number has been typed.
    effect(() => {
      // Parts the code only if the person has already left the field, so that a number still being
      // typed isn't cut.
      if (this.#codes().length) untracked(() => this.isLeft && this.partCode());
    });
  }

  override isValid(): boolean {
    // The code goes first, so that the number checked below is the one without it.
    this.partCode();
    if (!this.input().isValid()) return false;
    const [{ locked, required }, number] = [this.field(), this.number()];
    const isMissing = required() && isBlank(number);
    const isWrong = !isBlank(number) && !isPhoneNumber(number, !!this.code());
    const message = locked() ? undefined : isMissing ? REQUIRED : isWrong ? { text: NOT_A_PHONE } : undefined;
    this.input().showMessage(message);
    return !message;
  }

  protected change(number: string): void {
    // The field must have the number before partCode() runs, since that reads it back through
    // number().
    this.field().change(number);
    if (this.isPasted) this.partCode();
    this.isPasted = false;
  }
  /**
   * Does nothing if the form has no such code field, if this field is locked, or if withoutCode
   * finds nothing to part. The code that is already chosen is not taken again.
   */
  protected partCode(): void {
    const code = this.field().form().member(this.code());
    const parted =
      code && !this.field().locked() && withoutCode(this.number(), code.offered?.() ?? [], code.chosen?.());
    if (!parted) return;
    if (parted.code.ID !== code.chosen?.()?.ID) code.take?.(parted.code);
    this.field().change(parted.number);
  }
}
