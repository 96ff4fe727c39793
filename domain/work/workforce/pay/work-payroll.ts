import { decimalsOf, sumOf } from '../../../records/amounts.ts';
import { list, lookup, text } from '../../../records/fields.ts';
import { core } from '../../../records/record-core.ts';
import type { LookupRef } from '../../../records/references.ts';
import type { PayDetail, PayProfile } from '../pay-profile.ts';
import type { Employment, WorkResourceRef } from '../work-resource.ts';
import {
  type ApprovalChain,
  approvedFigures,
  CLOSING_STEP,
  hoursRemarks,
  type PayRun,
  runCore,
  type RunKind,
  type RunRow,
  signedAdjustments,
} from './pay-run.ts';

type Terms = Pick<
  PayProfile,
  | 'pay_type'
  | 'currency_code'
  | 'bank_name'
  | 'bank_account_number'
  | 'pf_details'
  | 'total_cost_to_company'
  | 'gross_salary'
  | 'performance_incentives'
>;

export interface PayFigures {
  /** For the whole period at full hours. */
  earnings: number;
  /** The earnings for the hours that are paid. */
  gross_pay: number;
  deductions: number;
  /** The elements for the hours that are paid. */
  pay_details: PayDetail[];
}

/** Somebody without a pay profile has no terms, and earns nothing. */
export interface PayrollDetail
  extends RunRow, PayFigures, Partial<Terms>, Pick<Employment, 'designation' | 'department' | 'work_location'> {
  user_profile_id: number;
  joining_date?: string;
  /** Of the period's working days. */
  days_not_employed?: number;
  /** Without the days off. */
  pay_hours: number;
  net_hours_adjust: number;
  new_pay_hours: number;
  TDS_minus: number;
  Adv_Lns_minus: number;
  O_Deds_minus: number;
  Inc_Bon_plus: number;
  Arrs_LEnc_plus: number;
  O_Deds_plus: number;
  C_Deds_plus: number;
  PI1_plus: number;
  PI2_plus: number;
  net_adjust: number;
  net_pay: number;
  ActgAction?: LookupRef;
}

export interface WorkPayroll extends PayRun {
  business_entity: LookupRef;
  payroll_name: string;
  employment_details: { work_resource: WorkResourceRef }[];
  payroll_editable_details: PayrollDetail[];
}

const chain: ApprovalChain = {
  page: 'W-Payroll',
  steps: [
    { roles: ['Finance Executive'], key: 'financeexecutive', status: 'ACCOUNT_EXECUTIVE' },
    { roles: ['Finance Manager'], key: 'financemanager', status: 'ACCOUNT_MANAGER' },
    { roles: ['Finance Admin'], key: 'financeadmin', status: 'ACCOUNT_ADMIN' },
    CLOSING_STEP,
  ],
};

export const workPayroll = core<WorkPayroll>({
  ...runCore,
  path: 'workpayrolls',
  display: 'payroll_name',
  page: 'WORK_PAYROLL',
  fields: {
    ...runCore.fields,
    business_entity: lookup('BUSINESS_ENTITY_NAMES', { required: true, fixed: true }),
    payroll_editable_details: list({ knownBy: 'work_resource.work_resource_id' }),
    payroll_name: text({ owned: true }),
    employment_details: list({ owned: true }),
  },
  decided: approvedFigures({ rows: 'payroll_editable_details', result: 'net_pay', chain }),
  indexed: ['payroll_name', 'business_entity.lookup_id', 'start_date', 'end_date', 'status'],
});

export const payrollRun: RunKind<WorkPayroll, PayrollDetail> = {
  core: workPayroll,
  entity: 'business_entity',
  rows: 'payroll_editable_details',
  chain,
  result: 'net_pay',
  adjustments: {
    TDS_minus: -1,
    Adv_Lns_minus: -1,
    O_Deds_minus: -1,
    Inc_Bon_plus: 1,
    Arrs_LEnc_plus: 1,
    O_Deds_plus: 1,
    C_Deds_plus: 1,
    PI1_plus: 1,
    PI2_plus: 1,
  },
  decimals: ({ currency_code }) => decimalsOf(currency_code?.lookup_name),
  largest: 99_999_999_999,
  remarks: {
    NO_PAY_PROFILE: ({ pay_type }) => (pay_type ? undefined : true),
    NO_NET_PAY: ({ pay_type, net_pay }) => (pay_type && net_pay <= 0 ? net_pay : undefined),
    ...hoursRemarks,
  },
  choice: { field: 'ActgAction', type: 'WORK_ACCOUNTING_ACTIONS' },
  totalled(row) {
    const net_adjust = sumOf(signedAdjustments(this.adjustments, row));
    return { ...row, net_adjust, net_pay: sumOf([row.gross_pay, -row.deductions, net_adjust]) };
  },
};
