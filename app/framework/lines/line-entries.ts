import { valueAt } from '../../../domain/records/paths.ts';
import { idKeyOf, referencesIn, storedAs } from '../../../domain/records/reference-values.ts';
import { isBlank } from '../controls/field-control.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import { withValue } from '../forms/form-store.ts';
import { storedId } from '../forms/stored-choice.ts';
import type { LineAction, LineTable } from './line-table.ts';

export interface Lines<T> {
  readonly entries: readonly T[];
  /** The ids of stored entries that were removed, in the order of removal. */
  readonly removedIds: readonly (number | string)[];
}

const DUPLICATE = 'COMMON_VALIDATION_MESSAGES.VALID_RECORD_ALREADY_EXISTS';

/** A choice that no other entry has. */
const NEW = -1;
function newChoice({ name, spec }: Pick<FormField, 'name' | 'spec'>): [string, unknown][] {
  if (spec?.kind === 'reference') return storedAs(spec, name, [{ [idKeyOf(spec)]: NEW }]);
  return [[name, spec?.kind === 'lookup' ? { lookup_id: NEW } : NEW]];
}

/** The options of a field by which an entry would equal one of the others, whatever is still to be filled in. */
function inUse<T extends object>(
  table: LineTable<T>,
  others: readonly T[],
  { name, spec }: Pick<FormField, 'name' | 'spec'>,
  values: Values,
  fields: readonly FormField[],
) {
  const entry = table.entry?.(values) ?? (values as T);
  // What a reference copies may be what tells the entries apart.
  const chosenIn = (other: object): [string, unknown][] =>
    spec?.kind === 'reference' ? storedAs(spec, name, referencesIn(spec, other, name)) : [[name, valueAt(other, name)]];
  const having = (chosen: readonly [string, unknown][]) =>
    chosen.reduce<Values>((line, [path, value]) => withValue(line, path, value), entry as Values) as T;
  const open = fields.filter((field) => field.name !== name && isBlank(valueAt(values, field.name))).map(newChoice);
  return others.flatMap((other) => {
    const chosen = chosenIn(other);
    if (open.some((choice) => !table.same!(other, having([...chosen, ...choice])))) return [];
    const empty = having(chosen.map(([path]) => [path, null]));
    return table.same!(other, having(chosen)) && !table.same!(other, empty)
      ? (storedId(valueAt(other, name)) ?? [])
      : [];
  });
}

/**
 * The fields of an entry's form: all locked where it is only shown, and preselected only in a new one. They don't offer
 * what `others` have already, where no two entries can have it.
 */
export function lineFields<T extends object>(table: LineTable<T>, action: LineAction, others: () => readonly T[]) {
  const { fields, lockedOnEdit = [], same, sameOnEdit } = table;
  const isWritten = action === 'ADD' || action === 'EDIT';
  const differs = same && (action === 'ADD' || (action === 'EDIT' && sameOnEdit));
  const isFixed = (name: string) => action !== 'ADD' && (action !== 'EDIT' || lockedOnEdit.includes(name));
  const shown = typeof fields === 'function' ? fields(action) : fields;
  return shown.map((field): FormField => ({
    ...field,
    ...(differs && { inUse: ({ values }) => inUse(table, others(), field, values, shown) }),
    pick: action === 'ADD' ? field.pick : undefined,
    // What is only shown is what was stored. The page's own values are still derived from that.
    derive: isWritten || field.name.startsWith('$') ? field.derive : undefined,
    locked: isFixed(field.name) || field.locked,
  }));
}

export function duplicateIn<T extends object>(
  table: LineTable<T>,
  entries: readonly T[],
  entry: T,
  action: LineAction,
  place: number,
): string | undefined {
  const asked = action === 'ADD' || (action === 'EDIT' && table.sameOnEdit);
  const taken = asked && entries.some((other, i) => (action === 'ADD' || i !== place) && table.same?.(other, entry));
  return taken ? (table.duplicate ?? DUPLICATE) : undefined;
}

/** The list in its order: the primary entry first, and all of them counted. */
export function arranged<T extends object>({ primary, number }: LineTable<T>, entries: readonly T[]): readonly T[] {
  const first = primary ? [...entries.filter(primary.is), ...entries.filter((entry) => !primary.is(entry))] : entries;
  return number ? first.map((entry, i) => ({ ...entry, [number]: i + 1 })) : first;
}

const withoutOther = <T extends object>({ primary }: LineTable<T>, entries: readonly T[], entry: T): readonly T[] =>
  primary?.is(entry)
    ? entries.map((other) => (other !== entry && primary.is(other) ? primary.without(other) : other))
    : entries;

/** The list after a dialog was confirmed; `place` is that of the entry it was opened for. */
export function changed<T extends object>(
  table: LineTable<T>,
  lines: Lines<T>,
  action: LineAction,
  place: number,
  entry: T,
): Lines<T> {
  const { entries, removedIds } = lines;
  if (action === 'VIEW') return lines;
  if (action === 'DELETE') {
    const id = (entries[place] as { _id?: number | string } | undefined)?._id;
    return {
      entries: arranged(
        table,
        entries.filter((_, i) => i !== place),
      ),
      removedIds: id === undefined ? removedIds : [...removedIds, id],
    };
  }
  const next =
    action === 'ADD'
      ? [...(table.onAdd?.(entries, entry) ?? entries), entry]
      : entries.map((old, i) => (i === place ? (table.onEdit?.(entry, old) ?? entry) : old));
  const sorted = table.sortBy ? next.toSorted(table.sortBy) : next;
  return { entries: arranged(table, withoutOther(table, sorted, entry)), removedIds };
}
