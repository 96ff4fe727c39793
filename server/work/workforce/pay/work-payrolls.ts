import { sumOf } from '../../../../domain/records/amounts.ts';
import { payFiguresOf, profileOn } from '../../../../domain/work/workforce/pay/pay-figures.ts';
import { daysOf, isWorkingDay } from '../../../../domain/work/workforce/pay/pay-hours.ts';
import { CLOSED } from '../../../../domain/work/workforce/pay/pay-run.ts';
import { payslip } from '../../../../domain/work/workforce/pay/payslip.ts';
import {
  attendanceRun,
  workAttendance,
  type AttendanceDetail,
  type WorkAttendance,
} from '../../../../domain/work/workforce/pay/work-attendance.ts';
import {
  payrollRun,
  workPayroll,
  type PayrollDetail,
  type WorkPayroll,
} from '../../../../domain/work/workforce/pay/work-payroll.ts';
import { refOf } from '../../../../domain/work/workforce/work-resource.ts';
import { languageOfCaller } from '../../../admin/users/people-preferences.ts';
import { Refusal } from '../../../engine/http/refusal.ts';
import { listRecords } from '../../../engine/records/read-records.ts';
import type { Work } from '../../../engine/work.ts';
import { lateHoursIn, settleLateHours } from './late-hours.ts';
import { payRuns } from './pay-runs.ts';
import { listPayslips, payslipsOf } from './payslips.ts';
import { periodOf, runNameIn, sharingDays, type RunSource } from './run-records.ts';
import { staffOf, type RunPeriod, type StaffMember } from './staff-of-period.ts';

/** The period's attendance: the newest closed one, or else the newest. Without any, an `other` that shares days with it. */
async function attendanceOf({ records }: Work, period: RunPeriod) {
  const found = await records.find(workAttendance, sharingDays(attendanceRun, period));
  const own = found.filter(
    ({ start_date, end_date }) => start_date === period.start_date && end_date === period.end_date,
  );
  const attendance = own.findLast(({ status }) => status === CLOSED) ?? own.at(-1);
  return { attendance, other: attendance ? undefined : found.at(-1) };
}

/** Without the days off. */
const workedIn = ({ pay_hours, total_week_ends }: Pick<AttendanceDetail, 'pay_hours' | 'total_week_ends'>) =>
  sumOf([pay_hours, -total_week_ends]);

/** What a row takes over from the pay profile. */
const TERMS = [
  'pay_type',
  'currency_code',
  'bank_name',
  'bank_account_number',
  'pf_details',
  'total_cost_to_company',
  'gross_salary',
  'performance_incentives',
] as const;

function rowOf(member: StaffMember, period: readonly string[], attended?: AttendanceDetail): Partial<PayrollDetail> {
  const { resource, employment, days, payProfiles, time } = member;
  const hours = attended ?? { ...member.hours, net_hours_adjust: 0 };
  const pay_hours = workedIn(hours);
  const new_pay_hours = sumOf([pay_hours, hours.net_hours_adjust]);
  const terms = profileOn(payProfiles, (days.at(-1) ?? period.at(-1))!);
  return {
    work_resource: refOf(resource),
    user_profile_id: resource.user_profile.user_profile_id,
    resource_number: employment.resource_number,
    designation: employment.designation,
    department: employment.department,
    work_location: employment.work_location,
    joining_date: resource.joining_date,
    days_not_employed:
      period.filter((day) => !days.includes(day) && isWorkingDay(day, time.saturdayOff)).length || undefined,
    ...Object.fromEntries(TERMS.map((name) => [name, terms?.[name]])),
    pay_hours,
    net_hours_adjust: hours.net_hours_adjust,
    new_pay_hours,
    leave_hours_worked: hours.leave_hours_worked,
    ...payFiguresOf(payProfiles, period, days, new_pay_hours),
  };
}

export const payrollSource: RunSource<WorkPayroll, PayrollDetail> = {
  ...payrollRun,
  paysOnce: true,
  approved: ['net_pay', 'net_hours_adjust', 'leave_hours_worked', 'days_not_employed', 'pay_details', ...TERMS],
  async compute(work, period) {
    const { attendance } = await attendanceOf(work, period);
    const attended = new Map(attendance?.attendance_details.map((row) => [row.work_resource.work_resource_id, row]));
    const days = daysOf(period.start_date, period.end_date);
    const late = await lateHoursIn(work, period, { isPayroll: true });
    return (await staffOf(work, period, { also: late })).map((member) => {
      const [row, earlier] = [attended.get(member.resource._id), late.get(member.resource._id)];
      // What was answered since, and who has left, moved or stayed longer. An open attendance will be refreshed.
      const since = row && attendance?.status === CLOSED ? sumOf([workedIn(member.hours), -workedIn(row)]) : 0;
      const late_hours = sumOf([earlier?.late_hours ?? 0, since]) || undefined;
      return { ...rowOf(member, days, row), ...earlier, late_hours };
    });
  },
  beside: (rows) => ({ employment_details: rows.map(({ work_resource }) => ({ work_resource })) }),
  /** Nobody is paid by hours that are still to be approved, or that the payroll wouldn't take. */
  async checkApproval(payroll, work) {
    const { attendance, other } = await attendanceOf(work, periodOf(payrollRun, payroll));
    const refuse = async (one: WorkAttendance, fault: string, text: string) => {
      const name = await runNameIn(await languageOfCaller(work), attendanceRun, one, work);
      throw new Refusal(409, `The attendance ${name} ${fault}`, { text, values: { name } });
    };
    if (other) await refuse(other, 'has another period', 'WORK_PAY_RUNS.OTHER_PERIOD');
    if (attendance && attendance.status !== CLOSED)
      await refuse(attendance, 'is not closed yet', 'WORK_PAY_RUNS.HOURS_OPEN');
  },
  async closed(payroll, work) {
    await settleLateHours(work, payroll.payroll_editable_details);
    const payslips = await payslipsOf(payroll, work);
    const ids = await work.records.nextIds(payslips.length);
    await work.records.insertAll(
      payslip,
      payslips.map((one, i) => ({ ...one, _id: ids[i]! })),
    );
  },
  headings: {
    'work_resource.work_resource_name': ['Employee', 'WORK_EMPLOYEE.EMPLOYEE'],
    resource_number: ['Resource number', 'WORK_ATTENDANCE.WORK_RESOURCE_NUMBER'],
    designation: ['Job title', 'COMMON_FIELDS.WORK_DESIGNATION'],
    department: ['Department', 'COMMON_FIELDS.DEPARTMENT'],
    work_location: ['Location', 'COMMON_FIELDS.LOCATION'],
    joining_date: ['Joined on', 'WORK_PAYROLL.WORK_PAY_JOINING_DATE'],
    'pay_type.pay_type_name': ['Pay type', 'WORK_RESOURCE_PAY_PROFILES.WORK_PAY_TYPE'],
    currency_code: ['Currency', 'COMMON_FIELDS.CURRENCY'],
    bank_name: ['Bank', 'WORK_PAYROLL.WORK_PAY_BANK_NAME'],
    bank_account_number: ['Bank account', 'WORK_PAYROLL.WORK_PAY_BANK_ACCOUNT_NUMBER'],
    'pf_details.pf_account_number': ['Provident fund account', 'WORK_PAYROLL.WORK_PAY_PF_ACCOUNT_NUMBER'],
    total_cost_to_company: ['Total cost to company', 'WORK_RESOURCE_PAY_PROFILES.WORK_TOTAL_COST_TO_COMPANY'],
    gross_salary: ['Gross salary', 'WORK_PAYROLL.WORK_PAY_GROSS_SALARY'],
    performance_incentives: ['Performance incentives', 'WORK_PAYROLL.WORK_PAY_PERFORMANCE_INCENTIVES'],
    pay_hours: ['Pay hours', 'WORK_ATTENDANCE.WORK_PAY_HOURS'],
    net_hours_adjust: ['Net adjustment of hours', 'WORK_ATTENDANCE.WORK_NET_HOURS_ADJUST'],
    new_pay_hours: ['Hours to pay', 'WORK_ATTENDANCE.WORK_NEW_PAY_HOURS'],
    earnings: ['Earnings', 'WORK_PAYROLL.WORK_PAY_EARNINGS'],
    deductions: ['Deductions', 'WORK_PAYROLL.WORK_PAY_DEDUCTIONS'],
    gross_pay: ['Gross pay', 'WORK_PAYROLL.WORK_PAY_GROSS_PAY'],
    TDS_minus: ['Tax deducted at source (−)', 'WORK_PAYROLL.WORK_PAY_TDS_MINUS'],
    Adv_Lns_minus: ['Advances and loans (−)', 'WORK_PAYROLL.WORK_PAY_ADV_LNS_MINUS'],
    O_Deds_minus: ['Other deductions (−)', 'WORK_PAYROLL.WORK_PAY_OTHER_DEDUCTIONS_MINUS'],
    Inc_Bon_plus: ['Incentive and bonus (+)', 'WORK_PAYROLL.WORK_PAY_INCENTIVE_BONUS_PLUS'],
    Arrs_LEnc_plus: ['Arrears and leave encashment (+)', 'WORK_PAYROLL.WORK_PAY_ARR_LENC_PLUS'],
    O_Deds_plus: ['Other deductions (+)', 'WORK_PAYROLL.WORK_PAY_OTHER_DEDUCTIONS_PLUS'],
    C_Deds_plus: ['C dues (+)', 'WORK_PAYROLL.WORK_PAY_C_DUES_PLUS'],
    PI1_plus: ['Performance incentive 1 (+)', 'WORK_PAYROLL.WORK_PAY_PERFORMANCE_INCENTIVE_01_PLUS'],
    PI2_plus: ['Performance incentive 2 (+)', 'WORK_PAYROLL.WORK_PAY_PERFORMANCE_INCENTIVE_02_PLUS'],
    net_adjust: ['Net adjustment', 'WORK_PAYROLL.WORK_PAY_NET_ADJUST'],
    net_pay: ['Net pay', 'WORK_PAYROLL.WORK_PAY_NET_PAY'],
    ActgAction: ['Accounting action', 'WORK_PAYROLL.WORK_PAY_ACTG_ACTION'],
  },
};

export default payRuns(payrollSource, {
  unsearchable: ['employment_details'],
  reads: {
    /** With a period the rows are payslips. Each kind of row is guarded by its own collection. */
    list: {
      openTo: 'members',
      run: ({ work, query }) =>
        query['start_date'] && query['end_date']
          ? listPayslips(query, work)
          : listRecords(work.server.collection(workPayroll.path)!, query, work),
    },
  },
});
