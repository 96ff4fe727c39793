import type { Actor } from '../../records/actor.ts';
import type { TreasureHunt } from './treasure-hunt.ts';

export type HuntStatus = 'YET_TO_START' | 'IN_PROGRESS' | 'CLOSED';

/** A hunt is still in progress at the instant of its end. */
export function huntStatus(hunt: Pick<TreasureHunt, 'start_datetime' | 'end_datetime'>, now: Date): HuntStatus {
  if (now > new Date(hunt.end_datetime)) return 'CLOSED';
  return now < new Date(hunt.start_datetime) ? 'YET_TO_START' : 'IN_PROGRESS';
}

export const mayExtendHunt = (hunt: TreasureHunt, { me, now }: Pick<Actor, 'me' | 'now'>) =>
  hunt.organizer.user_profile_id === me && huntStatus(hunt, now) === 'IN_PROGRESS';
