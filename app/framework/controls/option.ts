import { searchedText } from '../../../domain/records/searched-text.ts';
import { asText, isBlank } from './field-control.ts';

export type OptionId = string | number;

/** A choice of a drop-down. */
export interface Option {
  readonly ID: OptionId;
  readonly NAME: string;
  /** Of the free solid set, without "fa-"; a search drop-down shows it before the name. */
  readonly optionIcon?: string;
  /** The search text for which the server gave it: it may match in a field other than its name. */
  readonly foundBy?: string;
  /** Of a lookup code, in English: it is found by that too, whatever the letters of the person's language. */
  readonly lookup_name?: string;
}

/** Ids come as numbers and as texts, and mean the same. */
export const sameId = (a: unknown, b: unknown): boolean => !isBlank(a) && !isBlank(b) && String(a) === String(b);

export const optionOf = <O extends Option>(options: readonly O[], id: unknown): O | undefined =>
  options.find((option) => sameId(option.ID, id));

export const plain = (text: unknown) => searchedText(asText(text));

/** The options whose names hold the text, whatever its case and accents; those that begin with it come first. */
export function optionsWith<O extends Option>(options: readonly O[], text: string): readonly O[] {
  const wanted = plain(text.trim());
  if (!wanted) return options;
  const starting: O[] = [];
  const holding: O[] = [];
  for (const option of options) {
    const place = plain(option.NAME).indexOf(wanted);
    if (place >= 0) (place === 0 ? starting : holding).push(option);
    else if (option.foundBy === text || plain(option.lookup_name).replaceAll('_', ' ').includes(wanted))
      holding.push(option);
  }
  return [...starting, ...holding];
}
