import { sumOf } from '../../records/amounts.ts';
import { amount, lookup, number } from '../../records/fields.ts';
import type { LookupRef } from '../../records/references.ts';
import { fraction, over, times, toMoney } from '../workforce/pay/fraction.ts';

/** The progress, budget and running totals that projects, tasks and tickets have alike. */
export interface WorkFigures {
  percentage_completed: number;
  currency: LookupRef;
  budgeted_amount: number;
  actual_amount: number;
  total_billed_amount: number;
  total_non_billed_amount: number;
  budgeted_hours: number;
  total_billed_hours: number;
  total_non_billed_hours: number;
  total_logged_hours: number;
}

/** What follows from the effort logs. */
export const TOTALS = [
  'total_billed_hours',
  'total_non_billed_hours',
  'total_logged_hours',
  'total_billed_amount',
  'total_non_billed_amount',
] as const;
export type Totals = Pick<WorkFigures, (typeof TOTALS)[number]>;

export const NO_FIGURES: Omit<WorkFigures, 'currency'> = {
  percentage_completed: 0,
  budgeted_amount: 0,
  actual_amount: 0,
  total_billed_amount: 0,
  total_non_billed_amount: 0,
  budgeted_hours: 0,
  total_billed_hours: 0,
  total_non_billed_hours: 0,
  total_logged_hours: 0,
};

export const figureSpecs = {
  percentage_completed: number({ required: true, min: 0, max: 100, decimals: true }),
  currency: lookup('CURRENCIES', { required: true }),
  budgeted_amount: amount(),
  actual_amount: amount(),
  budgeted_hours: amount({ max: 9_999_999 }),
  total_billed_amount: amount({ owned: true }),
  total_non_billed_amount: amount({ owned: true }),
  total_billed_hours: amount({ owned: true }),
  total_non_billed_hours: amount({ owned: true }),
  total_logged_hours: amount({ owned: true }),
};

/** Hours at the budget's hourly rate, rounded half up to the cent, or to the yen. Without budgeted hours there is no rate. */
function worthOf(hours: number, { budgeted_amount, budgeted_hours, currency }: Partial<WorkFigures>): number {
  const [worked, amount, budgeted] = [hours, budgeted_amount, budgeted_hours].map((one) => fraction(Number(one) || 0));
  return budgeted![0] ? toMoney(over(times(worked!, amount!), budgeted!), currency?.lookup_name) : 0;
}

/** The totals once so many more hours, or fewer, are booked. */
export function totalsOf(figures: Partial<WorkFigures>, billable = 0, nonBillable = 0): Totals {
  const billed = Math.max(0, sumOf([figures.total_billed_hours, billable]));
  const notBilled = Math.max(0, sumOf([figures.total_non_billed_hours, nonBillable]));
  return {
    total_billed_hours: billed,
    total_non_billed_hours: notBilled,
    total_logged_hours: sumOf([billed, notBilled]),
    total_billed_amount: worthOf(billed, figures),
    total_non_billed_amount: worthOf(notBilled, figures),
  };
}
