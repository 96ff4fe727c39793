/*
 * Turns report rows that are already in memory into a list kind. The report's name selects the
 * pairs of key and heading, and these drive the amount fields, the net cells and the second phone
 * line, so that the three stay in step.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  figuresOf,
  type FinanceReportName,
  type FinanceReportRow,
} from '../../../domain/finance/reports/finance-report.ts';
import { amount } from '../../../domain/records/fields.ts';
import { core } from '../../../domain/records/record-core.ts';
import type { StoredRecord } from '../../../domain/records/references.ts';
import { amountText } from '../../core/amounts.ts';
import { kind } from '../../framework/kinds/kind.ts';

type Row = FinanceReportRow & StoredRecord;

const COLUMNS = {
  TRIAL_BALANCE: 'getTrialBalColumnHeaders',
  BALANCE_SHEET: 'getProfitAndLossColumnHeaders',
  PROFIT_AND_LOSS: 'getBalanceColumnHeaders',
} as const;

/** The rows of one reply as a list. A phone shows each account's net amounts, with their headings. */
export function resultList(name: FinanceReportName, rows: readonly FinanceReportRow[]) {
  // Each figure is a pair of key and heading. Only keys that end in `net` get a cell, under the
  // key with `.headed` added.
  const figures = figuresOf(name);
  const nets = figures.filter(([key]) => key.endsWith('net'));
  const fields = Object.fromEntries(figures.map(([key]) => [key, amount()]));
  return kind(core<Row>({ path: 'financetrialbalances', display: 'account_name', page: 'FINANCE_REPORTS', fields }), {
    title: 'COMMON_BLOCK_TITLES.RESULTS',
    base: '/finance/financereports/list',
    fields: {},
    list: {
      columns: COLUMNS[name],
      pageSize: 10,
      cells: Object.fromEntries(
        nets.map(([key, heading]) => [
          `${key}.headed`,
          (row: Row) => `${inject(TranslateService).instant(heading)} ${amountText(row[key]!)}`,
        ]),
      ),
      lines: [['account_code', 'account_name'], nets.map(([key]) => `${key}.headed` as const)],
      wraps: true,
      // `sno` serves as the `_id` that a stored record needs, so it has to differ between rows.
      // The copies leave the given rows unchanged.
      fetch: async () => rows.map((row) => ({ ...row, _id: row.sno }) as Row),
    },
  });
}
