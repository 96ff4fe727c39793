/*
 * Adds up the debits and credits of one entity's books, with a row for each account, span, closing
 * type and currency. The filter, the column names and the SQL parameters are prepared first, then
 * a single query runs in the work's transaction, and its textual sums become numbers on the way
 * out.
 */
import { glAccountTrx } from '../../../domain/finance/journal/gl-account-trx.ts';
import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { previousStart, type Turnover } from '../../../domain/finance/reports/statements.ts';
import { conditionSql, SqlValues, type Condition } from '../../engine/records/conditions.ts';
import { NUMBER_PREFIX_LENGTH } from '../../engine/records/key-text.ts';
import { pathsOf } from '../../engine/records/record-keys.ts';
import type { Work } from '../../engine/work.ts';

export interface Books {
  readonly enterpriseId: number;
  readonly entityId: number;
  /** Days, both included. */
  readonly start: string;
  readonly end: string;
}

/** Sums the ledger up to the period's end. It reads only the ledger's own index, and adds in exact decimals. */
export async function turnoversOf(
  { tx }: Work,
  { enterpriseId, entityId, start, end }: Books,
): Promise<(Turnover & { currency: string })[]> {
  const [sql, paths] = [new SqlValues(), pathsOf(glAccountTrx)];
  const column = (path: string) => paths.column(path)!;
  // The stored text starts with a prefix of `NUMBER_PREFIX_LENGTH` characters. SQL's `substr`
  // counts from 1, hence the `+ 1`: a prefix of 3 would make the number begin at 4. A group
  // without amounts gives 0 instead of null.
  const sum = (path: string) => `coalesce(sum(substr(${column(path)}, ${NUMBER_PREFIX_LENGTH + 1})::numeric), 0)::text`;
  // There is no lower bound, since older postings make up the 'earlier' span. The offset of a
  // whole day moves the upper bound past `end`.
  const posted: Condition = {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'business_entity_name.lookup_id', is: entityId },
      { path: 'je_date', to: dayIn(new Date(end), 24 * 60) },
      { not: { path: 'is_enabled', is: 'false' } },
    ],
  };
  // `sql.values` has to come after the template, which fills it while it is being built.
  const rows = await tx.query<Record<keyof Turnover | 'currency', string>>(
    `select ${column('gl_account_code_id')} as account,
       case when ${column('je_date')} >= ${sql.place(start)} then 'current'
         when ${column('je_date')} >= ${sql.place(previousStart(start, end))} then 'previous' else 'earlier' end as span,
       ${column('je_type.lookup_name')} as closing, upper(${column('currency.lookup_name')}) as currency,
       ${sum('debit_amount')} as debit, ${sum('credit_amount')} as credit
     from records where collection = '${glAccountTrx.path}' and ${conditionSql(posted, paths, sql)}
     group by 1, 2, 3, ${column('currency.lookup_name')}`,
    sql.values,
  );
  return rows.map((row) => ({
    account: Number(row.account),
    span: row.span as Turnover['span'],
    closing: row.closing === 'closing',
    currency: row.currency,
    debit: Number(row.debit),
    credit: Number(row.credit),
  }));
}
