import type { LookupRef } from './references.ts';
import { amountText } from './amounts.ts';
import { shownPlainly } from './written-number.ts';

/** How one reader's values are written: in their language, time zone and date format. */
export interface Wording {
  /** A language tag; the device's own when not given. */
  readonly locale?: string;
  /** The reader's amount format, like "123.456,00". */
  readonly amountSample?: string;
  code(code: Pick<LookupRef, 'lookup_id'> & Partial<LookupRef>): string;
  flag(on: boolean): string;
  date(value: string, withTime: boolean): string;
  duration?(minutes: number): string;
}

const isCode = (value: object): value is LookupRef => 'lookup_id' in value;

/** A reference without a declaration is called by the first name that it carries. */
function nameIn(reference: object): string {
  const named = Object.entries(reference).find(([key, text]) => /(^|_)name$/i.test(key) && typeof text === 'string');
  return String(('NAME' in reference && reference.NAME) || (named?.[1] ?? ''));
}

/** A record's value as text, the same in tables, views and phone lines. The format is a field's kind, or "amount". */
export function valueText(value: unknown, format: string | undefined, wording: Wording): string {
  if (value === undefined || value === null || value === '') return '';
  if (Array.isArray(value))
    return value
      .map((one) => valueText(one, format, wording))
      .filter(Boolean)
      .join(', ');
  if (typeof value === 'boolean') return wording.flag(value);
  if (typeof value === 'object') return (isCode(value) && wording.code(value)) || nameIn(value);
  if (format === 'amount') return amountText(value as number, wording.locale, wording.amountSample);
  if (format === 'date' || format === 'datetime') return wording.date(String(value), format === 'datetime');
  if (format === 'duration' && wording.duration) return wording.duration(Number(value));
  if (format === 'number') return shownPlainly(String(value), wording.amountSample);
  return String(value);
}
