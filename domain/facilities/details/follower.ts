import { number } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

/** A person who follows a facility. */
export interface Follower extends TenantRecord {
  facility_id: number;
  user_profile_id: number;
}

/** What a page sends. The server takes the person from the session, and the enterprise from the facility. */
export interface FollowRecord {
  enterprise: object;
  fleetId: number;
  userId: number;
  status: 'Following' | 'Unfollowed';
}

export const follower = core<Follower>({
  path: 'facilityfollowers',
  display: 'user_profile_id',
  fields: { facility_id: number({ required: true }), user_profile_id: number({ required: true }) },
  indexed: ['facility_id', 'user_profile_id'],
});

export const following = (facilityId: number, profileId: number) => ({
  all: [
    { path: 'facility_id', is: facilityId },
    { path: 'user_profile_id', is: profileId },
  ],
});
