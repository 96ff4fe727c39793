import { date, list, lookup, text } from '../../../records/fields.ts';
import type { RecordCore } from '../../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../../records/references.ts';
import type { ApprovalRoleKey, ApprovalSettings } from '../approval-settings.ts';
import { approverKeyOf } from '../standing.ts';
import type { WorkResourceRef } from '../work-resource.ts';

export const CLOSED = 'CLOSED';
export const RUN_STATUSES = 'WORK_ATTENDANCE_ACTIONS';
export const RUN_FAULTS = { OUT_OF_TURN: 2210, PERIOD_TOO_LONG: 2211 } as const;

export interface RunStatusEntry {
  /** Counts from 1. An entry that is sent without one is new. */
  sno: number;
  status: LookupRef;
  comment?: string;
  /** In milliseconds since 1970. */
  last_updatedAt: number;
  last_updated_by: number;
  actedBy: string;
}

/** One employee's figures. */
export interface RunRow {
  work_resource: WorkResourceRef;
  resource_number?: string;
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

/** All in which attendances and payrolls differ. */
export interface RunKind<Run extends PayRun = PayRun, Row extends RunRow = RunRow> {
  readonly core: RecordCore<Run>;
  readonly entity: keyof Run & string;
  readonly rows: keyof Run & string;
  readonly chain: ApprovalChain;
  readonly adjustments: Adjustments<Row>;
  /** Of an adjustment. */
  readonly decimals: number;
  readonly largest: number;
  /** The choice that is made for each employee. */
  readonly choice: { readonly field: keyof Row & string; readonly type: string };
  /** The row with the figures that follow from its adjustments. */
  totalled(row: Row): Row;
}

export const signedAdjustments = <Row>(adjustments: Adjustments<Row>, row: Partial<Row>): number[] =>
  Object.entries(adjustments).map(([field, sign]) => Number(sign) * Number(row[field as keyof Row] ?? 0));

/** Nothing for what is no figure of this kind. Both a point and a comma mark the decimals. */
export function readAdjustment({ decimals, largest }: Pick<RunKind, 'decimals' | 'largest'>, entered: unknown) {
  const [, whole, rest = ''] = /^(\d*)(?:[.,](\d*))?$/.exec(String(entered).trim()) ?? [];
  if (whole === undefined || !(whole || rest) || rest.length > decimals) return undefined;
  const value = Number(`0${whole}.${rest}`);
  return value <= largest ? value : undefined;
}

/** Of all approver entries in force that give the person a part in the chain, the last holds. */
export const approverRole = (chain: ApprovalChain, { approvers }: ApprovalSettings, me: number, entityId: number) =>
  approvers.findLast(
    ({ user_profile_id, is_enabled, business_entity_name, role }) =>
      is_enabled &&
      Number(user_profile_id) === me &&
      Number(business_entity_name?.lookup_id) === entityId &&
      chain.steps.some(({ roles }) => roles.includes(role?.lookup_name)),
  )?.role.lookup_name;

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

/** The names of those whose approval the run waits for. */
export function approversInTurn(
  chain: ApprovalChain,
  settings: ApprovalSettings,
  history: readonly string[],
  entityId: number,
): string[] {
  const names = new Map(settings.approvers.map((one) => [Number(one.user_profile_id), `${one.f_name} ${one.l_name}`]));
  return [...names].flatMap(([id, name]) => {
    const role = approverRole(chain, settings, id, entityId);
    return approvalBy(chain, settings, history, { role }) ? [name] : [];
  });
}

/** Approvers see the page's records only while one of their roles has its view flag. Others go by their rights alone. */
export function mayView(chain: ApprovalChain, settings: ApprovalSettings, me: number): boolean {
  const row = rowFor(chain, settings);
  const keys = settings.approvers
    .filter(({ user_profile_id, is_enabled }) => is_enabled && Number(user_profile_id) === me)
    .flatMap(({ role }) => approverKeyOf(role?.lookup_name) ?? []);
  return !keys.length || keys.some((key) => row?.[key]?.view !== false);
}

const whileOpen = { when: ({ status }: PayRun) => status !== CLOSED };

/** What the cores of both kinds share. */
export const runCore = {
  fields: {
    basis: lookup('WORK_PAY_FREQUENCIES', { required: true }),
    start_date: date({ required: true }),
    end_date: date({ required: true }),
    statuses: list(),
    status: text({ owned: true }),
  },
  actions: {
    EDIT: whileOpen,
    approve: { right: 'APPROVE', ...whileOpen },
    refresh: { right: 'EDIT', ...whileOpen },
  },
} as const;
