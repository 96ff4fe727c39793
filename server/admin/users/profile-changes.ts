import { isDeepStrictEqual } from 'node:util';
import { ACCOUNT_REFUSALS } from '../../../domain/admin/users/account-refusals.ts';
import { ADMINISTRATOR_ROLES, administers } from '../../../domain/admin/users/administrators.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile, type ManagedProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { recordStatusEnum } from '../../../domain/constants/record-statuses.ts';
import { notAllowed, ruleBroken } from '../../engine/http/refusal.ts';
import { refreshCopies } from '../../engine/records/uses.ts';
import { inCircle } from '../../engine/session/caller.ts';
import { accountIdOf, isActive } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { lookupRef } from '../config/lookup-ref.ts';
import { checkManages } from './check-manages.ts';
import { refuseTakenName } from './account-names.ts';
import { changesTypes, managedDetails, replaceDraft, sentAttributes } from './managed-details.ts';
import type { Sent } from './managed-details.ts';
import { followAddress } from './new-profiles.ts';
import { changeDetails, followName } from './own-details.ts';
import { keepAttributes } from './profile-attributes.ts';
import { mayForUsers } from './profile-privacy.ts';

const { ACTIVE, INACTIVE, DEACTIVATE } = recordStatusEnum;

/** An enterprise keeps an active administrator, and the platform a super administrator. */
async function refuseLastAdministrator(profile: UserProfile, work: Work): Promise<void> {
  const role = profile.user_role.lookup_name;
  if (!isActive(profile) || !(administers(role) || role === 'SUPER_ADMIN')) return;
  const { enterprise_id } = profile.enterprise;
  // The lock keeps two administrators from removing each other at once.
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`administrators of ${enterprise_id}`]);
  const peers = await work.records.find(userProfile, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterprise_id },
      { path: 'user_role.lookup_name', is: administers(role) ? ADMINISTRATOR_ROLES : role },
    ],
  });
  if (!peers.some((peer) => peer._id !== profile._id && isActive(peer)))
    throw ruleBroken(ACCOUNT_REFUSALS.LAST_ADMINISTRATOR, 'The last administrator must stay');
}

/** Closes one's own profile, or leaves another enterprise. */
async function close(draft: Sent, work: Work, before: UserProfile): Promise<void> {
  const leaves = draft.unSubscribe === true;
  // Rejoining makes an external user, so administrators would lock themselves out.
  if (leaves && administers(before.user_role.lookup_name)) throw notAllowed();
  const status = leaves ? INACTIVE : DEACTIVATE;
  if (draft.status?.lookup_name !== status || (!leaves && before._id !== work.caller.profileId)) throw notAllowed();
  await refuseLastAdministrator(before, work);
  const { lookup_id, lookup_name } = await lookupRef(work, 'USER_STATUSES', status);
  replaceDraft(draft, { status: { lookup_id, lookup_name }, ...(leaves && { is_enabled: false, unsubscribed: true }) });
}

/** The status leads; the enabled flag counts only where the status stays as it is. */
function wantedStatus({ status, is_enabled }: Sent, before: UserProfile): string | undefined {
  if (status && status.lookup_name !== before.status.lookup_name) return status.lookup_name;
  if (typeof is_enabled !== 'boolean' || is_enabled === before.is_enabled) return undefined;
  return is_enabled ? ACTIVE : INACTIVE;
}

async function switchTo(name: string, sent: Sent, work: Work, before: UserProfile): Promise<Sent> {
  const isOn = name === ACTIVE;
  // Only its owner closes an account.
  if (!isOn && name !== INACTIVE) throw notAllowed();
  if (!(await mayForUsers(work, isOn ? 'ACTIVATE' : 'INACTIVATE', before.enterprise.enterprise_id))) throw notAllowed();
  if (!isOn && before.status.lookup_name === ACTIVE) {
    await refuseLastAdministrator(before, work);
    for (const one of work.server.areas.all('collection')) await one.memberLeaving?.({ profile: before, sent, work });
  }
  const reason = isOn ? 'reason_block' : 'reason_unblock';
  return {
    status: await lookupRef(work, 'USER_STATUSES', name),
    is_enabled: isOn,
    unsubscribed: undefined,
    [reason]: sent[reason],
  };
}

const belongsElsewhere = () =>
  notAllowed('This person also belongs to another enterprise', 'REFUSALS.BELONGS_ELSEWHERE');

async function changeAccount(sent: Sent, work: Work, profile: UserProfile): Promise<void> {
  const account = (await work.records.hold(userAccount, accountIdOf(profile)))!;
  const names = (['gender', 'nick_name', 'user_alias_name'] as const).filter(
    (name) => name in sent && !isDeepStrictEqual(sent[name] || undefined, account[name] || undefined),
  );
  if (!names.length) return;
  // An account is one for all enterprises, and its alias signs in to each of them. Anybody may join one as a fan.
  if (account._id !== work.caller.userId)
    for (const one of await work.records.find(userProfile, { path: 'user_id', is: account._id }))
      if (one._id !== profile._id && isActive(one) && one.user_role.lookup_name !== 'ENTERPRISE_EXTERNAL_USER') {
        if (!(await mayForUsers(work, 'EDIT', one.enterprise.enterprise_id))) throw belongsElsewhere();
        checkManages(work, one);
      }
  const changes: Pick<Sent, (typeof names)[number]> = Object.fromEntries(names.map((name) => [name, sent[name]]));
  if (changes.user_alias_name) changes.user_alias_name = changes.user_alias_name.trim();
  const isRenamed = 'user_alias_name' in changes && (changes.user_alias_name ?? '') !== (account.user_alias_name ?? '');
  // People sign in by their alias, so it changes on a page that asks for the password.
  if (isRenamed && account._id === work.caller.userId) throw notAllowed('One’s own alias is changed with the account');
  if (changes.user_alias_name) await refuseTakenName(work, changes.user_alias_name, account._id);
  await refreshCopies(userAccount, await work.records.update(userAccount, account._id, changes), account, work);
}

const marked = ({ enterprise }: UserProfile, default_enterprise: boolean) => ({
  enterprise: { ...enterprise, default_enterprise },
});

/** A person has one default enterprise. */
async function markDefault(isDefault: boolean, work: Work, profile: UserProfile): Promise<Sent> {
  const all = isDefault ? await work.records.find(userProfile, { path: 'user_id', is: accountIdOf(profile) }) : [];
  for (const other of all)
    if (other._id !== profile._id) await work.records.updateQuietly(userProfile, other._id, marked(other, false));
  return marked(profile, isDefault);
}

async function edit(sent: Sent, work: Work, before: ManagedProfile, isOwn: boolean): Promise<Sent> {
  const { enterprise_id } = before.enterprise;
  const details = await managedDetails(sent, enterprise_id, work, before);
  // Roles and types carry rights, which nobody gives to themselves.
  const setsOwnTypes = changesTypes(details, before) && !inCircle(work.caller, 'admins', enterprise_id);
  if (isOwn && (details.user_role || setsOwnTypes)) throw notAllowed();
  if (details.user_role && !administers(details.user_role.lookup_name)) await refuseLastAdministrator(before, work);
  if (!details.display_name) {
    delete details.display_name;
    followName(details, before);
  }
  for (const reason of ['reason_block', 'reason_unblock'] as const) if (sent[reason]) details[reason] = sent[reason];
  await changeAccount(sent, work, before);
  const profile = { ...before, ...details };
  // Forms send it as it was, too.
  if (profile.alternative_email !== before.alternative_email) await followAddress(profile, work);
  await keepAttributes(profile, sentAttributes(sent), work);
  const { default_enterprise } = sent;
  return {
    ...details,
    ...(typeof default_enterprise === 'boolean' && (await markDefault(default_enterprise, work, before))),
  };
}

/** What a change of a profile comes to, by who sends it: its owner, or somebody with rights on the users page. */
export async function changeProfile(draft: Sent, work: Work, before: ManagedProfile): Promise<void> {
  const { enterprise_id } = before.enterprise;
  const isOwn = accountIdOf(before) === work.caller.userId;
  const edits = await mayForUsers(work, 'EDIT', enterprise_id);
  if (isOwn) {
    const isSwitched = 'status' in draft && draft.status?.lookup_name !== before.status.lookup_name;
    if (isSwitched || draft.unSubscribe) return close(draft, work, before);
    return edits ? replaceDraft(draft, await edit(draft, work, before, true)) : changeDetails(draft, work, before);
  }
  if (draft.unSubscribe) throw notAllowed();
  checkManages(work, before);
  const status = wantedStatus(draft, before);
  if (!status && !edits) throw notAllowed();
  const switched = status ? await switchTo(status, draft, work, before) : {};
  replaceDraft(draft, { ...(edits && (await edit(draft, work, before, false))), ...switched });
}
