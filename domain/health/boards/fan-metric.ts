import { fanMetricPointsEnum as points } from '../../constants/figures.ts';
import { fanMetricKindsEnum } from '../../constants/vocabulary.ts';
import type { LumoraSettingsEntry } from '../board-settings.ts';
import { elementCodeOf } from '../wellness-element.ts';

export type FanMetricKind = keyof typeof fanMetricKindsEnum;
/** What cheers earn, and what a fan then uses up. */
export const REWARDS = ['WHISTLES', 'CLAPS', 'WAVES'] as const satisfies readonly FanMetricKind[];
export type Reward = (typeof REWARDS)[number];

/** Something that a fan did on a live board: a cheer, a used reward or a shared heart rate. */
export interface FanMetricEntry {
  wellness_element: FanMetricKind;
  /** In UTC. */
  date: string;
  /** Of a heart rate: beats per minute. */
  value?: number;
  /** Of a cheer: the card's `id`. */
  star_id?: number;
}

export type Points = Readonly<Record<FanMetricKind, number>>;

export const POINTS: Points = {
  CHEERS: points.CHEER_FANMETRIC_POINTS,
  WHISTLES: points.REDEEM_WHISTLE_FANMETRIC_POINTS,
  CLAPS: points.REDEEM_CLAP_FANMETRIC_POINTS,
  WAVES: points.REDEEM_WAVE_FANMETRIC_POINTS,
  HEART_RATE: points.SHARE_HEART_RATE_FANMETRIC_POINTS,
};

/** An enterprise can give an element another weight, or switch it off. */
export const weighed = (entries: readonly LumoraSettingsEntry[]): Points => ({
  ...POINTS,
  ...Object.fromEntries(
    entries.map((one) => [elementCodeOf(one.widgetElementName), one.enabled ? Number(one.weightage) || 0 : 0]),
  ),
});

/** The points of the last minute, on the scale of the gauges. */
export function fanMetricOf(entries: readonly FanMetricEntry[], now: Date, weights = POINTS): number {
  const since = now.getTime() - points.FANMETRIC_FREQUENCY_IN_SEC * 1000;
  const recent = entries.filter(({ date }) => Date.parse(date) > since);
  const sum = recent.reduce((total, { wellness_element }) => total + weights[wellness_element], 0);
  return Math.min(Math.round(sum), points.FANMETRIC_SLIDER_MAX_VALUE);
}

/** What the cheer earns that brings the board's total to this. */
export const rewardsAt = (totalCheers: number): Reward[] =>
  REWARDS.filter((kind) => totalCheers > 0 && totalCheers % points[kind] === 0);

/** The most that a person's own cheers can have earned. */
export const mostRewards = (kind: Reward, ownCheers: number): number => Math.ceil(ownCheers / points[kind]);
