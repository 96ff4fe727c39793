import type { FirstLookups } from './first-code.ts';

const RATING = ['1', '2', '3', '4', '5'];

/** Employees: what they do, their absences, pay and appraisals. The scale of a rating type is the lookup type called like it. */
export const workforceLookups: FirstLookups = {
  WORK_ABSENCE_ACTIONS: [{ key: 'YES', text: 'Approved' }, { key: 'NO', text: 'Rejected' }, 'Submitted'],
  WORK_ABSENCE_STATUSES: ['Created', 'Submitted', 'Approved', 'Rejected', 'Cancelled'],
  WORK_ABSENCE_TYPES: ['Annual leave', 'Sick leave', 'Parental leave', 'Compensatory leave', 'Unpaid leave', 'Study leave'],
  WORK_APPRAISAL_ELEMENT_GROUPS: ['Goals', 'Quality of work', 'Teamwork', 'Communication', 'Leadership'],
  WORK_APPRAISAL_LEVELS: [
    { key: 'SELF', text: 'Self-assessment' },
    'Project leader', 'Supervisor',
    { key: 'BU_HEAD', text: 'Department head' },
    'Appraisal committee',
  ],
  WORK_APPRAISAL_RATING_TYPES: ['Points', 'Grades', 'Met or not'],
  POINTS: RATING.map((points) => ({ text: points, about: `${points} of ${RATING.length} points` })),
  GRADES: ['Outstanding', 'Very good', 'Good', 'Needs improvement', 'Poor'],
  MET_OR_NOT: ['Met', 'Partly met', 'Not met'],
  // Attendance approvals compare the first four keys, payroll approvals the others, each in its own spelling.
  WORK_APPROVAL_ROLES: [
    { key: 'HR_EXECUTIVE', text: 'HR executive' },
    { key: 'HR_MANAGER', text: 'HR manager' },
    { key: 'HR_ADMIN', text: 'HR administrator' },
    { key: 'ENTERPRISE_ADMIN', text: 'Enterprise administrator' },
    { key: 'Finance Executive', text: 'Finance executive' },
    { key: 'Finance Manager', text: 'Finance manager' },
    { key: 'Finance Admin', text: 'Finance administrator' },
    { key: 'Enterprise Admin', text: 'Enterprise administrator (payroll)' },
  ],
  WORK_ATTENDANCE_ACTIONS: [
    'Created', 'Corrected',
    { key: 'APPROVED_HR_EXECUTIVE', text: 'Approved by HR executive' },
    { key: 'APPROVED_HR_MANAGER', text: 'Approved by HR manager' },
    { key: 'APPROVED_HR_ADMIN', text: 'Approved by HR administrator' },
    { key: 'ACCOUNT_EXECUTIVE', text: 'Approved by finance executive' },
    { key: 'ACCOUNT_MANAGER', text: 'Approved by finance manager' },
    { key: 'ACCOUNT_ADMIN', text: 'Approved by finance administrator' },
    'Closed',
  ],
  WORK_DEPARTMENTS: ['Administration', 'Engineering', 'Finance', 'Human resources', 'IT', 'Marketing', 'Operations', 'Sales', 'Support'],
  WORK_DESIGNATIONS: ['Trainee', 'Associate', 'Specialist', 'Senior specialist', 'Team lead', 'Manager', 'Director'],
  WORK_EMPLOYMENT_ROLES: [
    'Employee', 'Project leader', 'Supervisor', 'Department head',
    { key: 'ADMIN_SUPPORT', text: 'Administrative support' },
    { key: 'HR_EXECUTIVE', text: 'HR executive' },
    { key: 'HR_MANAGER', text: 'HR manager' },
  ],
  WORK_LOCATIONS: ['Head office', 'Branch office', 'Client site', 'Home office'],
  WORK_PAY_ELEMENT_GROUPS: ['Earnings', 'Allowances', 'Deductions', 'Taxes', 'Employer contributions'],
  WORK_PAY_FREQUENCIES: ['Monthly', 'Twice a month', 'Every two weeks', 'Weekly'],
  WORK_PAY_TYPES: ['Salary', 'Hourly wage', 'Commission', 'Contract'],
  WORK_SKILL_GROUPS: ['Technical', 'Languages', 'Management', 'Communication', 'Tools'],
  WORK_TEAMS: ['Development', 'Operations', 'Sales', 'Support'],
  REASONS_WORK_TERMINATION: ['New job', 'Relocation', 'Studies', 'Retirement', 'Health', 'Family', 'Other'],
};
