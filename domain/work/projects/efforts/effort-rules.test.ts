import { expect, test } from 'vitest';
import type { Standing } from '../../workforce/standing.ts';
import { lineTotalOf, sheetFault, type SheetLine } from './day-sheet.ts';
import { DEFAULT_RULES, type EffortLogRules, type EffortLogSettings, rulesOn } from './effort-log-settings.ts';
import type { EffortLog } from './effort-log.ts';
import { dayFault, mayAnswerLog, mayEditLog, mayRemoveLog } from './effort-rules.ts';

const code = (lookup_name: string, lookup_id = 1) => ({ lookup_id, lookup_name });
const ref = (work_resource_id: number) => ({ work_resource_id, work_resource_name: '' });
const approving = { view: true, create_edit_approve: true };
const somebody = (changes: Partial<Standing>): Standing => ({
  role: 'ENTERPRISE_END_USER',
  isPlatform: false,
  isAdmin: false,
  today: '2027-03-10',
  ledProjects: [],
  approves: [],
  matrix: { page_name: '', supervisor: approving, pl: approving },
  ...changes,
});
const people = {
  owner: somebody({ resourceId: 1, ownId: 1 }),
  'owner who leads the project': somebody({ resourceId: 1, ownId: 1, ledProjects: [7] }),
  supervisor: somebody({ managerId: 2 }),
  head: somebody({ managerId: 3 }),
  leader: somebody({ resourceId: 4, ledProjects: [7] }),
  hr: somebody({ approves: [{ entityId: 1, role: 'HR_MANAGER' }] }),
  'hr, whose own log it is, though switched off': somebody({
    ownId: 1,
    approves: [{ entityId: 1, role: 'HR_MANAGER' }],
  }),
  'hr elsewhere': somebody({ approves: [{ entityId: 2, role: 'HR_MANAGER' }] }),
};
const logIn = (status: string) =>
  ({
    work_resource: ref(1),
    supervisor: ref(2),
    department_head: ref(3),
    business_entity_name: code('HEAD_OFFICE'),
    work_project: { work_project_id: 7 },
    status: code(status),
    effort_log_date: '2027-02-01',
    effort_log_actions: [{ action_date: '2027-03-07T09:00:00.000Z' }],
  }) as EffortLog;

const OPEN = { can_approved_effort_log_be_modified: true };

test.each<[keyof typeof people, string, Partial<EffortLogRules>, string]>([
  ['owner', 'CREATED', {}, 'edit remove'],
  ['owner who leads the project', 'SUBMITTED', {}, 'edit remove'],
  ['owner', 'APPROVED', {}, ''],
  ['owner', 'APPROVED', { ...OPEN, days_past_to_edit_approved_log: 3 }, 'edit'],
  ['owner', 'APPROVED', { ...OPEN, days_past_to_edit_approved_log: 2 }, ''],
  ['owner', 'REJECTED', { days_past_to_edit_rejected_effort_log: 3 }, 'edit remove'],
  ['owner', 'REJECTED', { days_past_to_edit_rejected_effort_log: 0 }, 'remove'],
  ['supervisor', 'CREATED', { can_supervisor_create_effort_log: false }, ''],
  ['supervisor', 'SUBMITTED', { can_approver_edit_submitted_effort_log: false }, 'remove answer'],
  ['supervisor', 'SUBMITTED', { can_approver_delete_submitted_effort_log: false }, 'edit answer'],
  ['supervisor', 'APPROVED', {}, ''],
  ['supervisor', 'APPROVED', OPEN, 'edit answer'],
  ['head', 'SUBMITTED', { can_BU_head_create_effort_log: false }, ''],
  ['leader', 'CREATED', {}, 'edit remove'],
  ['leader', 'REJECTED', { can_PL_create_effort_log: false }, 'answer'],
  ['hr', 'SUBMITTED', {}, ''],
  ['hr', 'SUBMITTED', { effort_log_approver: code('HR_MANAGER') }, 'edit remove answer'],
  [
    'hr, whose own log it is, though switched off',
    'SUBMITTED',
    { effort_log_approver: code('HR_MANAGER') },
    'edit remove',
  ],
  ['hr elsewhere', 'SUBMITTED', { effort_log_approver: code('HR_MANAGER') }, ''],
])('%s, %s log, %o: "%s"', (who, status, settings, expected) => {
  const may = Object.entries({ edit: mayEditLog, remove: mayRemoveLog, answer: mayAnswerLog })
    .filter(([, rule]) => rule(people[who], logIn(status), { ...DEFAULT_RULES, ...settings }))
    .map(([name]) => name);
  expect(may.join(' ')).toBe(expected);
});

test('the settings of the day that began last limit how far back it can be logged', () => {
  const setting = (_id: number, from: string, to: string, days: number, entity = 1) =>
    ({
      _id,
      business_entity_name: code('', entity),
      effective_start_date: `2027-${from}T00:00:00.000Z`,
      effective_end_date: `2027-${to}T00:00:00.000Z`,
      days_past_to_create_effort_log: days,
    }) as EffortLogSettings;
  const all = [setting(1, '03-01', '03-05', 5), setting(2, '02-01', '12-31', 30), setting(3, '01-01', '12-31', 0, 2)];
  const faults = ['01-15', '02-07', '02-08', '03-04', '03-05', '03-10', '03-11'].map((day) =>
    dayFault(`2027-${day}`, '2027-03-10', rulesOn(all, code(''), `2027-${day}`)),
  );
  const late = 'DAY_TOO_LONG_AGO';
  expect(faults).toEqual([undefined, late, undefined, late, undefined, undefined, 'DAY_IN_FUTURE']);
});

test.each([
  ['2.50', '', '', '2.50', undefined],
  ['1.25', '0,75', '', '2', undefined],
  ['0.1', '0.2', '', '0.3', undefined],
  ['', '', '', '', 'NO_HOURS'],
  ['', '', 'Painted', '', 'COMMENT_WITHOUT_HOURS'],
  ['-1', '2', '', '', 'NOT_HOURS'],
  ['20', '4.5', '', '24.5', 'OVER_A_DAY'],
])('a line of "%s" and "%s" hours with the comment "%s"', (hours_b, hours_nb, work_done_comment, total, fault) => {
  const line = { hours_b, hours_nb, work_done_comment, internal_comment: '' } as SheetLine;
  expect([lineTotalOf(line), sheetFault([line])]).toEqual([total, fault]);
});

test('an approval can be taken back where no settings say otherwise', () => {
  const may = [mayAnswerLog, mayEditLog].map((rule) => rule(people.supervisor, logIn('APPROVED'), DEFAULT_RULES));
  expect(may).toEqual([true, false]);
});
