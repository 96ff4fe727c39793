import { text, type ValuesOf } from '../../../domain/records/fields.ts';
import { DEFAULT_LANGUAGE } from '../../../domain/admin/config/languages.ts';
import { ACCOUNT_REFUSALS } from '../../../domain/admin/users/account-refusals.ts';
import { userAccount, type UserAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { ruleBroken, missing } from '../../engine/http/refusal.ts';
import { action, type Action, type ActionRequest } from '../../engine/records/collection.ts';
import type { Stored } from '../../engine/records/records.ts';
import { newToken } from '../../engine/session/secrets.ts';
import type { Work } from '../../engine/work.ts';
import { mayWriteTo, sendRecoveryMail } from './account-mails.ts';
import { OneTimeCodes } from './one-time-codes.ts';
import { NEW_PASSWORD, newPasswordIn, setPassword } from './passwords.ts';
import { languagesOf } from './people-preferences.ts';
import { signInTries } from './sign-in-tries.ts';
import { Tries } from './tries.ts';

const MINUTES = 10;
const MOST_MAILS = 10;
/** For people whose account was just made: whoever asks for a recovery code in their name must not end theirs. */
export const firstCodes = new OneTimeCodes('first code');
const recoveryCodes = new OneTimeCodes('password code');
const keys = new OneTimeCodes('password reset');
/** A whole school may type its first codes at once. Of a thousand billion codes, so many tries find none. */
const codeTries = new Tries('password code', 300, MINUTES);

const FORGOTTEN = { email: text({ max: 120 }), enterpriseIconPath: text(), enterpriseIcon: text() };
type Forgotten = ValuesOf<typeof FORGOTTEN>;
const CODE = { login_key: text() };
const RESET = { ...NEW_PASSWORD, reset_key: text() };

/** The app's logo goes into the mail only when it is among the media of an enterprise that the person belongs to. */
function logoFor(work: Work, profiles: readonly UserProfile[], values: Forgotten): string | undefined {
  const place = `${values.enterpriseIconPath}/${values.enterpriseIcon}`;
  const owner = /^assets\/enterprises\/(\d+)\/media\/[\w-]+\/[\w-]+\.\w+$/.exec(place)?.[1];
  return profiles.some((profile) => profile.enterprise.enterprise_id === Number(owner))
    ? work.server.settings.publicUrl + place
    : undefined;
}

/** Somebody who belongs to several enterprises is written to in the language of the one that they start in. */
async function languageFor(work: Work, profiles: readonly UserProfile[]): Promise<string> {
  const isDefault = ({ enterprise }: UserProfile) =>
    (enterprise as { default_enterprise?: boolean }).default_enterprise;
  const first = profiles.find(isDefault) ?? profiles[0];
  return first ? (await languagesOf(work, [first]))(first) : DEFAULT_LANGUAGE;
}

/** Answers the same whether or not there is an account. People with several get a mail for each. */
async function forgotPassword({ work, values, ip }: ActionRequest<UserAccount, Forgotten>) {
  const { email } = values;
  if (!email) throw missing('email');
  const { server, caller } = work;
  // Not awaited: the response time must not reveal whether an account exists.
  if (await mayWriteTo(work, email, ip))
    work.afterCommit(
      () =>
        void server
          .write(caller, (later) => sendCodes(later, email, values))
          .catch((error: unknown) => server.log('recovery', error)),
    );
  return {};
}

/** Anybody can make accounts with an address, but only who reads its mails has chosen a password: these come first. */
async function accountsOf(work: Work, email: string): Promise<Stored<UserAccount>[]> {
  const accounts = await work.records.find(userAccount, { path: 'email', is: email });
  const owned = await work.tx.query<{ id: number }>(
    'select user_id::int as id from credentials where user_id = any($1::bigint[])',
    [accounts.map(({ _id }) => _id)],
  );
  const isOwned = ({ _id }: Stored<UserAccount>) => owned.some(({ id }) => id === _id);
  return accounts.toSorted((a, b) => Number(isOwned(b)) - Number(isOwned(a))).slice(0, MOST_MAILS);
}

async function sendCodes(work: Work, email: string, values: Forgotten): Promise<void> {
  for (const account of await accountsOf(work, email)) {
    const profiles = await work.records.find(userProfile, { path: 'user_id', is: account._id });
    const language = await languageFor(work, profiles);
    const code = await recoveryCodes.issue(work, account._id, MINUTES);
    sendRecoveryMail(work, account, language, code, MINUTES, logoFor(work, profiles, values));
  }
}

async function otpValidation({ work, values, ip }: ActionRequest<UserAccount, ValuesOf<typeof CODE>>) {
  if (await codeTries.spent(work.tx, ip, work.now)) throw ruleBroken(ACCOUNT_REFUSALS.TOO_MANY_TRIES, 'Too many tries');
  const code = (values.login_key ?? '').toUpperCase();
  const userId = (await recoveryCodes.redeem(work, code)) ?? (await firstCodes.redeem(work, code));
  if (userId === undefined) {
    work.afterRefusal(() => codeTries.add(work.server.database, ip, work.now));
    throw ruleBroken(ACCOUNT_REFUSALS.WRONG_CODE, 'Wrong or old code');
  }
  return { _id: userId, reset_key: await keys.issue(work, userId, MINUTES, newToken()) };
}

/** The id is not enough: the key proves that the caller has just entered the right code. */
async function resetPassword({ work, id, values, ip }: ActionRequest<UserAccount, ValuesOf<typeof RESET>>) {
  const password = newPasswordIn(values);
  const userId = await keys.redeem(work, values.reset_key ?? '');
  if (userId === undefined || userId !== id)
    throw ruleBroken(ACCOUNT_REFUSALS.RESET_ENDED, 'The code was given too long ago');
  await setPassword(work, userId, password);
  const account = await work.records.get(userAccount, userId);
  if (account) await signInTries.forget(work.tx, account.user_account, ip, work.now);
  return { _id: userId };
}

export const recoveryActions: Readonly<Record<string, Action<UserAccount>>> = {
  ForgotPassword: action({ openTo: 'visitors', takes: FORGOTTEN, run: forgotPassword }),
  OtpValidation: action({ openTo: 'visitors', takes: CODE, run: otpValidation }),
  ResetPassword: action({ openTo: 'visitors', foreignId: true, takes: RESET, run: resetPassword }),
};
