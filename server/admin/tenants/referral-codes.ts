import { number, text, lines } from '../../../domain/records/fields.ts';
import { ACCOUNT_REFUSALS } from '../../../domain/admin/users/account-refusals.ts';
import { enterprise, type Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import { badRequest, duplicate, given, missing, notAllowed, ruleBroken } from '../../engine/http/refusal.ts';
import { action, type Action } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Stored } from '../../engine/records/records.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';
import { oversees } from '../../engine/records/where-caller.ts';
import { enterpriseRefOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { checkGivenStanding } from '../users/rights/rights-limits.ts';
import { Tries } from '../users/tries.ts';

const tries = new Tries('referral code', 100, 15);

type Code = NonNullable<Enterprise['referral_codes']>[number];

/** People may type a code in any letter case, and with or without its blanks. */
const plain = (code: string) => code.replace(/\s/g, '').toLowerCase();
const keyOf = ({ user_type_id, referral_code }: Code) => `${user_type_id} ${plain(referral_code)}`;
const holds = (codes: readonly string[]): Condition => ({
  any: [
    { path: 'referral_codes.plain_code', is: codes.map(plain) },
    // Codes that were stored without their plain form.
    { path: 'referral_codes.referral_code', is: codes },
  ],
});

interface Referral {
  readonly user_type_id?: unknown;
  readonly referral_code?: unknown;
  /** Accept only this enterprise's code. */
  readonly enterpriseId?: unknown;
}

/** The enterprise that has given the code to people of a user type, while it offers that type. */
export async function enterpriseOfCode(work: Work, referral: Referral, ip: string): Promise<Stored<Enterprise>> {
  if (await tries.spent(work.tx, ip, work.now)) throw ruleBroken(ACCOUNT_REFUSALS.TOO_MANY_TRIES, 'Too many tries');
  const code = typeof referral.referral_code === 'string' ? referral.referral_code.trim() : '';
  const candidates = code ? await work.records.find(enterprise, holds([code])) : [];
  const found = candidates.find(
    ({ _id, referral_codes = [] }) =>
      (referral.enterpriseId === undefined || Number(referral.enterpriseId) === _id) &&
      referral_codes.some(
        (one) => Number(one.user_type_id) === Number(referral.user_type_id) && plain(one.referral_code) === plain(code),
      ),
  );
  const [offered] = found
    ? await sharedRecords(work.records, userType, found._id, [{ path: '_id', is: Number(referral.user_type_id) }])
    : [];
  if (found && offered) return found;
  work.afterRefusal(() => tries.add(work.server.database, ip, work.now));
  throw ruleBroken(ACCOUNT_REFUSALS.WRONG_REFERRAL_CODE, 'No enterprise has this code');
}

/** Whoever has a code gets the type's rights, so it takes the same to give one as to give the type. */
async function checkJoined(work: Work, enterpriseId: number, { user_type_id }: Code): Promise<void> {
  const type = await work.records.get(userType, user_type_id);
  if (!type) throw badRequest('Not a user type');
  await checkGivenStanding(work, enterpriseId, { user_role: type.user_role, user_types: [{ user_type_id }] });
}

/** Sets an enterprise's codes, one per user type. A code identifies the enterprise, so it must be unique across all. */
export const changeReferralCodes: Action<Enterprise> = action({
  right: 'EDIT',
  // People are told to get theirs from the enterprise's own administrators.
  openTo: 'admins',
  takes: {
    referral_codes: lines<Code>({
      withoutIds: true,
      fields: { user_type_id: number({ required: true }), referral_code: text({ min: 3, max: 120 }) },
    }),
  },
  async run({ work, record: asked, values }) {
    const { _id: id, referral_codes: before = [] } = given(asked);
    const mayEdit = await work.server.rights.can(work.caller, 'ENTERPRISES', 'EDIT', id);
    if (!mayEdit && !(await oversees(work, id, 'ENTERPRISES', 'VIEW'))) throw notAllowed();
    if (!values.referral_codes) throw missing('referral_codes');
    const sent = (values.referral_codes as Partial<Code>[]).map(({ user_type_id, referral_code }) => ({
      user_type_id: user_type_id!,
      referral_code: referral_code ?? '',
    }));
    const filled = sent.filter(({ referral_code }) => referral_code);
    const known = new Set(before.map(keyOf));
    for (const code of filled) if (!known.has(keyOf(code))) await checkJoined(work, id, code);
    if (new Set(filled.map(({ referral_code }) => referral_code)).size < filled.length) throw duplicate();
    await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', ['referral codes']);
    const others = filled.length
      ? await work.records.find(enterprise, {
          all: [holds(filled.map(({ referral_code }) => referral_code)), { not: { path: '_id', is: id } }],
        })
      : [];
    const taken = new Set(others.flatMap((other) => (other.referral_codes ?? []).map(keyOf)));
    if (filled.some((code) => taken.has(keyOf(code)))) throw duplicate();
    // A user type that is disabled now wasn't on offer, and keeps its code.
    const kept = before.filter((old) => !sent.some(({ user_type_id }) => user_type_id === Number(old.user_type_id)));
    if (kept.some((old) => filled.some(({ referral_code }) => referral_code === old.referral_code))) throw duplicate();
    const codes = sent.map((code) => ({ ...code, plain_code: plain(code.referral_code) }));
    await work.records.update(enterprise, id, { referral_codes: [...codes, ...kept] });
    return { _id: id };
  },
});

/** Tells people who register which enterprise they join. */
export const checkReferral: Action<Enterprise> = action({
  openTo: 'visitors',
  takes: { user_type_id: number(), referral_code: text(), enterpriseId: number() },
  async run({ work, values, ip }) {
    const { enterprise_id, enterprise_name, short_name } = enterpriseRefOf(await enterpriseOfCode(work, values, ip));
    return { _id: enterprise_id, enterprise_name, short_name };
  },
});
