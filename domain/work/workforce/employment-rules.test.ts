import { expect, it } from 'vitest';
import { closedBy, inDateOrder } from './dated-lines.ts';
import { experienceOf, switchProfile, termsOf, withOneCurrent } from './employment-rules.ts';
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
    { is_enabled: true, effective_end_date: '', reason_activate: reason, reason_inactivate: '' },
    { is_enabled: false, effective_end_date: today },
  ]);
  expect(employmentOf({ employment_profile: resumed })).toEqual({ resource_number: 'old' });
  const employment_profile = switchProfile(profiles, 1, { reason_inactivate: reason }, today);
  expect(currentProfile({ employment_profile })).toBeUndefined();
});

const first = { _id: 1, effective_start_date: '2026-01-01', effective_end_date: '', is_enabled: true };
const added = (effective_start_date: string, more = {}) => ({ ...first, _id: 2, effective_start_date, ...more });
it.each([
  ['a promotion', first, added('2026-04-01'), ['2026-03-31', undefined]],
  [
    'a promotion in a fixed term',
    { ...first, effective_end_date: '2026-12-31' },
    added('2026-04-01'),
    ['2026-03-31', undefined],
  ],
  ['one on the first day of the last one', first, added('2026-01-01'), ['2026-01-01', undefined]],
  ['a return', { ...first, effective_end_date: '2026-01-31' }, added('2026-03-01'), ['2026-01-31', undefined]],
  ['one after an activated one', { ...first, reason_activate: reason }, added('2026-04-01'), ['2026-03-31', undefined]],
  [
    'a secondment that is entered after a return',
    { ...first, activated_on: today },
    added('2026-02-01', { effective_end_date: '2026-02-15' }),
    ['2026-01-31', '2026-02-15'],
  ],
  ['an earlier job', first, added('2024-01-01', { effective_end_date: '2024-12-31' }), ['2024-12-31', undefined]],
])('%s leaves one profile current, and each day to one', (_, last, one, ends) => {
  const employment_profile = withOneCurrent({ employment_profile: [last, one] }, today);
  const terms = termsOf({ employment_profile });
  expect(terms.map((term) => term.last)).toEqual(ends);
  expect(terms.map(({ line }) => line.is_enabled)).toEqual([false, true]);
});

it.each([
  ['until the next new one', '', '2026-03-31'],
  ['until the end that was entered since', '2026-03-20', '2026-03-20'],
])('an activated profile lasts %s, whatever came between', (_name, effective_end_date, last) => {
  const between = added('2026-02-01', { is_enabled: false, effective_end_date: '2026-02-15' });
  const resumed = { ...first, activated_on: '2026-02-15', effective_end_date };
  const employment_profile = withOneCurrent({ employment_profile: [resumed, between, added('2026-04-01')] }, today);
  expect(termsOf({ employment_profile }).map((term) => term.last)).toEqual([last, '2026-02-15', undefined]);
});

it('follows a profile that is corrected or removed after it was saved', () => {
  const fixedTerm = { ...first, effective_end_date: '2026-12-31' };
  const saved = withOneCurrent({ employment_profile: [fixedTerm, added('2026-04-01')] }, today);
  const postponed = saved.with(1, { ...saved[1]!, effective_start_date: '2026-04-15' });
  expect(termsOf({ employment_profile: postponed })[0]!.last).toBe('2026-04-14');
  expect(withOneCurrent({ employment_profile: [saved[0]!] }, today)).toEqual([fixedTerm]);
});

it.each([
  ['the last of two', '2026-02-01', ['2026-01-31', '2026-03-15']],
  ['one that was only planned', '2026-04-01', ['2026-03-15']],
])('whoever leaves %s has left for good', (_name, start, lastDays) => {
  const fixedTerm = { ...first, effective_end_date: '2026-12-31' };
  const saved = withOneCurrent({ employment_profile: [fixedTerm, added(start)] }, today);
  const left = switchProfile(saved, 1, { reason_inactivate: reason }, today);
  expect(withOneCurrent({ employment_profile: left }, today)).toEqual(left);
  expect(termsOf({ employment_profile: left }).map(({ last }) => last)).toEqual(lastDays);
});

it('whoever is inactivated some days ahead stays so until their last day', () => {
  const [left] = switchProfile([first], 0, { reason_inactivate: reason }, today);
  const employment_profile = [{ ...left!, effective_end_date: '2026-03-20' }];
  expect(withOneCurrent({ employment_profile }, today)).toEqual(employment_profile);
});

it('whoever goes back to the first of two planned profiles stays until it starts', () => {
  const planned = [first, added('2026-04-01'), added('2026-05-01', { _id: 3 })];
  const employment_profile = switchProfile(withOneCurrent({ employment_profile: planned }, today), 1, {}, today);
  expect(termsOf({ employment_profile }).map(({ last }) => last)).toEqual(['2026-03-31', undefined]);
});

it('a contract still ends when its holder goes back to it', () => {
  const contract = { ...first, effective_end_date: '2026-12-31' };
  const promoted = withOneCurrent({ employment_profile: [contract, added('2026-03-01')] }, today);
  const employment_profile = switchProfile(promoted, 0, { reason_activate: reason }, today);
  expect(termsOf({ employment_profile }).map(({ last }) => last)).toEqual(['2026-12-31', '2026-03-15']);
});

it.each([
  ['', today],
  ['2026-01-31', '2026-01-31T00:00:00.000Z'],
  ['2026-12-31', today],
])('a profile with the end "%s" that is inactivated has ended by then', (effective_end_date, end) => {
  const [line] = switchProfile([{ ...first, effective_end_date }], 0, { reason_inactivate: reason }, today);
  expect(line).toMatchObject({ is_enabled: false, effective_end_date: end, reason_inactivate: reason });
});

it('ends the open line only for another open one, and never before its start', () => {
  const open = { effective_start_date: '2026-01-01', effective_end_date: '' };
  expect(closedBy([open, open], open, today).map((line) => line.effective_end_date)).toEqual([today, '']);
  expect(closedBy([open], { ...open, effective_end_date: '2026-02-01' }, today)).toEqual([open]);
  const [coming] = closedBy([{ ...open, effective_start_date: '2026-06-01' }], open, today);
  expect(inDateOrder(coming!)).toBeUndefined();
  expect(inDateOrder({ ...open, effective_end_date: '2025-12-31' })).toBeDefined();
});
