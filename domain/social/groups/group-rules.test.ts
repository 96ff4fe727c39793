import { expect, it } from 'vitest';
import { groupLimits } from './group-limits.ts';
import { locatedAddress } from './located-address.ts';

it('takes a limit of 0 for one that is not set', () => {
  expect(groupLimits({ max_group_members: 0, groupsParticipants: 0 })).toEqual({
    maxGroupMembers: 20,
    coordinatorCount: 5,
    maxLimit: 4,
    voiceCallEnabled: false,
  });
});

it.each([
  [{ primary_address_line1: 'Flat # 4 Hill Road', primary_city: 'Mysuru' }, ' 4 Hill Road, Mysuru'],
  [{ primary_address_line1: 'Hill Road', primary_address_line2: 'Door # 2 # back' }, 'Hill Road,  2 '],
  [{ primary_address_line1: '#4', PrimaryStateName: { state_name: 'Goa' }, primary_ZIP: '403' }, '#4, Goa 403'],
  [{ primary_city: 'Mysuru', PrimaryStateName: { state_name: 'Karnataka' } }, ''],
])('locates %o', (person, text) => expect(locatedAddress(person)).toBe(text));
