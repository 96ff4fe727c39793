import { pageEnum } from '../../../domain/constants/pages.ts';
import { hasDumpFor, report, reportSubmission, type Report } from '../../../domain/reports/report-submission.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { view } from '../../engine/records/view.ts';
import { whereCallerOversees } from '../../engine/records/where-caller.ts';
import type { Work } from '../../engine/work.ts';
import { reportDefinitions } from '../definitions/report-definitions.ts';
import { closedReports } from './closed-reports.ts';

/** People see their own runs; administrators who see the definitions those of everybody. */
export const visibleRuns = async (work: Work): Promise<Condition> => ({
  any: [
    { path: 'created_by._id', is: work.caller.profileId },
    await whereCallerOversees(work, 'REPORT_DEFINITIONS', 'VIEW'),
  ],
});

/** A run that is scheduled for later is not the latest one, unless it is the only one. */
async function latestRun({ _id, enterprise }: Report, work: Work) {
  const runs: Condition[] = [
    { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
    { path: 'report.report_id', is: _id },
    await visibleRuns(work),
  ];
  const isDue: Condition = { path: 'due_at', to: new Date(Date.now() + 1).toISOString() };
  return (
    (await work.records.first(reportSubmission, { all: [...runs, isDue] }, 'due_at$-1')) ??
    work.records.first(reportSubmission, { all: runs }, '_id$-1')
  );
}

export const reports = view(report, reportDefinitions, {
  where: {
    all: [{ not: { path: 'report_status.lookup_name', is: 'INACTIVE' } }, { path: 'report_query', contains: '{' }],
  },
  // Who knows a report's address still reads it, and what became of earlier runs.
  async visible({ work, query }) {
    const enterpriseId = Number(query?.['enterprise.enterprise_id'] ?? work.caller.enterprise.enterprise_id);
    const closed = query ? await closedReports(work, enterpriseId) : [];
    return closed.length ? { not: { path: '_id', is: closed } } : undefined;
  },
  follows: [reportSubmission],
  hidden: () => ['last_submission_report_path'],
  filters: {
    // Projects belong to the application of work.
    application: ({ value: name }) => ({
      path: 'report_group.lookup_name',
      is: name === pageEnum.PROJECTS_PLUGIN ? 'WORK' : name,
    }),
  },
  async present({ records, work }) {
    for (const record of records) {
      const run = await latestRun(record, work);
      const { schedule_start_date, schedule_end_date, periodicity_count, increment_date_param, due_at } = run ?? {};
      const submittedAt = run?.createdAt;
      Object.assign(record, {
        status: run?.status ?? '',
        submittedAt,
        start_date: run?.submission_start_date,
        end_date: run?.submission_end_date,
        run_time: run?.run_time,
        recCount: run?.recCount,
        run_by: run?.run_by,
        ...(run &&
          hasDumpFor(run, work.caller.profileId) && {
            report_dump_path: run.report_dump_path,
            report_dump_name: run.report_dump_name,
          }),
        submissionData: {
          submittedAt,
          schedule_start_date,
          schedule_end_date,
          periodicity_count,
          increment_date_param,
          due_at,
        },
      } satisfies Partial<Report>);
    }
  },
});

export default reports;
