import type { LookupRef } from './references.ts';

/** A sample like "123.456,00" tells both separators; without one, decimals follow a point and thousands are not parted. */
export const separatorsOf = (pattern = ''): { thousands: string; decimals: string } =>
  pattern ? { thousands: pattern.at(-7) ?? '', decimals: pattern.at(-3) ?? '.' } : { thousands: '', decimals: '.' };

/** The sample that an amount format is. Its codes are called like it. */
export const sampleIn = (format: Partial<LookupRef> | undefined): string =>
  [format?.description, format?.lookup_name].find((text) => /^\d{3}\D\d{3}\D\d{2}$/.test(text ?? '')) ?? '';

/** A number as forms keep it, like "1234.5", in the way that the sample shows. */
export function shownNumber(text: string, pattern?: string): string {
  if (!pattern) return text;
  const { thousands, decimals } = separatorsOf(pattern);
  const [whole = '', ...rest] = text.split('.');
  return [whole.replace(/\B(?=(\d{3})+$)/g, thousands), ...rest].join(decimals);
}

/** The same without parted thousands, for numbers that may be years. */
export const shownPlainly = (text: string, pattern?: string): string =>
  text.replace('.', separatorsOf(pattern).decimals);

/** What people put between the digits of a number. */
export const MARK = /[.,'’\s]/;

/** Other programs write a minus of their own. */
const plainMarks = (text: string): string => text.replace(/\s/g, ' ').replaceAll('’', "'").replaceAll('\u2212', '-');

function readWith(text: string, thousands: string, decimals: string): string | undefined {
  const [whole = '', ...rest] = text.split(decimals);
  const [first = '', ...groups] = thousands ? whole.split(thousands) : [whole];
  const isWhole = groups.length
    ? /^-?[1-9]\d{0,2}$/.test(first) && groups.every((group) => /^\d{3}$/.test(group))
    : /^-?\d*$/.test(first);
  const isNumber = isWhole && rest.length < 2 && rest.every((part) => /^\d*$/.test(part)) && /\d/.test(text);
  return isNumber ? [[first, ...groups].join(''), ...rest].join('.') : undefined;
}

const EVERY_WAY: readonly (readonly [thousands: string, decimals: string])[] = [
  [',', '.'],
  ['.', ','],
  [' ', ','],
  [' ', '.'],
  ["'", '.'],
];

/**
 * The number that was written, like "1234.5". By a sample only its own marks count, in their places. Without one all
 * common ways do, as long as they agree: "450,75" and "1.250,50", but not "1,250", unless it can have no decimals.
 * Nothing for anything else.
 */
export function readNumber(written: string, pattern = '', hasDecimals = true): string | undefined {
  const text = plainMarks(written.trim());
  const { thousands, decimals } = separatorsOf(plainMarks(pattern));
  const ways: typeof EVERY_WAY = pattern ? [[thousands, decimals]] : EVERY_WAY;
  const readings = ways
    .flatMap((marks) => readWith(text, ...marks) ?? [])
    .filter((number) => hasDecimals || !number.includes('.'));
  return new Set(readings.map(Number)).size === 1 ? readings[0] : undefined;
}

/**
 * The number that somebody has typed into a field: by their own sample, else as any other that leaves no doubt. The
 * decimal key of a phone's keyboard may give the other mark, also behind thousands that the field has parted by itself.
 */
export function readTypedNumber(typed: string, pattern: string, hasDecimals = true): string | undefined {
  const own = pattern ? readNumber(typed, pattern) : undefined;
  if (own !== undefined) return hasDecimals || !own.includes('.') ? own : undefined;
  const read = readNumber(typed, '', hasDecimals);
  if (read !== undefined || !hasDecimals) return read;
  const [, whole = '', decimals = ''] = /^(.*)[.,](\d{0,2})$/.exec(typed.trim()) ?? [];
  const ours = whole && readNumber(whole, pattern, false);
  return ours ? `${ours}.${decimals}` : undefined;
}
