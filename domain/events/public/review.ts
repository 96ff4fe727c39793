import { number, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';

export const STARS: readonly number[] = [1, 2, 3, 4, 5];

/** The codes of the answers with status 400. */
export const REVIEW_CODES = { TOKEN_EXPIRED: '9961', NOT_RATED: '9997' } as const;
/** A facility's review check says the opposite with the same code. */
export const RATED_CODE = '9997';

/** The stars that one person, or one guest's device, has given a public event or a facility. */
export interface Review extends TenantRecord {
  event_id?: number;
  facility_id?: number;
  rating: number;
  device_id: string;
  /** Guests have none. */
  user_profile_id?: number;
}

export interface AverageRating {
  avgRating: number;
  count: number;
  fleetFollowStatus: boolean;
}

export const review = core<Review>({
  path: 'reviews',
  display: 'rating',
  fields: {
    event_id: number(),
    facility_id: number(),
    rating: number({ required: true, min: 1, max: STARS.length }),
    device_id: text({ required: true, max: 100 }),
    user_profile_id: number(),
  },
  indexed: ['event_id', 'facility_id', 'rating', 'device_id', 'user_profile_id'],
});
