import { sumOf } from '../../../domain/records/amounts.ts';
import type { AppraisalSummaries, WorkAppraisal } from '../../../domain/work/appraisals/appraisal.ts';
import { effortLog, type EffortLogDetail } from '../../../domain/work/projects/efforts/effort-log.ts';
import { workAbsence } from '../../../domain/work/workforce/absences/work-absence.ts';
import { dayOf, midnightOf } from '../../../domain/work/workforce/time-record.ts';
import { lookupNames } from '../../engine/records/lookup-names.ts';
import type { Work } from '../../engine/work.ts';

const WEEKEND = [
  ['Saturday', 6],
  ['Sunday', 0],
] as const;

function effortLineOf(details: readonly EffortLogDetail[]) {
  const { work_task: task, work_ticket: ticket } = details[0]!;
  const [bh, nbh] = [sumOf(details.map((one) => one.hours_b)), sumOf(details.map((one) => one.hours_nb))];
  const number = task?.work_task_number ?? ticket!.work_ticket_number;
  return { number, name: task?.work_task_name ?? ticket!.work_ticket_name, bh, nbh, th: sumOf([bh, nbh]) };
}

/** The submitted and approved hours, the approved absences that touch the period, and its weekend days. */
export async function summariesOf(work: Work, appraisal: WorkAppraisal): Promise<AppraisalSummaries> {
  const { work_resource, coverage_start_date: start, coverage_end_date: end, coverage_days } = appraisal;
  const [from, to] = [dayOf(start), dayOf(midnightOf(end, 1))];
  const own = { path: 'work_resource.work_resource_id', is: work_resource.work_resource_id };
  const logs = await work.records.find(effortLog, {
    all: [own, { path: 'status.lookup_name', is: ['SUBMITTED', 'APPROVED'] }, { path: 'effort_log_date', from, to }],
  });
  const absences = await work.records.find(workAbsence, {
    all: [own, { path: 'status.lookup_name', is: 'APPROVED' }, { path: 'from_date', to }, { path: 'to_date', from }],
  });
  const byItem = Map.groupBy(
    logs.flatMap((log) => log.effort_log_details),
    (line) => line.work_task?.work_task_id ?? line.work_ticket?.work_ticket_id,
  );
  const types = absences.map(({ absence_type }) => absence_type);
  const nameOf = await lookupNames(types, appraisal.enterprise, 'en', work);
  const firstWeekday = new Date(from).getUTCDay();
  return {
    effort_log_details: [...byItem.values()].map(effortLineOf).toSorted((a, b) => b.th - a.th),
    absence_log_details: [...Map.groupBy(types, (type) => type.lookup_id).values()].map((ofType) => ({
      absence_type: ofType[0]!,
      absence_type_display_value: nameOf(ofType[0]!),
      absence_count: ofType.length,
    })),
    weekend_details: WEEKEND.map(([name, weekday]) => ({
      weekend_type_display_value: name,
      weekend_count: Math.floor((coverage_days + 6 - ((weekday - firstWeekday + 7) % 7)) / 7),
    })),
  };
}
