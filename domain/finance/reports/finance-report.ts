export const FINANCE_REPORT_NAMES = ['TRIAL_BALANCE', 'BALANCE_SHEET', 'PROFIT_AND_LOSS'] as const;
export type FinanceReportName = (typeof FINANCE_REPORT_NAMES)[number];

/** `b` is brought forward or the previous period, `c` the current period, `t` carried forward. Net is debit less credit. */
export type Figure = `${'b' | 'c' | 't'}${'debit' | 'credit' | 'net'}`;
export type Figures = Partial<Record<Figure, number>>;

export interface FinanceReportRow extends Figures {
  sno: number;
  account_code: string;
  account_name: string;
  account_class_type: string;
  account_class: string;
  account_group: string;
  /** Of a trial balance: when its period ends. */
  year?: number;
  month?: string;
}

export interface FinanceReportReply {
  data?: FinanceReportRow[];
  totals?: Figures;
  /** The previous and the current period's profit; a loss is negative. */
  profit?: { previous: number; current: number };
  /** Those of the entries. With more than one, amounts of different currencies have been added up. */
  currencies?: string[];
  report_path?: string;
  /** Why there is no report; the app has its own text for the `code`. */
  error?: string;
  code?: 'NO_POSTINGS';
}

const HEADINGS = { debit: 'Debit', credit: 'Credit', net: 'Net' } as const;
const figures = (key: 'b' | 'c' | 't', title: string) =>
  Object.entries(HEADINGS).map(([side, heading]) => [`${key}${side}` as Figure, `${title} ${heading}`] as const);

/** A report's amounts, each with its heading. */
export const figuresOf = (name: FinanceReportName) =>
  name === 'TRIAL_BALANCE'
    ? [...figures('b', 'B/F'), ...figures('c', 'C/P'), ...figures('t', 'C/F')]
    : [...figures('b', 'P/P'), ...figures('c', 'C/P')];
