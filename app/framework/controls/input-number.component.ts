import {
  booleanAttribute,
  Component,
  computed,
  effect,
  type ElementRef,
  input,
  untracked,
  viewChild,
} from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatInputModule } from '@angular/material/input';
import { TranslatePipe } from '@ngx-translate/core';
import {
  MARK,
  readNumber,
  readTypedNumber,
  separatorsOf,
  shownNumber,
  shownPlainly,
} from '../../../domain/records/written-number.ts';
import { asText, FieldControl, isBlank, REQUIRED, type FieldMessage } from './field-control.ts';
import { FieldMessageComponent } from './field-message.component.ts';
import { numberFault, type NumberForm, ONLY_NUMBERS, typedNumber } from './number-text.ts';

/** Digits, such as a phone number, an amount or a count; what can't be read stays as it was typed, and is refused. A phone number may begin with a plus. */
@Component({
  selector: 'app-inputnumber',
  imports: [FieldMessageComponent, MatFormFieldModule, MatInputModule, ReactiveFormsModule, TranslatePipe],
  styleUrl: './field-control.scss',
  template: `
    <mat-form-field appearance="outline" subscriptSizing="dynamic" class="field">
      <mat-label>{{ label() | translate }}</mat-label>
      <input
        #field
        matInput
        autocomplete="off"
        [formControl]="control"
        [type]="inputtype()"
        [attr.inputmode]="phone() ? 'tel' : signed() ? 'text' : allowNumberWithDot() ? 'decimal' : 'numeric'"
        [id]="id()"
        [title]="tooltiptitle() | translate"
        [required]="mandatory()"
        (input)="typed($event)"
        (click)="clearMessage()"
        (blur)="onBlurMethod()"
      />
      <mat-error><app-field-message [message]="message()" /></mat-error>
    </mat-form-field>
  `,
})
export class InputnumberComponent extends FieldControl<string> {
  readonly value$ = input<string | number | null | undefined>('', { alias: 'value' });
  readonly minlength = input<number | string>();
  readonly maxlength = input<number | string>();
  readonly min = input<number>();
  readonly max = input<number>();
  readonly tooltiptitle = input('');
  readonly inputtype = input('text');
  readonly allowNumberWithDot = input(false, { transform: booleanAttribute });
  /** An amount format, like "123,456.00". */
  readonly amtfrmt = input('');
  readonly mostDecimals = input<number>();
  readonly signed = input(false);
  readonly phone = input(false, { transform: booleanAttribute });
  /** Its value counts, unlike that of a phone number. */
  readonly figure = input(false, { transform: booleanAttribute });

  protected readonly most = computed(() => Number(this.maxlength()) || null);
  protected readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  /** The number without what only its format shows. */
  inputdata = '';
  /** The person's own marks can't be read; the text stays as it was typed, and stands for no number. */
  #isUnclear = false;
  /** They are those of another format but leave no doubt. The text stays as it is until the field is left. */
  #isForeign = false;

  constructor() {
    super('');
    effect(() => {
      const value = this.value$();
      const shown = this.#written(asText(value));
      untracked(() => {
        // Keep "5." while the person is typing, although the value comes back as 5 or "5.00".
        const isFigure = typeof value === 'number' || (!!this.amtfrmt() && !isBlank(value));
        if (isFigure && this.inputdata && Number(value) === Number(this.inputdata)) return;
        if ((this.inputdata === '-' || this.#isUnclear) && isBlank(value)) return;
        this.#isUnclear = this.#isForeign = false;
        this.inputdata = asText(value);
        this.show(shown);
      });
    });
  }

  override get value(): string {
    return this.inputdata;
  }
  get error(): string {
    return this.message()?.text ?? '';
  }
  override clearSelectInput(): void {
    this.inputdata = '';
    this.#isUnclear = this.#isForeign = false;
    super.clearSelectInput();
  }

  protected typed(event: Event): void {
    const field = this.field().nativeElement;
    if (this.inputtype() === 'number') return field.validity.badInput ? this.#leave() : this.#take(field.value);
    if (!this.#readMarks(field, event as InputEvent)) return;
    const read = typedNumber(field.value, field.selectionStart ?? field.value.length, this.#form());
    if (!read) {
      this.#leave();
      return void this.isValid();
    }
    const { text, shown, caret } = read;
    if (shown !== field.value) {
      this.control.setValue(shown, { emitEvent: false });
      field.setSelectionRange(caret, caret);
    }
    if (text !== this.inputdata || this.message()) this.#take(text);
  }

  /**
   * Thousands are parted while digits are typed. Other marks are the person's own: to drop one would multiply the number,
   * so they must be in their places. False while they are not.
   */
  #readMarks(field: HTMLInputElement, { data, inputType = '' }: InputEvent): boolean {
    const [pattern, hasDecimals] = [this.amtfrmt(), this.allowNumberWithDot()];
    const isPlainKey =
      inputType.startsWith('delete') ||
      /^[\d-]$/.test(data ?? '') ||
      (hasDecimals && data === separatorsOf(pattern).decimals);
    const isOpen = this.#isUnclear || this.#isForeign || !isPlainKey;
    const isOwn = (hasDecimals || this.figure()) && isOpen && MARK.test(field.value);
    this.#isUnclear = this.#isForeign = false;
    if (!isOwn) return true;
    // Without a format, the field itself writes its decimals behind a point.
    const isPlain = !pattern && hasDecimals && /^-?\d*\.\d+$/.test(field.value.trim());
    const read = isPlain ? field.value.trim() : readNumber(field.value, pattern, hasDecimals);
    if (read !== undefined && typedNumber(read, 0, { ...this.#form(), pattern: '' })) {
      this.control.setValue(this.#written(read), { emitEvent: false });
      return true;
    }
    const foreign = pattern && read === undefined ? readTypedNumber(field.value, pattern, hasDecimals) : undefined;
    this.control.setValue(field.value, { emitEvent: false });
    this.#isForeign = foreign !== undefined && !!typedNumber(foreign, 0, { ...this.#form(), pattern: '' });
    if (this.#isForeign) this.#take(foreign!);
    else this.#leave();
    // What has no meaning yet may get one with the next key.
    if (read !== undefined) this.isValid();
    return false;
  }

  /** The text stays as it was typed, to be corrected, and stands for no number. */
  #leave(): void {
    this.#isUnclear = true;
    this.inputdata = '';
    this.change('');
    this.reportText();
  }

  /** Writes the number in the person's format, without a trailing decimal point. */
  onBlurMethod(): void {
    if (this.#isUnclear) this.isValid();
    if (!this.#isForeign && !this.inputdata.endsWith('.')) return;
    this.#isForeign = false;
    const text = this.inputdata.replace(/\.$/, '');
    this.control.setValue(this.#written(text), { emitEvent: false });
    this.#take(text);
  }

  protected fault(): FieldMessage | undefined {
    const text = this.inputdata;
    const isFigure = this.figure() || !!this.mostDecimals();
    if (this.#isUnclear)
      return numberFault(asText(this.control.value), this.#form(), isFigure ? (this.min() ?? 0) : undefined);
    if (isBlank(text)) return this.mandatory() ? REQUIRED : undefined;
    if (!/\d/.test(text)) return ONLY_NUMBERS;
    const [least, most] = [Number(this.minlength()) || 0, this.most() ?? Infinity];
    if (text.length < least) return { text: 'COMMON_VALIDATION_MESSAGES.VALID_MIN_DIGITS', values: { length: least } };
    if (text.length > most) return { text: 'COMMON_VALIDATION_MESSAGES.VALID_MAX_DIGITS', values: { length: most } };
    const [lowest, highest] = [this.min() ?? -Infinity, this.max() ?? Infinity];
    if (Number(text) < lowest) return { text: 'COMMON_VALIDATION_MESSAGES.VALID_MIN_VALUE', values: { value: lowest } };
    if (Number(text) > highest)
      return { text: 'COMMON_VALIDATION_MESSAGES.VALID_MAX_VALUE', values: { value: highest } };
    return undefined;
  }

  #form(): NumberForm {
    return {
      dot: this.allowNumberWithDot(),
      pattern: this.amtfrmt(),
      plain: this.figure(),
      mostDecimals: this.mostDecimals(),
      signed: this.signed(),
      phone: this.phone(),
    };
  }
  #written(text: string): string {
    return this.figure() ? shownPlainly(text, this.amtfrmt()) : shownNumber(text, this.amtfrmt());
  }
  #take(text: string): void {
    this.inputdata = text;
    this.change(text);
    // A sign or a point alone begins a number.
    if (!/^\D$/.test(text)) this.isValid();
  }
}
