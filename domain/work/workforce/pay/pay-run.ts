import { date, list, lookup, text } from '../../../records/fields.ts';
import { type Decided, decidedChanges } from '../../../records/decided.ts';
import { endsAfter } from '../../../records/period-rules.ts';
import type { AnyCore, RecordCore } from '../../../records/record-core.ts';
import { isOther, isUnchanged, type Rule } from '../../../records/rules.ts';
import type { LookupRef, PersonRef, TenantRecord } from '../../../records/references.ts';
import type { ApprovalRoleKey, ApprovalSettings } from '../approval-settings.ts';
import { approverKeyOf } from '../standing.ts';
import { daysBetween } from '../time-record.ts';
import type { WorkResourceRef } from '../work-resource.ts';

export const CREATED = 'CREATED';
export const CLOSED = 'CLOSED';
export const RUN_STATUSES = 'WORK_ATTENDANCE_ACTIONS';
export const OUT_OF_TURN = 2210;
const LONGEST_PERIOD = 366;

export interface RunStatusEntry {
  /** Counts from 1. An entry that is sent without one is new. */
  sno: number;
  status: LookupRef;
  comment?: string;
  /** In milliseconds since 1970. */
  last_updatedAt: number;
  last_updated_by: number;
  actedBy: string;
  /** What took the run back to its first approver. */
  changed?: RunChange;
}

/** Another period changes all figures. Otherwise these are the employees, with what their figures led to before and after. */
interface RunChange {
  readonly from?: Pick<PayRun, 'start_date' | 'end_date'>;
  readonly figures?: readonly { readonly name: string; readonly before?: number; readonly after?: number }[];
  /** How many more there are. */
  readonly more?: number;
}

/** One employee's figures. */
export interface RunRow {
  work_resource: WorkResourceRef;
  resource_number?: string;
  /** Of days that were closed when they changed. No earlier run has paid them, or with a minus deducted them. */
  late_hours?: number;
  late_ids?: number[];
  /** Whole days of approved effort during unpaid leave, which therefore costs no pay. */
  leave_hours_worked?: number;
}

/** What the caller may do with a run; replies carry it. */
export interface RunAccess {
  approveAccess: boolean;
  approver_role?: string;
  /** What an approval by the caller writes. */
  next_status?: string;
  /** The names of those whose turn it is. */
  next_approvers: string[];
}

/** An attendance or a payroll: the figures of one business entity and period, and their way through the approvers. */
export interface PayRun extends TenantRecord, Partial<RunAccess> {
  basis: LookupRef;
  start_date: string;
  end_date: string;
  statuses: RunStatusEntry[];
  /** Of the last entry. */
  status: string;
}

interface ChainStep {
  /** The approval role's names. */
  readonly roles: readonly string[];
  readonly key: ApprovalRoleKey;
  readonly status: string;
}

export interface ApprovalChain {
  /** The row of the approval settings that governs it. */
  readonly page: string;
  readonly steps: readonly ChainStep[];
}

export const CLOSING_STEP: ChainStep = {
  roles: ['ENTERPRISE_ADMIN', 'Enterprise Admin'],
  key: 'entarpriseadmin',
  status: CLOSED,
};

/** A figure that people enter, and whether it adds or takes away. */
export type Adjustments<Row> = { readonly [field in keyof Row & string]?: 1 | -1 };

/** Nothing when the remark isn't about the row; else its figure, or `true` where there is none to tell. */
export type Remark<Row> = (row: Row) => number | true | undefined;

/** Those on both attendances and payrolls. */
export const hoursRemarks: Readonly<Record<string, Remark<RunRow>>> = {
  LEAVE_WORKED: ({ leave_hours_worked }) => leave_hours_worked || undefined,
  LATE_HOURS: ({ late_hours }) => late_hours || undefined,
};

/** All in which attendances and payrolls differ. */
export interface RunKind<Run extends PayRun = PayRun, Row extends RunRow = RunRow> {
  readonly core: RecordCore<Run>;
  readonly entity: keyof Run & string;
  readonly rows: keyof Run & string;
  readonly chain: ApprovalChain;
  /** The figure that all others lead to. */
  readonly result: keyof Row & string;
  readonly adjustments: Adjustments<Row>;
  /** Of an adjustment. */
  readonly decimals: (row: Partial<Row>) => number;
  readonly largest: number;
  /** What approvers should know, by text keys below WORK_PAY_RUNS. */
  readonly remarks: Readonly<Record<string, Remark<Row>>>;
  /** The choice that is made for each employee. */
  readonly choice: { readonly field: keyof Row & string; readonly type: string };
  /** The row with the figures that follow from its adjustments. */
  totalled(row: Row): Row;
}

interface Remarked {
  readonly text: string;
  readonly about: readonly { readonly name: string; readonly figure?: number }[];
}

/** The remarks on these rows: a text key each, and the employees whom it is about. */
export const remarksOn = <Row extends RunRow>(
  { remarks }: { readonly remarks: Readonly<Record<string, Remark<Row>>> },
  rows: readonly Row[],
): Remarked[] =>
  Object.entries(remarks).flatMap(([key, remark]) => {
    const about = rows.flatMap((row) => {
      const [name, figure] = [row.work_resource.work_resource_name, remark(row)];
      return figure === undefined ? [] : [figure === true ? { name } : { name, figure }];
    });
    return about.length ? [{ text: `WORK_PAY_RUNS.${key}`, about }] : [];
  });

export const signedAdjustments = <Row>(adjustments: Adjustments<Row>, row: Partial<Row>): number[] =>
  Object.entries(adjustments).map(([field, sign]) => Number(sign) * Number(row[field as keyof Row] ?? 0));

/** Nothing for what is no figure of this kind. Both a point and a comma mark the decimals. */
export function readAdjustment<Row>(
  { decimals, largest }: { readonly decimals: (row: Row) => number; readonly largest: number },
  row: Row,
  entered: unknown,
): number | undefined {
  const [, whole, rest = ''] = /^(\d*)(?:[.,](\d*))?$/.exec(String(entered).trim()) ?? [];
  if (whole === undefined || !(whole || rest) || rest.length > decimals(row)) return undefined;
  const value = Number(`0${whole}.${rest}`);
  return value <= largest ? value : undefined;
}

/** The person's parts in the chain, by all approver entries in force for the business entity. */
const approverRoles = (chain: ApprovalChain, { approvers }: ApprovalSettings, me: number, entityId: number) =>
  approvers
    .filter(
      ({ user_profile_id, is_enabled, business_entity_name }) =>
        is_enabled && Number(user_profile_id) === me && Number(business_entity_name?.lookup_id) === entityId,
    )
    .map(({ role }) => role?.lookup_name)
    .filter((role) => chain.steps.some(({ roles }) => roles.includes(role)));

const rowFor = (chain: ApprovalChain, { rows }: ApprovalSettings) =>
  rows.findLast(({ page_name }) => page_name === chain.page);

/** The status that an approval by somebody in this role writes; nothing when it is not their turn. */
export function approvalBy(
  chain: ApprovalChain,
  settings: ApprovalSettings,
  history: readonly string[],
  { role, isPlatform }: { readonly role?: string; readonly isPlatform?: boolean },
): string | undefined {
  if (history.includes(CLOSED)) return undefined;
  const { steps } = chain;
  const place = steps.findIndex(({ roles }) => roles.includes(role ?? ''));
  const reached = steps.findIndex(({ status }) => status === history.at(-1));
  if (isPlatform) return steps[place < 0 ? reached + 1 : place]!.status;
  const step = steps[place];
  if (!step || !history.length) return undefined;
  const row = rowFor(chain, settings);
  const isSwitchedOn = ({ key }: ChainStep) => row?.[key]?.create_edit_approve === true;
  const isOn = isSwitchedOn(step);
  // The first approver is never switched off: without the switch they may also approve again.
  if (place === 0) return reached < (isOn ? 0 : 1) ? step.status : undefined;
  // Roles between the first and the last are left out while they are switched off.
  const before = Math.max(0, steps.slice(0, place).findLastIndex(isSwitchedOn));
  const isTurn =
    step.status === CLOSED
      ? steps.slice(before, place).some(({ status }) => history.includes(status))
      : reached >= before && reached < place;
  return isOn && isTurn ? step.status : undefined;
}

/** Who asks, and for which business entity. */
export interface Approver {
  readonly me: number;
  readonly entityId: number;
  readonly isPlatform?: boolean;
}

/**
 * Somebody may have several roles in the chain: the one in which it is their turn, and what their approval writes. Of
 * several turns the next step comes first. Whose turn it isn't has their last role.
 */
export function turnOf(
  chain: ApprovalChain,
  settings: ApprovalSettings,
  history: readonly string[],
  { me, entityId, isPlatform }: Approver,
): Pick<RunAccess, 'approver_role' | 'next_status'> {
  const roles: readonly (string | undefined)[] = approverRoles(chain, settings, me, entityId);
  const place = (status: string | undefined) => chain.steps.findIndex((step) => step.status === status);
  const turns = (roles.length ? roles : [undefined])
    .map((role) => ({ approver_role: role, next_status: approvalBy(chain, settings, history, { role, isPlatform }) }))
    .toSorted((a, b) => place(a.next_status) - place(b.next_status));
  const possible = turns.filter(({ next_status }) => next_status);
  return (
    possible.find(({ next_status }) => place(next_status) > place(history.at(-1))) ??
    possible[0] ?? { approver_role: roles.at(-1), next_status: undefined }
  );
}

/** The names of those whose approval the run waits for. */
export function approversInTurn(
  chain: ApprovalChain,
  settings: ApprovalSettings,
  history: readonly string[],
  entityId: number,
): string[] {
  const names = new Map(settings.approvers.map((one) => [Number(one.user_profile_id), `${one.f_name} ${one.l_name}`]));
  return [...names].flatMap(([me, name]) =>
    turnOf(chain, settings, history, { me, entityId }).next_status ? [name] : [],
  );
}

/** The profile ids of those who have the next step to take. The first approver may also repeat theirs, but needn't. */
export const askedToApprove = (
  chain: ApprovalChain,
  settings: ApprovalSettings,
  history: readonly string[],
  entityId: number,
): number[] =>
  [...new Set(settings.approvers.map((one) => Number(one.user_profile_id)))].filter((me) => {
    const { next_status } = turnOf(chain, settings, history, { me, entityId });
    return !!next_status && next_status !== history.at(-1);
  });

/** Approvers see the page's records only while one of their roles has its view flag. Others go by their rights alone. */
export function mayView(chain: ApprovalChain, settings: ApprovalSettings, me: number): boolean {
  const row = rowFor(chain, settings);
  const keys = settings.approvers
    .filter(({ user_profile_id, is_enabled }) => is_enabled && Number(user_profile_id) === me)
    .flatMap(({ role }) => approverKeyOf(role?.lookup_name) ?? []);
  return !keys.length || keys.some((key) => row?.[key]?.view !== false);
}

const isOfBearableLength: Rule<PayRun> = ({ start_date, end_date }) =>
  start_date && end_date && daysBetween(start_date, end_date) >= LONGEST_PERIOD
    ? { text: 'WORK_PAY_RUNS.PERIOD_TOO_LONG', values: { days: LONGEST_PERIOD }, field: 'end_date' }
    : undefined;

/** The history with one more entry, and the status that follows from it. */
export function withStatus(
  history: readonly RunStatusEntry[],
  status: LookupRef,
  by: Pick<PersonRef, '_id' | 'f_name' | 'l_name'> | undefined,
  at: Date,
  more: Pick<RunStatusEntry, 'comment' | 'changed'> = {},
): Pick<PayRun, 'statuses' | 'status'> {
  const entry = {
    sno: history.length + 1,
    status,
    comment: '',
    ...more,
    last_updatedAt: at.getTime(),
    last_updated_by: by?._id ?? 0,
    actedBy: by ? `${by.f_name} ${by.l_name}` : '',
  };
  return { statuses: [...history, entry], status: status.lookup_name };
}

/** The statuses that count: a run that was sent back to its start has lost its approvals. */
export function countedStatuses({ statuses = [] }: Partial<Pick<PayRun, 'statuses'>>): string[] {
  const names = statuses.map(({ status }) => status.lookup_name);
  return names.slice(Math.max(0, names.lastIndexOf(CREATED)));
}

const MOST_CHANGES = 10;

function changeIn<Run extends PayRun>({ rows, result }: DecidedRows<Run>, before: Run, after: Run): RunChange {
  const { start_date, end_date } = before;
  if (start_date !== after.start_date || end_date !== after.end_date) return { from: { start_date, end_date } };
  const [known, now] = [before, after].map(
    (run) => new Map((run[rows] as RunRow[]).map((row) => [row.work_resource.work_resource_id, row])),
  ) as [Map<number, RunRow>, Map<number, RunRow>];
  const figureOf = (row: RunRow | undefined) => row && Number(row[result as keyof RunRow]);
  const changed = [...new Map([...known, ...now])].flatMap(([id, { work_resource }]) => {
    const [old, fresh] = [known.get(id), now.get(id)];
    const name = work_resource.work_resource_name;
    return isUnchanged(old, fresh) ? [] : [{ name, before: figureOf(old), after: figureOf(fresh) }];
  });
  const more = changed.length - MOST_CHANGES;
  return { figures: changed.slice(0, MOST_CHANGES), ...(more > 0 && { more }) };
}

interface DecidedRows<Run> {
  readonly rows: keyof Run & string;
  /** The figure that all others lead to. */
  readonly result: string;
  readonly chain: ApprovalChain;
}

/** Other figures than those that were approved start again with the first approver. */
export const approvedFigures = <Run extends PayRun>(run: DecidedRows<Run>): Decided<Run> => ({
  made: (record) =>
    record.status !== CLOSED &&
    countedStatuses(record).some((name) => run.chain.steps.some(({ status }) => status === name)),
  about: ['start_date', 'end_date', run.rows],
  reopen: (after, { before, by, at }) =>
    withStatus(after.statuses, before.statuses[0]!.status, by, at, {
      changed: changeIn(run, before, after),
    }) as Partial<Run>,
});

/** Whether a run can't be approved along with a change: others approve it first, or its figures are yet to be worked out. */
export const isForOthersFirst = (core: AnyCore, before: PayRun, after: object): boolean =>
  ['start_date', 'end_date'].some((name) => isOther(core.fields?.[name], name, before, after)) ||
  decidedChanges(core, before, after).length > 0;

const whileOpen = { when: ({ status }: PayRun) => status !== CLOSED };

/** What the cores of both kinds share. */
export const runCore = {
  fields: {
    basis: lookup('WORK_PAY_FREQUENCIES', { required: true, fixed: true }),
    start_date: date({ required: true }),
    end_date: date({ required: true }),
    statuses: list(),
    status: text({ owned: true }),
  },
  rules: [endsAfter<PayRun>('start_date', 'end_date', { or: 'sameDay' }), isOfBearableLength],
  actions: {
    EDIT: whileOpen,
    approve: { right: 'APPROVE', ...whileOpen },
    refresh: { right: 'EDIT', ...whileOpen },
  },
} as const;
