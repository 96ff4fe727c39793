/*
 * Checks subscriptionMode() with a table of cases, each with a name, the properties that matter
 * and the expected mode. The selected enterprise has the id 1 throughout and the default one the
 * id 4, so a case about the selected one sets _id to 1.
 */
import { expect, test } from 'vitest';
import { subscriptionMode, type EnterpriseSubscription } from './subscription-mode.ts';

const member = (lookup_name: string) => ({ userProfileId: 5, userProfileStatus: { lookup_id: 1, lookup_name } });
const asked = { action: 'SUBSCRIBE' } as const;

// Being the selected enterprise rules out subscribing but not leaving: an active member who asks
// gets 'unsubscribe', and one who has not asked gets 'notice'.
test.each<[string, Partial<EnterpriseSubscription>, ReturnType<typeof subscriptionMode>]>([
  ['a free enterprise', {}, 'subscribe'],
  ['one that the person has left', { ...asked, ...member('INACTIVE') }, 'subscribe'],
  ['one that the person is in', { ...asked, ...member('ACTIVE') }, 'unsubscribe'],
  ['the selected one, as a member', { ...asked, ...member('ACTIVE'), _id: 1 }, 'unsubscribe'],
  [
    'one that the person administers',
    { ...asked, ...member('ACTIVE'), userProfileRole: 'ENTERPRISE_ADMIN' },
    undefined,
  ],
  ['the selected one, from outside', { ...asked, _id: 1 }, undefined],
  ['a predefined one', { is_predefined: true }, 'notice'],
  ['a predefined one, asked for', { ...asked, is_predefined: true }, undefined],
  ['the selected one, not asked for', { ...member('ACTIVE'), _id: 1 }, 'notice'],
])('%s', (_name, enterprise, mode) => {
  // The properties of the case are spread last and so replace the defaults.
  expect(
    subscriptionMode(
      { _id: 4, enterprise_name: 'Maple School', shortName: 'Maple', is_predefined: false, ...enterprise },
      1,
    ),
  ).toBe(mode);
});
