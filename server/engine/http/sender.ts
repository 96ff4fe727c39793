import type { Gate } from '../gate.ts';
import { senderOf, type Caller } from '../session/caller.ts';

/** Of each request these bytes aren't counted, so that nobody is kept from signing in by others behind their address. */
const FREE = 10 * 1024;

/** Whom a request comes from, and what it holds until it has been answered. */
export class Sender {
  readonly caller: Caller;
  /** What the request may hold. */
  readonly limits: ReturnType<Gate['limitsFor']>['request'];
  readonly #quotas: ReturnType<Gate['limitsFor']>['quotas'];
  readonly #name: string;
  readonly #held = { text: 0, upload: 0, reply: 0 };
  #free = FREE;
  #isAnswered = false;
  #isWorkedOn = false;

  constructor(caller: Caller, gate: Gate) {
    const { request, quotas } = gate.limitsFor(caller);
    this.caller = caller;
    this.limits = request;
    this.#quotas = quotas;
    this.#name = senderOf(caller);
  }

  count(kind: 'text' | 'upload', bytes: number): void {
    // What was still on its way when the connection ended.
    if (this.#isAnswered && !this.#isWorkedOn) return;
    const counted = Math.max(0, bytes - this.#free);
    this.#free -= bytes - counted;
    if (counted) this.#hold(kind, counted);
  }

  /** A client that reads no replies fills the memory with them. Short ones aren't counted, so that refusals arrive. */
  countReply(length: number): void {
    if (!this.#isAnswered && length >= FREE) this.#hold('reply', length);
  }

  #hold(kind: 'text' | 'upload' | 'reply', bytes: number): void {
    this.#quotas[kind].reserve(this.#name, bytes);
    this.#held[kind] += bytes;
  }

  /** Does what is asked for. Until then all that was sent counts, also when nobody waits for the answer any more. */
  async during<T>(work: () => Promise<T>): Promise<T> {
    const { requests } = this.#quotas;
    requests.reserve(this.#name, 1);
    this.#isWorkedOn = true;
    try {
      return await work();
    } finally {
      requests.release(this.#name, 1);
      this.#isWorkedOn = false;
      if (this.#isAnswered) this.#release();
    }
  }

  /** To be called once the reply has left, or its connection has ended. */
  answered(): void {
    this.#isAnswered = true;
    if (!this.#isWorkedOn) this.#release();
  }

  #release(): void {
    for (const kind of ['text', 'upload', 'reply'] as const) {
      if (this.#held[kind]) this.#quotas[kind].release(this.#name, this.#held[kind]);
      this.#held[kind] = 0;
    }
  }
}
