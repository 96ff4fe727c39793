import { inCircle, type Caller } from '../session/caller.ts';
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

/** What is held at once for one sender, and for all of a kind. */
class Room {
  readonly #each: number;
  readonly #all: number;
  readonly #held = new Map<string, number>();
  #total = 0;

  constructor(each: number, all: number) {
    this.#each = each;
    this.#all = all;
  }

  take(who: string, bytes: number): void {
    const held = (this.#held.get(who) ?? 0) + bytes;
    if (held > this.#each || this.#total + bytes > this.#all)
      throw new Refusal(503, 'Too much is being sent at once: try again in a moment', {
        text: 'REFUSALS.TOO_MUCH_AT_ONCE',
      });
    this.#held.set(who, held);
    this.#total += bytes;
  }

  give(who: string, bytes: number): void {
    const held = this.#held.get(who)! - bytes;
    if (held) this.#held.set(who, held);
    else this.#held.delete(who);
    this.#total -= bytes;
  }
}

/** Anybody can be a visitor or a guest, as often as they like. They sign in, and apply with one picture. */
const OUTSIDERS = {
  allowance: { text: 100 * KB, values: 2000, files: 1, upload: 32 * MB },
  text: new Room(4 * MB, 16 * MB),
  upload: new Room(128 * MB, 1024 * MB),
};
const PEOPLE = {
  allowance: { text: 5 * MB, values: 100_000, files: 60, upload: 256 * MB },
  text: new Room(15 * MB, 40 * MB),
  upload: new Room(512 * MB, 8192 * MB),
};

/** Of each request these bytes aren't counted, so that nobody is kept from signing in by others behind their address. */
const FREE = 10 * KB;

/** Whom a request comes from, and what it holds until it has been answered. */
export class Sender {
  readonly caller: Caller;
  readonly allowance: Allowance;
  readonly #rooms: typeof PEOPLE;
  readonly #name: string;
  readonly #taken = { text: 0, upload: 0 };
  #free = FREE;

  constructor(caller: Caller, ip: string) {
    const isOutside = !inCircle(caller, 'external');
    this.caller = caller;
    this.#rooms = isOutside ? OUTSIDERS : PEOPLE;
    this.#name = isOutside ? ip : String(caller.profileId);
    this.allowance = this.#rooms.allowance;
  }

  take(kind: 'text' | 'upload', bytes: number): void {
    const counted = Math.max(0, bytes - this.#free);
    this.#free -= bytes - counted;
    if (!counted) return;
    this.#rooms[kind].take(this.#name, counted);
    this.#taken[kind] += counted;
  }

  release(): void {
    for (const kind of ['text', 'upload'] as const) {
      if (this.#taken[kind]) this.#rooms[kind].give(this.#name, this.#taken[kind]);
      this.#taken[kind] = 0;
    }
  }
}
