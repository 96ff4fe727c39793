import { randomBytes } from 'node:crypto';
import type { Queryable } from '../../engine/database/database.ts';
import { fingerprint } from '../../engine/session/secrets.ts';

const MINUTE = 60_000;
/** Without easily confused characters. */
const SIGNS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

/** Eight characters that are easy to read and type. */
export const newCode = () => Array.from(randomBytes(8), (byte) => SIGNS[byte % SIGNS.length]).join('');

/** Single-use, short-lived secrets. A person has one per purpose, and only its hash is stored. */
export class OneTimeCodes {
  readonly #purpose: string;

  constructor(purpose: string) {
    this.#purpose = purpose;
  }

  async keep(tx: Queryable, code: string, subjectId: number, now: Date, minutes: number): Promise<void> {
    await tx.query('delete from one_time_codes where purpose = $1 and (subject_id = $2 or expires_at <= $3)', [
      this.#purpose,
      subjectId,
      now,
    ]);
    await tx.query('insert into one_time_codes values ($1, $2, $3, $4)', [
      this.#purpose,
      fingerprint(code),
      subjectId,
      new Date(now.getTime() + minutes * MINUTE),
    ]);
  }

  /** Consumes the code and returns its owner. */
  async redeem(tx: Queryable, code: string, now: Date): Promise<number | undefined> {
    const [row] = await tx.query<{ subject_id: number }>(
      'delete from one_time_codes where purpose = $1 and code_hash = $2 and expires_at > $3 returning subject_id::int as subject_id',
      [this.#purpose, fingerprint(code), now],
    );
    return row?.subject_id;
  }
}
