import { badRequest } from '../http/refusal.ts';
import { isObject } from './clean-body.ts';

/** Where a record keeps its attribute values, and the two lists in which an edit form sends them. */
export interface AttributeLists {
  /** "attributes" when not given. */
  readonly field?: string;
  readonly changed: string;
  readonly added: string;
}

type Fields = Record<string, unknown>;

const MEMBERS = ['_id', 'attribute_name', 'attribute_values', 'attribute_value', 'ref_field_value'];
const isPlain = (value: unknown) => value === null || typeof value !== 'object';

const isEntry = (entry: unknown): entry is Fields =>
  isObject(entry) &&
  typeof entry['attribute_name'] === 'string' &&
  MEMBERS.every((name) => [entry[name]].flat().every(isPlain));

function entriesOf(list: unknown): Fields[] {
  if (list === undefined || list === null) return [];
  if (!Array.isArray(list) || !list.every(isEntry)) throw badRequest('Not a list of attribute values');
  return list.map((entry) =>
    Object.fromEntries(MEMBERS.flatMap((name) => (name in entry ? [[name, entry[name]]] : []))),
  );
}

/**
 * Lays sent attribute values over the stored ones: a form shows only attributes that are defined today, and must not
 * erase the others. A record has one entry for each attribute, which keeps its id.
 */
export function mergeAttributes(lists: readonly AttributeLists[], draft: Fields, before: object = {}): void {
  for (const { field = 'attributes', changed, added } of lists) {
    const names = [...new Set([field, changed, added])].filter((name) => name in draft);
    if (!names.length) continue;
    const sent = names.flatMap((name) => entriesOf(draft[name]));
    for (const name of names) delete draft[name];
    const stored = entriesOf((before as Fields)[field]);
    const merged = new Map(stored.map((entry) => [entry['attribute_name'], entry]));
    const namesById = new Map(stored.map((entry) => [Number(entry['_id']), entry['attribute_name']]));
    let last = stored.reduce((highest, entry) => Math.max(highest, Number(entry['_id']) || 0), 0);
    for (const entry of sent) {
      const name =
        (entry['_id'] === undefined ? undefined : namesById.get(Number(entry['_id']))) ?? entry['attribute_name'];
      merged.set(name, { ...entry, _id: merged.get(name)?.['_id'] ?? ++last });
    }
    draft[field] = [...merged.values()];
  }
}
