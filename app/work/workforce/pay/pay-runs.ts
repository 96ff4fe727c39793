/*
 * Sets up the pages for attendance runs and payroll runs through the same runPages. Each call
 * passes its run, its paths, columns and rights, and a test that tells which fields hold money.
 * The grid of figures uses that test to read, format and size its cells.
 */
import { PLATFORM_ROLES } from '../../../../domain/admin/users/roles.ts';
import { CLOSED, type RunKind } from '../../../../domain/work/workforce/pay/pay-run.ts';
import { attendanceRun } from '../../../../domain/work/workforce/pay/work-attendance.ts';
import { payrollRun } from '../../../../domain/work/workforce/pay/work-payroll.ts';
import { mayApprove, runPages } from './run-pages.ts';

/**
 * Holds the statuses of both approval chains, attendance first, with repeated ones left in. Both
 * kinds of run get this same list.
 */
const chainStatuses = [attendanceRun, payrollRun].flatMap(({ chain }) => chain.steps.map(({ status }) => status));

export const attendances = runPages(
  attendanceRun as unknown as RunKind,
  {
    title: 'COMMON_PAGE_TITLES.WORK_ATTENDANCE',
    base: '/workresourcetransactions/workattendance',
    module: 'workattendances',
    approvalPath: 'workattendances-approval',
    objectType: 'WORK_ATTENDANCES',
    listColumns: 'getWorkAttendanceColumnHeaders',
    rowColumns: 'getWorkAttendanceViewColumnHeaders',
    // Attendance has no amounts, so its figures are read and shown as plain numbers.
    isMoney: () => false,
    statusLabel: 'ACTION_HISTORY.ACTION',
    actions: {
      APPROVAL: { when: mayApprove },
      DOWNLOAD: { when: (run, { role }) => mayApprove(run) || PLATFORM_ROLES.includes(role) },
      EDIT: { view: { when: mayApprove } },
      VIEW: { sheet: false },
      REFRESH: { sheet: false, view: { when: mayApprove } },
    },
  },
  chainStatuses,
);

/**
 * Matches "hours" anywhere in a field and the four endings only at its end, while the listed words
 * must be the whole field. So new_pay_hours and bank_name aren't money, but gross_salary is.
 */
const NOT_MONEY = /hours|_name$|_number$|_date$|^(designation|department|work_location|currency_code)$/;

export const payrolls = runPages(
  payrollRun as unknown as RunKind,
  {
    title: 'COMMON_PAGE_TITLES.WORK_PAYROLL',
    base: '/workresourcetransactions/workpayrolls',
    module: 'workpayrolls',
    listPath: '/workpayrolls-list',
    approvalPath: 'workpayroll-approval',
    objectType: 'WORK_PAYROLL',
    listColumns: 'getWorkpayrollColumnHeaders',
    rowColumns: 'getPayrollDetailsViewColumnHeaders',
    // What NOT_MONEY doesn't match counts as money, so a new payroll column with plain numbers or
    // text has to be added to that pattern.
    isMoney: (field) => !NOT_MONEY.test(field),
    statusLabel: 'WORK_PAYROLL.WORK_PAY_ACTG_ACTION',
    actions: {
      APPROVAL: { when: ({ status }) => status !== CLOSED, sheet: { when: mayApprove } },
      EDIT: { sheet: { when: mayApprove }, view: { when: mayApprove } },
      VIEW: { sheet: false },
      REFRESH: { sheet: false, view: { when: mayApprove } },
      DOWNLOAD: { sheet: false, toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_EDIT' },
    },
  },
  chainStatuses,
);
