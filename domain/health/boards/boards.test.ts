/*
 * Pins down the arithmetic of rewards and points on a live board and the way a widget's HTML takes
 * its figures, with fixed inputs and no shared state.
 */
import { expect, it } from 'vitest';
import { filledWidget } from './board-widgets.ts';
import { fanMetricOf, mostRewards, rewardsAt, type FanMetricEntry } from './fan-metric.ts';

it.each([
  [0, []],
  [10, ['CLAPS']],
  [25, ['WHISTLES']],
  [30, ['CLAPS', 'WAVES']],
  [31, []],
  [50, ['WHISTLES', 'CLAPS']],
  [150, ['WHISTLES', 'CLAPS', 'WAVES']],
])('the cheer that makes %i earns %j', (total, rewards) => {
  expect(rewardsAt(total)).toEqual(rewards);
});

it("counts a minute's points, up to the end of the scale, and never more rewards than cheers can earn", () => {
  const now = new Date('2026-05-01T12:01:00Z');
  const entry = (wellness_element: FanMetricEntry['wellness_element'], date = '2026-05-01T12:00:30Z') => ({
    wellness_element,
    date,
  });
  // The last cheer is a second too old for the minute before `now`, so the 7 points come from the
  // first three entries.
  const entries = [entry('CHEERS'), entry('CLAPS'), entry('HEART_RATE'), entry('CHEERS', '2026-05-01T11:59:59Z')];
  expect(fanMetricOf(entries, now)).toBe(7);
  expect(
    fanMetricOf(
      Array.from({ length: 60 }, () => entry('WAVES')),
      now,
    ),
  ).toBe(100);
  // Rounded up, as a fan's single cheer may be the one that completes the board's 25: 26 / 25
  // gives 2.
  expect([0, 1, 25, 26].map((cheers) => mostRewards('WHISTLES', cheers))).toEqual([0, 1, 1, 2]);
});

it.each([
  ['{{hrAvg}} bpm', { hrAvg: 72.6 }, '72 bpm'],
  ['{{hrAvg}} bpm', { hrAvg: '72.6' }, '72 bpm'],
  ['{{hrAvg}} bpm', { hrAvg: 0 }, '-- bpm'],
  ['{{hrAvg}} bpm', {}, '-- bpm'],
  ['{{name}} {{name}}', { name: '2 <b>Fast</b>' }, '2 &#60;b&#62;Fast&#60;/b&#62; {{name}}'],
  ['{{name}} {{hrAvg}}', { name: '{{hrAvg}}', hrAvg: 60 }, '{{hrAvg}} 60'],
  ['{{path}}/{{other}}', { path: '007' }, '007/{{other}}'],
])('fills %s from %j', (html, figures, filled) => {
  // The space in `hrAvg ` shows that labels are trimmed. Inserted text isn't scanned again, and
  // `path` is plain, which keeps the zeros of 007.
  expect(filledWidget(html, ['hrAvg ', 'name', 'path'], figures, ['path'])).toBe(filled);
});
