import { isDeepStrictEqual } from 'node:util';
import { dayTotalsOf, type EffortLog, effortLog } from '../../../../domain/work/projects/efforts/effort-log.ts';
import { dayOf, isIn, midnightOf } from '../../../../domain/work/workforce/time-record.ts';
import type { Work } from '../../../engine/work.ts';
import type { Booking } from '../booked-hours.ts';

export const logsOfDay = (work: Work, resourceId: number, day: string): Promise<EffortLog[]> =>
  work.records.find(effortLog, {
    all: [
      { path: 'work_resource.work_resource_id', is: resourceId },
      { path: 'effort_log_date', from: dayOf(day), to: dayOf(midnightOf(day, 1)) },
    ],
  });

/** Gives the logs that a day has now its totals. */
export async function keepDayTotals(work: Work, logs: readonly EffortLog[]): Promise<void> {
  const effort_log_status = dayTotalsOf(logs.flatMap((log) => log.effort_log_details));
  for (const { _id, effort_log_status: stored } of logs)
    if (!isDeepStrictEqual(stored, effort_log_status))
      await work.records.recount(effortLog, _id, { effort_log_status });
}

/** What counts towards the totals of tasks, tickets and projects: neither drafts nor rejected hours. */
export const bookingsOf = (logs: readonly Pick<EffortLog, 'status' | 'effort_log_date' | 'effort_log_details'>[]) =>
  logs
    .filter((log) => isIn(log, 'SUBMITTED', 'APPROVED'))
    .flatMap(({ effort_log_date, effort_log_details }) =>
      effort_log_details.map(({ work_task, work_ticket, hours_b, hours_nb }): Booking => ({
        kind: work_task ? 'task' : 'ticket',
        id: work_task?.work_task_id ?? work_ticket!.work_ticket_id,
        billable: hours_b,
        nonBillable: hours_nb,
        day: effort_log_date,
      })),
    );
