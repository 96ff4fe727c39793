import type { DateValue } from '../dates/date-text.ts';
import { valueAt } from './paths.ts';
import type { FieldPath } from './fields.ts';
import type { Rule } from './rules.ts';

interface Ends {
  /** The end may be the start too, or on the same day. Days are such by the calendar of UTC, as `date()` keeps them. */
  readonly or?: 'sameTime' | 'sameDay';
  readonly text?: string;
}

const DAY = 86_400_000;
export const END_NOT_AFTER_START = 'COMMON_VALIDATION_MESSAGES.VALID_NOBLANK_END_START_LESSTHAN_START';
export const END_BEFORE_START = 'COMMON_VALIDATION_MESSAGES.VALID_NOBLANK_END_DATE_GREATER_START';

/** The rule that the end comes after the start, for a core's `rules` and those of `lines()`. An open end is fine. */
export const endsAfter =
  <T>(start: FieldPath<NoInfer<T>>, end: FieldPath<NoInfer<T>>, { or, text }: Ends = {}): Rule<T> =>
  (record) => {
    const [from, to] = [start, end].map((path) => {
      const date = valueAt(record, path) as DateValue;
      const time = date ? new Date(date).getTime() : NaN;
      return or === 'sameDay' ? Math.floor(time / DAY) : time;
    }) as [number, number];
    const isWrong = or ? to < from : to <= from;
    return isWrong ? { text: text ?? (or ? END_BEFORE_START : END_NOT_AFTER_START), field: end } : undefined;
  };

/** The rule that a day has come already, wherever on earth the person is. */
export const notInFuture =
  <T>(path: FieldPath<NoInfer<T>>): Rule<T> =>
  (record, { now }) => {
    const day = valueAt(record, path) as DateValue;
    const isAhead = !!day && new Date(day).getTime() > now.getTime() + DAY;
    return isAhead ? { text: 'FORMS.IN_FUTURE', field: path } : undefined;
  };
