/*
 * Lets a person type a day or pick it in a calendar, and keeps it in the inherited control. Typing
 * clears the old message at each keystroke, while the value is reported only once the entry is
 * committed. Text that can't be read leaves the control at null, so the native input is consulted
 * to tell it from an empty field. The date adapter must know the pattern in use, and an effect
 * hands it over.
 */
import { Component, computed, effect, type ElementRef, inject, untracked, viewChild } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { MatDatepickerModule } from '@angular/material/datepicker';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatInputModule } from '@angular/material/input';
import { TranslatePipe } from '@ngx-translate/core';
import { asShown, type DateValue, showDate, STANDARD_DATE_PATTERN } from '../../../domain/dates/date-text.ts';
import { Screen } from '../../core/screen.ts';
import { DateControl } from './date-control.ts';
import { isBlank, REQUIRED, type FieldMessage } from './field-control.ts';
import { FieldMessageComponent } from './field-message.component.ts';
import { SHOWN_DATES, ShownDateAdapter } from './shown-date-adapter.ts';

/** A day, typed in the person's pattern or picked in a calendar. */
@Component({
  selector: 'app-datepicker',
  imports: [
    FieldMessageComponent,
    MatDatepickerModule,
    MatFormFieldModule,
    MatInputModule,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  providers: SHOWN_DATES,
  styleUrl: './field-control.scss',
  template: `
    <mat-form-field appearance="outline" subscriptSizing="dynamic" class="field">
      <mat-label>{{ label() || placeholder() | translate }}</mat-label>
      <input
        #field
        matInput
        autocomplete="off"
        [matDatepicker]="calendar"
        [id]="id()"
        [formControl]="control"
        [placeholder]="pattern()"
        [min]="first()"
        [max]="last()"
        [required]="mandatory()"
        (dateInput)="typed()"
        (dateChange)="change(control.value)"
        (blur)="checkTyped()"
      />
      <mat-datepicker-toggle matIconSuffix [for]="calendar" />
      <mat-datepicker #calendar [touchUi]="phone()" />
      <mat-error><app-field-message [message]="message()" /></mat-error>
    </mat-form-field>
  `,
})
export class DatepickerComponent extends DateControl {
  readonly #adapter = inject(ShownDateAdapter);
  protected readonly phone = inject(Screen).phoneWindow;
  protected readonly pattern = computed(() => this.dateformat() || this.#adapter.pattern);
  protected readonly first = computed(() => this.#day(this.min()));
  protected readonly last = computed(() => this.#day(this.max()));
  protected readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  constructor() {
    super();
    effect(() => this.#adapter.usePattern(this.pattern()));
    effect(() => {
      const day = this.#day(this.defaultDate());
      // A default equal to the current value is skipped, so a value that comes back from the
      // parent doesn't rewrite the text. Two missing days also count as equal, which keeps
      // unreadable text in place for correction.
      untracked(() => day?.getTime() === this.control.value?.getTime() || this.show(day));
    });
  }

  /** It holds a text that names no day. */
  isUnreadable(): boolean {
    // The control is null both for an empty field and for unreadable text; only the native input
    // shows the difference.
    return !this.control.value && !isBlank(this.field().nativeElement.value);
  }

  protected typed(): void {
    this.clearMessage();
    this.reportText();
  }
  /** Invalid text is reported at once, since the value can't represent it. */
  protected checkTyped(): void {
    // Limits and a missing day aren't checked on leaving the field, only text that names no day.
    if (this.isUnreadable()) this.isValid();
  }

  protected fault(value: Date | null): FieldMessage | undefined {
    const pattern = this.pattern();
    // The order matters: unreadable text in a mandatory field must be called an invalid date, not
    // a missing one. Its message shows today's date as a sample of the pattern.
    if (value) return this.outOfBounds(value, this.first(), this.last(), pattern);
    if (this.isUnreadable())
      return {
        text: 'COMMON_VALIDATION_MESSAGES.VALID_DATE',
        values: { date: showDate(this.#adapter.today(), pattern) },
      };
    return this.mandatory() ? REQUIRED : undefined;
  }

  #day(value: DateValue): Date | null {
    const date = this.read(value);
    // Limits and default go through a pattern without a time, so a limit of 14:30 doesn't exclude
    // its own day.
    return date && asShown(date, STANDARD_DATE_PATTERN);
  }
}
