import { date, flag, lookup, text } from '../records/fields.ts';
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

export const fiscalYear = core<FiscalYear>({
  path: 'financefiscalyears',
  display: 'financial_year_name',
  page: 'FINANCE_FISCAL_YEAR_SETTINGS',
  fields: {
    ...financeFields,
    financial_year_name: text({ required: true, max: 80 }),
    start_date: date({ required: true }),
    end_date: date({ required: true }),
    current_financial_year: flag(false),
    status: lookup('FINANCE_FISCAL_YEAR_STATUSES'),
  },
  indexed: ['financial_year_name', 'start_date'],
});
