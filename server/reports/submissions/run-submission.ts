import { isPlainDay, moved } from '../../../domain/dates/utc-offset.ts';
import { parseQuery } from '../../../domain/reports/query/parse-query.ts';
import type { QueryCell } from '../../../domain/reports/query/report-query.ts';
import { reportDefinition } from '../../../domain/reports/report-definition.ts';
import { reportSubmission, type ReportSubmission } from '../../../domain/reports/report-submission.ts';
import { nextRun } from '../../../domain/reports/schedule.ts';
import { notAllowed, Refusal } from '../../engine/http/refusal.ts';
import { job } from '../../engine/jobs/job.ts';
import { findReadable } from '../../engine/records/read-records.ts';
import type { Stored } from '../../engine/records/records.ts';
import { inState } from '../../engine/records/transitions.ts';
import { streamWorkbook, type Cell } from '../../engine/reports/workbooks.ts';
import type { Server } from '../../engine/server.ts';
import type { Caller } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { checkedQuery, refusingFaults, type CheckedQuery } from '../query/check-query.ts';
import { queryRows } from '../query/run-query.ts';
import { reports } from './reports.ts';

type Outcome = Pick<ReportSubmission, 'recCount' | 'failure'>;

const POLL_SECONDS = 1;
/** A run that keeps bringing the server down is given up. */
const MOST_ATTEMPTS = 3;
const CHECK_MS = 250;

/** The run was cancelled, or the server is closing. */
class Stopped extends Error {}

export const dumpOf = ({ enterprise, _id }: ReportSubmission) => `reportdump/${enterprise.enterprise_id}/${_id}.xlsx`;

export const maySubmit = async ({ server, caller }: Work, enterpriseId: number): Promise<boolean> =>
  (await server.rights.can(caller, 'REPORTS', 'CREATE', enterpriseId)) ||
  server.rights.can(caller, 'REPORTS', 'GENERATE', enterpriseId);

/** A workbook knows no time zones: its moments are those of the submitter's clock. */
function cellWriter({ query, columns }: CheckedQuery, { utcOffset = 0 }: Caller) {
  const kinds = columns.map(({ spec }, i) => !query.columns[i]!.total && !query.columns[i]!.period && spec?.kind);
  return (cell: QueryCell, column: number): Cell => {
    if (typeof cell === 'boolean') return cell ? 'Yes' : 'No';
    const kind = kinds[column];
    const date = typeof cell === 'string' && (kind === 'date' || kind === 'datetime') ? new Date(cell) : undefined;
    if (!date || Number.isNaN(date.getTime())) return cell ?? undefined;
    return kind === 'date' && isPlainDay(date) ? date : moved(date, utcOffset);
  };
}

/** Throws once the run is no longer wanted. */
function watch({ records, server }: Work, { _id }: ReportSubmission) {
  let checked = 0;
  return async () => {
    if (server.isClosing) throw new Stopped();
    if (performance.now() - checked < CHECK_MS) return;
    checked = performance.now();
    if ((await records.get(reportSubmission, _id))?.status.lookup_name !== 'RUNNING') throw new Stopped();
  };
}

async function writeReport(run: ReportSubmission, work: Work): Promise<number> {
  const enterpriseId = run.enterprise.enterprise_id;
  if (!(await maySubmit(work, enterpriseId))) throw notAllowed();
  await findReadable(reports.collection, run.report.report_id, work);
  const values = Object.fromEntries(run.parameters.map((one) => [one.parameter_name, one.param_value]));
  // Its parameters were declared when the definition was saved.
  const query = await refusingFaults(async () => parseQuery(run.report_query, () => true));
  const checked = await checkedQuery(work, query, values);
  const between = watch(work, run);
  const rows = await queryRows(work, checked, { enterpriseId, language: run.run_as.language, between });
  const cellOf = cellWriter(checked, work.caller);
  await streamWorkbook(work.server.privateFiles.locate(dumpOf(run))!, run.report.report_name, {
    header: query.columns.map(({ heading }) => heading),
    rows,
    cellOf,
    between,
  });
  return rows.length;
}

function failureOf(error: unknown, server: Server): ReportSubmission['failure'] {
  if (!(error instanceof Refusal)) {
    server.log('report', error);
    return { reason: 'SERVER' };
  }
  const { statusCode, code, moreInfo, message } = error.body;
  if (statusCode === 413) return { reason: 'SIZE' };
  if ([401, 403, 404].includes(statusCode)) return { reason: 'RIGHTS' };
  return { reason: 'QUERY', detail: code === 'QUERY_FAULT' ? String(moreInfo) : message };
}

/** Marks the run as begun, unless it has been cancelled meanwhile. */
const begin = (server: Server, id: number, isActive: boolean) =>
  server.write(server.itself, async (work) => {
    const run = (await work.records.hold(reportSubmission, id))!;
    if (!['PENDING', 'RUNNING'].includes(run.status.lookup_name)) return undefined;
    // A schedule outlasts the days on which its submitter, or their enterprise, is inactive.
    const next = isActive ? undefined : nextRun(run, work.now);
    if (next) {
      await work.records.update(reportSubmission, id, {
        ...next,
        ...(await inState(work, reportSubmission, 'PENDING')),
      });
      return undefined;
    }
    return work.records.update(reportSubmission, id, {
      ...(await inState(work, reportSubmission, 'RUNNING')),
      attempts: (run.attempts ?? 0) + 1,
      submission_start_date: work.now.toISOString(),
    });
  });

const fileNameOf = ({ report, due_at }: ReportSubmission, utcOffset = 0) => {
  const moment = moved(new Date(due_at), utcOffset).toISOString().slice(0, 16).replace('T', ' ').replace(':', '');
  return `${report.report_name
    .replace(/[^\p{L}\p{M}\p{N}\p{Join_C}]+/gu, ' ')
    .trim()
    .slice(0, 60)} ${moment}.xlsx`;
};

/** Stores the outcome, and queues a schedule's next run with it. Says whether the file is wanted. */
const end = (server: Server, id: number, outcome: Outcome, utcOffset?: number) =>
  server.write(server.itself, async (work) => {
    const { records, now } = work;
    const run = (await records.hold(reportSubmission, id))!;
    if (run.status.lookup_name !== 'RUNNING') return false;
    const seconds = Math.ceil((now.getTime() - Date.parse(run.submission_start_date!)) / 1000);
    const file = { report_dump_path: `api/v1/reportdump/${id}`, report_dump_name: fileNameOf(run, utcOffset) };
    await records.update(reportSubmission, id, {
      ...(await inState(work, reportSubmission, outcome.failure ? 'FAILED' : 'COMPLETED')),
      ...outcome,
      ...(!outcome.failure && file),
      submission_end_date: now.toISOString(),
      run_time: new Date(seconds * 1000).toISOString().slice(11, 19),
    });
    if (outcome.failure) return false;
    await records.updateQuietly(reportDefinition, run.report.report_id, {
      last_submission_report_path: `${file.report_dump_path}/${file.report_dump_name}`,
    });
    const next = nextRun(run, now, utcOffset);
    const { _id, updatedAt, attempts, submission_start_date, ...schedule } = run;
    if (next)
      await records.insert(reportSubmission, {
        ...schedule,
        ...next,
        ...(await inState(work, reportSubmission, 'PENDING')),
      });
    return true;
  });

/** Runs a submission with the rights that its submitter has now. */
async function perform(server: Server, { _id: id, run_by, run_as }: Stored<ReportSubmission>): Promise<void> {
  const { sessions, database } = server;
  const caller = await sessions.actingAs(database, run_by.user_profile_id, run_as.enterprise_id, new Date());
  const run = await begin(server, id, !!caller);
  if (!run) return;
  let outcome: Outcome | undefined;
  try {
    if (!caller) throw notAllowed();
    outcome =
      run.attempts! > MOST_ATTEMPTS
        ? { failure: { reason: 'INTERRUPTED' } }
        : { recCount: await server.read(caller, (work) => writeReport(run, work)) };
  } catch (error) {
    if (!(error instanceof Stopped)) outcome = { failure: failureOf(error, server) };
  }
  if (!outcome || !(await end(server, id, outcome, caller?.utcOffset))) await server.privateFiles.remove(dumpOf(run));
}

// The job never overlaps itself, so a run that it finds running was cut off by a restart.
export default job('reports', POLL_SECONDS, async (server) => {
  const served: number[] = [];
  while (!server.isClosing) {
    const due = await server.read(server.itself, ({ records, now }) =>
      records.first(
        reportSubmission,
        {
          all: [
            { path: 'status.lookup_name', is: ['PENDING', 'RUNNING'] },
            { path: 'due_at', to: now.toISOString() },
            { not: { path: 'created_by._id', is: served } },
          ],
        },
        'due_at$1',
      ),
    );
    if (due) {
      // Whoever has submitted many waits for one of everybody else's before the next one.
      served.push(due.run_by.user_profile_id);
      await perform(server, due);
    } else if (served.length) served.length = 0;
    else return;
  }
});
