import { follower, following } from '../../../domain/facilities/details/follower.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import { badRequest, notAllowed, notFound } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { collection } from '../../engine/records/collection.ts';
import { findShown } from '../../engine/records/read-records.ts';
import { whereCallerOversees } from '../../engine/records/where-caller.ts';
import { isGuest } from '../../engine/session/caller.ts';

export default [
  collection(follower, {
    access: { read: 'admins', write: 'nobody' },
    visible: ({ work }) => whereCallerOversees(work, 'FACILITIES', 'EDIT'),
    async otherRemoved({ record: { _id }, core: { path }, work: { records } }) {
      if (path === facility.path) await records.removeAll(follower, { path: 'facility_id', is: _id });
    },
  }),
  route('POST', 'api/v1/fleet/follow', {
    async handle(work, { body: { fleetId, status } }) {
      const { records, caller } = work;
      // Guests share one profile.
      if (isGuest(caller)) throw notAllowed();
      if (!Number.isSafeInteger(fleetId)) throw badRequest('Not a facility');
      if (status !== 'Following' && status !== 'Unfollowed') throw badRequest('Not a status');
      // The lock keeps a double tap from storing two records.
      const place = await records.hold(facility, fleetId as number);
      if (!place) throw notFound();
      if (status === 'Following') await findShown(facility, place._id, work);
      const stored = await records.first(follower, following(place._id, caller.profileId));
      if (status === 'Unfollowed' && stored) await records.remove(follower, stored._id);
      if (status === 'Following' && !stored)
        await records.insert(follower, {
          enterprise: place.enterprise,
          facility_id: place._id,
          user_profile_id: caller.profileId,
        });
      return { status };
    },
  }),
];
