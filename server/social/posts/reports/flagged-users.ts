import { lookup, number } from '../../../../domain/records/fields.ts';
import { administers } from '../../../../domain/admin/users/administrators.ts';
import { userProfile, type UserProfile } from '../../../../domain/admin/users/user-profile.ts';
import { callRecord } from '../../../../domain/messaging/call-record.ts';
import type { LookupRef, PersonRef } from '../../../../domain/records/references.ts';
import { groupMember } from '../../../../domain/social/groups/group-member.ts';
import { flaggedUser, type FlaggedUser } from '../../../../domain/social/posts/reports/flagged-user.ts';
import { lookupRef } from '../../../admin/config/lookup-ref.ts';
import { manages } from '../../../admin/users/check-manages.ts';
import { notAllowed, notFound, notValid } from '../../../engine/http/refusal.ts';
import { collection, action } from '../../../engine/records/collection.ts';
import { changeAndTell } from '../../../engine/records/tell-others.ts';
import { GUEST_ROLE, isPlatform, mayActIn, type Caller } from '../../../engine/session/caller.ts';
import type { Work } from '../../../engine/work.ts';
import { withdraw } from '../../../notifications/index.ts';
import { groupsWithStatus, ofPerson, withStatus } from '../../groups/memberships.ts';
import { postPeople } from '../post-replies.ts';
import { chosenCode } from './chosen-code.ts';
import { tellOfUserReport } from './report-notices.ts';

/** Administrators answer to the platform, and an account that its owner has closed stays closed. */
function mayModerate(caller: Caller, profile: UserProfile): boolean {
  if (caller.ownProfileIds.includes(profile._id) || profile.status.lookup_name === 'DEACTIVATE') return false;
  return manages(caller, profile) && (!administers(profile.user_role.lookup_name) || isPlatform(caller));
}

/** Someone who has left may come back, and so is not switched off. */
const standing = (work: Work, { status, unsubscribed }: UserProfile) =>
  unsubscribed ? lookupRef(work, 'USER_STATUSES', 'ACTIVE') : status;

/** Adds a report to its person's record; each reporter counts once. The caller holds the profile's lock. */
export async function addUserReport(
  work: Work,
  profile: UserProfile,
  by: PersonRef,
  reason: LookupRef,
  { time = work.now, message_text }: { time?: Date; message_text?: string } = {},
) {
  const { _id, enterprise, f_name, l_name } = profile;
  const known = await work.records.get(flaggedUser, _id);
  const createdAt = time.toISOString();
  const userReports = [
    ...(known?.userReports.filter(({ user_flagged_by }) => user_flagged_by.user_profile_id !== by._id) ?? []),
    {
      reported_user_profile: { user_profile_id: _id },
      user_flagged_by: { user_profile_id: by._id, f_name: by.f_name, l_name: by.l_name },
      user_flag_reason: reason,
      message_text,
      created_by: by,
      updated_by: by,
      createdAt,
      updatedAt: createdAt,
    },
  ];
  const UserReportsCount = userReports.length;
  const reported_user_profile = { user_profile_id: _id, f_name, l_name };
  const record = {
    f_name,
    l_name,
    users: { reported_user_profile, user_flag_status: await standing(work, profile), UserReportsCount },
    count_groups_active: (await groupsWithStatus(work, _id, 'is_active')).length,
    UserReportsCount,
    userReports,
    created_by: by,
    updated_by: by,
    createdAt,
  };
  return known
    ? work.records.update(flaggedUser, _id, record)
    : work.records.insert(flaggedUser, { ...record, _id, enterprise });
}

/** Whoever has been in a call with the caller can be reported, from whichever enterprise they called. */
const isMet = async ({ caller, records }: Work, profileId: number) =>
  !!(await records.first(callRecord, {
    all: [caller.profileId, profileId].map((is) => ({ path: 'participants.user_profile_id._id', is })),
  }));

export default collection<FlaggedUser & { status?: unknown }>(flaggedUser, {
  access: { create: 'nobody', remove: 'nobody' },
  idInBody: true,
  sort: 'createdAt$-1',
  // A reported moderator must not learn who has reported them.
  visible: ({ work: { caller } }) => ({ not: { path: '_id', is: caller.ownProfileIds } }),
  async beforeWrite({ draft, work, before }) {
    const status = await chosenCode(work, 'USER_STATUSES', draft, 'status');
    if (!['ACTIVE', 'INACTIVE'].includes(status.lookup_name)) throw notValid('status');
    const profile = await work.records.hold(userProfile, before!._id);
    if (!profile || !mayModerate(work.caller, profile)) throw notAllowed();
    for (const field of Object.keys(draft) as (keyof FlaggedUser)[]) delete draft[field];
    draft.users = { ...before!.users, user_flag_status: status };
    await withdraw(work, { page: 'FLAGGED_USERS', id: before!._id });

    const is_enabled = status.lookup_name === 'ACTIVE';
    if (is_enabled && profile.unsubscribed) return;
    await changeAndTell(work, userProfile, profile, { status, is_enabled, unsubscribed: undefined });
    if (is_enabled) return;
    await work.server.sessions.closeAllOf(work, [profile._id]);
    work.afterCommit(() => work.server.sockets.disconnect([profile._id]));
  },
  async otherRemoved({ record: { _id }, core, work }) {
    if (core.path === userProfile.path) await work.records.remove(flaggedUser, _id);
  },
  async present({ records: rows, work }) {
    const ids = rows.map(({ _id }) => _id);
    const profiles = await work.records.find(userProfile, { path: '_id', is: ids });
    const members = await work.records.find(groupMember, { all: [ofPerson(ids), withStatus('is_active')] });
    const people = await postPeople(work, ids);
    for (const row of rows) {
      const person = people.get(row._id);
      if (person) {
        const { f_name, l_name, user_image_path, user_image_name } = person;
        Object.assign(row, { f_name, l_name, user_image_path, user_image_name });
      }
      const profile = profiles.find(({ _id }) => _id === row._id);
      row.can_moderate = profile !== undefined && mayModerate(work.caller, profile);
      row.count_groups_active = members.filter(({ user_profile }) => user_profile.user_profile_id === row._id).length;
      if (profile && !profile.unsubscribed) row.users = { ...row.users, user_flag_status: profile.status };
    }
  },
  actions: {
    report: action({
      openTo: 'external',
      takes: {
        'reported_user_profile.user_profile_id': number({ required: true }),
        user_flag_reason: lookup('REASONS_REPORT_USER', { required: true }),
      },
      async run({ work, values }) {
        const { caller } = work;
        const profile = await work.records.hold(userProfile, values.reported_user_profile!.user_profile_id!);
        if (!profile || !(mayActIn(caller, profile.enterprise.enterprise_id) || (await isMet(work, profile._id))))
          throw notFound();
        if (profile._id === caller.profileId || profile.user_role.lookup_name === GUEST_ROLE) throw notAllowed();
        const report = await addUserReport(work, profile, caller.person, values.user_flag_reason!);
        await tellOfUserReport(work, report, profile);
        return { reported: true };
      },
    }),
  },
});
