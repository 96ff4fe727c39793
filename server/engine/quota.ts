import { Refusal } from './http/refusal.ts';

export class TooMuchAtOnce extends Refusal {
  constructor() {
    super(503, 'Too much is being sent at once: try again in a moment', { text: 'REFUSALS.TOO_MUCH_AT_ONCE' });
  }
}

/** Refuses what goes beyond the most that each name, or all of them together, may hold at once. */
export class Quota {
  readonly #each: number;
  readonly #all: number;
  readonly #held = new Map<string, number>();
  #total = 0;

  constructor([each, all]: readonly [each: number, all: number]) {
    this.#each = each;
    this.#all = all;
  }

  reserve(name: string, amount: number): void {
    const held = (this.#held.get(name) ?? 0) + amount;
    if (held > this.#each || this.#total + amount > this.#all) throw new TooMuchAtOnce();
    this.#held.set(name, held);
    this.#total += amount;
  }

  release(name: string, amount: number): void {
    const held = this.#held.get(name)! - amount;
    if (held) this.#held.set(name, held);
    else this.#held.delete(name);
    this.#total -= amount;
  }

  get isUsed(): boolean {
    return this.#total > 0;
  }
}
