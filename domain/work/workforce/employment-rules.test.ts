import { expect, it } from 'vitest';
import { closedBy, inDateOrder } from './dated-lines.ts';
import { experienceOf, followedBy, switchProfile } from './employment-rules.ts';
import { currentProfile, employmentOf, type EmploymentProfile } from './work-resource.ts';

const today = '2026-03-15T00:00:00.000Z';
const reason = { lookup_id: 7, lookup_name: 'OTHER' };

it.each([
  ['2026-03-16', 120, 120],
  ['2026-03-15', undefined, 1],
  ['2026-03-05', 120, 131],
])('joined on %s with %s earlier days, the experience is %s days', (day, prior_total_experience, total) => {
  const resource = { joining_date: `${day}T00:00:00.000Z`, prior_total_experience };
  expect(experienceOf(resource, '2026-03-15').total_experience).toBe(total);
});

it('keeps one employment profile current', () => {
  const profiles: EmploymentProfile[] = [
    { resource_number: 'old', is_enabled: false, effective_end_date: '2025-01-01' },
    { resource_number: 'new', is_enabled: true, effective_end_date: '' },
  ];
  const resumed = switchProfile(profiles, 0, { reason_activate: reason }, today);
  expect(resumed).toMatchObject([
    { is_enabled: true, effective_end_date: '2025-01-01', reason_activate: reason, reason_inactivate: '' },
    { is_enabled: false, effective_end_date: today },
  ]);
  expect(employmentOf({ employment_profile: resumed })).toEqual({ resource_number: 'old' });
  const employment_profile = switchProfile(profiles, 1, { reason_inactivate: reason }, today);
  expect(currentProfile({ employment_profile })).toBeUndefined();
});

it.each([
  ['ahead', '2026-04-01', {}, '2026-03-31'],
  ['late', '2026-03-01', {}, '2026-02-28'],
  ['on the day that the last one began', '2026-01-01', {}, '2026-01-01'],
  ['after the last one had ended', '2026-03-01', { effective_end_date: '2026-01-31' }, '2026-01-31'],
  [
    'after one that was taken up again',
    '2026-03-01',
    { effective_end_date: '2026-01-31', reason_activate: reason },
    '2026-02-28',
  ],
])('a profile entered %s follows the last one', (_, effective_start_date, last, end) => {
  const current = { effective_start_date: '2026-01-01', effective_end_date: '', is_enabled: true, ...last };
  const [before] = followedBy([current], { effective_start_date }, today);
  expect(before).toMatchObject({ is_enabled: false, effective_end_date: `${end}T00:00:00.000Z` });
});

it('ends the open line only for another open one, and never before its start', () => {
  const open = { effective_start_date: '2026-01-01', effective_end_date: '' };
  expect(closedBy([open, open], open, today).map((line) => line.effective_end_date)).toEqual([today, '']);
  expect(closedBy([open], { ...open, effective_end_date: '2026-02-01' }, today)).toEqual([open]);
  const [coming] = closedBy([{ ...open, effective_start_date: '2026-06-01' }], open, today);
  expect(inDateOrder(coming!)).toBeUndefined();
  expect(inDateOrder({ ...open, effective_end_date: '2025-12-31' })).toBeDefined();
});
