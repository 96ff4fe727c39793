import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { groupMember, type GroupMember } from '../../../domain/social/groups/group-member.ts';
import { coordinates, group, organizes } from '../../../domain/social/groups/group.ts';
import { statusNamed } from '../../../domain/social/groups/membership-statuses.ts';
import { badRequest, duplicate } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { BeforeWrite, Present, Visible } from '../../engine/records/hooks.ts';
import { readNoOrYes } from '../../engine/records/no-or-yes.ts';
import { whereCallerIs } from '../../engine/records/where-caller.ts';
import { seed } from '../../engine/seeds/seed.ts';
import type { Work } from '../../engine/work.ts';
import { refuseOutsiders, refuseWhenFull } from './enrolment.ts';
import { setCoordinator } from './membership-changes.ts';
import { announceMembership } from './membership-notices.ts';
import { ofGroup, ofPerson, withStatus } from './memberships.ts';
import { isListed, personRows } from './person-rows.ts';
import { overseenGroups, visibleGroups } from './visible-groups.ts';

type Imported = GroupMember & { user_account?: string };

/** Who sees a group sees its active members. Requests, invitations and blocks are for its managers and their subject. */
async function visible({ work, query = {} }: Visible): Promise<Condition> {
  const me = work.caller.profileId;
  const asked = query['groupId'] ?? query['group.group_id'];
  const idsOf = async (condition: Condition) =>
    (await work.records.find(group, { all: [condition, ...(asked ? [{ path: '_id', is: asked }] : [])] })).map(
      ({ _id }) => _id,
    );
  const seen = { all: [whereCallerIs(work, 'members'), await visibleGroups(work)] };
  const managed = ['organizer', 'coordinators'].map((role) => ({ path: `${role}.user_profile_id`, is: me }));
  const shown = [
    ofPerson(me),
    { all: [withStatus('is_active'), ofGroup(await idsOf(seen))] },
    ofGroup(await idsOf({ any: [{ all: [seen, { any: managed }] }, await overseenGroups(work)] })),
  ];
  return { all: [{ not: { path: 'is_away', is: true } }, { any: shown }] };
}

async function present({ records: members, work, request }: Present<GroupMember>): Promise<void> {
  const ids = members.map(({ user_profile }) => user_profile.user_profile_id);
  const profiles = await work.records.find(userProfile, { path: '_id', is: ids });
  const people = await personRows(profiles, work, request?.language);
  const groups = await work.records.find(group, { path: '_id', is: members.map((one) => one.group.group_id) });
  for (const member of members) {
    const id = member.user_profile.user_profile_id;
    const of = groups.find(({ _id }) => _id === member.group.group_id);
    member.person = people.find(({ _id }) => _id === id);
    member.is_coordinator = !!of && coordinates(of, id);
    member.is_organizer = !!of && organizes(of, id);
  }
}

async function needsAPlace({ work, before }: { work: Work; before: Pick<GroupMember, 'group' | 'user_profile'> }) {
  const into = (await work.records.hold(group, before.group.group_id))!;
  await refuseOutsiders(work, into, before.user_profile.user_profile_id);
  await refuseWhenFull(work, into);
}

/** An imported member is active at once. */
async function admit({ draft, work }: BeforeWrite<Imported>): Promise<void> {
  const { group: into, user_profile, is_coordinator } = draft as GroupMember;
  const earlier = await work.records.first(groupMember, {
    all: [ofGroup(into.group_id), ofPerson(user_profile.user_profile_id)],
  });
  if (earlier?.membership_status === 'is_active') throw duplicate('Already a member', { text: 'GROUPS.IS_MEMBER' });
  if (earlier?.membership_status === 'is_blocked')
    throw duplicate('Blocked in this group', { text: 'GROUPS.IS_BLOCKED' });
  if (earlier) await work.records.remove(groupMember, earlier._id);
  await needsAPlace({ work, before: { group: into, user_profile } });
  if ([true, 'true', '1'].includes(readNoOrYes(String(is_coordinator).toLowerCase())))
    await setCoordinator(work, into.group_id, user_profile, true);
  delete draft.is_coordinator;
  // What was closed to somebody who had been put out is opened again.
  const { removed_at } = earlier ?? {};
  Object.assign(draft, { membership_status: 'is_active', joined_at: work.now.toISOString(), removed_at });
}

export default [
  collection<Imported>(groupMember, {
    sort: 'user_profile.f_name$1',
    access: {
      create: ({ work: { server, caller }, enterpriseId }) =>
        server.rights.can(caller, 'GROUP', 'IMPORT', enterpriseId),
      change: 'nobody',
      remove: 'nobody',
      fields: ['group', 'user_profile', 'is_coordinator'],
    },
    visible,
    present,
    follows: [group],
    filters: {
      groupId: ({ value: id }) => ofGroup(Number(id)),
      'membership_status.lookup_name': ({ value: name }) => ({ path: 'membership_status', is: statusNamed(name) }),
    },
    beforeWrite: admit,
    onTransition: Object.fromEntries(
      ['ACCEPT_REQUEST', 'ACCEPT_INVITE', 'UNBLOCK', 'INVITE', 'RESEND_INVITE'].map((name) => [name, needsAPlace]),
    ),
    async afterWrite({ record: member, work, before }) {
      if (member.membership_status !== 'is_active')
        await setCoordinator(work, member.group.group_id, member.user_profile, false);
      await announceMembership(member, before?.membership_status, work);
    },
    import: {
      key: ['group.group_name', 'user_account'],
      columns: ['group.group_name', 'user_account', 'is_coordinator'],
      async complete({ draft, work }) {
        const there = { path: 'enterprise.enterprise_id', is: draft.enterprise!.enterprise_id };
        const account = { path: 'user_account', is: String(draft.user_account ?? '') };
        const profile = await work.records.first(userProfile, { all: [there, account, isListed] });
        if (!profile)
          throw badRequest(`No member has the account ${account.is}`, {
            text: 'IMPORTS.NO_ACCOUNT',
            values: { value: account.is },
          });
        if (profile.user_role.lookup_name === 'ENTERPRISE_EXTERNAL_USER')
          throw badRequest(`Only members can be imported: ${account.is}`, {
            text: 'GROUPS.MEMBERS_COME',
            values: { value: account.is },
          });
        Object.assign(draft, { user_profile: { user_profile_id: profile._id } });
      },
    },
  }),

  // Earlier versions showed and counted them.
  seed('group members who are away', 17, async ({ work }) => {
    const away = await work.records.ids(userProfile, { not: { path: 'status.lookup_name', is: 'ACTIVE' } });
    await work.records.changeAll(groupMember, ofPerson([...away]), () => ({ is_away: true }));
    await work.records.changeAll(
      group,
      { path: 'coordinators.user_profile_id', is: [...away] },
      ({ source_page, coordinators = [] }) =>
        source_page ? undefined : { coordinators: coordinators.filter((one) => !away.includes(one.user_profile_id)) },
    );
  }),

  // Earlier versions didn't keep who was put out. Only a block still tells: whoever was removed looks as if they had left.
  seed('people who were put out of groups', 17, async ({ work }) => {
    await work.records.changeAll(groupMember, withStatus('is_blocked'), ({ removed_at, updated_by, updatedAt }) =>
      removed_at ? undefined : { updated_by, removed_at: updatedAt },
    );
  }),
];
