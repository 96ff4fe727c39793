import { setImmediate as nextTurn } from 'node:timers/promises';

/** So many short records are read, made into a reply or written as JSON in a few hundredths of a second. */
export const PORTION = 250;
/** The same for the length of long ones. */
export const PORTION_BYTES = 200_000;
/** No page of a list is worth dividing. */
const SHORTEST = 25;

/** How many records like these make a portion. */
export function portionOf(records: readonly unknown[]): number {
  if (records.length <= SHORTEST) return SHORTEST;
  const sample = [0, 0.3, 0.6, 0.9].map((part) => records[Math.floor(part * records.length)]);
  const length = JSON.stringify(sample).length / sample.length;
  return Math.min(PORTION, Math.max(SHORTEST, Math.ceil(PORTION_BYTES / length)));
}

/**
 * One portion of long work. Everybody else is answered before the next one.
 */
export async function inTurn<Result>(run: () => Result | Promise<Result>): Promise<Result> {
  await nextTurn();
  return run();
}

/** For what takes a moment for each of many records. */
export async function eachPortion<One>(all: readonly One[], run: (some: readonly One[]) => void | Promise<void>) {
  for (let i = 0; i < all.length; i += PORTION) await inTurn(() => run(all.slice(i, i + PORTION)));
}
