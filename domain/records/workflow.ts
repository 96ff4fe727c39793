import type { LookupType } from '../constants/lookup-types.ts';
import type { RightsField } from '../constants/rights.ts';
import type { Actor } from './actor.ts';
import { isOwner } from './owners.ts';
import { valueAt } from './paths.ts';
import type { AnyCore } from './record-core.ts';
import type { PersonRef } from './references.ts';

/** The parent is missing where the app shows a record without it. */
type Rule<T, Parent, Result> = (record: T, actor: Actor, parent: Parent | undefined) => Result;

export interface Transition<T, State extends string = string, Parent = unknown> {
  readonly from: readonly State[];
  readonly to: State;
  /** Any one of these is enough: a right of the record's page, being one of its `owners`, or a test. */
  readonly who: readonly (RightsField | 'owner' | Rule<T, Parent, boolean>)[];
  /** Neither offered nor allowed while this is false. */
  readonly when?: Rule<T, Parent, boolean>;
  /** Offered, but refused with the text's key that this gives, or with a code that has a text: the group is full. */
  readonly refuse?: Rule<T, Parent, number | string | false | undefined>;
  /** The field that gets the server's time. */
  readonly stamp?: keyof T & string;
  /** The fields that are taken from the request, checked as the core declares them. All others are ignored. */
  readonly takes?: readonly (keyof T & string)[];
  /** A PUT or PATCH without `?action=` whose body has these values asks for this transition. */
  readonly body?: Readonly<Record<string, string | boolean>>;
}

export interface WorkflowTable<T, State extends string = string, Parent = unknown> {
  /** The field that holds the state's word. Without one, the flags alone tell the state. */
  readonly field?: keyof T & string;
  /** The field holds the code of this lookup type that is named like the state. */
  readonly lookup?: LookupType;
  /** Fields that are true in one state and false in all others. */
  readonly flags?: { readonly [state in State]?: keyof T & string };
  readonly start: State;
  /** The list that gets a `HistoryEntry` for each transition. */
  readonly history?: keyof T & string;
  /** By the name in `?action=`. A list, where one name leads on from several states under different rules. */
  readonly transitions: Readonly<
    Record<string, Transition<T, State, Parent> | readonly Transition<T, State, Parent>[]>
  >;
}

export interface HistoryEntry<State extends string = string> {
  action: string;
  from: State;
  to: State;
  action_date: string;
  acted_by: PersonRef;
  action_comment?: string;
}

type AnyTable = WorkflowTable<Record<string, unknown>>;
export type AnyTransition = Transition<Record<string, unknown>>;

/** The states of a record kind and the ways between them. */
export interface Workflow extends Omit<AnyTable, 'transitions'> {
  readonly transitions: ReadonlyMap<string, readonly AnyTransition[]>;
}

export function workflow<T, State extends string, Parent = unknown>(table: WorkflowTable<T, State, Parent>): Workflow {
  const { transitions, ...rest } = table as unknown as AnyTable;
  const rows = Object.entries(transitions).map(([name, row]) => [name, [row].flat()] as const);
  const states = new Set([rest.start, ...rows.flatMap(([, list]) => list.map(({ to }) => to))]);
  const untold = [...states].filter((state) => state !== rest.start && !rest.flags?.[state]);
  if (!rest.field && untold.length) throw new Error(`Neither a field nor a flag tells the state ${untold.join(', ')}`);
  return Object.freeze({ ...rest, transitions: new Map(rows) });
}

export function stateOf({ field, lookup, flags = {}, start }: Workflow, record: object): string {
  if (!field) return Object.keys(flags).find((state) => valueAt(record, flags[state]!) === true) ?? start;
  return (valueAt(record, lookup ? `${field}.lookup_name` : field) as string | undefined) ?? start;
}

/** The fields that only transitions write. */
export const workflowFields = ({ field, flags = {}, history, transitions }: Workflow): string[] =>
  [field, history, ...Object.values(flags), ...[...transitions.values()].flat().map(({ stamp }) => stamp)].filter(
    (name) => name !== undefined,
  );

/** `who`: it is not this person's to take. `state`: it is, but not from this state or not now. */
export type Verdict = { readonly transition: AnyTransition } | { readonly refused: 'who' | 'state' };

export function judge(core: AnyCore, name: string, record: object, actor: Actor, parent?: object): Verdict {
  const fields = record as Record<string, unknown>;
  const rows = core.workflow?.transitions.get(name) ?? [];
  const isTheirs = ({ who }: AnyTransition) =>
    who.some((one) => {
      if (typeof one === 'function') return one(fields, actor, parent);
      return one === 'owner' ? isOwner(core, record, actor.me) : actor.can(one);
    });
  const open = rows.filter(({ from }) => from.includes(stateOf(core.workflow!, record)));
  const transition = open.find((row) => isTheirs(row) && (row.when?.(fields, actor, parent) ?? true));
  if (transition) return { transition };
  return { refused: (open.length ? open : rows).some(isTheirs) ? 'state' : 'who' };
}

/** Whether the app offers a transition, and the server lets it be taken. */
export const mayTake = (core: AnyCore, name: string, record: object, actor: Actor, parent?: object): boolean =>
  'transition' in judge(core, name, record, actor, parent);
