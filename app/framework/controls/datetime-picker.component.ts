/*
 * Combines a day field and a clock field into one moment. The parts are kept separately, in a
 * signal and a form control of their own, because either may be filled while the other is empty or
 * unreadable. Each change of a part goes through #changed, which joins them into the inherited
 * control's value, or null when they don't make a moment. In the other direction, #showMoment
 * splits a given date into its parts.
 */
import { Component, computed, effect, signal, untracked, viewChild } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { MatAutocompleteModule } from '@angular/material/autocomplete';
import { MatFormFieldModule } from '@angular/material/form-field';
import { MatInputModule } from '@angular/material/input';
import { TranslatePipe } from '@ngx-translate/core';
import { asShown, later, showDate, STANDARD_DATE_PATTERN } from '../../../domain/dates/date-text.ts';
import { clearOfButtons } from './clear-of-buttons.ts';
import { DateControl } from './date-control.ts';
import { DatepickerComponent } from './datepicker.component.ts';
import { isBlank, type FieldMessage } from './field-control.ts';
import { FieldMessageComponent } from './field-message.component.ts';
import { typedMinutes } from './typed-date.ts';

const MIDNIGHT = '00:00';
/**
 * Counted from the start of 1970 and shown by their UTC fields: index 1 gives 00:30 and index 47
 * gives 23:30.
 */
const HALF_HOURS = Array.from({ length: 48 }, (_, i) => showDate(new Date(i * 30 * 60_000), 'HH:mm'));

/** A day and a time on the 24-hour clock. */
@Component({
  selector: 'app-datetimepicker',
  imports: [
    DatepickerComponent,
    FieldMessageComponent,
    MatAutocompleteModule,
    MatFormFieldModule,
    MatInputModule,
    ReactiveFormsModule,
    TranslatePipe,
  ],
  providers: [clearOfButtons],
  styleUrl: './field-control.scss',
  styles: `
    .pair {
      display: grid;
      grid-template-columns: minmax(0, 3fr) minmax(96px, 2fr);
      align-items: start;
      gap: 8px;
    }
    /* Enlarged letters need the width. */
    @media (max-width: 19.9rem) {
      .pair {
        grid-template-columns: minmax(0, 1fr);
      }
    }
  `,
  template: `
    <div class="pair">
      <app-datepicker
        [id]="id()"
        [label]="label() || placeholder()"
        [defaultDate]="day()"
        [dateformat]="dateformat()"
        [mandatory]="mandatory()"
        [disabled]="disabled()"
        (valueChange)="setDay($event.value)"
      />
      <mat-form-field appearance="outline" subscriptSizing="dynamic" class="field">
        <mat-label>{{ 'COMMON_FIELDS.TIME' | translate }}</mat-label>
        <input
          #clock
          matInput
          inputmode="numeric"
          placeholder="HH:mm"
          [attr.aria-label]="('COMMON_FIELDS.TIME' | translate) + ': ' + (label() || placeholder() | translate)"
          [formControl]="time"
          [matAutocomplete]="times"
          [required]="mandatory()"
          (focus)="typed.set(''); clock.select()"
          (input)="typed.set(clock.value)"
          (change)="setTime(clock.value)"
        />
        <mat-autocomplete #times (optionSelected)="setTime($event.option.value); clock.select()">
          @for (time of offered(); track time) {
            <mat-option [value]="time">{{ time }}</mat-option>
          }
        </mat-autocomplete>
      </mat-form-field>
    </div>
    @if (message(); as fault) {
      <app-field-message class="fault" role="alert" [message]="fault" />
    }
  `,
})
export class DatetimePickerComponent extends DateControl {
  protected readonly day = signal<Date | null>(null);
  protected readonly time = new FormControl('', { nonNullable: true });
  protected readonly typed = signal('');
  /**
   * An empty text offers all 48 times, and 09 leaves 09:00 and 09:30. The text is emptied on
   * focus, so a filled field offers the whole list again.
   */
  protected readonly offered = computed(() => HALF_HOURS.filter((time) => time.startsWith(this.typed())));
  protected readonly dayField = viewChild.required(DatepickerComponent);

  constructor() {
    super();
    effect(() => {
      const off = this.disabled();
      // The clock has a form control of its own, so it must be switched along with the rest.
      untracked(() => (off ? this.time.disable() : this.time.enable()));
    });
    effect(() => {
      const date = this.read(this.defaultDate());
      // A moment that the parent passes back unchanged isn't shown again. Since two missing
      // moments are equal too, a half-filled pair isn't wiped while its value is still null.
      untracked(() => date?.getTime() === this.control.value?.getTime() || this.#showMoment(date));
    });
  }

  override isValid(): boolean {
    // The day is checked first, and its fault ends the check, so the person gets one message at a
    // time.
    return this.dayField().isValid() && super.isValid();
  }
  /** What is wrong with the moment stands at its day, which gets the focus. Only a time that is missing stands below. */
  override showMessage(message: FieldMessage | undefined): void {
    // Without a moment the message goes below the pair. Both places are set each time, so that an
    // older message in the other one disappears.
    const isTime = !this.control.value;
    this.dayField().showMessage(isTime ? undefined : message);
    super.showMessage(isTime ? message : undefined);
  }
  override clearSelectInput(): void {
    // Cleared directly, because setting a day that is already null would notify nobody.
    this.dayField().clearSelectInput();
    this.#showMoment(null);
  }

  /** A day without a time gets midnight, which is shown in the field. Emptying an optional day empties the time too. */
  protected setDay(day: Date | null): void {
    this.day.set(day);
    if (day && isBlank(this.time.value)) this.time.setValue(MIDNIGHT);
    // While the day's text is unreadable the time stays, so that correcting the day doesn't cost
    // the time.
    if (!day && !this.mandatory() && !this.dayField().isUnreadable()) this.time.setValue('');
    this.#changed();
  }
  protected setTime(text: string): void {
    const minutes = typedMinutes(text);
    // Minutes are turned back into a uniform text, 570 into 09:30. Unreadable text stays as typed
    // for the person to correct.
    this.time.setValue(minutes === undefined ? text : showDate(new Date(minutes * 60_000), 'HH:mm'));
    this.#changed();
    // Calls the base check directly, so that a bad time is reported at once without checking the
    // day field too.
    if (minutes === undefined && !isBlank(text)) super.isValid();
  }

  protected fault(value: Date | null): FieldMessage | undefined {
    if (value)
      return this.outOfBounds(
        value,
        this.read(this.min()),
        this.read(this.max()),
        `${this.dateformat() || STANDARD_DATE_PATTERN} HH:mm`,
      );
    // Half a pair is a fault even in an optional field. Two empty parts pass here, since the day
    // field itself reports a missing mandatory day.
    return this.day() || !isBlank(this.time.value) ? { text: 'COMMON_VALIDATION_MESSAGES.VALID_TIME' } : undefined;
  }

  #changed(): void {
    const [day, minutes] = [this.day(), typedMinutes(this.time.value)];
    // Compared with undefined because 0 minutes is a valid time, midnight. A day with 570 minutes
    // becomes 09:30 on that day.
    const moment = day && minutes !== undefined ? later(day, minutes, 'minute') : null;
    // The value must be in place before change reports it; the control's own event is suppressed.
    this.control.setValue(moment, { emitEvent: false });
    this.change(moment);
    if (!moment) this.reportText();
  }
  #showMoment(date: Date | null): void {
    // The day field receives the date without its time, which goes to the clock.
    this.day.set(date && asShown(date, STANDARD_DATE_PATTERN));
    this.time.setValue(date ? showDate(date, 'HH:mm') : '');
    this.show(date);
  }
}
