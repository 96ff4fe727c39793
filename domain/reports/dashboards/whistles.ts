/*
 * Counts cheers up to a new whistle and tracks how many earned whistles are used. Each step
 * returns a new state, or the given one where nothing changes, and whatever raises the earned or
 * used count ends in withRemaining, so the remainder is derived from the two totals.
 */
import { fanMetricPointsEnum } from '../../constants/figures.ts';

/** An empty text means that a count is not known. */
export interface Whistles {
  /** Given since the last whistle was earned. */
  readonly cheers: number;
  readonly totalWhistles: number;
  readonly reddemedWhistles: number | '';
  readonly remainingWhistles?: number | '';
}

export const NO_WHISTLES: Whistles = { cheers: 0, totalWhistles: 0, reddemedWhistles: 0 };

export const withRemaining = (now: Whistles): Whistles => ({
  ...now,
  remainingWhistles: Math.max(0, now.totalWhistles - Number(now.reddemedWhistles)),
});

export const afterCheer = (now: Whistles): Whistles =>
  now.cheers + 1 < fanMetricPointsEnum.WHISTLES
    ? { ...now, cheers: now.cheers + 1 }
    : withRemaining({ ...now, cheers: 0, totalWhistles: now.totalWhistles + 1 });

export function afterWhistle(now: Whistles): Whistles {
  const { totalWhistles, reddemedWhistles: used } = now;
  if (totalWhistles < 1) return now;
  // With 3 earned and 1 used, this gives 2 used and 1 left. An unknown used count has nothing to
  // add to, and at 3 of 3 nothing is left, so both only refresh the remainder.
  return withRemaining(used === '' || used >= totalWhistles ? now : { ...now, reddemedWhistles: used + 1 });
}

/** From the texts that the device has stored. */
export function restoredWhistles(now: Whistles, earned?: string | null, used?: string | null): Whistles {
  // Negated so that absent or unreadable texts, which become NaN, end here as well.
  if (!(Number(earned) > 0)) return { ...now, remainingWhistles: '' };
  const known = withRemaining({ ...now, totalWhistles: Number(earned), reddemedWhistles: used ? Number(used) : '' });
  return { ...known, remainingWhistles: known.remainingWhistles || '' };
}
