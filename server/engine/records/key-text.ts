import { hash } from 'node:crypto';
import { searchedText } from '../../../domain/records/searched-text.ts';
import { LONGEST_KEY } from '../database/schema.ts';

/** How a path's values are written into its column. `ids` are those of a list's entries, with commas between. */
export type KeyKind = 'text' | 'flag' | 'number' | 'ids';

export const NUMBER_PREFIX_LENGTH = 16;

const SIGN = 1n << 63n;
const ALL_BITS = (1n << 64n) - 1n;

/** Hex digits that sort like the number: its IEEE 754 bits, inverted when negative, else with the sign bit set. */
function sortPrefix(number: number): string {
  const view = new DataView(new ArrayBuffer(8));
  view.setFloat64(0, number);
  const bits = view.getBigUint64(0);
  return (bits & SIGN ? bits ^ ALL_BITS : bits | SIGN).toString(16).padStart(NUMBER_PREFIX_LENGTH, '0');
}

/** What a column holds for a lower-case value. A number follows a prefix by which the text index orders it. */
export function keyText(kind: KeyKind, value: string): string {
  // An accent follows its letter as a sign of its own, so that "zoë" sorts beside "zoe" and not behind "zz".
  const text = kind === 'text' ? value.normalize('NFD') : value;
  // Adding zero turns -0 into 0.
  const number = kind === 'number' && text.trim() ? Number(text) + 0 : NaN;
  if (Number.isFinite(number)) return `${sortPrefix(number)}${number}`;
  if (text.length <= LONGEST_KEY) return text.toWellFormed();
  // The hash keeps long texts with the same beginning apart.
  return `${text.slice(0, LONGEST_KEY).toWellFormed()}${hash('sha1', text)}`;
}

/**
 * A text as it is searched. Blanks are written as a letter that no lower-case text has, since the index looks at runs of
 * letters: so it knows which words stand side by side, and "amber fjo" has few false candidates.
 */
export const searchable = (text: string): string => searchedText(text).replaceAll(' ', 'Z');
