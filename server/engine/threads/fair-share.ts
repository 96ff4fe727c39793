import { setImmediate as nextTurn, setTimeout as pause } from 'node:timers/promises';
import { currentSender } from '../current-sender.ts';
import { isNetwork } from '../session/network.ts';
import { whoWaits } from '../under-way.ts';

/** How long one person's requests, and those of a network's visitors, may keep the event loop before others' go on. */
const TURN_MS = { person: 10, network: 2 };
/**
 * Whoever has taken so much more than somebody else who waits for an answer lets them go first. That counts the event loop
 * and a database that does one thing at a time. A page takes less.
 */
const LEAD_MS = 100;
/** This part of the time is everybody's, whoever waits. */
const PART = 1 / 4;
/** However long something took, nobody lets others go first for much more than a second. */
const MOST_MS = 350;

/** Who gets an answer often asks for the next thing at once. */
const CALM_MS = 3;

interface Taken {
  /** Beyond the part that everybody gets. */
  ms: number;
  at: number;
  inTurn: number;
}

const taken = new Map<string, Taken>();
/** Of each sender, the last one who has asked to go on. */
const last = new Map<string, Promise<void>>();
let isTurnCounted = false;

function endTurn(): void {
  isTurnCounted = false;
  for (const [sender, one] of taken)
    if (overdrawn(one) <= 0) taken.delete(sender);
    else one.inTurn = 0;
}

const overdrawn = ({ ms, at }: Taken) => ms - (performance.now() - at) * PART;

function takenBy(sender: string): number {
  const one = taken.get(sender);
  return one ? Math.max(0, overdrawn(one)) : 0;
}

/** A network may be a whole school that signs in: it only takes turns. */
export const goesBefore = (other: string, sender: string) =>
  !isNetwork(sender) && takenBy(sender) - takenBy(other) > LEAD_MS;

/** Notes what somebody's work has cost all others. */
export function take(sender: string, ms: number): void {
  if (!sender) return;
  const known = taken.get(sender);
  if (!known) taken.set(sender, { ms: Math.min(MOST_MS, ms), at: performance.now(), inTurn: ms });
  else {
    known.ms = Math.min(MOST_MS, Math.max(0, overdrawn(known)) + ms);
    known.at = performance.now();
    known.inTurn += ms;
  }
  if (!isTurnCounted) setImmediate(endTurn);
  isTurnCounted = true;
}

const othersGoFirst = (sender: string): boolean =>
  takenBy(sender) > LEAD_MS && [...whoWaits()].some((other) => goesBefore(other, sender));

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
  const most = TURN_MS[isNetwork(sender) ? 'network' : 'person'];
  while ((taken.get(sender)?.inTurn ?? 0) >= most) await nextTurn();
  if (othersGoFirst(sender))
    for (let calmMs = 0; calmMs < CALM_MS; calmMs = othersGoFirst(sender) ? 0 : calmMs + 1) await pause(1);
  const start = performance.now();
  // Runs once nothing is left to do at this moment, so that what goes on now has taken its time.
  process.nextTick(() => {
    take(sender, performance.now() - start);
    if (last.get(sender) === promise) last.delete(sender);
    resolve();
  });
}
