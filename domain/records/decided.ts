import type { AnyCore } from './record-core.ts';
import type { PersonRef } from './references.ts';
import { isOther } from './rules.ts';

/** Who changes what had been decided, and when. */
interface Reopening<T> {
  /** As it was when they decided. */
  readonly before: T;
  /** Nobody, where the server changes it by itself. */
  readonly by?: PersonRef;
  readonly at: Date;
}

/** What others decide about, such as an amount that they approve, and what becomes of that when it changes. */
export interface Decided<T> {
  /** Whether somebody has decided about the record as it is. While a form is filled in, any field may be missing. */
  made(record: Partial<T>): boolean;
  readonly about: readonly (keyof T & string)[];
  /**
   * What a change of that writes to take the decision back, visibly. Without it, nothing of that can be changed, and the
   * record can't be deleted, while the decision stands.
   */
  reopen?(record: T, change: Reopening<T>): Partial<T>;
  /** The text that forms show where no status takes the decision back. */
  readonly reason?: string;
}

/** Of a record kind whose type does not matter here. */
export interface AnyDecided {
  made(record: object): boolean;
  readonly about: readonly string[];
  reopen?(record: object, change: Reopening<never>): object;
  readonly reason?: string;
}

/** What had been decided about and is changed now. */
export const decidedChanges = (
  { decided, fields = {} }: Pick<AnyCore, 'decided' | 'fields'>,
  before: object,
  after: object,
): readonly string[] =>
  decided?.made(before) ? decided.about.filter((name) => isOther(fields[name], name, before, after)) : [];

/** What the store adds to a change that takes a decision back. */
export function reopened<T extends object>(core: AnyCore, after: T, change: Reopening<T>): Partial<T> | undefined {
  const { reopen } = core.decided ?? {};
  return reopen && decidedChanges(core, change.before, after).length
    ? (reopen(after, change as Reopening<never>) as Partial<T>)
    : undefined;
}
