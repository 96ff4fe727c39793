import { type EffortLog, effortLog } from '../../../../domain/work/projects/efforts/effort-log.ts';
import { notification } from '../../../../domain/notifications/notification.ts';
import { type WorkResource, workResource } from '../../../../domain/work/workforce/work-resource.ts';
import { isIn } from '../../../../domain/work/workforce/time-record.ts';
import type { OtherWritten } from '../../../engine/records/hooks.ts';
import { enterpriseIdOf, type Stored } from '../../../engine/records/records.ts';
import type { Work } from '../../../engine/work.ts';
import { notify, withdraw } from '../../../notifications/index.ts';
import { lineManagers, outdate, tellOfAnswer } from '../../workforce/answer-notices.ts';
import { approverChange } from '../../workforce/approver-changes.ts';
import { inEnterprise } from '../../workforce/standing.ts';

const DAY = 86_400_000;
const BASE = '/workresourcetransactions/workeffortlogs';

const WAITING = {
  en: 'Hours of your employees await your answer',
  hd: 'आपके कर्मचारियों के घंटे आपके उत्तर की प्रतीक्षा में हैं',
  sp: 'Hay horas de tus empleados que esperan tu respuesta',
  te: 'మీ ఉద్యోగుల గంటలు మీ సమాధానం కోసం వేచి ఉన్నాయి',
};

const keyOf = (managerId: number) => `hours:${managerId}`;

async function tellManager(work: Work, manager: Stored<WorkResource>): Promise<void> {
  const { _id: id, enterprise, user_profile } = manager;
  await notify(work, {
    to: [user_profile.user_profile_id],
    enterprise,
    about: { page: 'WORK_EFFORT_LOGS', id, name: enterprise.short_name },
    type: 'REQUEST',
    text: WAITING,
    route: `${BASE}/list?default_view=LIST_VIEW`,
    once: keyOf(id),
  });
}

/**
 * A line manager has one notice while hours wait, of however many employees and days. New hours bring it up again, but
 * not more than once a day.
 */
export async function tellOfWaitingHours(work: Work, log: EffortLog, isNews = false): Promise<void> {
  const managerOf = await lineManagers(work, enterpriseIdOf(log), 'W-Effort Logs');
  const id = await managerOf(log);
  const manager = id && (await work.records.get(workResource, id));
  if (!manager) return;
  if (!isNews) {
    const line = ['supervisor', 'department_head'].map((role) => ({ path: `${role}.work_resource_id`, is: id }));
    const isLine = [log.supervisor, log.department_head].some((one) => one?.work_resource_id === id);
    const entity = { path: 'business_entity_name.lookup_id', is: log.business_entity_name?.lookup_id ?? 0 };
    const candidates = await work.records.find(effortLog, {
      all: [{ path: 'status.lookup_name', is: 'SUBMITTED' }, isLine ? { any: line } : entity],
    });
    for (const one of candidates) if ((await managerOf(one)) === id) return;
    await withdraw(work, { page: 'WORK_EFFORT_LOGS', id });
    return;
  }
  const recent = await work.records.first(notification, {
    all: [
      { path: 'once', is: keyOf(id) },
      { path: 'createdAt', from: new Date(work.now.getTime() - DAY).toISOString() },
    ],
  });
  if (!recent) await tellManager(work, manager);
}

const ASKED = ['work_resource', 'supervisor', 'department_head', 'business_entity_name'] as const;

/** Hours that wait for an answer are told to who is asked for it now, and no longer to who was. */
export async function followHours(written: OtherWritten): Promise<void> {
  const [change, { work }] = [await approverChange(written), written];
  if (!change) return;
  const { enterpriseId } = change;
  const there = inEnterprise(enterpriseId);
  const open = { all: [there, { path: 'status.lookup_name', is: 'SUBMITTED' }] };
  if (!(await work.records.first(effortLog, { all: [open, change.concerned()] }))) return;
  // Many hours have the same few people above them.
  const rows = await work.records.findValues<unknown[]>(effortLog, open, ASKED);
  const managerOf = await lineManagers(work, enterpriseId, 'W-Effort Logs');
  const managers = new Set<number | undefined>();
  for (const row of new Map(rows.map((one) => [JSON.stringify(one), one])).values())
    managers.add(
      await managerOf(Object.fromEntries(ASKED.map((name, i) => [name, row[i] ?? undefined])) as unknown as EffortLog),
    );
  const told = await work.records.find(notification, {
    all: [
      there,
      { path: 'object.object_type.page_name', is: 'WORK_EFFORT_LOGS' },
      { path: 'notification_type.lookup_name', is: 'REQUEST' },
    ],
  });
  const aware = new Set(told.map(({ object }) => Number(object.object_id)));
  for (const id of aware)
    if (!managers.has(id)) await withdraw(work, { page: 'WORK_EFFORT_LOGS', id, once: keyOf(id) });
  for (const id of managers) {
    const manager = id && !aware.has(id) && (await work.records.get(workResource, id));
    if (manager) await tellManager(work, manager);
  }
}

/** Approved hours need no step of the employee's, and there are many. */
export async function tellOfHours(work: Work, log: EffortLog): Promise<void> {
  const about = { page: 'WORK_EFFORT_LOGS', id: log._id } as const;
  if (isIn(log, 'REJECTED'))
    await tellOfAnswer(work, 'hoursREJECTED', {
      ...about,
      record: log,
      day: log.effort_log_date,
      name: log.work_project.work_project_name,
      route: `${BASE}/${log._id}/view`,
    });
  else await outdate(work, about.page, about.id);
  await tellOfWaitingHours(work, log);
}
