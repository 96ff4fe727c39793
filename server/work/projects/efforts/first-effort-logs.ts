import type { LogAction } from '../../../../domain/records/action-history.ts';
import { type OfferedItem, offeredItems } from '../../../../domain/work/projects/efforts/day-sheet.ts';
import { effortLogSettings } from '../../../../domain/work/projects/efforts/effort-log-settings.ts';
import {
  dayTotalsOf,
  type EffortLog,
  effortLog,
  projectTotalsOf,
} from '../../../../domain/work/projects/efforts/effort-log.ts';
import { isAssigned, type WorkItem, workTask, workTicket } from '../../../../domain/work/projects/work-item.ts';
import { FINISHED } from '../../../../domain/work/projects/work-project.ts';
import { workAbsence } from '../../../../domain/work/workforce/absences/work-absence.ts';
import { daysBetween, midnightOf, snapshotOf } from '../../../../domain/work/workforce/time-record.ts';
import { type WorkResource, workResource } from '../../../../domain/work/workforce/work-resource.ts';
import { seed, type SeedWork } from '../../../engine/seeds/seed.ts';
import { bookHours } from '../booked-hours.ts';
import { bookingsOf } from './log-totals.ts';

const HARBOUR = 3;
const NOTES = [
  'Worked through the open points.',
  'Measurements and checks on site.',
  'Updated the documents after the review.',
  'Call with the client, then the agreed changes.',
  'Tested the changes and noted the results.',
];
/** Billable and non-billable hours of a day's first and second line; each pair of lines makes eight. */
const SPLITS = [
  [
    [5, 0.5],
    [2.5, 0],
  ],
  [
    [6, 0],
    [1.5, 0.5],
  ],
  [
    [4, 1],
    [3, 0],
  ],
] as const;

type SampleLog = Omit<EffortLog, '_id' | 'updatedAt'>;

/** The last days wait for an answer; Emil has a draft and a rejected day. */
function statusOf(name: string, workdaysAgo: number): string {
  if (name === 'Emil Torres' && workdaysAgo === 0) return 'CREATED';
  if (name === 'Emil Torres' && workdaysAgo === 2) return 'REJECTED';
  return workdaysAgo < 2 ? 'SUBMITTED' : 'APPROVED';
}

function sampleDay(
  { lookup }: SeedWork,
  employee: WorkResource,
  items: readonly OfferedItem[],
  day: string,
  workdaysAgo: number,
): SampleLog[] {
  const person = snapshotOf(employee);
  const turn = workdaysAgo + employee.f_name.length;
  const worked = [...new Set([items[turn % items.length]!, items[(turn + 1) % items.length]!])];
  const lines = worked.map((item, place) => {
    const [hours_b, hours_nb] = worked.length > 1 ? SPLITS[turn % SPLITS.length]![place]! : [7, 1];
    const internal_comment = hours_nb ? 'Team meeting and planning.' : '';
    return { ...item, hours_b, hours_nb, work_done_comment: NOTES[(turn + place) % NOTES.length]!, internal_comment };
  });
  const status = statusOf(employee.work_resource_name, workdaysAgo);
  const entry = (days: number, action: string, acted_by: LogAction['acted_by'], action_comment?: string) => ({
    action_date: midnightOf(day, days).replace('T00', days ? 'T09' : 'T16'),
    action_taken: lookup('WORK_ABSENCE_ACTIONS', action),
    acted_by,
    action_comment,
  });
  const approver = person.supervisor ?? person.work_resource;
  const submitted = entry(0, 'SUBMITTED', person.work_resource);
  const history: Record<string, LogAction[]> = {
    CREATED: [],
    SUBMITTED: [submitted],
    APPROVED: [submitted, entry(1, 'YES', approver)],
    REJECTED: [submitted, entry(1, 'NO', approver, 'The travel time is not billable. Please move it.')],
  };
  return [...Map.groupBy(lines, (line) => line.work_project.work_project_id).values()].map((ofProject) => ({
    enterprise: employee.enterprise,
    ...person,
    effort_log_date: day,
    work_project: ofProject[0]!.work_project,
    effort_log_details: ofProject.map(({ work_project: _project, ...line }) => line),
    ...projectTotalsOf(ofProject),
    effort_log_status: dayTotalsOf(lines),
    status: lookup('WORK_EFFORT_LOG_STATUSES', status),
    effort_log_actions: history[status]!,
    createdAt: submitted.action_date,
  }));
}

export default seed('effort logs', 36, async (seeding) => {
  const { add, addAll, enterprise, lookup, daysFromNow, work } = seeding;
  const today = midnightOf(daysFromNow(0, 0));
  const start = `${midnightOf(today, -Number(today.slice(8, 10))).slice(0, 8)}01`;
  // Those since the start of last month, the latest first.
  const workdays = Array.from({ length: daysBetween(start, today) }, (_, back) => midnightOf(today, -1 - back)).filter(
    (day) => new Date(day).getUTCDay() % 6,
  );
  const open = (word: string) => ({ not: { path: `${word}_status.lookup_name`, is: FINISHED } });
  const tasks = await work.records.find(workTask, open('task'));
  const tickets = await work.records.find(workTicket, open('ticket'));
  const absences = await work.records.find(workAbsence, { path: 'status.lookup_name', is: 'APPROVED' });
  const logs = (await work.records.find(workResource)).flatMap((employee) => {
    const away = absences.filter(({ work_resource }) => work_resource.work_resource_id === employee._id);
    return (employee.enterprise.enterprise_id === HARBOUR ? workdays : workdays.slice(0, 4)).flatMap((day, ago) => {
      const isAtHand = (one: WorkItem) =>
        isAssigned(one, employee._id, day, work) && (one.actual_start_date ?? today) <= day;
      const items = offeredItems(tasks.filter(isAtHand), tickets.filter(isAtHand));
      const isAway = away.some(({ from_date, to_date }) => from_date <= day && day <= to_date);
      return isAway || !items.length ? [] : sampleDay(seeding, employee, items, day, ago);
    });
  });
  await addAll(effortLog, logs);
  await add(effortLogSettings, {
    enterprise: enterprise(HARBOUR),
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', 'HEAD_OFFICE'),
    effort_log_approver: lookup('WORK_APPROVAL_ROLES', 'HR_EXECUTIVE'),
    can_approved_effort_log_be_modified: true,
    can_approver_edit_submitted_effort_log: true,
    can_approver_delete_submitted_effort_log: false,
    can_supervisor_create_effort_log: true,
    can_PL_create_effort_log: true,
    can_BU_head_create_effort_log: false,
    days_past_to_create_effort_log: 90,
    days_past_to_edit_rejected_effort_log: 14,
    days_past_to_edit_approved_log: 3,
    effective_start_date: daysFromNow(-365, 0),
    effective_end_date: daysFromNow(365, 0),
  });
  await bookHours(work, [], bookingsOf(logs));
});
