import type { RightsField } from '../constants/rights.ts';
import { type Actor, isMe, isPrivileged, type PersonId } from './actor.ts';
import { valueAt } from './paths.ts';
import type { AnyCore } from './record-core.ts';
import type { LookupRef } from './references.ts';
import { mayTake } from './workflow.ts';

/** When something may be done with a record. The app offers by it and the server refuses by it. */
export interface ActionRule<T> {
  /** A right of the record's page. */
  readonly right?: RightsField;
  /** Whose it is to do, among those with the right. The parent is missing where the app shows a record without it. */
  who?(record: T, actor: Actor, parent?: object): boolean;
  /** Whether the record's state allows it. */
  when?(record: T, actor: Actor, parent?: object): boolean;
}

/** CREATE, EDIT, DELETE, ACTIVATE and INACTIVATE guard the plain writes; any other name guards "?action=name". */
export type ActionRules<T> = Readonly<Record<string, ActionRule<T>>>;

/** `who`: it is not this person's to do. `state`: it is, but not now. */
export function refusalOf(
  core: AnyCore,
  name: string,
  record: object,
  actor: Actor,
  parent?: object,
): 'who' | 'state' | undefined {
  const rule = ruleOf(core, name);
  if (rule?.who?.(record, actor, parent) === false) return 'who';
  return rule?.when?.(record, actor, parent) === false ? 'state' : undefined;
}

export function ruleOf({ actions = {}, decided }: AnyCore, name: string): ActionRule<object> | undefined {
  const rule = Object.hasOwn(actions, name) ? (actions[name] as ActionRule<object>) : undefined;
  if (name !== 'DELETE' || !decided || decided.reopen) return rule;
  // What can't be changed while a decision stands can't be removed either.
  return { ...rule, when: (record, ...given) => !decided.made(record) && (rule?.when?.(record, ...given) ?? true) };
}

/** Whether the app offers an action and the server carries it out: by the core's transition of this name, or its rule. */
export const isPossible = (core: AnyCore, name: string, record: object, actor: Actor, parent?: object): boolean =>
  core.workflow?.transitions.has(name)
    ? mayTake(core, name, record, actor, parent)
    : refusalOf(core, name, record, actor, parent) === undefined;

/** For what others decide: nobody does so about their own, except the administrator, above whom there is nobody. */
export const byOthers = <T extends object>(
  ...owners: readonly ((record: T, parent?: object) => PersonId | undefined)[]
): Pick<ActionRule<T>, 'who'> => ({
  who: (record, actor, parent) => isPrivileged(actor) || !owners.some((owner) => isMe(owner(record, parent), actor)),
});

interface WithStatus {
  readonly status?: LookupRef;
}

/** What was stored without a status is active, so that it can be switched off. */
export const hasStatus = (name: 'ACTIVE' | 'INACTIVE') => (record: WithStatus) =>
  (record.status?.lookup_name ?? 'ACTIVE') === name;

/** For records with a status lookup: each direction needs its own right, which the right to edit does not replace. */
export const statusRules = {
  ACTIVATE: { right: 'ACTIVATE', when: hasStatus('INACTIVE') },
  INACTIVATE: { right: 'INACTIVATE', when: hasStatus('ACTIVE') },
} as const satisfies ActionRules<WithStatus>;

type Switchable = WithStatus & { readonly is_enabled?: boolean };

/** The rules that a change of these fields must pass. What switches nothing, such as a state sent back, is an edit. */
export function rulesOfChange(before: Switchable, changes: Switchable, statusField = 'status'): string[] {
  const isSwitchField = (name: string) => name === 'is_enabled' || name === statusField || name.startsWith('reason_');
  const [was, status] = [before, changes].map((one) => valueAt(one, `${statusField}.lookup_name`));
  const names = Object.keys(changes).every(isSwitchField) ? [] : ['EDIT'];
  if (statusField in changes && status !== was) names.push(status === 'ACTIVE' ? 'ACTIVATE' : 'INACTIVATE');
  else if (changes.is_enabled !== undefined && changes.is_enabled !== before.is_enabled)
    names.push(changes.is_enabled ? 'ACTIVATE' : 'INACTIVATE');
  return names.length ? names : ['EDIT'];
}
