/*
 * Runs nextRun through a table of schedules that all start from a run due on 28 February 2027 at
 * 09:00 UTC. Each row gives the interval, what it counts from, when the run ended, and the
 * expected due time and day.
 */
import { expect, test } from 'vitest';
import type { SubmittedParameter } from './report-submission.ts';
import { nextRun } from './schedule.ts';

const code = (lookup_name: string) => ({ lookup_id: 1, lookup_name });
const date = (auto_increment_date_param: boolean) =>
  ({ parameter_type: code('DATE'), param_value: '2027-02-28', auto_increment_date_param }) as SubmittedParameter;

// The weekly run ended on 15 March, after the times of 7 and 14 March had passed, so 21 March is
// next. Two months on from the last of February is 30 April, beyond the schedule's end on 1 April,
// so nothing follows.
test.each([
  ['2 HOURS', 'START', '02-28T09:05', '02-28T11:00', '2027-02-28'],
  ['2 HOURS', 'END', '02-28T09:05', '02-28T11:05', '2027-02-28'],
  ['20 HOURS', 'START', '02-28T09:05', '03-01T05:00', '2027-03-01'],
  // The server was down for a while.
  ['1 WEEKS', 'START', '03-15T12:00', '03-21T09:00', '2027-03-21'],
  ['1 MONTHS', 'START', '02-28T09:05', '03-31T09:00', '2027-03-31'],
  ['2 MONTHS', 'START', '02-28T09:05', undefined, undefined],
])('every %s from the %s, ended %s: next at %s, for %s', (every, from, ended, due, day) => {
  const [count, period] = every.split(' ');
  const next = nextRun(
    {
      scheduled: true,
      due_at: '2027-02-28T09:00:00.000Z',
      schedule_end_date: '2027-04-01T00:00:00.000Z',
      periodicity_count: Number(count),
      periodicity_type: code(period!),
      interval_application: code(`FROM_THE_${from}_OF_THE_LAST_RUN`),
      increment_date_param: true,
      parameters: [date(true), date(false)],
    },
    new Date(`2027-${ended}Z`),
  );
  expect(next?.due_at.slice(5, 16)).toBe(due);
  // The second date lacks the increment flag and must keep its day.
  expect(next?.parameters.map(({ param_value }) => param_value)).toEqual(day && [day, '2027-02-28']);
});
