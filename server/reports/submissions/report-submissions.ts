import { DEFAULT_LANGUAGE } from '../../../domain/admin/config/languages.ts';
import { jsonPartOf } from '../../../domain/reports/query/parse-query.ts';
import type { ReportDefinition } from '../../../domain/reports/report-definition.ts';
import { hasDumpFor, reportSubmission, type ReportSubmission } from '../../../domain/reports/report-submission.ts';
import { notFound, notValid, Refusal } from '../../engine/http/refusal.ts';
import { FileReply, route } from '../../engine/http/route.ts';
import { collection, type Draft } from '../../engine/records/collection.ts';
import { findReadable } from '../../engine/records/read-records.ts';
import { WORKBOOK } from '../../engine/reports/workbooks.ts';
import type { Work } from '../../engine/work.ts';
import { reports, visibleRuns } from './reports.ts';
import { dumpOf, maySubmit } from './run-submission.ts';
import { submittedParameters } from './submitted-parameters.ts';

/** Of one person; the queue serves everybody in turn. */
const MOST_WAITING = 50;

async function refuseTooMany({ records, caller }: Work): Promise<void> {
  const { total } = await records.count(reportSubmission, {
    all: [
      { path: 'status.lookup_name', is: 'PENDING' },
      { path: 'created_by._id', is: caller.profileId },
    ],
  });
  if (total >= MOST_WAITING) throw new Refusal(409, 'Too many runs are waiting', { code: 'TOO_MANY_RUNS' });
}

const submissions = collection(reportSubmission, {
  access: {
    create: ({ work, enterpriseId }) => maySubmit(work, enterpriseId),
    change: 'nobody',
    remove: 'nobody',
    fields: [
      'report_id',
      'parameters',
      'language',
      'scheduled',
      'periodicity_count',
      'periodicity_type',
      'interval_application',
      'schedule_start_date',
      'schedule_end_date',
      'increment_date_param',
    ],
  },
  sortAs: { run_by: 'run_by.f_name' },
  visible: ({ work }) => visibleRuns(work),
  async beforeWrite({ draft, work }) {
    const { caller } = work;
    const definition = (await findReadable(reports.collection, draft.report_id!, work)) as ReportDefinition;
    if (definition.enterprise.enterprise_id !== draft.enterprise!.enterprise_id) throw notFound();
    if (draft.scheduled && !definition.schedulable_flag) throw notValid('scheduled');
    const now = work.now.toISOString();
    await refuseTooMany(work);
    const { user_profile_id, f_name, l_name } = caller.person;
    const language = /^[a-z-]{2,8}$/i.test(String(draft.language)) ? draft.language! : DEFAULT_LANGUAGE;
    const start = draft.scheduled && draft.schedule_start_date;
    Object.assign(draft, {
      report: { report_id: definition._id, report_name: definition.report_name },
      report_group: definition.report_group,
      report_query: jsonPartOf(definition.report_query!).trim(),
      parameters: submittedParameters(definition, draft.parameters ?? []),
      run_by: { user_profile_id, f_name, l_name },
      run_as: { enterprise_id: caller.enterprise.enterprise_id, language },
      due_at: start && start > now ? start : now,
    } satisfies Draft<ReportSubmission>);
  },
});

export default [
  submissions,
  route('GET', 'api/v1/reportdump/:id/:name', {
    async handle(work, { params }) {
      const id = Number(params['id']);
      if (!Number.isSafeInteger(id)) throw notFound();
      const run = (await findReadable(submissions, id, work)) as ReportSubmission;
      const isReady = hasDumpFor(run, work.caller.profileId) && run.report_dump_name === params['name'];
      const file = isReady && (await work.server.privateFiles.stream(dumpOf(run)));
      if (!file) throw notFound();
      return new FileReply(file, WORKBOOK, run.report_dump_name);
    },
  }),
];
