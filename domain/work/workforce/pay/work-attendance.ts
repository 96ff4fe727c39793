import { sumOf } from '../../../records/amounts.ts';
import { list, lookup, text } from '../../../records/fields.ts';
import { core } from '../../../records/record-core.ts';
import type { LookupRef } from '../../../records/references.ts';
import type { Rule } from '../../../records/rules.ts';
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

export interface AttendanceDetail extends RunRow {
  /** Days off included. */
  pay_hours: number;
  total_week_ends: number;
  misc_hours_adjust_minus: number;
  training_hours_adjust_minus: number;
  research_dev_hours_adjust_minus: number;
  misc_hours_adjust_plus: number;
  annual_leave_hours_balance: number;
  net_hours_adjust: number;
  new_pay_hours: number;
  hr_action?: LookupRef;
}

export interface WorkAttendance extends PayRun {
  business_entity_name: LookupRef;
  attendance_name: string;
  attendance_details: AttendanceDetail[];
}

/** Whoever would have less than no hours has been entered wrongly. */
const hasNoNegativeHours: Rule<WorkAttendance> = ({ attendance_details = [] }) => {
  const row = attendance_details.find(
    ({ net_hours_adjust, new_pay_hours }) => net_hours_adjust < 0 && new_pay_hours < 0,
  );
  return (
    row && {
      text: 'WORK_PAY_RUNS.BELOW_ZERO',
      values: { name: row.work_resource.work_resource_name, hours: row.new_pay_hours },
      field: 'attendance_details',
    }
  );
};

const chain: ApprovalChain = {
  page: 'W-Attendance',
  steps: [
    { roles: ['HR_EXECUTIVE'], key: 'hrexecutive', status: 'APPROVED_HR_EXECUTIVE' },
    { roles: ['HR_MANAGER'], key: 'hrmanager', status: 'APPROVED_HR_MANAGER' },
    { roles: ['HR_ADMIN'], key: 'hradmin', status: 'APPROVED_HR_ADMIN' },
    CLOSING_STEP,
  ],
};

export const workAttendance = core<WorkAttendance>({
  ...runCore,
  path: 'workattendances',
  display: 'attendance_name',
  page: 'WORK_ATTENDANCES',
  fields: {
    ...runCore.fields,
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true, fixed: true }),
    attendance_details: list({ knownBy: 'work_resource.work_resource_id' }),
    attendance_name: text({ owned: true }),
  },
  rules: [...runCore.rules, hasNoNegativeHours],
  decided: approvedFigures({ rows: 'attendance_details', result: 'new_pay_hours', chain }),
  indexed: ['attendance_name', 'business_entity_name.lookup_id', 'start_date', 'end_date', 'status'],
});

export const attendanceRun: RunKind<WorkAttendance, AttendanceDetail> = {
  core: workAttendance,
  entity: 'business_entity_name',
  rows: 'attendance_details',
  chain,
  result: 'new_pay_hours',
  adjustments: {
    misc_hours_adjust_minus: -1,
    training_hours_adjust_minus: -1,
    research_dev_hours_adjust_minus: -1,
    misc_hours_adjust_plus: 1,
    annual_leave_hours_balance: 1,
  },
  decimals: () => 0,
  largest: 9999,
  remarks: hoursRemarks,
  choice: { field: 'hr_action', type: 'WORK_HR_ACTIONS' },
  totalled(row) {
    const net_hours_adjust = sumOf(signedAdjustments(this.adjustments, row));
    return { ...row, net_hours_adjust, new_pay_hours: sumOf([row.pay_hours, -row.total_week_ends, net_hours_adjust]) };
  },
};
