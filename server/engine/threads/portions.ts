import { AsyncLocalStorage } from 'node:async_hooks';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { currentSender } from '../current-sender.ts';
import { Lines } from '../lines.ts';

/** So many short records are read, made into a reply or written as JSON in a few hundredths of a second. */
export const PORTION = 250;
/** The same for the characters of long ones. */
const CHARACTERS = 200_000;
/** No page of a list is worth dividing. */
const SHORTEST = 25;

/** How many records like these make a portion. */
export function portionOf(records: readonly unknown[]): number {
  if (records.length <= SHORTEST) return SHORTEST;
  const sample = [0, 0.3, 0.6, 0.9].map((part) => records[Math.floor(part * records.length)]);
  const length = JSON.stringify(sample).length / sample.length;
  return Math.min(PORTION, Math.max(SHORTEST, Math.ceil(CHARACTERS / length)));
}

const inside = new AsyncLocalStorage<boolean>();
const lines = new Lines();
let last: Promise<unknown> = Promise.resolve();

/**
 * Long work in portions, one at a time, whoever asks: the event loop answers others in between. People take turns, however
 * much each of them has asked for.
 */
export function inTurn<Result>(run: () => Result | Promise<Result>): Promise<Result> {
  // One that needs another would wait for itself.
  if (inside.getStore()) return Promise.resolve(run());
  const begin = () => {
    const portion = last.then(() => inside.run(true, run));
    last = portion.catch(() => undefined).then(() => nextTurn());
    return portion;
  };
  const sender = currentSender();
  return sender ? lines.run(sender, 1, begin) : begin();
}

/** For what takes a moment for each of many records. */
export async function mapInPortions<From, To>(all: readonly From[], change: (one: From) => To): Promise<To[]> {
  const changed: To[] = [];
  for (let i = 0; i < all.length; i += PORTION)
    changed.push(...(await inTurn(() => all.slice(i, i + PORTION).map(change))));
  return changed;
}
