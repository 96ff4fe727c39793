import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { valuesAt } from '../../../domain/records/paths.ts';
import { fullName } from '../../../domain/records/person.ts';
import { referenceName, referencesIn } from '../../../domain/records/reference-values.ts';
import type { EnterpriseRef, LookupRef } from '../../../domain/records/references.ts';
import type { QueryCell, QueryColumn } from '../../../domain/reports/query/report-query.ts';
import type { RecordValues } from '../../../domain/reports/query/result-rows.ts';
import { isLookup, lookupNames } from '../../engine/records/lookup-names.ts';
import type { Work } from '../../engine/work.ts';
import type { CheckedQuery } from './check-query.ts';
import type { TableColumn } from './query-table.ts';

const PERIOD_LENGTH = { day: 10, month: 7, year: 4 };

const lookupKey = ({ lookup_id, lookup_name }: LookupRef) => `${lookup_id} ${lookup_name}`;

/** An object that no field describes is called by its first name-like member. */
const nameIn = (value: object): unknown =>
  fullName(value) || Object.entries(value).find(([key, part]) => /name$/i.test(key) && typeof part === 'string')?.[1];

/** Replies may carry the record that an id names in the id's place. */
const idOf = (value: unknown): unknown =>
  typeof value === 'object' && value
    ? idOf(Reflect.get(value, '_id') ?? Object.entries(value).find(([key]) => key.endsWith('_id'))?.[1])
    : value;

function storedValues(record: object, { path, spec }: TableColumn, { total, raw }: QueryColumn): unknown[] {
  if (spec?.kind === 'reference' && spec.flat && !raw && total !== 'distinct') {
    const names = referencesIn(spec, record, path).map((one) => referenceName(spec, one));
    if (names.some(Boolean)) return names;
  }
  const values = valuesAt(record, path);
  return spec?.kind === 'flag' && !values.length ? [false] : values;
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
      .flat(2)
      .filter(isLookup)
      .filter((lookup) => !names.has(lookupKey(lookup)));
    const nameOf = await lookupNames(unnamed, enterprise, language, work);
    for (const lookup of unnamed) names.set(lookupKey(lookup), nameOf(lookup));
    return stored.map((record) =>
      record.map((values, i) =>
        values
          .map((value) => cellOf(value, columns[i]!, query.columns[i]!))
          .filter((cell): cell is QueryCell => cell !== undefined && cell !== ''),
      ),
    );
  };
}
