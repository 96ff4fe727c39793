import { setTimeout as pause } from 'node:timers/promises';
import { senderOf, type Caller } from './session/caller.ts';

/** What takes longer is an upload or a download, or its connection has ended. */
const LONGEST_MS = 5000;

interface Asked {
  /** Known as soon as the session has been read. */
  readonly sender?: { readonly caller: Caller };
}

const isFrom = (sender: string, asked: Asked) => !!asked.sender && senderOf(asked.sender.caller) === sender;

/** What people have asked for and have no answer to yet, the oldest first. */
export class UnderWay {
  readonly #since = new Map<Asked, number>();

  begin(asked: Asked): void {
    const now = performance.now();
    for (const [old, since] of this.#since) {
      if (since > now - LONGEST_MS) break;
      this.#since.delete(old);
    }
    this.#since.set(asked, now);
  }

  end(asked: Asked): void {
    this.#since.delete(asked);
  }

  #ofOthers(sender: string): Asked[] {
    return [...this.#since.keys()].filter((asked) => !isFrom(sender, asked));
  }

  hasOthers(sender: string): boolean {
    return this.#ofOthers(sender).length > 0;
  }

  /** Resolves once others have the answer to all that they have asked for by now, or after the given time. */
  async answeredToOthers(sender: string, longestMs: number): Promise<void> {
    const until = performance.now() + longestMs;
    const asked = this.#ofOthers(sender);
    while (performance.now() < until && asked.some((one) => this.#since.has(one) && !isFrom(sender, one)))
      await pause(1);
  }
}
