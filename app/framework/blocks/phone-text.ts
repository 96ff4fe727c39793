import { isPhoneNumber } from '../../../domain/records/phone-number.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import type { Option } from '../controls/option.ts';
import type { Draft } from '../forms/form-context.ts';
import type { KindField } from '../forms/form-declaration.ts';

/** The dialling code of a country, such as "+91" of "+91-INDIA" and "+1-242" of "+1-242-BAHAMAS". */
export function diallingCode(code: Partial<LookupRef> | null | undefined): string {
  const [country = '', area = ''] = (code?.lookup_name ?? '').split('-').map((piece) => piece.trim());
  return /^\d+$/.test(area) ? `${country}-${area}` : country;
}

export const phoneText = (code?: LookupRef | null, number?: string | null, extension?: string | null): string =>
  number ? [[diallingCode(code), number].filter(Boolean).join('-'), extension].filter(Boolean).join(' ') : '';

/** The column of a line table in which a number stands with its code. */
export const phoneColumn = <L>(textOf: (line: Draft<L>) => string): KindField<L> => ({
  label: 'COMMON_FIELDS.PHONE_NUMBER',
  in: [],
  view: { format: 'number', text: ({ values }) => textOf(values) },
});

/** Those that share their code with smaller neighbours, which may come before them in the alphabet. */
const LARGER = new Set(['GB', 'FI', 'NO', 'RU', 'RE', 'CW']);

/**
 * Parts an international number, "+91…" or "0091…", from its country's code. Where several countries have it, the chosen
 * one is meant, else the first, which is the enterprise's own, else the largest.
 */
export function withoutCode<O extends Option & Partial<LookupRef> & { readonly description?: string }>(
  number: string,
  codes: readonly O[],
  chosen?: O,
): { readonly code: O; readonly number: string } | undefined {
  const international = number.replace(/^00/, '+');
  if (!international.startsWith('+')) return undefined;
  const larger = codes.filter(({ description = '' }) => LARGER.has(description));
  return [...(chosen ? [chosen] : []), ...codes.slice(0, 1), ...larger, ...codes]
    .map((code) => ({ code, dialled: diallingCode(code).replaceAll('-', '') }))
    .filter(({ dialled }) => dialled.length > 1 && international.startsWith(dialled))
    .sort((a, b) => b.dialled.length - a.dialled.length)
    .map(({ code, dialled }) => ({ code, number: international.slice(dialled.length) }))
    .find((parted) => isPhoneNumber(parted.number, true));
}
