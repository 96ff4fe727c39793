import { dayIn, moved } from '../../../domain/dates/utc-offset.ts';
import { idPathOf } from '../../../domain/records/reference-values.ts';
import {
  parameterIn,
  QueryFault,
  type Match,
  type Operand,
  type Test,
} from '../../../domain/reports/query/report-query.ts';
import type { AnyCollection } from '../../engine/records/collection.ts';
import { type Condition, isIndexed } from '../../engine/records/conditions.ts';
import { meets } from '../../engine/records/criteria.ts';
import { pathsOf } from '../../engine/records/record-keys.ts';
import type { Work } from '../../engine/work.ts';
import type { QueryTable, TableColumn } from './query-table.ts';

export type ParameterValues = Readonly<Record<string, unknown>>;

const DAY = /^\d{4}-\d\d-\d\d$/;
const DAY_MS = 86_400_000;

/** The literal, or the parameter's value; nothing for a parameter without one. */
function valueOf(operand: Operand | undefined, values: ParameterValues): Operand | undefined {
  const name = parameterIn(operand);
  if (!name) return typeof operand === 'string' ? operand.replace(/^\$\$/, '$') : operand;
  const value = Object.hasOwn(values, name) ? values[name] : undefined;
  return ['string', 'number', 'boolean'].includes(typeof value) && value !== '' ? (value as Operand) : undefined;
}

const isDated = ({ spec }: TableColumn) => spec?.kind === 'date' || spec?.kind === 'datetime';

/** Lookups are compared by key or id, references by id. */
function equals({ path, spec }: TableColumn, value: Operand, { core }: AnyCollection): Condition {
  const isId = /^\d+$/.test(String(value));
  const plain: Condition = { path, is: value };
  const asCode: Condition = { path: `${path}.${isId ? 'lookup_id' : 'lookup_name'}`, is: value };
  if (spec?.kind === 'reference') return { path: idPathOf(spec, path), is: value };
  if (spec?.kind === 'lookup') return asCode;
  // Where no field says what it holds, as for the type of an account's class, it may be a choice. Flags and indexed
  // values are none.
  const isDeclared = spec && spec.kind !== 'object' && spec.kind !== 'list';
  if (isDeclared || /^(true|false)$/.test(String(value)) || isIndexed(plain, pathsOf(core))) return plain;
  // In "user_types" stand a "user_type_id" and its copies.
  const name = path.slice(path.lastIndexOf('.') + 1).replace(/(?<!s)s$/, '');
  const asReference: Condition = { path: `${path}.${name}_id`, is: value };
  return { any: isId ? [plain, asCode, asReference] : [plain, asCode] };
}

/** The paths of the texts that a column shows. */
function textPaths({ path, spec }: TableColumn): string[] {
  if (spec?.kind === 'lookup') return [`${path}.lookup_name`];
  if (spec?.kind !== 'reference' || spec.flat) return [path];
  const copies = Array.isArray(spec.copy) ? spec.copy : Object.keys(spec.copy ?? {});
  return (spec.shown ?? copies.slice(0, 1)).map((key) => `${path}.${key}`);
}

/** Both bounds belong to the range. A day lasts from midnight to midnight in the caller's time zone. */
function within(place: string, column: TableColumn, bounds: (Operand | undefined)[], { caller }: Work): Condition {
  const { path, spec } = column;
  const given = bounds.filter((bound) => bound !== undefined);
  if (!isDated(column) && (spec?.kind === 'number' || given.every((bound) => Number.isFinite(Number(bound))))) {
    if (!given.every((bound) => Number.isFinite(Number(bound)))) throw new QueryFault(place, 'expected a number');
    const [least, most] = bounds.map((bound) => (bound === undefined ? undefined : Number(bound)));
    return { path, between: [least, most] };
  }
  const [from, to] = bounds.map((bound, behind) => {
    if (bound === undefined) return undefined;
    const text = String(bound);
    const time = /^\d{4}-\d\d-\d\d(T|$)/.test(text) ? Date.parse(text) : NaN;
    if (Number.isNaN(time)) throw new QueryFault(place, 'expected a number, or a date like 2026-03-31');
    if (spec?.kind === 'date') return dayIn(new Date(time + behind * DAY_MS));
    if (!DAY.test(text)) return new Date(time + behind).toISOString();
    return moved(new Date(time + behind * DAY_MS), -(caller.utcOffset ?? 0)).toISOString();
  });
  return { path, from: from ?? '0', to };
}

/** What a match asks of the store. A test whose parameter has no value is left out; nothing means all records. */
export function matchCondition(
  match: Match,
  table: QueryTable,
  values: ParameterValues,
  work: Work,
): Condition | undefined {
  if (!('test' in match)) {
    const parts = ('all' in match ? match.all : match.any).flatMap(
      (part) => matchCondition(part, table, values, work) ?? [],
    );
    return !parts.length ? undefined : 'all' in match ? { all: parts } : { any: parts };
  }
  const { place } = match;
  const column = table.column(place, match.path);
  const passes = (test: Test): Condition | undefined => {
    if ('not' in test) {
      const inner = passes(test.not);
      return inner && { not: inner };
    }
    if ('is' in test) {
      const given = test.is.flatMap((operand) => valueOf(operand, values) ?? []);
      const one = (value: Operand) =>
        isDated(column) ? within(place, column, [value, value], work) : equals(column, value, table.collection);
      return given.length || !test.is.length ? { any: given.map(one) } : undefined;
    }
    if ('contains' in test) {
      const text = valueOf(test.contains, values);
      return text === undefined
        ? undefined
        : { any: textPaths(column).map((path) => ({ path, contains: String(text) })) };
    }
    if ('range' in test) {
      const bounds = [test.range.from, test.range.to].map((bound) => valueOf(bound, values));
      return bounds.some((bound) => bound !== undefined) ? within(place, column, bounds, work) : undefined;
    }
    if ('mine' in test) return equals(column, work.caller.profileId, table.collection);
    if (!('set' in test) && column.spec && !isDated(column)) throw new QueryFault(place, 'is no date');
    return meets({ [column.path]: test }, table.collection.core, work);
  };
  return passes(match.test);
}
