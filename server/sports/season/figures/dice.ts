import type { Figures } from '../../../../domain/sports/statistics/figure-values.ts';
import type { StatCategory } from '../../../../domain/sports/statistics/sport-figures.ts';

/** A team's figures by category, in the order of its line-up. Who has none in a category is left out. */
export type TeamFigures = Partial<Record<StatCategory, (Figures | undefined)[]>>;

/** Makes up one match for teams of these sizes. `share` is how much of it has been played. */
export type Play = (dice: Dice, sizes: readonly number[], share: number) => TeamFigures[];

export const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);
export const ratio = (part: number, whole: number, digits = 1) => (whole ? part / whole : 0).toFixed(digits);
export const percent = (part: number, whole: number) => ratio(100 * part, whole);

/** Seeded chance: every installation gets the same season. */
export class Dice {
  #state: number;

  constructor(seed: string) {
    this.#state = Buffer.from(seed).reduce((hash, byte) => (hash * 31 + byte) % 2_147_483_647, 7);
  }

  #next(): number {
    this.#state = (this.#state * 48_271) % 2_147_483_647;
    return this.#state / 2_147_483_647;
  }
  between(least: number, most: number): number {
    return least + Math.floor(this.#next() * (most - least + 1));
  }
  /** How many of some tries succeed. */
  hits(tries: number, chance: number): number {
    return Array.from({ length: tries }).filter(() => this.#next() < chance).length;
  }
  /** A position, as likely as its weight. */
  pick(weights: readonly number[]): number {
    let rest = this.#next() * sum(weights);
    return weights.findIndex((weight) => (rest -= weight) < 0);
  }
  /** Shares a total out by weight; the shares add up to it. */
  split(total: number, weights: readonly number[]): number[] {
    const shares = weights.map(() => 0);
    for (let i = 0; i < total; i++) shares[this.pick(weights)]!++;
    return shares;
  }
}
