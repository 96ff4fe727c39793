import { parseQuery } from '../../../domain/reports/query/parse-query.ts';
import type { WithQuery } from '../../../domain/reports/query/query-fault.ts';
import { QueryFault, type ReportQuery } from '../../../domain/reports/query/report-query.ts';
import { Refusal } from '../../engine/http/refusal.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Work } from '../../engine/work.ts';
import { matchCondition, type ParameterValues } from './match-condition.ts';
import { queryTable, type QueryTable, type TableColumn } from './query-table.ts';

export interface CheckedQuery {
  readonly query: ReportQuery;
  readonly table: QueryTable;
  /** The table's column behind each of the query's. */
  readonly columns: readonly TableColumn[];
  readonly condition: Condition;
}

/** Turns a query's fault into the refusal whose text the app shows, at the field if one is named. */
export async function refusingFaults<T>(run: () => Promise<T>, field?: string): Promise<T> {
  try {
    return await run();
  } catch (error) {
    if (!(error instanceof QueryFault)) throw error;
    const fault = error.message.replace(/&+/g, '&');
    throw new Refusal(409, `The query is faulty &&${fault}&&`, {
      code: 'QUERY_FAULT',
      moreInfo: fault,
      ...(field && { text: 'REPORTS.QUERY_FAULT', values: { fault }, field }),
    });
  }
}

export const checkedQuery = (work: Work, script: string | ReportQuery, values: ParameterValues = {}, field?: string) =>
  refusingFaults(async (): Promise<CheckedQuery> => {
    const query = typeof script === 'string' ? parseQuery(script) : script;
    const table = await queryTable(work, query.tablename);
    const columns = query.columns.map(({ heading, path, total, period }) => {
      const column = table.column(`columns.${heading}`, path);
      const kind = column.spec?.kind;
      if (period && kind && kind !== 'date' && kind !== 'datetime')
        throw new QueryFault(`columns.${heading}`, `"${path}" is no date`);
      // Some amounts are kept as texts.
      if ((total === 'sum' || total === 'average') && kind && !['number', 'text', 'flag'].includes(kind))
        throw new QueryFault(`columns.${heading}`, `"${path}" is no number`);
      return column;
    });
    return { query, table, columns, condition: matchCondition(query.match, table, values, work) ?? { all: [] } };
  }, field);

/** Marks the definitions that no longer fit their tables, of which others see nothing any more. */
export async function markFaults<T extends WithQuery>(
  records: readonly T[],
  check: (record: T) => Promise<unknown>,
): Promise<void> {
  for (const one of records)
    try {
      await check(one);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      if (error.body.code === 'QUERY_FAULT') one.query_fault = String(error.body.moreInfo);
    }
}

/** Refuses the script that is about to be saved in a field, naming the place of its fault. An empty one passes. */
export async function checkQuery<Field extends string>(
  work: Work,
  field: Field,
  { [field]: script }: { readonly [name in Field]?: string },
): Promise<void> {
  if (script?.trim()) await checkedQuery(work, script, {}, field);
}
