import type { RightsField } from '../../../domain/constants/rights.ts';
import type { Circle } from '../session/caller.ts';
import type { RouteRequest } from '../http/route.ts';
import type { WriteRequest } from './hooks.ts';

/**
 * A circle or `own` lets people write besides those with the page's right. `platform`, `nobody` (only the server's own
 * code) and a function decide alone. Guests share one profile: they own nothing, and no function is asked about them.
 */
export type WriteRule<T> =
  | Exclude<Circle, 'visitors'>
  | 'own'
  | 'nobody'
  | { decide(asked: WriteRequest<T>): boolean | Promise<boolean> }['decide'];

/** What a collection opens to people without its page's right. What is not said here stays closed. */
export interface Access<T, Name extends string = keyof T & string> {
  /** Who reads records and lists, besides those with VIEW. */
  readonly read?: Circle | 'own';
  /** Who gets the pick list, besides those who may read. */
  readonly pick?: Circle;
  /** Stands for `create`, `change` and `remove` where these are not given. With `own`, members create. */
  readonly write?: WriteRule<T>;
  readonly create?: Exclude<WriteRule<T>, 'own'>;
  readonly change?: WriteRule<T>;
  readonly remove?: WriteRule<T>;
  /** All that is taken from someone who writes without the page's right; other fields of the body are ignored. */
  readonly fields?: readonly Name[];
  /** Lets all people of a parent enterprise pick, or read, in its children as they may at home. */
  readonly fromParent?: 'pick' | 'read';
}

/** Who may run an action: those with the right, those whom it is open to, or both. Where neither is said, nobody. */
export interface ActionAccess {
  /** That of the core's rule for the action when not given. */
  readonly right?: RightsField;
  readonly openTo?: Circle | 'own';
  /**
   * The enterprise that a request without a record is about. Needed where that is not the query's
   * `enterprise.enterprise_id`, or else the caller's own.
   */
  concerns?(asked: Pick<RouteRequest, 'body' | 'query'>): unknown;
}

export type Operation = 'create' | 'change' | 'remove';

export function writeRuleOf<T>(access: Access<T, string> | undefined, operation: Operation): WriteRule<T> | undefined {
  const rule = access?.[operation] ?? access?.write;
  return operation === 'create' && rule === 'own' ? 'members' : rule;
}

/** Stops the start where people without the right could write and nobody has said what. */
export function checkAccess<T>(path: string, access: Access<T, string> | undefined): void {
  const rules = [writeRuleOf(access, 'create'), writeRuleOf(access, 'change')];
  if (!access?.fields && rules.some((rule) => rule && rule !== 'platform' && rule !== 'nobody'))
    throw new Error(`${path} can be written without the page's right, so it must name access.fields`);
}

/** A right counts in one enterprise. Stops the start where an action's body names one and nobody has said so. */
export function checkConcerns(
  path: string,
  actions: Readonly<Record<string, ActionAccess & { takes?: object }>>,
): void {
  for (const [name, { right, concerns, takes = {} }] of Object.entries(actions))
    if (right && !concerns && Object.keys(takes).some((field) => /enterprise_?id$/i.test(field)))
      throw new Error(`${path}?action=${name} takes an enterprise, so it must declare what it concerns`);
}
