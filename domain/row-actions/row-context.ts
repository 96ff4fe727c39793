import type { PageKind } from '../constants/pages.ts';
import type { RightsField } from '../constants/rights.ts';
import { type DateValue, readDate } from '../dates/date-text.ts';
import { moved } from '../dates/utc-offset.ts';

/** The viewer and the current time: the context of the row-action rules. */
export interface RowContext {
  /** The person's profile id. */
  readonly me: number;
  readonly role: string;
  /** The enterprise that the person signed in to; 0 is the platform. */
  readonly enterpriseId: number;
  readonly selectedEnterpriseId: number;
  readonly now: Date;
  /** The person's date format and the minutes that their clock is ahead of UTC. */
  readonly datePattern: string;
  readonly utcOffset: number;
  readonly voiceCalling: boolean;
  readonly can: (page: PageKind, right: RightsField) => boolean;
}

/** What a rule says of a row. Titles and labels are translation keys; a title's keys are put together with blanks. */
export interface RuleAnswer {
  readonly answer: boolean;
  readonly title?: readonly string[];
  readonly label?: string;
}
/** Undefined when the rule does not apply to the row's kind. */
export type RowRule = (row: object, context: RowContext) => RuleAnswer | undefined;

const INSTANT = /^\d{4}-\d{2}-\d{2}T/;

/** Rows hold stored dates in UTC, or texts in the person's own zone and format. */
export function instantOf(value: DateValue, { datePattern, utcOffset }: RowContext): Date {
  const date = readDate(value, datePattern);
  return typeof value === 'string' && !INSTANT.test(value.trim()) ? moved(date, -utcOffset) : date;
}

/** Whether the date has been reached; false for a missing date. */
export const isReached = (date: DateValue, context: RowContext): boolean => instantOf(date, context) <= context.now;
/** Whether the date is in the future; false for a missing date. */
export const isAhead = (date: DateValue, context: RowContext): boolean => instantOf(date, context) > context.now;
