import { inject, Injectable } from '@angular/core';
import {
  asShown,
  type DateValue,
  later,
  readDate,
  showDate,
  STANDARD_DATE_PATTERN,
} from '../../../domain/dates/date-text.ts';
import { type Duration, durationMinutes } from '../../../domain/dates/duration.ts';
import { isPlainDay, moveCompactText, moved, offsetMinutes, offsetText } from '../../../domain/dates/utc-offset.ts';
import { LookupNames } from '../configuration/lookup-names.ts';
import { session } from '../session/session.ts';

export interface UserDateFormat {
  readonly dateFormat: string;
  readonly timeZoneID: number | '';
  readonly timeZoneCode: string;
  readonly timeZoneDescription: string;
}

export interface UtcOffset {
  utcMinutes: number;
  utcMinutesSign: '+' | '-';
}

const CLOCK = 'HH:mm';
const YEARS_BACK = 10;

/**
 * Converts between stored UTC dates and the person's time zone and format. A date "in a zone" is shifted so that its
 * UTC fields show that zone's local time.
 */
@Injectable({ providedIn: 'root' })
export class DatesService {
  readonly #names = inject(LookupNames);
  /** The person's date format when it was last asked for. */
  lastDateFormat = STANDARD_DATE_PATTERN;

  getLoginUserTimeZoneDateFormat(): UserDateFormat {
    const zone = session.timeZone;
    return {
      dateFormat: this.#pattern(),
      timeZoneID: zone?.lookup_id ?? '',
      timeZoneCode: zone?.lookup_name ?? '',
      timeZoneDescription: zone?.description ?? '',
    };
  }

  getUTCMinuteAndSign(description: string): UtcOffset {
    const minutes = offsetMinutes(offsetText(description));
    return { utcMinutes: Math.abs(minutes), utcMinutesSign: minutes < 0 ? '-' : '+' };
  }

  convertToUserTimeZone(date: DateValue, offset: string, withMarker: false | undefined, raw: true): Date;
  convertToUserTimeZone(
    date: DateValue,
    offset: string,
    withMarker?: boolean,
    raw?: false,
    dateOnly?: boolean,
    withCode?: boolean,
  ): string;
  convertToUserTimeZone(
    date: DateValue,
    offset: string,
    withMarker = false,
    raw = false,
    dateOnly = false,
    withCode = false,
  ): string | Date {
    const shifted = moved(this.#read(date), offsetMinutes(offset));
    if (raw && !dateOnly && !withMarker) return shifted;
    const time = dateOnly ? '' : withMarker ? `${CLOCK} A` : CLOCK;
    return this.#show(shifted, time, withCode ? session.timeZone?.lookup_name : '');
  }

  convertToUserTimeZoneWithoutTime(date: DateValue, offset: string): string {
    return this.#show(moved(this.#read(date), offsetMinutes(offset)));
  }

  /** Texts like "2026-1-5 9:07"; with the mode "reverse" from the zone back to UTC. */
  convertToUserTZ(text: string, mode: string, zone: string): string {
    const minutes = offsetMinutes(offsetText(zone));
    return moveCompactText(text, mode === 'reverse' ? -minutes : minutes);
  }

  convertDateToUserTimeZone(date: DateValue, utcMinutes: number, utcMinutesSign: string): Date {
    return moved(this.#read(date), utcMinutesSign === '-' ? -utcMinutes : utcMinutes);
  }

  /** What a person entered in a zone, as the ISO text to send; an empty text when nothing was entered. */
  convertUserTimeZoneDateToUTC(date: DateValue, utcMinutes: number, utcMinutesSign: string): string {
    return isoText(moved(this.#read(date), utcMinutesSign === '-' ? utcMinutes : -utcMinutes));
  }
  convertToUtcTimeZone(date: DateValue, offset: string): string {
    return isoText(moved(this.#read(date), -offsetMinutes(offset)));
  }

  convertDateToUserFormat(date: DateValue, timePattern = '', _withTime?: boolean, zone = '', _short?: boolean): string {
    return this.#show(this.#read(date), timePattern, zone);
  }

  /** A date to compare with others and to send; a text in the person's format is taken as it reads. */
  getUTCDateObj(date: DateValue): Date {
    return this.#read(date);
  }

  /** The person's day of a stored date or an instant, as date fields take it. */
  getDateObj(date: DateValue, pattern: string): Date {
    return asShown(this.#inOwnZone(readDate(date, pattern)), pattern);
  }

  /** The current day in the person's time zone, as a date field stores it. */
  today(): string {
    return this.getDateObj(new Date(), STANDARD_DATE_PATTERN).toISOString();
  }

  dbTimezoneFormat(date: DateValue): string {
    return this.#show(this.#inOwnZone(this.#read(date)));
  }
  dbTimezoneFormatWithOutHours(date: DateValue): string {
    return this.dbTimezoneFormat(date);
  }
  dbTimezoneFormatWithHours(date: DateValue): string {
    return this.#show(moved(this.#read(date), this.ownOffset()), CLOCK);
  }
  getTimezoneFormatWithHours(date: DateValue): string {
    return this.dbTimezoneFormatWithHours(date);
  }

  addMinutesToDate(date: DateValue, minutes: number): Date {
    return later(this.#read(date), minutes, 'minute');
  }
  addHoursToDate(date: DateValue, hours: number): Date {
    return later(this.#read(date), hours, 'hour');
  }
  addDaysToDate(date: DateValue, days: number): Date {
    return later(this.#read(date), days, 'day');
  }
  addMonthsToDate(date: DateValue, months: number): Date {
    return later(this.#read(date), months, 'month');
  }
  addyearsToDate(date: DateValue, years: number): Date {
    return later(this.#read(date), years, 'year');
  }

  changeDurationFormat(duration: Duration): number {
    return durationMinutes(duration);
  }

  /** Next year and the years before it. */
  getYearsObj(): { ID: number; NAME: string }[] {
    const next = moved(new Date(), this.ownOffset()).getUTCFullYear() + 1;
    return Array.from({ length: YEARS_BACK + 2 }, (_, back) => ({ ID: next - back, NAME: String(next - back) }));
  }

  /** Minutes from UTC to the person's time zone. */
  ownOffset(): number {
    return offsetMinutes(offsetText(session.timeZone?.description));
  }
  #inOwnZone(date: Date): Date {
    return isPlainDay(date) ? date : moved(date, this.ownOffset());
  }

  #pattern(): string {
    const format = session.dateFormat;
    this.lastDateFormat = this.#names.lookupLanguageTranslations(format?.lookup_id) || STANDARD_DATE_PATTERN;
    return this.lastDateFormat;
  }
  #read(date: DateValue): Date {
    return readDate(date, this.#pattern());
  }
  #show(date: Date, time = '', zone = ''): string {
    const text = showDate(date, [this.#pattern(), time].filter(Boolean).join(' '));
    return text && zone ? `${text} ${zone}` : text;
  }
}

const isoText = (date: Date) => (Number.isNaN(date.getTime()) ? '' : date.toISOString());
