import { fanMetricPointsEnum } from '../../constants/figures.ts';
import { mostRewards, type FanMetricEntry, type FanMetricKind, type Points } from './fan-metric.ts';

export type FanCounts = Readonly<Record<FanMetricKind, number>>;

interface Report {
  readonly at: number;
  readonly counts: FanCounts;
  /** The sum of the shared heart rates. */
  readonly beats: number;
}

/** What one fan has done on a board. */
export interface FanTally {
  readonly counts: FanCounts;
  readonly beats: number;
  /** Of the last minute. */
  readonly recent: readonly Report[];
  /** Cheers that the fan could give at once. */
  readonly spare: number;
  readonly reportedAt: number;
  readonly sharedAt: number;
}

/** Nobody taps faster. What was done during a lost connection arrives at once, so some are saved up. */
const [CHEERS_PER_SECOND, MOST_SPARE] = [10, 300];
const [LOWEST_RATE, HIGHEST_RATE, SHARE_PAUSE] = [30, 230, 5000];
const MINUTE = fanMetricPointsEnum.FANMETRIC_FREQUENCY_IN_SEC * 1000;

/** Whether a heart can beat like that, and the fan's last heart rate is long enough ago. */
export const isNewHeartRate = (rate: number, at: number, sharedAt: number): boolean =>
  rate >= LOWEST_RATE && rate <= HIGHEST_RATE && at - sharedAt >= SHARE_PAUSE;

const NONE: FanCounts = { HEART_RATE: 0, CHEERS: 0, WHISTLES: 0, CLAPS: 0, WAVES: 0 };
export const NEW_FAN: FanTally = {
  counts: NONE,
  beats: 0,
  recent: [],
  spare: MOST_SPARE,
  reportedAt: 0,
  sharedAt: 0,
};

export const sumOfCounts = (all: readonly FanCounts[]): FanCounts => {
  const sum = { ...NONE };
  for (const counts of all) for (const kind of Object.keys(sum) as FanMetricKind[]) sum[kind] += counts[kind];
  return sum;
};

export const pointsOf = (counts: FanCounts, weights: Points): number =>
  Math.round((Object.keys(counts) as FanMetricKind[]).reduce((sum, kind) => sum + counts[kind] * weights[kind], 0));

/** Of the last minute, or less. */
export function latestOf({ recent }: FanTally, now: number, span = MINUTE): Omit<Report, 'at'> {
  const reports = recent.filter(({ at }) => at > now - span);
  return {
    counts: sumOfCounts(reports.map(({ counts }) => counts)),
    beats: reports.reduce((sum, { beats }) => sum + beats, 0),
  };
}

/**
 * Counts a report, and returns what of it counted: no more cheers than a person can give, no rewards that were not
 * earned, one heart rate at a time. Only the server's clock matters.
 */
export function afterReport(
  before: FanTally,
  entries: readonly FanMetricEntry[],
  now: number,
): { tally: FanTally; counted: FanMetricEntry[] } {
  const seconds = Math.max(0, now - before.reportedAt) / 1000;
  let spare = Math.min(MOST_SPARE, before.spare + seconds * CHEERS_PER_SECOND);
  let { sharedAt } = before;
  let beats = 0;
  const added = { ...NONE };
  const counts = (entry: FanMetricEntry): boolean => {
    const kind = entry.wellness_element;
    if (kind === 'CHEERS') return spare >= 1 && spare-- > 0;
    if (kind !== 'HEART_RATE') {
      const cheers = before.counts.CHEERS + added.CHEERS;
      return before.counts[kind] + added[kind] < mostRewards(kind, cheers);
    }
    const rate = Number(entry.value);
    if (!isNewHeartRate(rate, now, sharedAt)) return false;
    sharedAt = now;
    beats += rate;
    return true;
  };
  const counted = entries.filter((entry) => {
    if (!counts(entry)) return false;
    added[entry.wellness_element]++;
    return true;
  });
  const recent = before.recent.filter(({ at }) => at > now - MINUTE);
  return {
    counted,
    tally: {
      counts: sumOfCounts([before.counts, added]),
      beats: before.beats + beats,
      recent: counted.length ? [...recent, { at: now, counts: added, beats }] : recent,
      spare,
      reportedAt: now,
      sharedAt,
    },
  };
}
