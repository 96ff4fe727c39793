import { expect, test } from 'vitest';
import { withLastClosed } from './infra-element.ts';
import { dayOrderFault, timeOrderFault } from './periods.ts';
import { overlaps, type ResourceAssignment } from './resource-assignment.ts';
import { totalsOf } from './work-figures.ts';
import { isAssigned, type WorkTask } from './work-item.ts';
import { leadersBefore, type ProjectLeader } from './work-project.ts';

const at = (time: string) => `2026-${time}:00.000Z`;
const day = (date: string) => at(`${date}T00:00`);
const TODAY = day('06-15');

test.each([
  ['while the first is open', undefined, 1, '12-01T09:00', true],
  ['at the very end of the first', '03-10T17:00', 1, '03-10T17:00', true],
  ['before the first', '03-10T17:00', 1, '02-01T09:00', true],
  ['after the first', '03-10T17:00', 1, '03-11T09:00', false],
  ['of somebody else', undefined, 2, '03-01T09:00', false],
])('a second assignment %s', (_, end, person, start, refused) => {
  const first = { work_resource_id: 1, effective_start_date: at('03-01T09:00'), effective_end_date: end && at(end) };
  const added = { work_resource_id: person, effective_start_date: at(start) };
  expect(overlaps([first as ResourceAssignment], added as ResourceAssignment)).toBe(refused);
});

test.each([
  ['before a planned end', '06-15', { effective_end_date: at('07-31T17:00') }, true],
  ['on the last day', '06-10', { effective_end_date: at('06-09T20:00') }, true],
  ['after the last day', '06-11', { effective_end_date: at('06-09T20:00') }, false],
  ['before somebody was assigned', '06-14', { effective_start_date: at('06-15T08:00') }, true],
  ['before the assignment begins', '06-15', { effective_start_date: at('06-15T20:00') }, false],
  ['while it is switched off', '06-15', { enabled: false }, false],
])('hours of a day %s', (_, date, changes, isTaken) => {
  const line = { work_resource_id: 1, enabled: true, effective_start_date: at('03-01T09:00'), ...changes };
  const item = { resource_assignments: [line] } as WorkTask;
  const clock = { now: new Date(at('06-15T12:00')), utcOffset: 330 };
  expect(isAssigned(item, 1, day(date), clock)).toBe(isTaken);
});

test('leaders and devices compare days, assignments minutes', () => {
  expect(dayOrderFault(at('03-01T09:00'), at('03-01T08:59'))).toBeUndefined();
  expect(dayOrderFault(day('03-01'), day('02-28'))).toBeDefined();
  expect(timeOrderFault(at('03-01T09:00'), at('03-01T09:00'))).toBeUndefined();
  expect(timeOrderFault(at('03-01T09:00'), at('03-01T08:59'))).toBeDefined();
});

test.each([
  ['an open one closes the open leader', day('01-01'), undefined, TODAY],
  ['who ends no sooner than they start', day('09-01'), undefined, day('09-01')],
  ['one with an end closes nobody', day('01-01'), day('07-01'), undefined],
])('adding a leader: %s', (_, start_date, end_date, closed) => {
  const leaders = [{ start_date: day('01-01'), end_date: day('01-02') }, { start_date }] as ProjectLeader[];
  const after = leadersBefore(leaders, { start_date: TODAY, end_date } as ProjectLeader, TODAY);
  expect(after.map((one) => one.end_date)).toEqual([day('01-02'), closed]);
});

test("only the last line of a device's history is closed", () => {
  const ends = (...all: (string | undefined)[]) =>
    withLastClosed(
      all.map((effective_end_date) => ({ effective_start_date: day('01-01'), effective_end_date })),
      TODAY,
    ).map((line) => line.effective_end_date);
  expect(ends(undefined, undefined)).toEqual([undefined, TODAY]);
  expect(ends(undefined, day('02-01'))).toEqual([undefined, day('02-01')]);
});

test("hours add up without dust, and are worth the budget's rate to the cent", () => {
  const budget = { budgeted_amount: 1000, budgeted_hours: 30, total_billed_hours: 0.1 };
  expect(totalsOf(budget, 0.2, 2)).toEqual({
    total_billed_hours: 0.3,
    total_non_billed_hours: 2,
    total_logged_hours: 2.3,
    total_billed_amount: 10,
    total_non_billed_amount: 66.67,
  });
  expect(totalsOf({ budgeted_amount: 1000 }, 5).total_billed_amount).toBe(0);
  const currency = { lookup_id: 1, lookup_name: 'JPY' };
  expect(totalsOf({ ...budget, currency }, 0, 2).total_non_billed_amount).toBe(67);
});
