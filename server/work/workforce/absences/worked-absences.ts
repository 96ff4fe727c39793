import { sumOf } from '../../../../domain/records/amounts.ts';
import { type EffortLog, effortLog } from '../../../../domain/work/projects/efforts/effort-log.ts';
import { type WorkAbsence, workAbsence } from '../../../../domain/work/workforce/absences/work-absence.ts';
import { dayOf, midnightOf } from '../../../../domain/work/workforce/time-record.ts';
import type { Work } from '../../../engine/work.ts';
import { concernsCaller } from '../standing.ts';

const counted = { path: 'status.lookup_name', is: ['SUBMITTED', 'APPROVED'] };

const seenEffort = concernsCaller('W-Effort Logs');
const seenAbsences = concernsCaller('W-Absence');

/** The effort logged for an absence's days, which its approver should know of, as far as they may see it. */
export async function effortDuring(work: Work, absence: WorkAbsence): Promise<WorkAbsence['logged']> {
  const logs = await work.records.find(effortLog, {
    all: [
      (await seenEffort({ work, picking: false })) ?? { all: [] },
      counted,
      { path: 'work_resource.work_resource_id', is: absence.work_resource.work_resource_id },
      { path: 'effort_log_date', from: dayOf(absence.from_date), to: dayOf(midnightOf(absence.to_date, 1)) },
    ],
  });
  return [...Map.groupBy(logs, (log) => midnightOf(log.effort_log_date))]
    .map(([day, some]) => ({ day, hours: sumOf(some.map((log) => log.project_hours_tot)) }))
    .toSorted((a, b) => a.day.localeCompare(b.day));
}

/** The type of the absence on an effort log's day. A project's leader may answer the log, yet not see who is ill. */
export async function absenceOn(work: Work, log: EffortLog): Promise<EffortLog['absent']> {
  const absence = await work.records.first(workAbsence, {
    all: [
      (await seenAbsences({ work, picking: false })) ?? { all: [] },
      counted,
      { path: 'work_resource.work_resource_id', is: log.work_resource.work_resource_id },
      { path: 'from_date', to: dayOf(midnightOf(log.effort_log_date, 1)) },
      { path: 'to_date', from: dayOf(log.effort_log_date) },
    ],
  });
  return absence?.absence_type;
}
