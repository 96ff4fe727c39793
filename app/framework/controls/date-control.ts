import { Directive, input, type OnInit, output } from '@angular/core';
import { FIRST_DATE, LAST_DATE } from '../../../domain/dates/date-range.ts';
import { type DateValue, readDate, showDate } from '../../../domain/dates/date-text.ts';
import { FieldControl, type FieldChange, type FieldMessage } from './field-control.ts';

/**
 * Base class of the date and date-time controls. Values are shifted so that their UTC fields show the person's local
 * time.
 */
@Directive()
export abstract class DateControl extends FieldControl<Date | null> implements OnInit {
  /** A stored date stays valid, however old. */
  #stored?: number;
  readonly defaultDate = input<DateValue>();
  readonly placeholder = input('');
  /** The person's own pattern when none is given. */
  readonly dateformat = input('');
  readonly min = input<DateValue>();
  readonly max = input<DateValue>();
  readonly dateChangeValue = output<FieldChange<Date | null>>();
  /** What edit pages listen to. */
  readonly editvalueChange = output<FieldChange<Date | null>>();

  constructor() {
    super(null);
  }

  ngOnInit(): void {
    this.#stored = this.read(this.defaultDate())?.getTime();
  }

  protected override change(value: Date | null): void {
    super.change(value);
    this.dateChangeValue.emit({ value });
    this.editvalueChange.emit({ value });
  }

  protected read(value: DateValue): Date | null {
    const date = readDate(value, this.dateformat() || undefined);
    return Number.isNaN(date.getTime()) ? null : date;
  }

  protected outOfBounds(value: Date, min: Date | null, max: Date | null, pattern: string): FieldMessage | undefined {
    const isStored = value.getTime() === this.#stored;
    const first = min ?? (isStored ? null : new Date(FIRST_DATE));
    const last = max ?? (isStored ? null : new Date(LAST_DATE));
    if (first && value < first)
      return { text: 'COMMON_VALIDATION_MESSAGES.VALID_MIN_DATE', values: { date: showDate(first, pattern) } };
    if (last && value > last)
      return { text: 'COMMON_VALIDATION_MESSAGES.VALID_MAX_DATE', values: { date: showDate(last, pattern) } };
    return undefined;
  }
}
