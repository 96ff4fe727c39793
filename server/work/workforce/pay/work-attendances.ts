import {
  attendanceRun,
  type AttendanceDetail,
  type WorkAttendance,
} from '../../../../domain/work/workforce/pay/work-attendance.ts';
import { refOf } from '../../../../domain/work/workforce/work-resource.ts';
import { lateHoursIn } from './late-hours.ts';
import { payRuns } from './pay-runs.ts';
import type { RunSource } from './run-records.ts';
import { staffOf } from './staff-of-period.ts';

export const attendanceSource: RunSource<WorkAttendance, AttendanceDetail> = {
  ...attendanceRun,
  approved: ['new_pay_hours', 'leave_hours_worked'],
  async compute(work, period) {
    const late = await lateHoursIn(work, period);
    return (await staffOf(work, period, { also: late })).map(
      ({ resource, employment: { resource_number }, hours }) => ({
        work_resource: refOf(resource),
        resource_number,
        ...hours,
        ...late.get(resource._id),
      }),
    );
  },
  headings: {
    'work_resource.work_resource_name': ['Employee', 'WORK_EMPLOYEE.EMPLOYEE'],
    resource_number: ['Resource number', 'WORK_ATTENDANCE.WORK_RESOURCE_NUMBER'],
    pay_hours: ['Pay hours', 'WORK_ATTENDANCE.WORK_PAY_HOURS'],
    total_week_ends: ['Weekend hours', 'WORK_ATTENDANCE.WORK_TOTAL_WEEK_ENDS'],
    misc_hours_adjust_minus: ['Other hours (−)', 'WORK_ATTENDANCE.WORK_MISC_HOURS_ADJUST_MINUS'],
    training_hours_adjust_minus: ['Training hours (−)', 'WORK_ATTENDANCE.WORK_TRAINING_HOURS_ADJUST_MINUS'],
    research_dev_hours_adjust_minus: [
      'Research and development hours (−)',
      'WORK_ATTENDANCE.WORK_RESEARCH_DEV_HOURS_ADJUST_MINUS',
    ],
    misc_hours_adjust_plus: ['Other hours (+)', 'WORK_ATTENDANCE.WORK_MISC_HOURS_ADJUST_PLUS'],
    annual_leave_hours_balance: ['Annual leave hours paid (+)', 'WORK_ATTENDANCE.WORK_ANNUAL_LEAVE_HOURS_BALANCE'],
    net_hours_adjust: ['Net adjustment', 'WORK_ATTENDANCE.WORK_NET_HOURS_ADJUST'],
    new_pay_hours: ['Hours to pay', 'WORK_ATTENDANCE.WORK_NEW_PAY_HOURS'],
    hr_action: ['HR action', 'WORK_ATTENDANCE.WORK_HR_ACTION'],
  },
};

export default payRuns(attendanceSource);
