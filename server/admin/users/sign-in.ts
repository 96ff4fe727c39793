import { number, object, secret, text, type ValuesOf } from '../../../domain/records/fields.ts';
import { SIGN_IN_REFUSALS } from '../../../domain/admin/users/login.ts';
import type { UserAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { badRequest, notSignedIn, Refusal } from '../../engine/http/refusal.ts';
import { oncePer } from '../../engine/once-per.ts';
import { Queues } from '../../engine/queues.ts';
import { action, type Action, type ActionRequest } from '../../engine/records/collection.ts';
import type { Stored } from '../../engine/records/records.ts';
import type { Server } from '../../engine/server.ts';
import { networkOf } from '../../engine/session/network.ts';
import { fingerprint, passwordMatches } from '../../engine/session/secrets.ts';
import { isActive } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { accountNamed } from './account-names.ts';
import { callToken } from './call-token.ts';
import { endSession } from './end-session.ts';
import { switchEnterprise } from './enterprise-switch.ts';
import { guestOf } from './guests.ts';
import { signIn } from './login-reply.ts';
import { signInTries } from './sign-in-tries.ts';

const RENEWAL_DAYS = 7;
const LONGEST_NAME = 200;
/** Each occupies a thread of the pool that files, compression and transactions need, too. */
const MOST_AT_ONCE = 3;
const checksOf = oncePer((_server: Server) => new Queues());

const refused = (code: number, message: string) => new Refusal(401, message, { code: String(code) });

async function checkPassword(
  { tx, now }: Work,
  account: Stored<UserAccount> | undefined,
  subject: string,
  password: string,
  ip: string,
) {
  if (await signInTries.spent(tx, subject, ip, now)) throw refused(SIGN_IN_REFUSALS.LOCKED, 'Too many tries');
  const [known] = await tx.query<{ password_hash: string }>(
    'select password_hash from credentials where user_id = $1',
    [account?._id ?? 0],
  );
  if (await passwordMatches(password, known?.password_hash)) return;
  await signInTries.add(tx, subject, ip, now);
  throw refused(SIGN_IN_REFUSALS.WRONG, 'Wrong account or password');
}

const SIGN_IN = {
  user_account: text({ max: LONGEST_NAME }),
  password: secret({ max: 1000 }),
  loginEnterpriseId: number(),
  historyObj: object(),
};
type SignIn = ValuesOf<typeof SIGN_IN>;
const PLACE = { 'enterprise.enterprise_id': number({ required: true }) };

/** Password hashing is slow by design, so it runs outside a transaction. */
async function login(request: ActionRequest<UserAccount, SignIn>) {
  const { work, values, ip } = request;
  const { user_account: name, password } = values;
  if (!name || !password) throw badRequest('Account and password are needed');
  const checks = checksOf(work.server);
  const account = await checks.run(`network ${networkOf(ip)}`, MOST_AT_ONCE, async () => {
    const named = await accountNamed(name.trim(), work);
    // Failed tries count per account, however its name is written.
    const subject = named?.user_account ?? name.trim();
    const check = () => checkPassword(work, named, subject, password, ip);
    // Each try is counted before the account's next one is checked.
    await checks.run(`account ${subject.toLowerCase()}`, 1, () => checks.run('all', MOST_AT_ONCE, check));
    return named!;
  });
  return work.server.write(work.caller, (turn) => enter({ ...request, work: turn }, account));
}

/** Opens a session in the enterprise asked for or, for those who aren't in it, in the one that they use most. */
async function enter({ work, values, origin, ip }: ActionRequest<UserAccount, SignIn>, account: Stored<UserAccount>) {
  await signInTries.forget(work.tx, account.user_account, ip, work.now);
  const profiles = await work.records.find(userProfile, { path: 'user_id', is: account._id });
  const active: typeof profiles = [];
  for (const one of profiles)
    if (isActive(one) && !(await work.server.isInactive(one.enterprise.enterprise_id))) active.push(one);
  if (profiles.length && !active.length) throw refused(SIGN_IN_REFUSALS.INACTIVE, 'The account is not active');
  const profile =
    active.find((one) => one.enterprise.enterprise_id === values.loginEnterpriseId) ??
    active.find((one) => (one.enterprise as { default_enterprise?: boolean }).default_enterprise) ??
    active[0];
  if (!profile) throw refused(SIGN_IN_REFUSALS.NO_MEMBERSHIP, 'No membership in any enterprise');
  return signIn(work, profile, { origin, ip, device: values.historyObj as object | undefined });
}

async function guestLogin({ work, values, origin, ip }: ActionRequest<UserAccount, ValuesOf<typeof PLACE>>) {
  const enterpriseId = values.enterprise!.enterprise_id!;
  if (await work.server.isInactive(enterpriseId))
    throw refused(SIGN_IN_REFUSALS.INACTIVE, 'The enterprise is not active');
  return signIn(work, await guestOf(work, enterpriseId), { origin, ip, guest: true });
}

/** The caller's own session, whoever the address names. */
async function logout({ work }: ActionRequest<UserAccount>) {
  await endSession(work);
  return {};
}

/** A token that has run out lately is good for a new one, once. */
async function renewToken({ work, values: { token } }: ActionRequest<UserAccount, { token?: string }>) {
  const since = new Date(work.now.getTime() - RENEWAL_DAYS * 86_400_000);
  if (!token) throw notSignedIn();
  const result = await work.server.sessions.renew(work, token, since, work.now);
  if (!result) throw notSignedIn();
  work.afterCommit(() => work.server.sockets.end(fingerprint(token)));
  return { result };
}

export const signInActions: Readonly<Record<string, Action<UserAccount>>> = {
  Login: action({ openTo: 'visitors', ownTransactions: true, takes: SIGN_IN, run: login }),
  GuestLogin: action({ openTo: 'visitors', takes: PLACE, run: guestLogin }),
  SwitchEnterprise: switchEnterprise,
  RenewToken: action({ openTo: 'visitors', takes: { token: secret() }, run: renewToken }),
  CallToken: {
    openTo: 'guests',
    run: async ({ work }) => ({
      token: callToken(work, work.caller.profileId, `${work.caller.person.f_name} ${work.caller.person.l_name}`),
    }),
  },
  Logout: { openTo: 'guests', foreignId: true, run: logout },
};
