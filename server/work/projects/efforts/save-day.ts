import { number, json, text, type ValuesOf } from '../../../../domain/records/fields.ts';
import { isDeepStrictEqual } from 'node:util';
import {
  hoursIn,
  lineKeyOf,
  type OfferedItem,
  offeredItems,
} from '../../../../domain/work/projects/efforts/day-sheet.ts';
import { type EffortLogRules, rulesOn } from '../../../../domain/work/projects/efforts/effort-log-settings.ts';
import {
  dayTotalsOf,
  type EffortLog,
  effortLog,
  type EffortLogDetail,
  HOURS_OF_A_DAY,
  type LoggedProject,
  LONGEST_LINE_COMMENT,
  projectTotalsOf,
} from '../../../../domain/work/projects/efforts/effort-log.ts';
import {
  approves,
  dayFault,
  mayEditLog,
  mayLogFor,
  mayRemoveLog,
} from '../../../../domain/work/projects/efforts/effort-rules.ts';
import { workTask, workTicket } from '../../../../domain/work/projects/work-item.ts';
import type { Standing } from '../../../../domain/work/workforce/standing.ts';
import { dayOf, isIn, midnightOf, snapshotOf } from '../../../../domain/work/workforce/time-record.ts';
import type { WorkResource } from '../../../../domain/work/workforce/work-resource.ts';
import { missing, notAllowed, notValid, tooLong } from '../../../engine/http/refusal.ts';
import { checkRight } from '../../../engine/records/access.ts';
import { isObject } from '../../../engine/records/clean-body.ts';
import { enterpriseIdOf } from '../../../engine/records/records.ts';
import type { Work } from '../../../engine/work.ts';
import { outdate } from '../../workforce/answer-notices.ts';
import { keepLateHours } from '../../workforce/pay/late-hours.ts';
import { standingOf } from '../../workforce/standing.ts';
import { codeOf, employeeNamed, refused, submission } from '../../workforce/time-records.ts';
import { bookHours } from '../booked-hours.ts';
import { assignedItems } from '../work-items.ts';
import { effortSettingsOf } from './effort-log-settings.ts';
import { tellOfWaitingHours } from './hours-notices.ts';
import { bookingsOf, keepDayTotals, logsOfDay } from './log-totals.ts';

export const STATUSES = 'WORK_EFFORT_LOG_STATUSES';

/** The days that a run counts it on. */
export const spanOf = (log: EffortLog) => ({ ...log, from: log.effort_log_date, to: log.effort_log_date });

interface Day {
  readonly employee: WorkResource;
  readonly date: string;
  readonly standing: Standing;
  readonly rules: EffortLogRules;
  readonly submits: boolean;
}

function dateIn(sent: unknown): string {
  const isDate = typeof sent === 'string' && /^\d{4}-\d{2}-\d{2}/.test(sent) && Date.parse(sent.slice(0, 10));
  // The 31st of a shorter month would roll over into the next one.
  if (!isDate || dayOf(midnightOf(sent)) !== dayOf(sent)) throw notValid('effort_log_date');
  return midnightOf(sent);
}

function commentIn(sent: unknown): string {
  const text = sent ?? '';
  if (typeof text !== 'string') throw notValid('comment');
  if (text.length > LONGEST_LINE_COMMENT) throw tooLong(LONGEST_LINE_COMMENT, 'comment');
  return text.trim();
}

/** The sent lines by project. A project whose lines are all empty has none. */
function linesIn(sent: unknown, known: readonly OfferedItem[]) {
  if (!Array.isArray(sent) || !sent.length || !sent.every(isObject)) throw missing('effort_log_details');
  const items = new Map(known.map((item) => [lineKeyOf(item), item]));
  const projects = new Map<number, { project: LoggedProject; details: EffortLogDetail[] }>();
  for (const line of sent) {
    const key = lineKeyOf(line);
    const item = items.get(key);
    if (!item) throw refused('NOT_ASSIGNED');
    items.delete(key);
    const { work_project: project, ...named } = item;
    const [hours_b, hours_nb] = [hoursIn(line['hours_b']), hoursIn(line['hours_nb'])];
    if (Number.isNaN(hours_b + hours_nb)) throw notValid('hours');
    const details = projects.get(project.work_project_id)?.details ?? [];
    projects.set(project.work_project_id, { project, details });
    if (hours_b + hours_nb)
      details.push({
        ...named,
        hours_b,
        hours_nb,
        work_done_comment: commentIn(line['work_done_comment']),
        internal_comment: commentIn(line['internal_comment']),
      });
  }
  return projects;
}

const needs = (work: Work, right: 'CREATE' | 'EDIT' | 'DELETE', { employee }: Day) =>
  checkRight(work.server.collection(effortLog.path)!, work, right, enterpriseIdOf(employee));

async function contentOf(work: Work, day: Day, details: EffortLogDetail[], history: EffortLog['effort_log_actions']) {
  const status = !details.length ? 'CANCELLED' : day.submits ? 'SUBMITTED' : 'CREATED';
  return {
    effort_log_details: details,
    ...projectTotalsOf(details),
    status: await codeOf(work, STATUSES, status),
    effort_log_actions: status === 'SUBMITTED' ? [...history, await submission(work, day.standing)] : history,
  };
}

async function addLog(work: Work, day: Day, project: LoggedProject, details: EffortLogDetail[]): Promise<void> {
  const { employee, date, standing, rules } = day;
  const log = { enterprise: employee.enterprise, ...snapshotOf(employee), work_project: project };
  await needs(work, 'CREATE', day);
  if (!mayLogFor(standing, log, rules)) throw notAllowed();
  if (!employee.is_enabled || !log.business_entity_name) throw refused('NOT_EMPLOYED');
  const fault = dayFault(date, standing.today, rules);
  if (fault) throw refused(fault);
  await work.records.insert(effortLog, { ...log, effort_log_date: date, ...(await contentOf(work, day, details, [])) });
}

const byKey = (details: readonly EffortLogDetail[]) => new Map(details.map((line) => [lineKeyOf(line), line]));

async function changeLog(work: Work, day: Day, log: EffortLog, details: EffortLogDetail[]): Promise<void> {
  const isSame = isDeepStrictEqual(byKey(details), byKey(log.effort_log_details));
  if (isSame && !(day.submits && isIn(log, 'CREATED', 'REJECTED'))) return;
  await needs(work, details.length ? 'EDIT' : 'DELETE', day);
  if (!(details.length ? mayEditLog : mayRemoveLog)(day.standing, log, day.rules)) throw refused('EFFORT_LOG_LOCKED');
  // An emptied log that was submitted before stays as cancelled, with its history.
  if (!details.length && !log.effort_log_actions.length) return work.records.remove(effortLog, log._id);
  const content = await contentOf(work, day, details, log.effort_log_actions);
  await keepLateHours(work, spanOf(log), () => work.records.update(effortLog, log._id, content));
  await outdate(work, 'WORK_EFFORT_LOGS', log._id);
}

export const SENT_DAY = {
  'work_resource.work_resource_id': number({ required: true }),
  effort_log_date: json(),
  'status.lookup_name': text(),
  effort_log_details: json(),
};

/** Stores a person's hours of one day as one log per project. Logs of projects that no line names stay as they are. */
export async function saveDay(work: Work, values: ValuesOf<typeof SENT_DAY>): Promise<void> {
  const employee = await employeeNamed(work, values.work_resource!.work_resource_id, 'hold');
  const [enterpriseId, date] = [enterpriseIdOf(employee), dateIn(values.effort_log_date)];
  const before: EffortLog[] = [];
  for (const { _id } of await logsOfDay(work, employee._id, date)) {
    const log = await work.records.hold(effortLog, _id);
    if (log) before.push(log);
  }
  const entity = (before[0] ?? snapshotOf(employee)).business_entity_name;
  const day: Day = {
    employee,
    date,
    standing: await standingOf(work, enterpriseId, 'W-Effort Logs'),
    rules: rulesOn(await effortSettingsOf(work, enterpriseId), entity, date),
    submits: values.status?.lookup_name === 'SUBMITTED',
  };
  const offered = offeredItems(
    await assignedItems(work, workTask, enterpriseId, employee._id, date),
    await assignedItems(work, workTicket, enterpriseId, employee._id, date),
  );
  const logged = before.flatMap(({ work_project, effort_log_details }) =>
    effort_log_details.map(({ work_task, work_ticket }) => ({
      work_project,
      ...(work_task ? { work_task } : { work_ticket }),
    })),
  );
  for (const [id, { project, details }] of linesIn(values.effort_log_details, [...offered, ...logged])) {
    const log = before.find(({ work_project }) => work_project.work_project_id === id);
    // Also where nothing would change: the reply would tell what a colleague has logged.
    const concerned = log ?? { ...snapshotOf(employee), work_project: project };
    if (![mayLogFor, approves].some((may) => may(day.standing, concerned, day.rules))) throw notAllowed();
    if (log) await changeLog(work, day, log, details);
    else if (details.length) await addLog(work, day, project, details);
  }
  const after = await logsOfDay(work, employee._id, date);
  if (dayTotalsOf(after.flatMap((log) => log.effort_log_details)).tot_hours_tot > HOURS_OF_A_DAY)
    throw refused('OVER_A_DAY');
  await bookHours(work, bookingsOf(before), bookingsOf(after));
  await keepDayTotals(work, after);
  const actionsBefore = new Map(before.map(({ _id, effort_log_actions }) => [_id, effort_log_actions.length]));
  const submitted = after.find((log) => log.effort_log_actions.length > (actionsBefore.get(log._id) ?? 0));
  const changed = submitted ?? before[0];
  if (changed) await tellOfWaitingHours(work, changed, !!submitted);
}
