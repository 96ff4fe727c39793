import { SIGN_IN_REFUSALS } from '../../domain/users/login.ts';
import { userAccount, type UserAccount } from '../../domain/users/user-account.ts';
import { userProfile } from '../../domain/users/user-profile.ts';
import { enterprise } from '../../domain/tenants/enterprise.ts';
import { loginHistory } from '../../domain/users/login-history.ts';
import { badRequest, notAllowed, notFound, notSignedIn, Refusal } from '../engine/http/refusal.ts';
import { isObject } from '../engine/records/clean-body.ts';
import type { Action, ActionRequest } from '../engine/records/collection.ts';
import type { Stored } from '../engine/records/records.ts';
import { isPlatform, PLATFORM_ROLES } from '../engine/session/caller.ts';
import { passwordMatches } from '../engine/session/secrets.ts';
import { isActive } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';
import { callToken } from './call-token.ts';
import { signIn } from './login-reply.ts';
import { Tries } from './tries.ts';

const MINUTES = 15;
const tries = new Tries('sign-in', 5, MINUTES);
const RENEWAL_DAYS = 7;

const refused = (code: number, message: string) => new Refusal(401, message, { code: String(code) });

/** People sign in by their account name or their alias. */
async function accountNamed(name: string, work: Work): Promise<Stored<UserAccount> | undefined> {
  const found = await work.records.find(userAccount, {
    any: [
      { path: 'user_account', is: name },
      { path: 'user_alias_name', is: name },
    ],
  });
  return found.find((account) => account.user_account.toLowerCase() === name.toLowerCase()) ?? found[0];
}

async function login(work: Work, { body, origin, ip }: ActionRequest<UserAccount>) {
  const { user_account: name, password } = body;
  if (typeof name !== 'string' || typeof password !== 'string' || !name || !password || password.length > 1000)
    throw badRequest('Account and password are needed');
  if (await tries.spent(work.tx, name, work.now)) throw refused(SIGN_IN_REFUSALS.LOCKED, 'Too many tries');
  const account = await accountNamed(name.trim(), work);
  const [known] = account
    ? await work.tx.query<{ password_hash: string }>('select password_hash from credentials where user_id = $1', [account._id])
    : [];
  if (!(await passwordMatches(password, known?.password_hash))) {
    work.afterRefusal(() => tries.failed(work.server.database, name, work.now));
    throw refused(SIGN_IN_REFUSALS.WRONG, 'Wrong account or password');
  }
  await tries.forget(work.tx, name);

  const profiles = await work.records.find(userProfile, { path: 'user_id', is: account!._id });
  const active = profiles.filter(isActive);
  if (profiles.length && !active.length) throw refused(SIGN_IN_REFUSALS.INACTIVE, 'The account is not active');
  const asked = body['loginEnterpriseId'];
  const here = asked === undefined || asked === null || asked === '' ? undefined : Number(asked);
  const profile =
    here === undefined
      ? (active.find((one) => (one.enterprise as { default_enterprise?: boolean }).default_enterprise) ?? active[0])
      : (active.find((one) => one.enterprise.enterprise_id === here) ??
        active.find((one) => PLATFORM_ROLES.includes(one.user_role.lookup_name)));
  if (!profile) throw refused(SIGN_IN_REFUSALS.NO_MEMBERSHIP, 'No membership in this enterprise');
  return signIn(work, profile, { origin, ip, device: isObject(body['historyObj']) ? body['historyObj'] : undefined });
}

async function guestLogin(work: Work, { body, origin, ip }: ActionRequest<UserAccount>) {
  const enterpriseId = Number(isObject(body['enterprise']) ? body['enterprise']['enterprise_id'] : undefined);
  if (!Number.isSafeInteger(enterpriseId)) throw badRequest('Which enterprise?');
  const guest = await work.records.first(userProfile, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterpriseId },
      { path: 'user_role.lookup_name', is: 'GUEST_USER' },
    ],
  });
  if (!guest) throw notFound('This enterprise takes no guests');
  return signIn(work, guest, { origin, ip, guest: true });
}

/** Goes on in another enterprise: as a member there, or as an administrator of the one above it. */
async function switchEnterprise(work: Work, { body, origin, ip }: ActionRequest<UserAccount>) {
  const { caller } = work;
  const enterpriseId = Number(isObject(body['enterprise']) ? body['enterprise']['enterprise_id'] : undefined);
  const target = Number.isSafeInteger(enterpriseId) ? await work.records.get(enterprise, enterpriseId) : undefined;
  if (!target) throw notFound();
  const profiles = await work.records.find(userProfile, { path: 'user_id', is: caller.userId });
  const member = profiles.find((one) => one.enterprise.enterprise_id === enterpriseId && isActive(one));
  if (member) return signIn(work, member, { origin, ip });
  const administrator = ['ADMIN', 'ENTERPRISE_ADMIN'].includes(caller.role);
  const above = profiles.find((one) => one.enterprise.enterprise_id === target.parent_enterprise_id?._id && isActive(one));
  const own = isPlatform(caller) ? profiles.find((one) => one._id === caller.profileId) : administrator ? above : undefined;
  if (!own) throw notAllowed();
  return signIn(work, own, { origin, ip, enterpriseId });
}

/** Ends the caller's own session, whoever the address names. */
async function logout(work: Work) {
  const { caller } = work;
  const last = await work.records.first(
    loginHistory,
    { all: [{ path: 'user_profile._id', is: caller.profileId }, { not: { path: 'logout_datetime', from: '0' } }] },
    '_id$-1',
  );
  if (last) await work.records.update(loginHistory, last._id, { logout_datetime: work.now.toISOString() });
  await work.server.sessions.close(work.tx, caller.sessionId);
  return {};
}

/** A token that has run out lately is good for a new one. */
async function renewToken(work: Work, { body }: ActionRequest<UserAccount>) {
  const token = body['token'];
  const since = new Date(work.now.getTime() - RENEWAL_DAYS * 86_400_000);
  const session = typeof token === 'string' ? await work.server.sessions.lately(work.tx, token, since) : undefined;
  if (!session) throw notSignedIn();
  return { result: await work.server.sessions.open(work.tx, session.profile_id, session.enterprise_id, work.now) };
}

export const signInActions: Readonly<Record<string, Action<UserAccount>>> = {
  Login: { anonymous: true, run: login },
  GuestLogin: { anonymous: true, run: guestLogin },
  SwitchEnterprise: { run: switchEnterprise },
  RenewToken: { anonymous: true, run: renewToken },
  CallToken: {
    guests: true,
    run: async (work) => ({
      token: callToken(work, work.caller.profileId, `${work.caller.person.f_name} ${work.caller.person.l_name}`),
    }),
  },
  Logout: { guests: true, foreignId: true, run: logout },
};
