/*
 * Joins a form field that holds money to the number input. The stored amount goes down as plain
 * text, what the person types comes back through change as a number or null, and no copy of the
 * amount is kept here.
 */
import { Component, computed } from '@angular/core';
import { AMOUNT_DECIMALS, amountText } from '../../../domain/records/amounts.ts';
import { amountSample } from '../../core/amounts.ts';
import { BoundControl } from '../forms/bound-control.ts';
import { isBlank } from './field-control.ts';
import { InputnumberComponent } from './input-number.component.ts';

/** Money, typed with the separators of the person's amount format. */
@Component({
  selector: 'app-amount-field',
  imports: [InputnumberComponent],
  template: `<app-inputnumber
    #control
    allowNumberWithDot
    [label]="field().label()"
    [value]="value()"
    [amtfrmt]="pattern"
    [mostDecimals]="decimals"
    [signed]="(min() ?? 0) < 0"
    [min]="min()"
    [max]="max()"
    [mandatory]="field().required()"
    [disabled]="field().locked()"
    (valueChange)="change($event.value)"
    (focusin)="selectAll($event.target)"
  />`,
})
export class AmountFieldComponent extends BoundControl {
  protected readonly pattern = amountSample();
  protected readonly decimals = AMOUNT_DECIMALS;
  protected readonly min = computed(() => this.field().min() as number | undefined);
  protected readonly max = computed(() => this.field().max() as number | undefined);
  protected readonly value = computed(() => {
    const value = this.field().value() as number | null | undefined;
    // An unlocked 0 is passed on as it is, as a mere proposal; a locked 0 is formatted like other
    // amounts.
    const isProposal = value === 0 && !this.field().locked();
    // The commas of the 'en' format are removed, so that a dot is the only separator left.
    return isBlank(value) || isProposal ? value : amountText(value, 'en').replaceAll(',', '');
  });

  protected change(text: string): void {
    // Text without a digit, such as a lone minus, becomes null, because Number('') would store 0
    // and Number('-') NaN.
    this.field().change(/\d/.test(text) ? Number(text) : null);
  }
  /** Typing replaces a proposed 0 instead of adding digits to it. */
  protected selectAll(input: EventTarget | null): void {
    (input as HTMLInputElement).select();
  }
}
