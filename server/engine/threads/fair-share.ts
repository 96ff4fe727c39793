import { setImmediate as nextTurn } from 'node:timers/promises';
import { currentSender } from '../current-sender.ts';

/** How long one person's requests may keep the event loop before everybody else's go on. */
const SHARE_MS = 10;

/** What each sender has taken of the event loop's current turn. */
const taken = new Map<string, number>();
let running = '';
let since = 0;
/** Of each sender, the last one who has asked to go on. */
const last = new Map<string, Promise<void>>();

function beginTurn(): void {
  taken.clear();
  running = '';
}

function mayGoOn(sender: string): boolean {
  const now = performance.now();
  if (!taken.size) setImmediate(beginTurn);
  taken.set(running, (taken.get(running) ?? 0) + now - since);
  since = now;
  const may = (taken.get(sender) ?? 0) < SHARE_MS;
  running = may ? sender : '';
  return may;
}

/**
 * To be awaited before work whose cost a sender can choose. Several of their requests may wait for the same result, and
 * would all go on with it at the same moment.
 */
export async function fairShare(): Promise<void> {
  const sender = currentSender();
  if (!sender) return;
  const before = last.get(sender);
  const { promise, resolve } = Promise.withResolvers<void>();
  last.set(sender, promise);
  await before;
  while (!mayGoOn(sender)) await nextTurn();
  // Runs once nothing is left to do at this moment, so that what goes on now has taken its time.
  process.nextTick(() => {
    if (last.get(sender) === promise) last.delete(sender);
    resolve();
  });
}
