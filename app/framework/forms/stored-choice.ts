import { isBlank } from '../controls/field-control.ts';
import { sameId, type Option, type OptionId } from '../controls/option.ts';
import type { StoreAs } from './form-field.ts';

type Fields = Readonly<Record<string, unknown>>;

const isObject = (value: unknown): value is Fields => value !== null && typeof value === 'object';
const first = (fields: Fields, names: readonly RegExp[]): unknown => {
  for (const name of names) {
    const key = Object.keys(fields).find((candidate) => name.test(candidate) && !isBlank(fields[candidate]));
    if (key) return fields[key];
  }
  return undefined;
};
const IDS = [/^ID$/, /^lookup_id$/, /^_id$/, /_id$/, /^name$/];
const NAMES = [/^NAME$/, /_display_name$/, /_name$/, /^name$/];

/** The id of the option that a stored value came from, whatever kind of reference it is. */
export function storedId(value: unknown): OptionId | undefined {
  const id = isObject(value) ? first(value, IDS) : value;
  return typeof id === 'number' || (typeof id === 'string' && id) ? id : undefined;
}

/** What a stored value is called, where it says so itself. */
export function storedName(value: unknown): string {
  const name = isObject(value) ? first(value, NAMES) : undefined;
  return typeof name === 'string' ? name : '';
}

export function storedChoice(option: Option, as: StoreAs | undefined): unknown {
  if (typeof as === 'function') return as(option);
  const { lookup_id, lookup_name } = option as Option & { lookup_id?: number; lookup_name?: string };
  switch (as ?? (lookup_id === undefined ? 'id' : 'lookup')) {
    case 'lookup':
      return { lookup_id: lookup_id ?? option.ID, lookup_name: lookup_name ?? option.NAME };
    case 'whole':
      return option;
    case 'id':
      return option.ID;
  }
}

/** The stored values of the chosen options; those that were there before stay as they came. */
export const storedChoices = (options: readonly Option[], before: unknown, as: StoreAs | undefined): unknown[] =>
  options.map((option) => {
    const known = Array.isArray(before) ? before.find((value) => sameId(storedId(value), option.ID)) : undefined;
    return known ?? storedChoice(option, as);
  });
