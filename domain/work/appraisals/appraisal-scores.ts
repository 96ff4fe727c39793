import type { LookupRef } from '../../records/references.ts';
import { isAt, type Level, LEVELS, type RatingFactors } from './appraisal-template.ts';
import type { AppraisalElementRating } from './appraisal.ts';

const rounded = (value: number) => Math.round(value * 100) / 100;
const sum = (values: readonly number[]) => values.reduce((a, b) => a + b, 0);

/** A scale of numbers counts by its numbers; any other runs from the best rating down to 1. */
export function pointsOf(rating: LookupRef | undefined, scale: readonly LookupRef[]): number | undefined {
  if (!rating) return undefined;
  // A number still counts when its code is no longer on the scale.
  if ([...scale, rating].every(({ lookup_name }) => /^\d+$/.test(lookup_name))) return Number(rating.lookup_name);
  const place = scale.findIndex(({ lookup_id }) => lookup_id === rating.lookup_id);
  return place < 0 ? undefined : scale.length - place;
}

function percentOf({ rating_value, rating_options: scale = [] }: AppraisalElementRating): number[] {
  const points = pointsOf(rating_value, scale);
  const best = Math.max(1, ...scale.map((one) => pointsOf(one, scale)!));
  return points === undefined ? [] : [(points / best) * 100];
}

/** In percent: the mean of the level's ratings, moved by its adjustment. Nothing while none is rated. */
export function levelScore(rows: readonly AppraisalElementRating[], level: Level, factors: RatingFactors) {
  const rated = rows.filter(isAt(level)).flatMap(percentOf);
  const adjustment = factors.rating_adjustment_factors.find(isAt(level))?.adjustment_factor ?? 0;
  return rated.length ? rounded(Math.min(100, Math.max(0, sum(rated) / rated.length + adjustment))) : undefined;
}

/** The weighted mean of the rated levels. Without any weightage they all weigh the same. */
export function overallScore(rows: readonly AppraisalElementRating[], factors: RatingFactors): number | undefined {
  const weights = factors.rating_weightage_factors;
  const weighed = LEVELS.flatMap((level) => {
    const score = levelScore(rows, level, factors);
    const weight = weights.length ? (weights.find(isAt(level))?.weightage_factor ?? 0) : 1;
    return score === undefined ? [] : [{ score, weight }];
  });
  const total = sum(weighed.map(({ weight }) => weight));
  return total ? rounded(sum(weighed.map(({ score, weight }) => score * weight)) / total) : undefined;
}
