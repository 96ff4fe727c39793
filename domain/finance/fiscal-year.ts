import { date, flag, lookup, text } from '../records/fields.ts';
import { endsAfter } from '../records/period-rules.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef } from '../records/references.ts';
import { financeFields, type FinanceRecord } from './finance-record.ts';

/** One accounting year. Only its two marks can be changed later. */
export interface FiscalYear extends FinanceRecord {
  financial_year_name: string;
  start_date: string;
  end_date: string;
  current_financial_year: boolean;
  status: LookupRef;
}

const dayOf = (date: string) => new Date(date).toISOString().slice(0, 10);

/**
 * Why a business entity's books take no entry on a day, if they don't: a closed year holds it, or no year does that is
 * switched on. A year is closed by a closed copy of it, so years may overlap. Whoever keeps no years books on any day.
 */
export function closedOn(years: readonly FiscalYear[], date: string): 'YEAR_CLOSED' | 'NO_YEAR' | undefined {
  const day = dayOf(date);
  const within = years.filter(
    (year) => year.is_enabled !== false && dayOf(year.start_date) <= day && day <= dayOf(year.end_date),
  );
  if (within.some(({ status }) => status?.lookup_name === 'CLOSED')) return 'YEAR_CLOSED';
  return years.length && !within.length ? 'NO_YEAR' : undefined;
}

export const fiscalYear = core<FiscalYear>({
  path: 'financefiscalyears',
  display: 'financial_year_name',
  page: 'FINANCE_FISCAL_YEAR_SETTINGS',
  fields: {
    ...financeFields,
    financial_year_name: text({ required: true, fixed: 'kept', max: 80 }),
    start_date: date({ required: true, fixed: 'kept' }),
    end_date: date({ required: true, fixed: 'kept' }),
    current_financial_year: flag(false),
    status: lookup('FINANCE_FISCAL_YEAR_STATUSES', { fixed: 'kept' }),
  },
  rules: [endsAfter('start_date', 'end_date', { or: 'sameDay' })],
  indexed: ['financial_year_name', 'start_date'],
});
