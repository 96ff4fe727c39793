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
    'work_resource.work_resource_name': 'Employee',
    resource_number: 'Resource number',
    pay_hours: 'Pay hours',
    total_week_ends: 'Weekend hours',
    misc_hours_adjust_minus: 'Other hours (−)',
    training_hours_adjust_minus: 'Training hours (−)',
    research_dev_hours_adjust_minus: 'Research and development hours (−)',
    misc_hours_adjust_plus: 'Other hours (+)',
    annual_leave_hours_balance: 'Annual leave hours paid (+)',
    net_hours_adjust: 'Net adjustment',
    new_pay_hours: 'Hours to pay',
    hr_action: 'HR action',
  },
};

export default payRuns(attendanceSource);
