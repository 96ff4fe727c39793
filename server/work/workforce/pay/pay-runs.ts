/*
 * Builds the collection for runs of attendances or payrolls, with their rules of approval. A
 * source supplies what differs between the two: the core, the approval chain, the rows and the
 * optional hooks. Writes pass through create or change, which refuse clashing periods, compute
 * figures and extend the status history; approvers are told afterwards. Approval comes in by the
 * approve action or by a status added in an ordinary change, and both go through checkApproval.
 * Access fields are not taken from storage but worked out from the history and the approval
 * settings at reading time.
 */
import { DEFAULT_LANGUAGE } from '../../../../domain/admin/config/languages.ts';
import { number, text } from '../../../../domain/records/fields.ts';
import { dayIn, isPlainDay } from '../../../../domain/dates/utc-offset.ts';
import { valueAt } from '../../../../domain/records/paths.ts';
import { isUnchanged } from '../../../../domain/records/rules.ts';
import type { ApprovalSettings } from '../../../../domain/work/workforce/approval-settings.ts';
import { dayOf } from '../../../../domain/work/workforce/dated-lines.ts';
import {
  approversInTurn,
  CLOSED,
  mayView,
  OUT_OF_TURN,
  RUN_STATUSES,
  turnOf,
  withStatus,
  countedStatuses,
  isForOthersFirst,
  CREATED,
  type ApprovalChain,
  type PayRun,
  type RunAccess,
  type RunRow,
} from '../../../../domain/work/workforce/pay/pay-run.ts';
import { languageOfCaller } from '../../../admin/users/people-preferences.ts';
import { badRequest, given, notAllowed, Refusal, ruleBroken, tooLong } from '../../../engine/http/refusal.ts';
import { collection, type CollectionOptions, type Draft, action } from '../../../engine/records/collection.ts';
import type { Condition } from '../../../engine/records/conditions.ts';
import type { OtherWritten } from '../../../engine/records/hooks.ts';
import { isLookup, lookupNames } from '../../../engine/records/lookup-names.ts';
import { keepReport } from '../../../engine/reports/kept-reports.ts';
import { headingsIn } from '../../../engine/reports/headings.ts';
import { writeWorkbook, type Cell } from '../../../engine/reports/workbooks.ts';
import { isPlatform } from '../../../engine/session/caller.ts';
import type { Work } from '../../../engine/work.ts';
import { approvalSettingsNow, approvalSettingsOf } from '../approval-settings.ts';
import { approverChange } from '../approver-changes.ts';
import { inEnterprise } from '../standing.ts';
import { tellApprovers } from './run-notices.ts';
import {
  codeAmong,
  codesOf,
  computedFields,
  entityOf,
  periodOf,
  rowsOf,
  sharingDays,
  withCodes,
  withEntered,
  type RunSource,
  runNameIn,
} from './run-records.ts';

const LONGEST_COMMENT = 500;
const MOST_NAMES = 10;

/** The enterprises whose approval settings don't withhold the chain's records from the caller. */
export async function viewable(chain: ApprovalChain, work: Work): Promise<number[]> {
  const open: number[] = [];
  // Settings belong to an enterprise, so one caller may see the runs of one enterprise and not
  // those of another.
  for (const id of work.caller.enterprises)
    if (mayView(chain, await approvalSettingsOf(work, id), work.caller.profileId)) open.push(id);
  return open;
}

/** A period consists of whole days: a moment stands for the day that it is in the caller's time zone. */
function asWholeDays(draft: Partial<PayRun>, { caller }: Work): void {
  for (const field of ['start_date', 'end_date'] as const) {
    const date = draft[field] && new Date(draft[field]);
    // For a caller 5:30 ahead of UTC, 18:30 UTC on 30 April becomes 1 May. Plain days are left
    // alone, because converting them would move them to the day before for callers behind UTC.
    if (date && !isPlainDay(date)) draft[field] = new Date(dayIn(date, caller.utcOffset)).toISOString();
  }
}

const outOfTurn = () => ruleBroken(OUT_OF_TURN, 'It is not your turn to approve');

/** The collection of attendances or of payrolls. */
export function payRuns<Run extends PayRun, Row extends RunRow>(
  source: RunSource<Run, Row>,
  { reads, unsearchable = [] }: Pick<CollectionOptions<Run>, 'reads' | 'unsearchable'> = {},
) {
  const { core, chain } = source;
  // These fields are kept out of the search and are removed from answers to requests in present.
  const bulky = [source.rows, ...unsearchable];

  // Works out what the caller may do with a run now. The turn is found from the counted statuses,
  // the settings and the run's entity; a next_status in it means that the caller can take that
  // step.
  function accessTo(run: Run, settings: ApprovalSettings, { caller }: Work): RunAccess {
    const entityId = entityOf(source, run).lookup_id;
    const history = countedStatuses(run);
    const asked = { me: caller.profileId, entityId, isPlatform: isPlatform(caller) };
    const turn = turnOf(chain, settings, history, asked);
    const next_approvers = approversInTurn(chain, settings, history, entityId);
    return { approveAccess: !!turn.next_status, ...turn, next_approvers };
  }
  const nextStatus = async (run: Run, work: Work) =>
    accessTo(run, await approvalSettingsNow(work, run.enterprise.enterprise_id), work).next_status;
  // If the enterprise has no code of that name, the name is stored with id 0, so the status can
  // still be compared by name.
  const statusNamed = async (name: string, { enterprise }: Pick<PayRun, 'enterprise'>, work: Work) =>
    (await codesOf(work, RUN_STATUSES, enterprise.enterprise_id)).find((code) => code.lookup_name === name) ?? {
      lookup_id: 0,
      lookup_name: name,
    };

  const isOpen = ({ status }: PayRun) => status !== CLOSED;

  /** Refuses a run when another one of its business entity stands in the way on some of its days, and names that. */
  async function refuseRival(run: Run, work: Work, isRival = source.paysOnce ? () => true : isOpen): Promise<void> {
    // The name of the lock joins collection and enterprise, so other enterprises don't wait.
    // Postgres frees it at the end of the transaction, which keeps it held from this search until
    // the write is committed.
    const period = periodOf(source, run);
    // Two that are made at once would not see each other.
    await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`${core.path} of ${period.enterpriseId}`]);
    const found = await work.records.find(core, sharingDays(source, period));
    // A stored run turns up in its own search and has to be passed over. Where days are paid once,
    // any other run is a rival by default, otherwise just an open one.
    const rival = found.find((other) => other._id !== run._id && isRival(other));
    if (!rival) return;
    const name = await runNameIn(await languageOfCaller(work), source, rival, work);
    const text = `WORK_PAY_RUNS.${source.paysOnce ? 'PAID_ALREADY' : 'OPEN_ALREADY'}`;
    throw new Refusal(409, `Some of these days are in ${name} already`, {
      text,
      values: { name },
      field: 'start_date',
    });
  }

  /** Hours, absences and pay may have changed since the run was made. Nobody approves what is no longer right. */
  async function refuseOutdated(run: Run, work: Work): Promise<void> {
    // Matching goes by person and not by position, since people may have joined or left the rows
    // in the meantime.
    const byPerson = (rows: readonly Row[]) => new Map(rows.map((row) => [row.work_resource.work_resource_id, row]));
    const known = byPerson(rowsOf(source, run));
    // Computed for comparison and not stored; the refresh action is what stores new figures.
    const now = byPerson(rowsOf(source, await computedFields(source, run, work)));
    // The union covers people who are on one side only: their other side is compared as undefined.
    // Just the fields listed in source.approved count, so a difference elsewhere doesn't hold up
    // an approval.
    const changed = [...new Map([...known, ...now])]
      .filter(([id]) => source.approved.some((name) => !isUnchanged(known.get(id)?.[name], now.get(id)?.[name])))
      .map(([, { work_resource }]) => work_resource.work_resource_name);
    if (!changed.length) return;
    // With 12 changed people the message has ten names and an ellipsis.
    const names = [...changed.slice(0, MOST_NAMES), ...(changed.length > MOST_NAMES ? ['…'] : [])].join(', ');
    throw new Refusal(409, `The figures of ${names} have changed`, {
      text: 'WORK_PAY_RUNS.OUTDATED',
      values: { names },
    });
  }

  /** Whatever the way to approve, it is for figures that hold and days that are not paid yet. */
  async function checkApproval(run: Run, work: Work): Promise<void> {
    await source.checkApproval?.(run, work);
    await refuseOutdated(run, work);
    // The test passed here replaces the default one: at approval just a closed run on the same
    // days stands in the way, though creating a run is refused for open ones too.
    if (source.paysOnce) await refuseRival(run, work, (other) => !isOpen(other));
  }

  /** The stored history stays; the one entry that is not part of it yet is added, in the caller's name. */
  async function addedStatus(sent: readonly unknown[], run: Run, next: object, work: Work) {
    // Entries are matched by sno. With 1 and 2 stored and 1, 2 and 3 sent, only 3 is new; altered
    // text under 1 or 2 is ignored, and entries left out are not lost.
    const [entry, ...more] = sent.filter((one) => !run.statuses.some(({ sno }) => sno === valueAt(one, 'sno')));
    if (more.length) throw badRequest('Only one status can be added at a time');
    if (!entry) return { statuses: run.statuses };
    const { enterprise_id } = run.enterprise;
    // The history must have at least one entry, which create sees to. An entry without a status is
    // a mere comment and repeats the current status.
    const [chosen, current] = [valueAt(entry, 'status'), run.statuses.at(-1)!.status];
    const status = chosen ? codeAmong(await codesOf(work, RUN_STATUSES, enterprise_id), chosen, 'status') : current;
    const name = status.lookup_name;
    // A comment under the current status needs no turn, so the approval checks apply only when the
    // status moves to a step of the chain.
    if (name !== current.lookup_name && chain.steps.some((step) => step.status === name)) {
      // This path is an ordinary change, so having the right to edit is not enough to approve.
      if (!(await work.server.rights.can(work.caller, core.page!, 'APPROVE', enterprise_id))) throw notAllowed();
      if (name !== (await nextStatus(run, work))) throw outOfTurn();
      // Approving and altering the run in one write would approve something that the earlier
      // approvers haven't seen.
      if (isForOthersFirst(core, run, next))
        throw new Refusal(409, 'These changes take the run back to its first approver', {
          text: 'WORK_PAY_RUNS.GOES_BACK',
          field: 'status',
        });
      await checkApproval(run, work);
    }
    // Trimmed first, so surrounding spaces don't count towards the 500 characters.
    const comment = String(valueAt(entry, 'comment') ?? '').trim();
    if (comment.length > LONGEST_COMMENT) throw tooLong(LONGEST_COMMENT, 'comment');
    return withStatus(run.statuses, status, work.caller.person, work.now, { comment });
  }

  async function create(draft: Draft<Run>, work: Work): Promise<void> {
    // Rows sent with a new run are dropped; computedFields supplies them.
    const run = { ...draft, [source.rows]: [] } as Run;
    await refuseRival(run, work);
    const created = withStatus([], await statusNamed(CREATED, run, work), work.caller.person, work.now);
    // The created status is assigned last and replaces any status or history that the draft
    // brought along.
    Object.assign(draft, await computedFields(source, run, work), created);
  }

  // Rows come before the status, because the status check compares the stored run with the
  // complete changed one. Figures are computed again only for a new period, as a last step.
  async function change(draft: Draft<Run>, before: Run, work: Work): Promise<void> {
    // A run stays with its business entity: a different one in the draft is dropped without an
    // error.
    delete draft[source.entity];
    if (source.rows in draft)
      Object.assign(draft, { [source.rows]: await withCodes(source, before, rowsOf(source, draft), work) });
    // A draft without statuses gets the stored history back.
    Object.assign(draft, await addedStatus(draft.statuses ?? [], before, { ...before, ...draft }, work));
    const run = { ...before, ...draft };
    if (run.start_date === before.start_date && run.end_date === before.end_date) return;
    await refuseRival(run, work);
    // Works from the merged run, so the new period is the one computed.
    Object.assign(draft, await computedFields(source, run, work));
  }

  async function afterStatus(run: Run, work: Work): Promise<void> {
    await tellApprovers(source, run, work);
    // The source's closed hook runs on the write that closes the run. The afterWrite below skips
    // runs that were closed before, so later changes don't trigger it again.
    if (!isOpen(run)) await source.closed?.(run, work);
  }

  /** Open runs wait for whoever approves them by the settings of now. */
  async function followApprovers(written: OtherWritten): Promise<void> {
    // Many writes elsewhere don't touch approvers; those give no change and end here.
    const [change, { work }] = [await approverChange(written), written];
    if (!change) return;
    const open = [inEnterprise(change.enterpriseId), { not: { path: 'status', is: CLOSED } }];
    for (const run of await work.records.find(core, { all: [...open, change.concerned(source.entity)] }))
      await tellApprovers(source, run, work);
  }

  async function workbookOf(run: Run, language: string, work: Work): Promise<Buffer> {
    // The keys of source.headings are paths into a row and its values are the column titles, so
    // both follow one order. Adding a heading there adds a column here.
    const values = rowsOf(source, run).map((row) => Object.keys(source.headings).map((path) => valueAt(row, path)));
    const nameOf = await lookupNames(values.flat(), run.enterprise, language, work);
    const isDate = Object.keys(source.headings).map((path) => path.endsWith('_date'));
    // Lookups become names in the chosen language. Columns whose path ends in _date become real
    // dates, while an empty value stays empty instead of turning into an invalid date.
    const cell = (value: unknown, column: number) =>
      (isLookup(value) ? nameOf(value) : value && isDate[column] ? new Date(String(value)) : value) as Cell;
    const header = await headingsIn(language, Object.values(source.headings), work);
    const sheet = { header, rows: values.map((row) => row.map(cell)) };
    return writeWorkbook(String(valueAt(run, core.display)), sheet);
  }

  return collection(core, {
    access: { remove: 'nobody' },
    unsearchable: bulky,
    sort: 'start_date$-1',
    reads,
    // Platform callers get no condition at all; others are limited to the enterprises that
    // viewable returns.
    visible: async ({ work }): Promise<Condition | undefined> =>
      isPlatform(work.caller) ? undefined : { path: 'enterprise.enterprise_id', is: await viewable(chain, work) },
    // Rows sent for a stored run are merged with the stored ones by withEntered. For a new run the
    // body passes unchanged, as create empties the rows anyway.
    adapt: ({ body, before }) => {
      const sent = body[source.rows];
      return before && Array.isArray(sent) ? { ...body, [source.rows]: withEntered(source, before, sent) } : body;
    },
    otherWritten: followApprovers,
    beforeWrite({ draft, work, before }) {
      // Has to come first: the search for rivals and the comparison of periods both rely on whole
      // days.
      asWholeDays(draft, work);
      return before ? change(draft, before, work) : create(draft, work);
    },
    afterWrite: ({ record: run, work, before }) => (before?.status === CLOSED ? undefined : afterStatus(run, work)),
    // Grouped by enterprise so that settings are fetched once for each and not for every run. The
    // bulky fields go last, after access has been worked out from the full run, and stay when
    // there is no request.
    async present({ records: runs, work, request }) {
      for (const [id, some] of Map.groupBy(runs, ({ enterprise }) => enterprise.enterprise_id)) {
        const settings = await approvalSettingsNow(work, id);
        for (const run of some) Object.assign(run, accessTo(run, settings, work));
      }
      if (request) for (const run of runs) for (const field of bulky) delete run[field];
    },
    actions: {
      /** `status` and `sno` are what the caller expects to write: a second click or a stale page approves nothing. */
      approve: action({
        takes: { status: text(), sno: number() },
        async run({ work, record, values }) {
          const run = given(record);
          const name = await nextStatus(run, work);
          const { status = name, sno = run.statuses.length + 1 } = values;
          // With two entries stored, a page sends sno 3. After the first click there are three, 4
          // is expected, and the second click is refused. Leaving out both values accepts whatever
          // step is next.
          if (!name || status !== name || sno !== run.statuses.length + 1) throw outOfTurn();
          await checkApproval(run, work);
          const approved = withStatus(run.statuses, await statusNamed(name, run, work), work.caller.person, work.now);
          const stored = await work.records.update(core, run._id, approved as Partial<Run>);
          await afterStatus(stored, work);
          return stored;
        },
      }),
      refresh: {
        async run({ work, record }) {
          const run = given(record);
          // A run refused as outdated gets its current figures this way, and its approvers are
          // told about them.
          const stored = await work.records.update(core, run._id, await computedFields(source, run, work));
          await tellApprovers(source, stored, work);
          return stored;
        },
      },
      reportdump: action({
        right: 'DOWNLOAD',
        takes: { language: text({ max: 8 }) },
        async run({ work, record, values: { language = DEFAULT_LANGUAGE } }) {
          const run = given(record);
          // The id keeps runs with the same start day from sharing a file name.
          const name = `${core.path}-${dayOf(run.start_date)}-${run._id}.xlsx`;
          return { filePath: (await keepReport(work, name, await workbookOf(run, language, work))).fileName };
        },
      }),
    },
  });
}
