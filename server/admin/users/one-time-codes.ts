import { createHmac, randomBytes } from 'node:crypto';
import { seed } from '../../engine/seeds/seed.ts';
import { fingerprint } from '../../engine/session/secrets.ts';
import type { Work } from '../../engine/work.ts';

const MINUTE = 60_000;
/** Without easily confused characters. */
const SIGNS = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';

/** Eight characters that are easy to read and type. */
const newCode = () => Array.from(randomBytes(8), (byte) => SIGNS[byte % SIGNS.length]).join('');

/** Codes are so short that a plain hash could be reversed by trying all of them. */
const keyed = ({ server }: Work, hash: string) =>
  createHmac('sha256', server.signingKey).update(hash).digest('base64url');

/** Single-use, short-lived secrets. A person has one per purpose, and only its keyed hash is stored. */
export class OneTimeCodes {
  readonly #purpose: string;

  constructor(purpose: string) {
    this.#purpose = purpose;
  }

  async issue(work: Work, userId: number, minutes: number, code = newCode()): Promise<string> {
    const { tx, now } = work;
    await tx.query('delete from one_time_codes where purpose = $1 and (subject_id = $2 or expires_at <= $3)', [
      this.#purpose,
      userId,
      now,
    ]);
    await tx.query('insert into one_time_codes values ($1, $2, $3, $4)', [
      this.#purpose,
      keyed(work, fingerprint(code)),
      userId,
      new Date(now.getTime() + minutes * MINUTE),
    ]);
    return code;
  }

  /** Consumes the code and returns its owner. */
  async redeem(work: Work, code: string): Promise<number | undefined> {
    const [row] = await work.tx.query<{ subject_id: number }>(
      'delete from one_time_codes where purpose = $1 and code_hash = $2 and expires_at > $3 returning subject_id::int as subject_id',
      [this.#purpose, keyed(work, fingerprint(code)), work.now],
    );
    return row?.subject_id;
  }
}

export const endCodes = ({ tx }: Work, userId: number) =>
  tx.query('delete from one_time_codes where subject_id = $1', [userId]);

/** Earlier versions stored plain hashes, and first codes under the purpose of the recovery codes, which last ten minutes. */
export default seed('keyed hashes of codes', 12, async ({ work }) => {
  const codes = await work.tx.query<{ code_hash: string }>('select code_hash from one_time_codes');
  await work.tx.query(
    `update one_time_codes set code_hash = keyed,
       purpose = case when purpose = 'password code' and expires_at > $3 then 'first code' else purpose end
     from unnest($1::text[], $2::text[]) as codes(plain, keyed) where code_hash = plain`,
    [
      codes.map(({ code_hash }) => code_hash),
      codes.map(({ code_hash }) => keyed(work, code_hash)),
      new Date(work.now.getTime() + 10 * MINUTE),
    ],
  );
});
