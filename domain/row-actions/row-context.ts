import type { PageKind } from '../constants/pages.ts';
import type { RightsField } from '../constants/rights.ts';
import type { Actor } from '../records/actor.ts';
import type { AnyCore } from '../records/record-core.ts';

/** The viewer and the current time: the context of the row-action rules. */
export interface RowContext extends Omit<Actor, 'can' | 'utcOffset'> {
  readonly selectedEnterpriseId: number;
  readonly voiceCalling: boolean;
  /** The record whose page lists the rows. */
  readonly parent?: object;
  readonly can: (page: PageKind, right: RightsField) => boolean;
}

/** Who asks the rules of a core: the context, with the rights of the core's page. */
export const actorFor = (core: AnyCore, context: RowContext): Actor => ({
  ...context,
  can: (right) => context.can(core.page!, right),
});

/** What a rule says of a row. Titles and labels are translation keys; a title's keys are put together with blanks. */
export interface RuleAnswer {
  readonly answer: boolean;
  readonly title?: readonly string[];
  readonly label?: string;
}
/** Undefined when the rule does not apply to the row's kind. */
export type RowRule = (row: object, context: RowContext) => RuleAnswer | undefined;

/** Whether the date is in the future; false for a missing date. */
export const isAhead = (date: string | undefined, { now }: RowContext): boolean => new Date(date ?? NaN) > now;
