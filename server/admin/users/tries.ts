import type { Queryable } from '../../engine/database/database.ts';
import { networkOf } from '../../engine/session/network.ts';

const MINUTE = 60_000;
const keyOf = (subject: string) => networkOf(subject).toLowerCase();

/**
 * Rate-limits attempts, so that passwords and codes can't be guessed. A school or an office is one IP address: what is
 * counted by address alone must leave room for all who sit there.
 */
export class Tries {
  readonly #purpose: string;
  readonly #most: number;
  readonly #minutes: number;

  constructor(purpose: string, most: number, minutes: number) {
    this.#purpose = purpose;
    this.#most = most;
    this.#minutes = minutes;
  }

  async spent(db: Queryable, subject: string, now: Date): Promise<boolean> {
    const [row] = await db.query<{ n: number }>(
      // Ignore tries with future timestamps, left by a clock that was set back.
      'select count(*)::int as n from failed_tries where purpose = $1 and subject = $2 and at > $3 and at < $4',
      [this.#purpose, keyOf(subject), this.#since(now), new Date(now.getTime() + this.#minutes * MINUTE)],
    );
    return row!.n >= this.#most;
  }

  async add(db: Queryable, subject: string, now: Date): Promise<void> {
    await db.query('delete from failed_tries where purpose = $1 and at <= $2', [this.#purpose, this.#since(now)]);
    await db.query('insert into failed_tries values ($1, $2, $3)', [this.#purpose, keyOf(subject), now]);
  }

  async forget(db: Queryable, subject: string): Promise<void> {
    await db.query('delete from failed_tries where purpose = $1 and subject = $2', [this.#purpose, keyOf(subject)]);
  }

  #since(now: Date): Date {
    return new Date(now.getTime() - this.#minutes * MINUTE);
  }
}
