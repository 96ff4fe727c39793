import type { LinesSpec } from '../../../domain/records/fields.ts';
import { areSameLine, primaryIn } from '../../../domain/records/line-rules.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { idKeyOf, referencesIn, storedAs } from '../../../domain/records/reference-values.ts';
import { isBlank } from '../controls/field-control.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import { withValue } from '../forms/form-store.ts';
import { storedId } from '../forms/stored-choice.ts';
import type { LineAction, LinesDeclaration } from './lines-declaration.ts';

const DUPLICATE = 'COMMON_VALIDATION_MESSAGES.VALID_RECORD_ALREADY_EXISTS';
const UNDESCRIBED: LinesSpec = { kind: 'lines', fields: {} };

type Declared<L> = Pick<LinesDeclaration<L>, 'core' | 'sameOnEdit' | 'duplicate' | 'onAdd' | 'sortBy'>;

export const coreOf = ({ core = UNDESCRIBED }: Pick<LinesDeclaration<never>, 'core'>): LinesSpec => core;

/**
 * The line that a dialog's values make: without the form's own values, and without copies whose reference was emptied,
 * as the server would look it up by them.
 */
export function lineOf<L extends object>(core: LinesSpec, values: Values): L {
  const emptied = Object.entries(core.fields).flatMap(([name, spec]) =>
    spec?.kind === 'reference' && spec.flat && isBlank(valueAt(values, name)) ? storedAs(spec, name, []) : [],
  );
  const own = Object.fromEntries(Object.entries(values).filter(([name]) => !name.startsWith('$')));
  const line = emptied.reduce<Values>((line, [name, value]) => withValue(line, name, value), own);
  const { flag, marked } = primaryIn(core);
  return (flag ? marked(line, !!line[flag]) : line) as L;
}

/** A choice that no other line has. */
const NEW = -1;
function newChoice({ name, spec }: Pick<FormField, 'name' | 'spec'>): [string, unknown][] {
  if (spec?.kind === 'reference') return storedAs(spec, name, [{ [idKeyOf(spec)]: NEW }]);
  return [[name, spec?.kind === 'lookup' ? { lookup_id: NEW } : NEW]];
}

/**
 * The options of a field by which a line would equal one of the others, whatever is still to be filled in. Of the fields
 * after it, those that are preselected are still to be chosen, too.
 */
function inUse(
  core: LinesSpec,
  others: readonly object[],
  { name, spec }: Pick<FormField, 'name' | 'spec'>,
  values: Values,
  fields: readonly FormField[],
) {
  const line = lineOf<Values>(core, values);
  // What a reference copies may be what tells the lines apart.
  const chosenIn = (other: object): [string, unknown][] =>
    spec?.kind === 'reference' ? storedAs(spec, name, referencesIn(spec, other, name)) : [[name, valueAt(other, name)]];
  const having = (chosen: readonly [string, unknown][]) =>
    chosen.reduce<Values>((line, [path, value]) => withValue(line, path, value), line);
  const place = fields.findIndex((field) => field.name === name);
  const open = fields
    .filter(
      (field, i) => (i > place && field.pick !== undefined) || (i !== place && isBlank(valueAt(values, field.name))),
    )
    .map(newChoice);
  return others.flatMap((other) => {
    const chosen = chosenIn(other);
    if (open.some((choice) => !areSameLine(core, other, having([...chosen, ...choice])))) return [];
    const empty = having(chosen.map(([path]) => [path, null]));
    return areSameLine(core, other, having(chosen)) && !areSameLine(core, other, empty)
      ? (storedId(valueAt(other, name)) ?? [])
      : [];
  });
}

/**
 * The fields of a line's form: all locked where it is only shown, and preselected only in a new one. They don't offer
 * what `others` have already, where no two lines can have it.
 */
export function lineFields(
  table: Pick<LinesDeclaration<never>, 'core' | 'sameOnEdit'>,
  fields: readonly FormField[],
  action: LineAction,
  others: () => readonly object[],
) {
  const isWritten = action === 'ADD' || action === 'EDIT';
  const differs = action === 'ADD' || (action === 'EDIT' && table.sameOnEdit !== false);
  return fields.map((field): FormField => ({
    ...field,
    ...(differs && { inUse: ({ values }) => inUse(coreOf(table), others(), field, values, fields) }),
    pick: action === 'ADD' ? field.pick : undefined,
    // What is only shown is what was stored. The page's own values are still derived from that.
    derive: isWritten || field.name.startsWith('$') ? field.derive : undefined,
    locked: !isWritten || field.locked,
  }));
}

export function duplicateIn<L extends object>(
  table: Declared<L>,
  lines: readonly L[],
  line: L,
  action: LineAction,
  place: number,
): string | undefined {
  const asked = action === 'ADD' || (action === 'EDIT' && table.sameOnEdit !== false);
  const isTaken = lines.some(
    (other, i) => (action === 'ADD' || i !== place) && areSameLine(coreOf(table), other, line),
  );
  return asked && isTaken ? (table.duplicate ?? DUPLICATE) : undefined;
}

/** The primary line comes first. */
export function arranged<L extends object>(core: LinesSpec, lines: readonly L[]): readonly L[] {
  const { flag, isPrimary } = primaryIn(core);
  return flag ? lines.toSorted((a, b) => Number(isPrimary(b)) - Number(isPrimary(a))) : lines;
}

/** The lines after a dialog was confirmed; `place` is that of the line it was opened for. */
export function changed<L extends object>(
  table: Declared<L>,
  lines: readonly L[],
  action: LineAction,
  place: number,
  line: L,
): readonly L[] {
  if (action === 'VIEW') return lines;
  const { isPrimary, marked } = primaryIn(coreOf(table));
  if (action === 'DELETE') {
    const rest = lines.filter((_, i) => i !== place);
    // The next line takes the place of a primary one.
    const isLeaderless = isPrimary(lines[place]!) && !rest.some(isPrimary);
    return rest.map((one, i) => (isLeaderless && i === 0 ? marked(one, true) : one));
  }
  const next = action === 'ADD' ? [...(table.onAdd?.(lines, line) ?? lines), line] : lines.with(place, line);
  const alone = isPrimary(line) ? next.map((one) => (one !== line && isPrimary(one) ? marked(one, false) : one)) : next;
  return arranged(coreOf(table), table.sortBy ? alone.toSorted(table.sortBy) : alone);
}
