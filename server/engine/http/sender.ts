import { senderOf, type Caller } from '../session/caller.ts';
import { Refusal } from './refusal.ts';

const KB = 1024;
const MB = 1024 * KB;

/** What one request may hold. */
interface Allowance {
  /** The bytes of a body, or of all texts of a form: they are held in memory. */
  readonly text: number;
  /** The values of a body's JSON. */
  readonly values: number;
  readonly files: number;
  /** The bytes of all files: they are held on the disk. */
  readonly upload: number;
}

export class TooMuchAtOnce extends Refusal {
  constructor() {
    super(503, 'Too much is being sent at once: try again in a moment', { text: 'REFUSALS.TOO_MUCH_AT_ONCE' });
  }
}

/** What is held, or under way, at once for one sender, and for all of a kind. */
class Quota {
  readonly #each: number;
  readonly #all: number;
  readonly #held = new Map<string, number>();
  #total = 0;

  constructor(each: number, all: number) {
    this.#each = each;
    this.#all = all;
  }

  take(who: string, amount: number): void {
    const held = (this.#held.get(who) ?? 0) + amount;
    if (held > this.#each || this.#total + amount > this.#all) throw new TooMuchAtOnce();
    this.#held.set(who, held);
    this.#total += amount;
  }

  get isUsed(): boolean {
    return this.#total > 0;
  }

  give(who: string, amount: number): void {
    const held = this.#held.get(who)! - amount;
    if (held) this.#held.set(who, held);
    else this.#held.delete(who);
    this.#total -= amount;
  }
}

/** Visitors and guests sign in, and apply with one picture. A whole school may do so from one network. */
const OUTSIDERS = {
  allowance: { text: 100 * KB, values: 2000, files: 1, upload: 32 * MB },
  text: new Quota(4 * MB, 16 * MB),
  upload: new Quota(128 * MB, 1024 * MB),
  reply: new Quota(100 * MB, 400 * MB),
  requests: new Quota(1000, 5000),
};
const PEOPLE = {
  allowance: { text: 5 * MB, values: 100_000, files: 60, upload: 256 * MB },
  text: new Quota(15 * MB, 40 * MB),
  upload: new Quota(512 * MB, 8192 * MB),
  reply: new Quota(100 * MB, 400 * MB),
  requests: new Quota(300, 5000),
};

/** Whether something is being done that somebody has asked for. */
export const isBusy = (): boolean => OUTSIDERS.requests.isUsed || PEOPLE.requests.isUsed;

/** Of each request these bytes aren't counted, so that nobody is kept from signing in by others behind their address. */
const FREE = 10 * KB;

/** Whom a request comes from, and what it holds until it has been answered. */
export class Sender {
  readonly caller: Caller;
  readonly allowance: Allowance;
  readonly #quotas: typeof PEOPLE;
  readonly #name: string;
  readonly #taken = { text: 0, upload: 0, reply: 0 };
  #free = FREE;
  #isAnswered = false;
  #isWorkedOn = false;

  constructor(caller: Caller) {
    this.caller = caller;
    this.#quotas = caller.network ? OUTSIDERS : PEOPLE;
    this.#name = senderOf(caller);
    this.allowance = this.#quotas.allowance;
  }

  take(kind: 'text' | 'upload', bytes: number): void {
    // What was still on its way when the connection ended.
    if (this.#isAnswered && !this.#isWorkedOn) return;
    const counted = Math.max(0, bytes - this.#free);
    this.#free -= bytes - counted;
    if (!counted) return;
    this.#quotas[kind].take(this.#name, counted);
    this.#taken[kind] += counted;
  }

  /** A client that reads no replies fills the memory with them. Short ones aren't counted, so that refusals arrive. */
  reply(length: number): void {
    if (this.#isAnswered || length < FREE) return;
    this.#quotas.reply.take(this.#name, length);
    this.#taken.reply += length;
  }

  /** Does what is asked for. Until then all that was sent counts, also when nobody waits for the answer any more. */
  async during<T>(work: () => Promise<T>): Promise<T> {
    const { requests } = this.#quotas;
    requests.take(this.#name, 1);
    this.#isWorkedOn = true;
    try {
      return await work();
    } finally {
      requests.give(this.#name, 1);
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
      if (this.#taken[kind]) this.#quotas[kind].give(this.#name, this.#taken[kind]);
      this.#taken[kind] = 0;
    }
  }
}
