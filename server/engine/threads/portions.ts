import { AsyncLocalStorage } from 'node:async_hooks';
import { setImmediate as nextTurn } from 'node:timers/promises';

/** So many records are read, made into a reply or written as JSON in a few hundredths of a second. */
export const PORTION = 250;

const inside = new AsyncLocalStorage<boolean>();
let last: Promise<unknown> = Promise.resolve();

/** Long work in portions, one at a time, whoever asks: the event loop answers others in between. */
export function inTurn<Result>(run: () => Result | Promise<Result>): Promise<Result> {
  // One that needs another would wait for itself.
  if (inside.getStore()) return Promise.resolve(run());
  const portion = last.then(() => inside.run(true, run));
  last = portion.catch(() => undefined).then(() => nextTurn());
  return portion;
}
