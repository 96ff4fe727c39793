import { ACCOUNT_REFUSALS } from '../../domain/users/account-refusals.ts';
import { enterprise, type Enterprise } from '../../domain/tenants/enterprise.ts';
import { ruleBroken } from '../engine/http/refusal.ts';
import type { Action } from '../engine/records/collection.ts';
import type { Stored } from '../engine/records/records.ts';
import { enterpriseRefOf } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';
import { Tries } from '../users/tries.ts';

/** A whole class registers from one address. */
const tries = new Tries('referral code', 30, 15);

interface Referral {
  readonly user_type_id?: unknown;
  readonly referral_code?: unknown;
  /** Only this enterprise's code will do. */
  readonly enterpriseId?: unknown;
}

/** The enterprise that has given the code to people of a user type. */
export async function enterpriseOfCode(work: Work, referral: Referral, ip: string): Promise<Stored<Enterprise>> {
  if (await tries.spent(work.tx, ip, work.now)) throw ruleBroken(ACCOUNT_REFUSALS.TOO_MANY_TRIES, 'Too many tries');
  const code = typeof referral.referral_code === 'string' ? referral.referral_code.trim().toLowerCase() : '';
  const candidates = code ? await work.records.find(enterprise, { path: 'referral_codes.referral_code', is: code }) : [];
  const found = candidates.find(
    ({ _id, referral_codes = [] }) =>
      (referral.enterpriseId === undefined || Number(referral.enterpriseId) === _id) &&
      referral_codes.some((one) => Number(one.user_type_id) === Number(referral.user_type_id) && one.referral_code.toLowerCase() === code),
  );
  if (found) return found;
  work.afterRefusal(() => tries.add(work.server.database, ip, work.now));
  throw ruleBroken(ACCOUNT_REFUSALS.WRONG_REFERRAL_CODE, 'No enterprise has this code');
}

/** Tells people who register which enterprise they join. */
export const checkReferral: Action<Enterprise> = {
  anonymous: true,
  async run(work, { body, ip }) {
    const { enterprise_id, enterprise_name, short_name } = enterpriseRefOf(await enterpriseOfCode(work, body, ip));
    return { _id: enterprise_id, enterprise_name, short_name };
  },
};
