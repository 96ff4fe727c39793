import { AsyncLocalStorage } from 'node:async_hooks';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { currentSender } from '../current-sender.ts';
import { Lines } from '../lines.ts';

/** So many records are read, made into a reply or written as JSON in a few hundredths of a second. */
export const PORTION = 250;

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
