import { inject, Injectable, type Provider } from '@angular/core';
import { DateAdapter, MAT_DATE_FORMATS, type MatDateFormats } from '@angular/material/core';
import { MatDatepickerIntl } from '@angular/material/datepicker';
import { languageTag } from '../../../domain/admin/config/languages.ts';
import { later, showDate, STANDARD_DATE_PATTERN } from '../../../domain/dates/date-text.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { session } from '../../core/session/session.ts';
import { CalendarLabels } from './calendar-labels.ts';
import { typedDay } from './typed-date.ts';

const SUNDAY = Date.UTC(2023, 0, 1);
const DAY_MS = 86_400_000;

/** Placeholder for the field's date pattern. */
const TYPED = 'typed';
const FORMATS: MatDateFormats = {
  parse: { dateInput: TYPED },
  display: {
    dateInput: TYPED,
    monthLabel: { month: 'short' },
    monthYearLabel: { month: 'short', year: 'numeric' },
    dateA11yLabel: { day: 'numeric', month: 'long', year: 'numeric' },
    monthYearA11yLabel: { month: 'long', year: 'numeric' },
  },
};

/** A date adapter for dates whose UTC fields show the person's local time. */
@Injectable()
export class ShownDateAdapter extends DateAdapter<Date, string> {
  readonly #dates = inject(DatesService);
  /** The pattern of the field that the adapter serves. */
  pattern = this.#dates.getLoginUserTimeZoneDateFormat().dateFormat;

  constructor() {
    super();
    this.setLocale(languageTag(session.language));
  }

  usePattern(pattern: string): void {
    if (!pattern || pattern === this.pattern) return;
    this.pattern = pattern;
    this.setLocale(this.locale);
  }

  override getYear(date: Date): number {
    return date.getUTCFullYear();
  }
  override getMonth(date: Date): number {
    return date.getUTCMonth();
  }
  override getDate(date: Date): number {
    return date.getUTCDate();
  }
  override getDayOfWeek(date: Date): number {
    return date.getUTCDay();
  }
  override getYearName(date: Date): string {
    return String(date.getUTCFullYear());
  }
  override getFirstDayOfWeek(): number {
    return 0;
  }
  override getNumDaysInMonth(date: Date): number {
    return new Date(Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + 1, 0)).getUTCDate();
  }
  override getMonthNames(month: 'long' | 'short' | 'narrow'): string[] {
    return this.#names(12, (i) => Date.UTC(2023, i, 1), { month });
  }
  override getDayOfWeekNames(weekday: 'long' | 'short' | 'narrow'): string[] {
    return this.#names(7, (i) => SUNDAY + i * DAY_MS, { weekday });
  }
  override getDateNames(): string[] {
    return Array.from({ length: 31 }, (_, i) => String(i + 1));
  }

  override clone(date: Date): Date {
    return new Date(date);
  }
  override createDate(year: number, month: number, date: number): Date {
    return new Date(Date.UTC(year, month, date));
  }
  override today(): Date {
    return this.#dates.getDateObj(new Date(), STANDARD_DATE_PATTERN);
  }
  override addCalendarYears(date: Date, years: number): Date {
    return later(date, years, 'year');
  }
  override addCalendarMonths(date: Date, months: number): Date {
    return later(date, months, 'month');
  }
  override addCalendarDays(date: Date, days: number): Date {
    return later(date, days, 'day');
  }

  override parse(value: unknown): Date | null {
    if (typeof value !== 'string') return value instanceof Date ? value : null;
    return value.trim() ? typedDay(value, this.pattern) : null;
  }
  override format(date: Date, format: typeof TYPED | Intl.DateTimeFormatOptions): string {
    if (format === TYPED) return showDate(date, this.pattern);
    return date.toLocaleDateString(this.locale, { ...format, timeZone: 'UTC' });
  }
  override toIso8601(date: Date): string {
    return date.toISOString();
  }
  override isDateInstance(value: unknown): boolean {
    return value instanceof Date;
  }
  override isValid(date: Date): boolean {
    return !Number.isNaN(date.getTime());
  }
  override invalid(): Date {
    return new Date(NaN);
  }

  #names(count: number, day: (index: number) => number, form: Intl.DateTimeFormatOptions): string[] {
    const format = new Intl.DateTimeFormat(this.locale, { ...form, timeZone: 'UTC' });
    return Array.from({ length: count }, (_, i) => format.format(day(i)));
  }
}

/** For each date control its own adapter, since fields differ in their patterns. */
export const SHOWN_DATES: Provider[] = [
  ShownDateAdapter,
  { provide: DateAdapter, useExisting: ShownDateAdapter },
  { provide: MAT_DATE_FORMATS, useValue: FORMATS },
  { provide: MatDatepickerIntl, useClass: CalendarLabels },
];
