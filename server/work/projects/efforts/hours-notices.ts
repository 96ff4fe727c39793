import { type EffortLog, effortLog } from '../../../../domain/work/projects/efforts/effort-log.ts';
import { notification } from '../../../../domain/notifications/notification.ts';
import { workResource } from '../../../../domain/work/workforce/work-resource.ts';
import { isIn } from '../../../../domain/work/workforce/time-record.ts';
import { enterpriseIdOf } from '../../../engine/records/records.ts';
import type { Work } from '../../../engine/work.ts';
import { notify, withdraw } from '../../../notifications/index.ts';
import { lineManagers, outdate, tellOfAnswer } from '../../workforce/answer-notices.ts';

const DAY = 86_400_000;
const BASE = '/workresourcetransactions/workeffortlogs';

const WAITING = {
  en: 'Hours of your employees await your answer',
  hd: 'आपके कर्मचारियों के घंटे आपके उत्तर की प्रतीक्षा में हैं',
  sp: 'Hay horas de tus empleados que esperan tu respuesta',
  te: 'మీ ఉద్యోగుల గంటలు మీ సమాధానం కోసం వేచి ఉన్నాయి',
};

/**
 * A line manager has one notice while hours wait, of however many employees and days. New hours bring it up again, but
 * not more than once a day.
 */
export async function tellOfWaitingHours(work: Work, log: EffortLog, isNews = false): Promise<void> {
  const managerOf = await lineManagers(work, enterpriseIdOf(log), 'W-Effort Logs');
  const id = await managerOf(log);
  const manager = id && (await work.records.get(workResource, id));
  if (!manager) return;
  const about = { page: 'WORK_EFFORT_LOGS', id: manager._id } as const;
  if (!isNews) {
    const line = ['supervisor', 'department_head'].map((role) => ({ path: `${role}.work_resource_id`, is: id }));
    const isLine = [log.supervisor, log.department_head].some((one) => one?.work_resource_id === id);
    const entity = { path: 'business_entity_name.lookup_id', is: log.business_entity_name?.lookup_id ?? 0 };
    const candidates = await work.records.find(effortLog, {
      all: [{ path: 'status.lookup_name', is: 'SUBMITTED' }, isLine ? { any: line } : entity],
    });
    for (const one of candidates) if ((await managerOf(one)) === id) return;
    await withdraw(work, about);
    return;
  }
  const to = manager.user_profile.user_profile_id;
  const once = `hours:${manager._id}`;
  const recent = await work.records.first(notification, {
    all: [
      { path: 'once', is: once },
      { path: 'createdAt', from: new Date(work.now.getTime() - DAY).toISOString() },
    ],
  });
  if (recent) return;
  await notify(work, {
    to: [to],
    enterprise: log.enterprise,
    about: { ...about, name: log.enterprise.short_name },
    type: 'REQUEST',
    text: WAITING,
    route: `${BASE}/list`,
    once,
  });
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
