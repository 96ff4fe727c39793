/*
 * Holds in memory what fans have done on one board and works out the messages for phones and the
 * hall screen. Stored counts enter through `restore` and live ones through `report`; both keep the
 * fan's tally, the counters and the cheers by star in step. `active` picks the fans with recent
 * acts, and its result goes into `averages` and `hallMessage`. What still has to be written waits
 * in `shared` and in the counters that `unstored` returns.
 */
import { fanMetricPointsEnum as points } from '../../../domain/constants/figures.ts';
import {
  LEADERBOARD,
  type BoardSocketMessage,
  type FanProfile,
  type FigureKey,
  type LeaderboardEntry,
  type LiveEventMessage,
  type LiveFigure,
} from '../../../domain/health/boards/board-messages.ts';
import { POINTS, type FanMetricEntry, type FanMetricKind } from '../../../domain/health/boards/fan-metric.ts';
import {
  afterReport,
  latestOf,
  NEW_FAN,
  pointsOf,
  sumOfCounts,
  type FanCounts,
  type FanTally,
} from '../../../domain/health/boards/fan-tally.ts';
import type { WellnessTransaction } from '../../../domain/health/wellness-transaction.ts';

const [LEADERS, HALF_MINUTE] = [10, 30_000];
const TOPS = ['CHEERS', 'WHISTLES', 'CLAPS', 'WAVES'] as const;

/** How often a fan has done something, and the record that holds the count. */
export interface Counter {
  readonly kind: FanMetricKind;
  readonly team_id: number;
  readonly star_id: number;
  count: number;
  /**
   * The count that the record holds. Whoever writes the record has to bring this level with
   * `count`, or `unstored` returns the counter again.
   */
  stored: number;
  recordId?: number;
}

export interface Fan {
  readonly id: number;
  /**
   * `restore` leaves this unset. A fan without a profile gets no row on the leaderboard and no top
   * figure.
   */
  profile?: FanProfile;
  /**
   * 0 stands for no team.
   */
  team_id: number;
  tally: FanTally;
  readonly counters: Map<string, Counter>;
}

/**
 * `counts` and `beats` cover only the recent span that `latestOf` looks at; the totals stay in
 * `fan.tally`.
 */
interface Active {
  readonly fan: Fan;
  readonly counts: FanCounts;
  readonly beats: number;
}

/**
 * A count of 0 gives 0, where the division would give NaN or Infinity.
 */
const average = (sum: number, count: number) => (count ? Math.round(sum / count) : 0);

const sum = (values: readonly number[]) => values.reduce((all, one) => all + one, 0);

/** The average of all that was shared; 0 when nothing was. */
const heartRateOf = (shared: readonly { readonly counts: FanCounts; readonly beats: number }[]): number =>
  average(sum(shared.map(({ beats }) => beats)), sum(shared.map(({ counts }) => counts.HEART_RATE)));

/** What all fans have done at one event, or on the board of an enterprise. */
export class EventBoard {
  readonly about: WellnessTransaction['object'];
  readonly fans = new Map<number, Fan>();
  /** Shared heart rates that are yet to be stored. */
  readonly shared: { readonly fan: Fan; readonly value: number; readonly at: number }[] = [];
  /** What each kind counts in the fan metric. */
  weights = POINTS;
  /**
   * Totals by star over all fans, kept beside the counters so that a message needn't add them up
   * again.
   */
  readonly #cheers = new Map<number, number>();
  /** The totals that the last message made known. */
  #published = new Map<number, number>();

  constructor(about: WellnessTransaction['object']) {
    this.about = about;
  }

  fan(id: number): Fan {
    // New fans share the one `NEW_FAN` object, so a tally has to be replaced and must not be
    // changed in place.
    const known = this.fans.get(id) ?? { id, team_id: 0, tally: NEW_FAN, counters: new Map() };
    this.fans.set(id, known);
    return known;
  }

  /** Takes in what was stored. */
  restore(id: number, { kind, ...counter }: Counter, beats = 0): void {
    const fan = this.fan(id);
    // The last one is whom the fan cheers for.
    if (counter.team_id) fan.team_id = counter.team_id;
    // Adds to what is there, so several records of a kind build up: 26 cheers for one star and 4
    // for another give 30.
    const counts = { ...fan.tally.counts, [kind]: fan.tally.counts[kind] + counter.count };
    fan.tally = { ...fan.tally, counts, beats: fan.tally.beats + beats };
    if (kind === 'CHEERS') this.#add(counter.star_id, counter.count);
    // The key is built as in `report`, so later acts go on counting in the same record. Without a
    // record id the totals grow, but no counter is made.
    if (counter.recordId) fan.counters.set([kind, counter.team_id, counter.star_id].join(), { kind, ...counter });
  }

  /** Returns whether anything counted. */
  report(id: number, profile: FanProfile, team_id: number, entries: readonly FanMetricEntry[], now: number): boolean {
    const fan = this.fan(id);
    // `afterReport` decides which entries count; the rest leave no trace in the counters or the
    // cheers.
    const { tally, counted } = afterReport(fan.tally, entries, now);
    // The profile and the team are taken over even when no entry counted.
    Object.assign(fan, { tally, profile, team_id });
    for (const { wellness_element: kind, star_id = 0, value } of counted) {
      // Each reading waits as an item of its own, because a heart rate is a value and not
      // something to count up.
      if (kind === 'HEART_RATE') this.shared.push({ fan, value: Number(value), at: now });
      else {
        // Only cheers are kept apart by team and star. The other kinds use 0 for both, which gives
        // one counter for each fan and kind.
        const place = kind === 'CHEERS' ? { team_id, star_id } : { team_id: 0, star_id: 0 };
        const key = [kind, place.team_id, place.star_id].join();
        // A new counter starts with `stored` at 0, so its first act already makes it differ and
        // `unstored` picks it up.
        const counter = fan.counters.get(key) ?? { kind, ...place, count: 0, stored: 0 };
        counter.count++;
        fan.counters.set(key, counter);
      }
      if (kind === 'CHEERS') this.#add(star_id, 1);
    }
    return counted.length > 0;
  }

  /**
   * Adds over teams: a fan who gave a star 20 cheers in one team and 6 in another has 26. An
   * unknown fan has 0, and asking doesn't create one.
   */
  cheersOf(id: number, starId: number): number {
    const counters = [...(this.fans.get(id)?.counters.values() ?? [])];
    return counters.reduce((sum, one) => sum + (one.kind === 'CHEERS' && one.star_id === starId ? one.count : 0), 0);
  }

  /** As the last message left it: the next one adds to it. */
  publishedCheers(starId: number): number {
    return this.#published.get(starId) ?? 0;
  }

  /** The cheers since the last call, by star. */
  publishCheers(): Record<string, number> {
    const before = this.#published;
    // This has to be a copy. With the same map in both fields, later cheers would raise the
    // baseline too and each difference would be 0.
    this.#published = new Map(this.#cheers);
    // With 26 made known and a total of 30 the star gets 4. Stars without new cheers are left out,
    // so a second call straight after gives an empty object.
    return Object.fromEntries(
      [...this.#cheers]
        .map(([star, total]) => [star, total - (before.get(star) ?? 0)] as const)
        .filter(([, added]) => added),
    );
  }

  active(now: number): Active[] {
    // The cheap look at `recent` comes first. Acts in it may already be too old for `latestOf`, so
    // fans whose counts are all 0 are dropped afterwards.
    return [...this.fans.values()]
      .filter(({ tally }) => tally.recent.length)
      .map((fan) => ({ fan, ...latestOf(fan.tally, now) }))
      .filter(({ counts }) => Object.values(counts).some(Boolean));
  }

  averages(active: readonly Active[], teamId: number): BoardSocketMessage {
    // A `teamId` of 0 takes in all fans.
    const isIn = ({ team_id }: Fan) => !teamId || team_id === teamId;
    const team = active.filter(({ fan }) => isIn(fan));
    const all = [...this.fans.values()].filter(isIn).map(({ tally }) => tally);
    // Nobody shares one every minute.
    const hrAvg = heartRateOf(team) || heartRateOf(all);
    // Each fan is capped before the average is taken, so one very busy fan can't lift it without
    // limit.
    const fanMetric = sum(team.map(({ counts }) => this.#onScale(counts)));
    // Spreading 0 adds nothing, so the message has no `Heart_Rate` when nobody has shared one.
    return {
      ...(hrAvg && { Heart_Rate: { hrAvg } }),
      Fanmetric: { fmAvg: average(fanMetric, team.length) },
    };
  }

  /** Counters that have moved since they were stored. Fans' apps store the whistles. */
  unstored(): { readonly fan: Fan; readonly counter: Counter }[] {
    return [...this.fans.values()].flatMap((fan) =>
      [...fan.counters.values()]
        .filter(({ kind, count, stored }) => kind !== 'WHISTLES' && count !== stored)
        .map((counter) => ({ fan, counter })),
    );
  }

  /** All whose names the screen in the hall shows. */
  best(): Fan[] {
    // The set keeps a fan who leads in several kinds from appearing twice.
    return [...new Set([...this.#leaders(), ...TOPS.flatMap((kind) => this.#topOf(kind))])];
  }

  #leaders(): Fan[] {
    return this.#best(({ tally }) => this.#points(tally.counts), LEADERS);
  }

  #topOf(kind: FanMetricKind): Fan[] {
    return this.#best(({ tally }) => tally.counts[kind], 1);
  }

  hallMessage(active: readonly Active[], now: number): LiveEventMessage {
    const fans = [...this.fans.values()].map(({ tally }) => tally);
    const [latest, total] = [
      sumOfCounts(active.map(({ counts }) => counts)),
      sumOfCounts(fans.map((one) => one.counts)),
    ];
    // A plain count has no average, hence the zeros; the heart rate and the fan metric below bring
    // their own.
    const counted = (kind: FanMetricKind): LiveFigure => ({
      latest_count: latest[kind],
      latest_avg: 0,
      total_count: total[kind],
      total_avg: 0,
    });
    // Gives undefined when nobody has a value above 0 or the first fan has no profile. The next
    // fan doesn't move up.
    const top = ([fan]: readonly Fan[], of: (counts: FanCounts) => number): LiveFigure | undefined =>
      fan?.profile && {
        latest_count: of(latestOf(fan.tally, now).counts),
        latest_avg: 0,
        total_count: of(fan.tally.counts),
        total_avg: 0,
        user_profile: fan.profile,
      };
    const topCounted = (kind: FanMetricKind) => top(this.#topOf(kind), (counts) => counts[kind]);
    // Cheers of the last 30 seconds, for `LATEST_CHEERS` alone; the other latest figures use the
    // default span of `latestOf`.
    const cheers = active.map(({ fan }) => latestOf(fan.tally, now, HALF_MINUTE).counts.CHEERS);
    const figures: Partial<Record<FigureKey, LiveFigure | undefined>> = {
      CHEERS: counted('CHEERS'),
      LATEST_CHEERS: { ...counted('CHEERS'), latest_count: sum(cheers) },
      CLAPS: counted('CLAPS'),
      WHISTLES: counted('WHISTLES'),
      WAVES: counted('WAVES'),
      HEART_RATE: {
        ...counted('HEART_RATE'),
        latest_avg: heartRateOf(active),
        total_avg: heartRateOf(fans),
      },
      FANMETRIC: {
        latest_count: active.length,
        latest_avg: average(sum(active.map(({ counts }) => this.#onScale(counts))), active.length),
        total_count: fans.length,
        total_avg: average(this.#points(total), fans.length),
      },
      TOP_FANMETRIC: top(this.#leaders(), (counts) => this.#points(counts)),
      ...Object.fromEntries(TOPS.map((kind) => [`TOP_${kind}`, topCounted(kind)])),
    };
    return { ...(figures as LiveEventMessage), [LEADERBOARD]: this.#leaders().flatMap((fan) => this.#rowOf(fan)) };
  }

  /**
   * Fans with a value of 0 are dropped. On equal values the lower id comes first, which keeps the
   * order steady from one message to the next: of fans 9 and 4 with 30 points each, 4 leads.
   */
  #best(value: (fan: Fan) => number, count: number): Fan[] {
    return [...this.fans.values()]
      .filter((fan) => value(fan))
      .sort((a, b) => value(b) - value(a) || a.id - b.id)
      .slice(0, count);
  }

  #add(star: number, count: number): void {
    this.#cheers.set(star, (this.#cheers.get(star) ?? 0) + count);
  }

  /**
   * Points are stored nowhere. They follow from the counts and the present `weights`, so a change
   * of weights also revalues earlier acts.
   */
  #points(counts: FanCounts): number {
    return pointsOf(counts, this.weights);
  }

  #onScale(counts: FanCounts): number {
    return Math.min(this.#points(counts), points.FANMETRIC_SLIDER_MAX_VALUE);
  }

  /**
   * A list of one or none, so that `flatMap` leaves out fans without a profile. The leaderboard
   * can then have fewer rows than `LEADERS`.
   */
  #rowOf({ profile, tally: { counts } }: Fan): LeaderboardEntry[] {
    if (!profile) return [];
    return [
      {
        user_profile: profile,
        Cheers: counts.CHEERS,
        Claps: counts.CLAPS,
        Whistles: counts.WHISTLES,
        Wave: counts.WAVES,
        Heart_Rate: counts.HEART_RATE,
        FANMETRIC_POINTS: this.#points(counts),
      },
    ];
  }
}
