import { type EffortLog, effortLog } from '../../../../domain/work/projects/efforts/effort-log.ts';
import { isIn } from '../../../../domain/work/workforce/time-record.ts';
import type { Work } from '../../../engine/work.ts';
import { outdate, tellOfAnswer, tellOfRequest } from '../../workforce/answer-notices.ts';

const BASE = '/workresourcetransactions/workeffortlogs';

/** The manager hears once that an employee's hours wait, until none does any more. */
export async function tellOfWaitingHours(work: Work, log: EffortLog, isNews = false): Promise<void> {
  const about = { page: 'WORK_RESOURCES', id: log.work_resource.work_resource_id } as const;
  if (isNews)
    return tellOfRequest(work, 'hoursSUBMITTED', {
      ...about,
      record: log,
      day: log.effort_log_date,
      route: `${BASE}/list`,
    });
  const waiting = await work.records.first(effortLog, {
    all: [
      { path: 'work_resource.work_resource_id', is: about.id },
      { path: 'status.lookup_name', is: 'SUBMITTED' },
    ],
  });
  if (!waiting) await outdate(work, about.page, about.id);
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
