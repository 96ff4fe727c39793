import { event, type Event } from '../../../domain/events/event.ts';
import { review, REVIEW_CODES, STARS, type AverageRating } from '../../../domain/events/public/review.ts';
import { badRequest, duplicate, Refusal } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import { collection } from '../../engine/records/collection.ts';
import { isGuest } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { findPublished } from './public-events.ts';

/** Guests share one profile, so their devices tell them apart. */
const ownReview = ({ records, caller }: Work, { _id }: Event, deviceId: string) =>
  records.first(review, {
    all: [
      { path: 'event_id', is: _id },
      {
        any: [
          { path: 'device_id', is: deviceId },
          ...(isGuest(caller) ? [] : [{ path: 'user_profile_id', is: caller.profileId }]),
        ],
      },
    ],
  });

async function averageOf(work: Work, id: string | undefined): Promise<AverageRating[]> {
  const { _id } = await findPublished(work, id);
  const byStars = Object.fromEntries(STARS.map((stars) => [String(stars), { path: 'rating', is: stars }]));
  const counts = await work.records.count(review, { path: 'event_id', is: _id }, byStars);
  const sum = STARS.reduce((total, stars) => total + stars * counts[stars]!, 0);
  // Events have no followers.
  return [
    { avgRating: sum && Math.round((10 * sum) / counts.total) / 10, count: counts.total, fleetFollowStatus: false },
  ];
}

export default [
  collection(review, { access: { read: 'admins', write: 'nobody' } }),
  route('GET', 'api/v1/fleet/avgrating/:id/:userId?', { handle: (work, { params }) => averageOf(work, params['id']) }),
  route('GET', 'api/v1/fleet/reviews/:id', {
    async handle(work, { params, query }) {
      const own = await ownReview(work, await findPublished(work, params['id']), String(query['deviceId'] ?? ''));
      if (!own) throw new Refusal(400, 'Not rated yet', { code: REVIEW_CODES.NOT_RATED });
      return [{ rating: own.rating }];
    },
  }),
  route('POST', 'api/v1/fleet/reviews/:id', {
    async handle(work, { params, body: { rating, deviceId } }) {
      const { records, caller } = work;
      if (typeof rating !== 'number' || !STARS.includes(rating)) throw badRequest('Not a rating');
      if (typeof deviceId !== 'string' || !deviceId || deviceId.length > 100) throw badRequest('Not a device');
      const rated = await findPublished(work, params['id']);
      // The lock keeps two requests of one device from both finding no review.
      await records.hold(event, rated._id);
      if (await ownReview(work, rated, deviceId)) throw duplicate('Rated already');
      await records.insert(review, {
        enterprise: rated.enterprise,
        event_id: rated._id,
        rating,
        device_id: deviceId,
        user_profile_id: isGuest(caller) ? undefined : caller.profileId,
      });
      return { rating };
    },
  }),
];
