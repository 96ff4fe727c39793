import { ACCOUNT_REFUSALS } from '../../../domain/admin/users/account-refusals.ts';
import { userAccount, type UserAccount } from '../../../domain/admin/users/user-account.ts';
import { DEFAULT_EXPIRY, userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { duplicate, inactive, notAllowed, notFound, ruleBroken } from '../../engine/http/refusal.ts';
import type { Stored } from '../../engine/records/records.ts';
import { accountIdOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { lookupRef } from '../config/lookup-ref.ts';
import { mayWriteTo, sendFirstMail } from './account-mails.ts';
import { manages } from './check-manages.ts';
import { refuseTakenName } from './account-names.ts';
import { managedDetails, replaceDraft, sentAttributes, type Sent } from './managed-details.ts';
import { endCodes } from './one-time-codes.ts';
import { firstCodes } from './password-recovery.ts';
import { languagesOf } from './people-preferences.ts';
import { keepAttributes } from './profile-attributes.ts';
import { checkGivenStanding, seesAll } from './rights/rights-limits.ts';
import { profilesInSight } from './user-accounts.ts';

const CODE_HOURS = 72;

/** A new account has no password: its owner chooses one with the mailed code. */
async function invite(sent: Sent, work: Work): Promise<UserAccount> {
  const { f_name, l_name, email, gender, date_of_birth, nick_name } = sent;
  const user_account = sent.user_account!.trim();
  await refuseTakenName(work, user_account);
  if (!(await mayWriteTo(work, email!))) throw ruleBroken(ACCOUNT_REFUSALS.TOO_MANY_TRIES, 'Too many mails');
  const person = { user_account, f_name, l_name, email, gender, date_of_birth, nick_name };
  const account = await work.records.insert(userAccount, person);
  await sendInvitation(account, sent, work);
  return account;
}

async function sendInvitation(account: Stored<UserAccount>, { enterprise, preferences }: Sent, work: Work) {
  const code = await firstCodes.issue(work, account._id, CODE_HOURS * 60);
  const draft = { user_id: account._id, enterprise: enterprise!, preferences };
  const language = (await languagesOf(work, [draft]))(draft);
  sendFirstMail(work, account, 'invitation', draft.enterprise.enterprise_name, language, code, CODE_HOURS);
}

/** Until somebody has chosen a password, their account takes the corrected address, and the invitation goes there. */
export async function followAddress(profile: UserProfile, work: Work): Promise<void> {
  const { alternative_email: email, enterprise } = profile;
  const account = (await work.records.hold(userAccount, accountIdOf(profile)))!;
  if (!email || email === account.email) return;
  const owned = await work.tx.query('select 1 from credentials where user_id = $1', [account._id]);
  const profiles = await work.records.find(userProfile, { path: 'user_id', is: account._id });
  if (owned.length || profiles.length > 1) return;
  // Whoever reads the mail gets all that is this person's, such as their payslips, and their rights.
  if (!(await seesAll(work, enterprise.enterprise_id)))
    throw notAllowed('The invitation waits at another address', 'REFUSALS.INVITED_THERE');
  await checkGivenStanding(work, enterprise.enterprise_id, profile);
  if (!(await mayWriteTo(work, email))) throw ruleBroken(ACCOUNT_REFUSALS.TOO_MANY_TRIES, 'Too many mails');
  await endCodes(work, account._id);
  await sendInvitation(await work.records.update(userAccount, account._id, { email }), profile, work);
}

/** Only somebody whom the caller manages already can be taken into a further enterprise. */
async function knownAccount(id: number, enterpriseId: number, work: Work): Promise<UserAccount> {
  const known = await profilesInSight(id, work);
  if (!known.length || !known.every((profile) => manages(work.caller, profile))) throw notFound();
  // Locked, so that two requests at once don't make two profiles.
  const account = (await work.records.hold(userAccount, id))!;
  const there = [
    { path: 'user_id', is: id },
    { path: 'enterprise.enterprise_id', is: enterpriseId },
  ];
  if (await work.records.first(userProfile, { all: there })) throw duplicate();
  return account;
}

/** Completes the profile that an administrator adds: for the account in `user_id`, or for a new one. */
export async function completeProfile(draft: Sent, work: Work): Promise<void> {
  const enterprise = draft.enterprise!;
  const { enterprise_id } = enterprise;
  if (enterprise_id === 0)
    throw notAllowed('People are added to an enterprise, not to the platform', 'REFUSALS.PLATFORM_HAS_NO_PEOPLE');
  if (await work.server.isInactive(enterprise_id)) throw inactive();
  const details = await managedDetails(draft, enterprise_id, work);
  const isNew = !draft.user_id;
  const account = await (isNew ? invite(draft, work) : knownAccount(Number(draft.user_id), enterprise_id, work));
  const { _id: user_id, user_account, f_name, l_name } = account;
  const is_enabled = draft.is_enabled !== false;
  const profile = {
    expiry_date: DEFAULT_EXPIRY,
    ...details,
    _id: await work.records.nextId(),
    enterprise: { ...enterprise, ...(isNew && { default_enterprise: true }) },
    user_id,
    user_account,
    f_name,
    l_name,
    display_name: details.display_name || `${f_name} ${l_name}`,
    status: await lookupRef(work, 'USER_STATUSES', is_enabled ? 'ACTIVE' : 'INACTIVE'),
    is_enabled,
  } as UserProfile;
  await keepAttributes({ ...profile, enterprise }, sentAttributes(draft), work);
  replaceDraft(draft, profile);
}
