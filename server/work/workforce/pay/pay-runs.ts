import { dayIn, isPlainDay } from '../../../../domain/dates/utc-offset.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import type { ApprovalSettings } from '../../../../domain/work/workforce/approval-settings.ts';
import { DATE_ORDER, dayOf } from '../../../../domain/work/workforce/dated-lines.ts';
import {
  approvalBy,
  approverRole,
  approversInTurn,
  CLOSED,
  mayView,
  RUN_FAULTS,
  RUN_STATUSES,
  type ApprovalChain,
  type PayRun,
  type RunAccess,
  type RunRow,
} from '../../../../domain/work/workforce/pay/pay-run.ts';
import { badRequest, notAllowed, ruleBroken } from '../../../engine/http/refusal.ts';
import {
  collection,
  type ActionRequest,
  type CollectionOptions,
  type Draft,
} from '../../../engine/records/collection.ts';
import type { Condition } from '../../../engine/records/conditions.ts';
import { isLookup, lookupNames } from '../../../engine/records/lookup-names.ts';
import { keepReport } from '../../../engine/reports/kept-reports.ts';
import { writeWorkbook, type Cell } from '../../../engine/reports/workbooks.ts';
import { isPlatform } from '../../../engine/session/caller.ts';
import type { Work } from '../../../engine/work.ts';
import { approvalSettingsOf } from '../approval-settings.ts';
import {
  codeAmong,
  codesOf,
  computedFields,
  entityOf,
  rowsOf,
  withEntered,
  withStatus,
  type RunSource,
} from './run-records.ts';

const LONGEST_PERIOD = 366;
const LONGEST_COMMENT = 500;
const DAY = 86_400_000;

/** The enterprises whose approval settings don't withhold the chain's records from the caller. */
export async function viewable(chain: ApprovalChain, work: Work): Promise<number[]> {
  const open: number[] = [];
  for (const id of work.caller.enterprises)
    if (mayView(chain, await approvalSettingsOf(work, id), work.caller.profileId)) open.push(id);
  return open;
}

/** A period consists of whole days: a moment stands for the day that it is in the caller's time zone. */
function asWholeDays(draft: Partial<PayRun>, { caller }: Work): void {
  for (const field of ['start_date', 'end_date'] as const) {
    const date = draft[field] && new Date(draft[field]);
    if (date && !isPlainDay(date)) draft[field] = new Date(dayIn(date, caller.utcOffset)).toISOString();
  }
}

function checkPeriod({ start_date, end_date }: Pick<PayRun, 'start_date' | 'end_date'>): void {
  const days = (Date.parse(dayOf(end_date)) - Date.parse(dayOf(start_date))) / DAY + 1;
  if (days < 1) throw badRequest(DATE_ORDER);
  if (days > LONGEST_PERIOD) throw ruleBroken(RUN_FAULTS.PERIOD_TOO_LONG, 'The period is too long', LONGEST_PERIOD);
}

function named<Run>({ record }: ActionRequest<Run>): Run {
  if (!record) throw badRequest('Which record?');
  return record;
}

const outOfTurn = () => ruleBroken(RUN_FAULTS.OUT_OF_TURN, 'It is not your turn to approve');

/** The collection of attendances or of payrolls. */
export function payRuns<Run extends PayRun, Row extends RunRow>(
  source: RunSource<Run, Row>,
  { reads, unsearchable = [] }: Pick<CollectionOptions<Run>, 'reads' | 'unsearchable'> = {},
) {
  const { core, chain } = source;
  const bulky = [source.rows, ...unsearchable];

  function accessTo(run: Run, settings: ApprovalSettings, { caller }: Work): RunAccess {
    const entityId = entityOf(source, run).lookup_id;
    const role = approverRole(chain, settings, caller.profileId, entityId);
    const history = run.statuses.map(({ status }) => status.lookup_name);
    const next_status = approvalBy(chain, settings, history, { role, isPlatform: isPlatform(caller) });
    const next_approvers = approversInTurn(chain, settings, history, entityId);
    return { approveAccess: !!next_status, approver_role: role, next_status, next_approvers };
  }
  const nextStatus = async (run: Run, work: Work) =>
    accessTo(run, await approvalSettingsOf(work, run.enterprise.enterprise_id), work).next_status;
  const statusNamed = async (name: string, { enterprise }: Pick<PayRun, 'enterprise'>, work: Work) =>
    (await codesOf(work, RUN_STATUSES, enterprise.enterprise_id)).find((code) => code.lookup_name === name) ?? {
      lookup_id: 0,
      lookup_name: name,
    };

  /** The stored history stays; the one entry that is not part of it yet is added, in the caller's name. */
  async function addedStatus(sent: readonly unknown[], run: Run, work: Work) {
    const [entry, ...more] = sent.filter((one) => !run.statuses.some(({ sno }) => sno === valueAt(one, 'sno')));
    if (more.length) throw badRequest('Only one status can be added at a time');
    if (!entry) return { statuses: run.statuses };
    const { enterprise_id } = run.enterprise;
    const [chosen, current] = [valueAt(entry, 'status'), run.statuses.at(-1)!.status];
    const status = chosen ? codeAmong(await codesOf(work, RUN_STATUSES, enterprise_id), chosen, 'status') : current;
    const name = status.lookup_name;
    if (name !== current.lookup_name && chain.steps.some((step) => step.status === name)) {
      if (!(await work.server.rights.can(work.caller, core.page!, 'APPROVE', enterprise_id))) throw notAllowed();
      if (name !== (await nextStatus(run, work))) throw outOfTurn();
    }
    const comment = String(valueAt(entry, 'comment') ?? '').slice(0, LONGEST_COMMENT);
    return withStatus(run.statuses, status, work.caller.person, work.now, comment);
  }

  async function create(draft: Draft<Run>, work: Work): Promise<void> {
    const run = { ...draft, [source.rows]: [] } as Run;
    checkPeriod(run);
    const created = withStatus([], await statusNamed('CREATED', run, work), work.caller.person, work.now);
    Object.assign(draft, await computedFields(source, run, work), created);
  }

  async function change(draft: Draft<Run>, before: Run, work: Work): Promise<void> {
    delete draft[source.entity];
    Object.assign(draft, { [source.rows]: await withEntered(source, before, rowsOf(source, draft), work) });
    Object.assign(draft, await addedStatus(draft.statuses ?? [], before, work));
    const run = { ...before, ...draft };
    checkPeriod(run);
    if (run.start_date !== before.start_date || run.end_date !== before.end_date)
      Object.assign(draft, await computedFields(source, run, work));
  }

  async function afterStatus(run: Run, work: Work): Promise<void> {
    if (run.status === CLOSED) await source.closed?.(run, work);
  }

  async function workbookOf(run: Run, work: Work): Promise<Buffer> {
    const values = rowsOf(source, run).map((row) => Object.keys(source.headings).map((path) => valueAt(row, path)));
    const nameOf = await lookupNames(values.flat(), run.enterprise, 'en', work);
    const isDate = Object.keys(source.headings).map((path) => path.endsWith('_date'));
    const cell = (value: unknown, column: number) =>
      (isLookup(value) ? nameOf(value) : value && isDate[column] ? new Date(String(value)) : value) as Cell;
    const sheet = { header: Object.values(source.headings), rows: values.map((row) => row.map(cell)) };
    return writeWorkbook(String(valueAt(run, core.display)), sheet);
  }

  return collection(core, {
    access: { remove: 'nobody' },
    unsearchable: bulky,
    sort: 'start_date$-1',
    reads,
    visible: async ({ work }): Promise<Condition | undefined> =>
      isPlatform(work.caller) ? undefined : { path: 'enterprise.enterprise_id', is: await viewable(chain, work) },
    beforeWrite({ draft, work, before }) {
      asWholeDays(draft, work);
      return before ? change(draft, before, work) : create(draft, work);
    },
    afterWrite: ({ record: run, work, before }) => (before?.status === CLOSED ? undefined : afterStatus(run, work)),
    async present({ records: runs, work, request }) {
      for (const [id, some] of Map.groupBy(runs, ({ enterprise }) => enterprise.enterprise_id)) {
        const settings = await approvalSettingsOf(work, id);
        for (const run of some) Object.assign(run, accessTo(run, settings, work));
      }
      if (request) for (const run of runs) for (const field of bulky) delete run[field];
    },
    actions: {
      /** `status` and `sno` are what the caller expects to write: a second click or a stale page approves nothing. */
      approve: {
        right: 'APPROVE',
        async run(work, request) {
          const [run, { body }] = [named(request), request];
          const name = await nextStatus(run, work);
          const { status = name, sno = run.statuses.length + 1 } = body;
          if (!name || status !== name || sno !== run.statuses.length + 1) throw outOfTurn();
          const approved = withStatus(run.statuses, await statusNamed(name, run, work), work.caller.person, work.now);
          const stored = await work.records.update(core, run._id, approved as Partial<Run>);
          await afterStatus(stored, work);
          return stored;
        },
      },
      refresh: {
        right: 'EDIT',
        async run(work, request) {
          const run = named(request);
          return work.records.update(core, run._id, await computedFields(source, run, work));
        },
      },
      reportdump: {
        right: 'DOWNLOAD',
        async run(work, request) {
          const run = named(request);
          const name = `${core.path}-${dayOf(run.start_date)}-${run._id}.xlsx`;
          return { filePath: (await keepReport(work, name, await workbookOf(run, work))).fileName };
        },
      },
    },
  });
}
