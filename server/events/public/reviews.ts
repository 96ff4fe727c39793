import { event } from '../../../domain/events/event.ts';
import { RATED_CODE, review, REVIEW_CODES, STARS, type AverageRating } from '../../../domain/events/public/review.ts';
import { follower, following } from '../../../domain/facilities/details/follower.ts';
import { facility } from '../../../domain/facilities/sites/facility.ts';
import type { TenantRecord } from '../../../domain/records/references.ts';
import { networkOf } from '../../engine/session/network.ts';
import { Tries } from '../../admin/users/tries.ts';
import { badRequest, duplicate, Refusal, unlessRefused } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { collection } from '../../engine/records/collection.ts';
import { findShown } from '../../engine/records/read-records.ts';
import { whereCallerOversees } from '../../engine/records/where-caller.ts';
import { isGuest } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { findPublished } from './public-events.ts';

interface Rated extends Pick<TenantRecord, '_id' | 'enterprise'> {
  readonly key: 'event_id' | 'facility_id';
}

/** Ids are unique across collections, so one address serves facilities and public events. */
async function findRated(work: Work, id: string | undefined): Promise<Rated> {
  const place = /^\d{1,15}$/.test(id ?? '') && (await unlessRefused(findShown(facility, Number(id), work)));
  if (place) return { ...(place as TenantRecord), key: 'facility_id' };
  return { ...(await findPublished(work, id)), key: 'event_id' };
}

/** Visitors of a site share its network: this leaves room for all of them, and none for one who makes up devices. */
const guestRatings = new Tries('guest ratings', 50, 24 * 60);

/** A person's rating is theirs in whatever enterprise and on whatever device; guests share one profile, but no device. */
async function ownReview({ records, caller }: Work, { _id, key }: Rated, deviceId: unknown) {
  const ofRated = { path: key, is: _id };
  if (isGuest(caller)) {
    const onDevice = await records.find(review, { all: [ofRated, { path: 'device_id', is: String(deviceId ?? '') }] });
    return onDevice.find(({ user_profile_id }) => !user_profile_id);
  }
  return records.first(review, { all: [ofRated, { path: 'user_profile_id', is: caller.ownProfileIds }] });
}

async function countGuestRating({ tx, now }: Work, ratedId: number, ip: string): Promise<void> {
  const subject = `${ratedId} ${networkOf(ip)}`;
  if (await guestRatings.spent(tx, subject, now))
    throw new Refusal(429, 'Too many ratings from this network today', { text: 'REFUSALS.TOO_MANY_RATINGS' });
  await guestRatings.add(tx, subject, now);
}

async function averageOf(work: Work, id: string | undefined): Promise<AverageRating[]> {
  const { _id, key } = await findRated(work, id);
  const byStars = Object.fromEntries(STARS.map((stars) => [String(stars), { path: 'rating', is: stars }]));
  const counts = await work.records.count(review, { path: key, is: _id }, byStars);
  const sum = STARS.reduce((total, stars) => total + stars * counts[stars]!, 0);
  const fleetFollowStatus = !!(await work.records.first(follower, following(_id, work.caller.profileId)));
  return [{ avgRating: sum && Math.round((10 * sum) / counts.total) / 10, count: counts.total, fleetFollowStatus }];
}

export default [
  collection(review, {
    access: { read: 'admins', write: 'nobody' },
    visible: ({ work }) => whereCallerOversees(work, 'FACILITIES', 'EDIT'),
  }),
  route('GET', 'api/v1/fleet/avgrating/:id/:userId?', { handle: (work, { params }) => averageOf(work, params['id']) }),
  route('GET', 'api/v1/fleet/reviews/:id', {
    async handle(work, { params, query }) {
      const own = await ownReview(work, await findRated(work, params['id']), query['deviceId']);
      if (!own) throw new Refusal(400, 'Not rated yet', { code: REVIEW_CODES.NOT_RATED });
      return [{ rating: own.rating }];
    },
  }),
  route('GET', 'api/v1/fleet/reviewcheck/:id', {
    async handle(work, { params, query }) {
      if (await ownReview(work, await findRated(work, params['id']), query['deviceId']))
        throw new Refusal(400, 'Rated already', { code: RATED_CODE });
      return [];
    },
  }),
  route('POST', 'api/v1/fleet/reviews/:id', {
    async handle(work, { params, body: { rating, deviceId }, ip }) {
      const { records, caller } = work;
      if (typeof rating !== 'number' || !STARS.includes(rating)) throw badRequest('Not a rating');
      if (typeof deviceId !== 'string' || !deviceId || deviceId.length > 100) throw badRequest('Not a device');
      const rated = await findRated(work, params['id']);
      // The lock keeps two requests of one device from both finding no review.
      await (rated.key === 'event_id' ? records.hold(event, rated._id) : records.hold(facility, rated._id));
      if (await ownReview(work, rated, deviceId)) throw duplicate('Rated already');
      if (isGuest(caller)) await countGuestRating(work, rated._id, ip);
      await records.insert(review, {
        enterprise: rated.enterprise,
        [rated.key]: rated._id,
        rating,
        device_id: deviceId,
        user_profile_id: isGuest(caller) ? undefined : caller.profileId,
      });
      return { rating };
    },
  }),
];
