import { dayIn } from '../../dates/utc-offset.ts';
import { sumOf } from '../../records/amounts.ts';
import { figuresOf, type Figures, type FinanceReportName, type FinanceReportRow } from './finance-report.ts';

/** The time of a posting: before the previous period, in it, or in the report's own. */
export type Span = 'earlier' | 'previous' | 'current';

/** The sum of one account's postings in a span. */
export interface Turnover {
  readonly account: number;
  readonly span: Span;
  /** Of entries that close a year: they empty the income and expense accounts. */
  readonly closing: boolean;
  readonly debit: number;
  readonly credit: number;
}

export interface Account extends Omit<FinanceReportRow, 'sno' | keyof Figures> {
  readonly id: number;
  /** Income or expense. */
  readonly isResult: boolean;
}

const DAY_MS = 86_400_000;

/** The first day of the period before: as many whole months back where the period is whole months, else as many days. */
export function previousStart(start: string, end: string): string {
  const [first, behind] = [new Date(start), new Date(Date.parse(end) + DAY_MS)];
  if (first.getUTCDate() !== 1 || behind.getUTCDate() !== 1)
    return dayIn(new Date(2 * first.getTime() - behind.getTime()));
  const months = (behind.getUTCFullYear() - first.getUTCFullYear()) * 12 + behind.getUTCMonth() - first.getUTCMonth();
  first.setUTCMonth(first.getUTCMonth() - months);
  return dayIn(first);
}

const [BEFORE, ALL]: readonly Span[][] = [
  ['earlier', 'previous'],
  ['earlier', 'previous', 'current'],
];
/** A balance sheet shows positions, on the eve of the period and at its end; a profit and loss report shows movements. */
const SPANS: Readonly<Record<FinanceReportName, Readonly<Record<string, readonly Span[] | undefined>>>> = {
  TRIAL_BALANCE: { b: BEFORE, c: ['current'], t: ALL },
  BALANCE_SHEET: { b: BEFORE, c: ALL },
  PROFIT_AND_LOSS: { b: ['previous'], c: ['current'] },
};

function figuresIn(name: FinanceReportName, turnovers: readonly Turnover[]): Figures {
  return Object.fromEntries(
    Object.entries(SPANS[name]).flatMap(([key, spans]) => {
      const within = turnovers.filter(({ span }) => spans!.includes(span));
      const [debit, credit] = [sumOf(within.map((one) => one.debit)), sumOf(within.map((one) => one.credit))];
      return Object.entries({ debit, credit, net: sumOf([debit, -credit]) }).map(([side, sum]) => [
        key + side,
        sum + 0,
      ]);
    }),
  );
}

/** What has been earned and not yet closed into the reserves; without it a balance sheet would not balance. */
const UNCLOSED = {
  account_code: '',
  account_name: 'Profit or loss to date',
  account_class_type: 'Equity',
  account_class: '',
  account_group: '',
};

/** A report's rows, by account code, without the accounts that have nothing to show in it. */
export function statement(name: FinanceReportName, accounts: readonly Account[], turnovers: readonly Turnover[]) {
  const counted = name === 'PROFIT_AND_LOSS' ? turnovers.filter(({ closing }) => !closing) : turnovers;
  const byAccount = Map.groupBy(counted, ({ account }) => account);
  const listed = accounts
    .filter(({ isResult }) => name === 'TRIAL_BALANCE' || isResult === (name === 'PROFIT_AND_LOSS'))
    .sort((a, b) => a.account_code.localeCompare(b.account_code, 'en', { numeric: true }))
    .map(({ id, isResult: _isResult, ...account }) => ({ ...account, ...figuresIn(name, byAccount.get(id) ?? []) }));
  const results = accounts.flatMap(({ id, isResult }) => (isResult ? (byAccount.get(id) ?? []) : []));
  const earned = figuresIn(name, results);
  const keys = figuresOf(name).map(([key]) => key);
  const data: FinanceReportRow[] = [...listed, ...(name === 'BALANCE_SHEET' ? [{ ...UNCLOSED, ...earned }] : [])]
    .filter((row) => keys.some((key) => row[key]))
    .map((row, i) => ({ sno: i + 1, ...row }));
  const totals: Figures = Object.fromEntries(keys.map((key) => [key, sumOf(data.map((row) => row[key]!)) + 0]));
  const profit = name === 'PROFIT_AND_LOSS' ? { previous: 0 - earned.bnet!, current: 0 - earned.cnet! } : undefined;
  return { data, totals, profit };
}
