/*
 * Works out when a scheduled report runs next and which dates it then asks for. nextRun picks a
 * starting time, adds whole intervals until the result lies after the end of the last run, and
 * moves the marked date parameters on to match. Hours, days and weeks have fixed lengths, while
 * months go through the calendar. The given run is not changed.
 */
import { isInRange } from '../dates/date-range.ts';
import { dayIn, moved } from '../dates/utc-offset.ts';
import { typeOf } from './parameters.ts';
import type { ReportSubmission } from './report-submission.ts';

type Scheduled = Pick<
  ReportSubmission,
  | 'scheduled'
  | 'due_at'
  | 'parameters'
  | 'periodicity_count'
  | 'periodicity_type'
  | 'interval_application'
  | 'schedule_end_date'
  | 'increment_date_param'
>;

const HOUR_MS = 3_600_000;
const HOURS: Readonly<Record<string, number>> = { HOURS: 1, DAYS: 24, WEEKS: 168 };

export const isKnownPeriod = (name: string | undefined): boolean =>
  name === 'MONTHS' || Object.hasOwn(HOURS, name ?? '');

/** A month's last day stays the last, so that a series neither spills into the next month nor shrinks to the 28th. */
function addMonths(date: Date, months: number): Date {
  // Day 0 of a month is the last day of the one before, hence the extra 1.
  const lastOf = (offset: number) =>
    new Date(Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + offset + 1, 0)).getUTCDate();
  // From 28 February 2027 one month leads to 31 March; from 30 January it leads to 28 February.
  const day = date.getUTCDate() === lastOf(0) ? lastOf(months) : Math.min(date.getUTCDate(), lastOf(months));
  const next = new Date(date);
  // Month and day are set in one call, because 31 January with only its month changed would roll
  // over into March.
  next.setUTCMonth(date.getUTCMonth() + months, day);
  return next;
}

/** The run that follows one which ended then; nothing when the schedule is over. Runs that were missed are skipped. */
export function nextRun(
  run: Scheduled,
  ended: Date,
  utcOffset = 0,
): Pick<ReportSubmission, 'due_at' | 'parameters'> | undefined {
  const [count, period] = [run.periodicity_count ?? 0, run.periodicity_type?.lookup_name ?? ''];
  if (!run.scheduled || count < 1 || !isKnownPeriod(period)) return undefined;
  const last = new Date(run.due_at);
  const from = run.interval_application?.lookup_name === 'FROM_THE_END_OF_THE_LAST_RUN' ? ended : last;
  const after = (steps: number) =>
    period === 'MONTHS'
      ? moved(addMonths(moved(from, utcOffset), steps * count), -utcOffset)
      : new Date(from.getTime() + steps * count * HOURS[period]! * HOUR_MS);
  // Of months, a few more steps follow: hardly one has 31 days.
  const longest = count * (HOURS[period] ?? 31 * 24) * HOUR_MS;
  // Dividing by the longest possible interval gives a first guess that cannot skip a due time, and
  // spares a long loop after a long pause. For a weekly run that ended 15 days late this gives 2,
  // and the loop then goes on to 3.
  let steps = Math.max(1, Math.floor((ended.getTime() - from.getTime()) / longest));
  while (after(steps) <= ended) steps++;
  const due = after(steps);
  const isOver = run.schedule_end_date && due > new Date(run.schedule_end_date);
  if (isOver || !isInRange(due.toISOString())) return undefined;

  // Compares calendar days, not hours: 20 hours after 09:00 is the next day, so dates move by one,
  // while 2 hours later they stay.
  const elapsed = Date.parse(dayIn(due, utcOffset)) - Date.parse(dayIn(last, utcOffset));
  const movedOn = (day: string) =>
    dayIn(period === 'MONTHS' ? addMonths(new Date(day), steps * count) : new Date(Date.parse(day) + elapsed));
  const parameters = run.parameters.map((one) => {
    if (!run.increment_date_param || !one.auto_increment_date_param || typeOf(one) !== 'DATE' || !one.param_value)
      return one;
    const day = movedOn(one.param_value);
    return { ...one, param_value: day, parameter_value: day };
  });
  return { due_at: due.toISOString(), parameters };
}
