import { expect, it } from 'vitest';
import { switchProfile, termsOf } from '../../../domain/work/workforce/employment-rules.ts';
import type { EmploymentProfile } from '../../../domain/work/workforce/work-resource.ts';
import activatedProfiles from './activated-profiles.ts';

it.each([
  ['a planned promotion that was cancelled', '2026-04-01', '2026-04-01', '2025-12-31', '2026-06-30'],
  // It is still the day before in the time zone of the stamps.
  ['a secondment that ended in the morning in Sydney', '2026-02-01', '2026-03-16', '', '2026-06-30'],
  ['a secondment', '2026-02-01', '2026-02-28', '2026-05-31', '2026-05-31'],
  ['a secondment of somebody who has left since', '2026-02-01', '2026-02-28', '2026-03-18', '2026-03-18'],
  ['a traineeship', '2025-01-01', '2025-12-31', '2026-03-10', '2026-03-10', 'reason_inactivate'],
])('after an update, %s has not ended the profile that went on', async (_, start, end, own, last, reason?: string) => {
  let profiles: EmploymentProfile[] = [
    {
      effective_start_date: '2026-01-01',
      effective_end_date: own,
      is_enabled: true,
      [reason ?? 'reason_activate']: { lookup_id: 7, lookup_name: 'OTHER' },
      last_updatedAt: '2026-03-15T22:30:00.000Z',
    },
    { effective_start_date: start, effective_end_date: end, is_enabled: false },
  ];
  const records = {
    find: async () => [{ _id: 1, employment_profile: profiles }],
    updateQuietly: async (_core: unknown, _id: number, changes: { employment_profile: EmploymentProfile[] }) =>
      void (profiles = changes.employment_profile),
  };
  await activatedProfiles.run({ work: { records, now: new Date('2026-03-20') } } as never);
  const employment_profile = switchProfile(profiles, 0, {}, '2026-06-30');
  expect(termsOf({ employment_profile }).find((term) => term.start === '2026-01-01')!.last).toBe(last);
});
