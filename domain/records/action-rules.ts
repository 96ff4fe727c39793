import type { RightsField } from '../constants/rights.ts';
import type { Actor } from './actor.ts';
import { valueAt } from './paths.ts';
import type { LookupRef } from './references.ts';

/** When something may be done with a record. The app offers by it and the server refuses by it. */
export interface ActionRule<T> {
  /** A right of the record's page. */
  readonly right?: RightsField;
  when?(record: T, actor: Actor): boolean;
}

/** EDIT, DELETE, ACTIVATE and INACTIVATE guard the plain writes; any other name guards "?action=name". */
export type ActionRules<T> = Readonly<Record<string, ActionRule<T>>>;

interface WithStatus {
  readonly status?: LookupRef;
}

export const hasStatus = (name: 'ACTIVE' | 'INACTIVE') => (record: WithStatus) => record.status?.lookup_name === name;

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
