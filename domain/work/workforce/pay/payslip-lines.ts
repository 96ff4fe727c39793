import { sumOf } from '../../../records/amounts.ts';
import type { PayDetail } from '../pay-profile.ts';
import { isContribution, isDeduction, isEarning } from './pay-figures.ts';
import { payrollRun, type PayrollDetail } from './work-payroll.ts';

/** An element by its name, or an entered amount by its field. */
export type PayslipLine = { readonly value: number } & ({ readonly name: string } | { readonly field: string });

export interface PayslipSection {
  readonly lines: readonly PayslipLine[];
  readonly total: number;
}

export const detailName = ({ name }: Pick<PayDetail, 'name'>): string => (name ?? '').replaceAll('_', ' ');

/** What a payslip lists. The net pay is the earnings less the deductions. */
export function payslipSections(figures: PayrollDetail) {
  const section = (which: (detail: PayDetail) => boolean, sign?: 1 | -1): PayslipSection => {
    const entered = Object.entries(payrollRun.adjustments)
      .map(([field, its]) => ({ field, value: its === sign ? Number(figures[field as keyof PayrollDetail]) : 0 }))
      .filter(({ value }) => value);
    const elements = figures.pay_details.filter(which).map((one) => ({ name: detailName(one), value: one.value }));
    const lines = [...elements, ...entered];
    return { lines, total: sumOf(lines.map(({ value }) => value)) };
  };
  return {
    earnings: section(isEarning, 1),
    deductions: section(isDeduction, -1),
    contributions: section(isContribution),
  };
}
