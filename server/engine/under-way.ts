/** What takes longer is no matter of some others going first, or its connection has ended. */
const LONGEST_MS = 5000;

interface Waiting {
  readonly sender: string;
  readonly since: number;
}

/** What has been asked for and has no answer yet, the oldest first. */
const underWay = new Map<object, Waiting>();
const counts = new Map<string, number>();

/** Notes who waits for an answer. It may be called again once more is known about them. */
export function beginAnswer(asked: object, sender: string): void {
  const now = performance.now();
  for (const [old, { since }] of underWay) {
    if (since > now - LONGEST_MS) break;
    endAnswer(old);
  }
  endAnswer(asked);
  underWay.set(asked, { sender, since: now });
  counts.set(sender, (counts.get(sender) ?? 0) + 1);
}

export function endAnswer(asked: object): void {
  const waiting = underWay.get(asked);
  if (!waiting) return;
  underWay.delete(asked);
  const left = counts.get(waiting.sender)! - 1;
  if (left) counts.set(waiting.sender, left);
  else counts.delete(waiting.sender);
}

export const whoWaits = (): IteratorObject<string> => counts.keys();
