import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { valuesAt } from '../../../domain/records/paths.ts';
import { fullName } from '../../../domain/records/person.ts';
import { idKeyOf, referenceName, referencesIn } from '../../../domain/records/reference-values.ts';
import type { EnterpriseRef, LookupRef } from '../../../domain/records/references.ts';
import type { QueryCell, QueryColumn } from '../../../domain/reports/query/report-query.ts';
import type { RecordValues } from '../../../domain/reports/query/result-rows.ts';
import { isLookup, lookupNames } from '../../engine/records/lookup-names.ts';
import type { Work } from '../../engine/work.ts';
import type { CheckedQuery } from './check-query.ts';
import type { TableColumn } from './query-table.ts';

const PERIOD_LENGTH = { day: 10, month: 7, year: 4 };

interface Stored {
  readonly values: readonly unknown[];
  readonly ids?: readonly unknown[];
}

const lookupKey = ({ lookup_id, lookup_name }: LookupRef) => `${lookup_id} ${lookup_name}`;

/** An object that no field describes is called by its first name-like member. */
const nameIn = (value: object): unknown =>
  fullName(value) || Object.entries(value).find(([key, part]) => /name$/i.test(key) && typeof part === 'string')?.[1];

/** Replies may carry the record that an id names in the id's place. */
const idOf = (value: unknown): unknown =>
  typeof value === 'object' && value
    ? idOf(Reflect.get(value, '_id') ?? Object.entries(value).find(([key]) => key.endsWith('_id'))?.[1])
    : value;

/** What is stored at a column's path, with the ids of the records that it names. */
function storedValues(record: object, { path, spec }: TableColumn, { total, raw, period }: QueryColumn): Stored {
  if (spec?.kind === 'reference' && spec.flat && !raw && total !== 'distinct') {
    const named = referencesIn(spec, record, path);
    const values = named.map((one) => referenceName(spec, one));
    if (values.some(Boolean)) return { values, ids: named.map((one) => one[idKeyOf(spec)]) };
  }
  const values = valuesAt(record, path);
  if (spec?.kind === 'flag' && !values.length) return { values: [false] };
  const named = total || raw || period ? [] : values.filter((value) => value && typeof value === 'object');
  const ids = named.some(isLookup) ? [] : named.map(idOf);
  return { values, ids: ids.includes(undefined) ? [] : ids };
}

/** Reads the query's columns out of presented records, a piece at a time. Each lookup's name is read once. */
export function valueReader({ query, columns }: CheckedQuery, enterprise: EnterpriseRef, language: string, work: Work) {
  const names = new Map<string, string>();

  function cellOf(value: unknown, { path, spec }: TableColumn, { period, total, raw }: QueryColumn): unknown {
    if (period) {
      const date = new Date(String(value));
      if (Number.isNaN(date.getTime())) return undefined;
      return dayIn(date, spec?.kind === 'date' ? 0 : work.caller.utcOffset).slice(0, PERIOD_LENGTH[period]);
    }
    if (typeof value !== 'object' || !value) return spec?.kind === 'date' ? String(value).slice(0, 10) : value;
    // Two people of one name are two.
    if (total === 'distinct' || raw || (!spec && path.endsWith('_id'))) return idOf(value) ?? nameIn(value);
    if (isLookup(value)) return names.get(lookupKey(value));
    return spec?.kind === 'reference' ? referenceName(spec, value as Record<string, unknown>) : nameIn(value);
  }

  return async (records: readonly object[]): Promise<RecordValues[]> => {
    const stored = records.map((record) => columns.map((column, i) => storedValues(record, column, query.columns[i]!)));
    const unnamed = stored
      .flat()
      .flatMap(({ values }) => values)
      .filter(isLookup)
      .filter((lookup) => !names.has(lookupKey(lookup)));
    const nameOf = await lookupNames(unnamed, enterprise, language, work);
    for (const lookup of unnamed) names.set(lookupKey(lookup), nameOf(lookup));
    return stored.map((record) =>
      record.map(({ values, ids }, i) => ({
        ids,
        cells: values
          .map((value) => cellOf(value, columns[i]!, query.columns[i]!))
          .filter((cell): cell is QueryCell => cell !== undefined && cell !== ''),
      })),
    );
  };
}
