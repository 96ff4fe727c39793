import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { eventRegistration } from '../../../domain/events/event-registration.ts';
import { event } from '../../../domain/events/event.ts';
import { groupMember } from '../../../domain/social/groups/group-member.ts';
import {
  EVERYONE_GROUP_NAME,
  group,
  isActiveGroup,
  isPublicGroup,
  manages,
  mayClose,
  organizes,
  type Group,
} from '../../../domain/social/groups/group.ts';
import {
  MEMBERSHIP_REFUSED,
  MEMBERSHIP_TRANSITIONS,
  NO_MEMBERSHIP,
} from '../../../domain/social/groups/membership-transitions.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { badRequest, Refusal, ruleBroken, taken } from '../../engine/http/refusal.ts';
import { collection, type Action, type Draft } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Complete, Filter, OtherWritten, Present } from '../../engine/records/hooks.ts';
import { isPlatform, membershipIn } from '../../engine/session/caller.ts';
import { isActive } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { followAccess } from '../../notifications/index.ts';
import { welcome } from './everyone-group.ts';
import { membershipChanges, setCoordinator, tooManyCoordinators } from './membership-changes.ts';
import { applyFor, disenrol, enrol, limitsOf, named, refuseWhenFull } from './enrolment.ts';
import { followManagers } from './membership-notices.ts';
import { groupIdsOf, groupsWithStatus, activeMemberIds, ofGroup, ofPerson, talksIn } from './memberships.ts';
import { handOver, passOn } from './hand-over.ts';
import { mayBeInvited } from './person-rows.ts';
import { visibleGroups } from './visible-groups.ts';

/** The three tabs of the list: one's own groups, those with an open request or invitation, and the rest. */
async function onTab({ value: tab, work }: Filter): Promise<Condition> {
  const having = async (...statuses: Parameters<typeof groupsWithStatus>[2][]) => ({
    path: '_id',
    is: await groupsWithStatus(work, work.caller.profileId, ...statuses),
  });
  if (tab === 'ACTIVE') return having('is_active');
  if (tab === 'REQUESTED') return having('is_requested', 'is_invited');
  if (tab === 'OTHERS') return { not: await having('is_active', 'is_requested', 'is_invited') };
  throw badRequest('Not a tab');
}

/** External users and closed profiles have no group pages, so a group that they led could not be managed. */
async function checkLeaders(organizer: number, coordinators: readonly number[], work: Work): Promise<void> {
  const leaders = { path: '_id', is: [organizer, ...coordinators] };
  const barred = await work.records.first(userProfile, { all: [leaders, { not: mayBeInvited }] });
  if (barred)
    throw new Refusal(400, 'Only a member can lead a group', {
      text: 'GROUPS.MEMBERS_LEAD',
      field: barred._id === organizer ? 'organizer' : 'coordinators',
    });
}

async function checkNew(draft: Draft<Group>, work: Work): Promise<void> {
  if (draft.group_name === EVERYONE_GROUP_NAME) throw taken('group_name');
  draft.group_status ??= await lookupRef(work, 'GROUP_STATUSES', 'ACTIVE');
  const { coordinatorCount, maxGroupMembers } = await limitsOf(work, draft.enterprise!.enterprise_id);
  const { organizer, coordinators = [] } = draft;
  if (coordinators.length > coordinatorCount) throw tooManyCoordinators(coordinatorCount);
  const ids = coordinators.map(({ user_profile_id }) => user_profile_id);
  await checkLeaders(organizer!.user_profile_id, ids, work);
  if (new Set([organizer!.user_profile_id, ...ids]).size > maxGroupMembers)
    throw ruleBroken(MEMBERSHIP_REFUSED, 'The group is full');
}

async function checkChange(draft: Draft<Group>, work: Work, before: Group): Promise<void> {
  if (before.is_everyone) Object.assign(draft, { is_mandatory: true, group_name: before.group_name });
  const organizer = draft.organizer?.user_profile_id ?? before.organizer.user_profile_id;
  if (!organizes(before, organizer)) await checkLeaders(organizer, [], work);
  if (!(await activeMemberIds(work, [before._id])).includes(organizer)) await refuseWhenFull(work, before);
}

/** Adds the caller's own membership, and what follows from it. */
async function present({ records: groups, work }: Present<Group>): Promise<void> {
  const me = work.caller.profileId;
  const own = await work.records.find(groupMember, { all: [ofPerson(me), ofGroup(groups.map(({ _id }) => _id))] });
  const statuses = new Map(own.map((member) => [member.group.group_id, member.membership_status]));
  const outside: readonly string[] = MEMBERSHIP_TRANSITIONS.REQUEST.from;
  for (const one of groups) {
    const closes = mayClose(one, { me, role: membershipIn(work.caller, one.enterprise.enterprise_id).role });
    one.current_status = statuses.get(one._id);
    one.is_manager = manages(one, me);
    one.group_names = one.group_name;
    one.short_name = one.enterprise.short_name;
    one.actions = {
      activate_status: closes,
      delete_status: closes,
      invite_status: one.is_manager && !one.is_everyone,
      call_status: one.current_status === 'is_active' && talksIn(work.caller, one),
      request_status:
        isActiveGroup(one) &&
        isPublicGroup(one) &&
        one.enterprise.enterprise_id === work.caller.enterprise.enterprise_id &&
        outside.includes(one.current_status ?? NO_MEMBERSHIP),
    };
  }
}

const switchTo = (status: 'ACTIVE' | 'INACTIVE'): Action<Group> => ({
  async run({ work, record }) {
    const { _id } = record!;
    const group_status = await lookupRef(work, 'GROUP_STATUSES', status);
    await work.records.update(group, _id, { group_status });
    await followAccess(work, { to: await activeMemberIds(work, [_id]) });
    return { _id, group_status };
  },
});

const EXTERNAL = 'ENTERPRISE_EXTERNAL_USER';

/** Whether a person has a seat at an event that isn't over, and whose group this is. */
async function hasSeatAhead({ records, now }: Work, { _id, enterprise }: Group, profileId: number): Promise<boolean> {
  const ahead = [
    { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
    { path: 'end_datetime', from: now.toISOString() },
    { path: 'is_canceled', is: false },
    { path: 'event_group.group_id', is: _id },
  ];
  const seat = [
    { path: 'event.event_id', is: (await records.find(event, { all: ahead })).map((one) => one._id) },
    { path: 'registration_status_field', is: 'is_active' },
    ofPerson(profileId),
  ];
  return !!(await records.first(eventRegistration, { all: seat }));
}

/** The list of members leaves out who is away, so nobody could take the role from them. An event's group keeps its people. */
async function resign(work: Work, profile: UserProfile): Promise<void> {
  const coordinated = await work.records.find(group, { path: 'coordinators.user_profile_id', is: profile._id });
  for (const { _id, source_page } of coordinated)
    if (!source_page) await setCoordinator(work, _id, named(profile), false);
}

/**
 * Groups go on without an organizer who is away. Anybody may join an enterprise as an external user, also somebody who has left
 * it. So neither who leaves nor who is made one stays in its groups, but for the one of everybody. Those of events follow the
 * registrations, until somebody is made one: then it is for those who run the event to take them in.
 */
async function letGo({ record, core, work, before }: OtherWritten): Promise<void> {
  if (core.path !== userProfile.path) return;
  const [now, earlier] = [record, before] as unknown as [UserProfile, UserProfile | undefined];
  const is_away = !isActive(now);
  if (is_away === (!earlier || isActive(earlier)))
    await work.records.changeAll(groupMember, ofPerson(now._id), () => ({ is_away }));
  if (!earlier) return;
  const [isExternal, wasExternal] = [now, earlier].map((one) => one.user_role.lookup_name === EXTERNAL);
  const becameExternal = isExternal && !wasExternal;
  // An event is its organizer's again when they come back as a member, and so is its group.
  if (wasExternal && !isExternal) {
    const own = {
      all: [
        { path: 'enterprise.enterprise_id', is: now.enterprise.enterprise_id },
        { path: 'organizer.user_profile_id', is: now._id },
      ],
    };
    // Somebody may have been given the event's group meanwhile.
    const is = (await work.records.find(event, own)).flatMap(({ event_group }) => event_group?.group_id ?? []);
    for (const one of await work.records.find(group, { any: [own, { path: '_id', is }] }))
      await enrol(work, one, named(now));
  }
  if (becameExternal || (isActive(earlier) && !isActive(now))) {
    await passOn(work, now);
    await resign(work, now);
  }
  if (!becameExternal && !(now.unsubscribed && !earlier.unsubscribed)) return;
  const ids = await groupsWithStatus(work, now._id, 'is_active', 'is_invited', 'is_requested');
  for (const one of await work.records.find(group, { path: '_id', is: ids })) {
    const leads = organizes(one, now._id);
    if (one.is_everyone || (one.source_page ? !becameExternal : leads)) continue;
    await setCoordinator(work, one._id, named(now), false);
    await disenrol(work, one._id, now._id);
    if (one.source_page && !leads && (await hasSeatAhead(work, one, now._id))) await applyFor(work, one, named(now));
  }
}

/** A workbook names the organizer by account; without one it is whoever imports. */
const personWith = async (who: Condition, { draft, work }: Complete<Group>) =>
  work.records.first(userProfile, {
    all: [{ path: 'enterprise.enterprise_id', is: draft.enterprise!.enterprise_id }, who],
  });

async function findOrganizer(row: Complete<Group>): Promise<void> {
  const is = (row.draft.organizer as { user_account?: string } | undefined)?.user_account;
  if (!is) return;
  const profile = await personWith({ path: 'user_account', is }, row);
  if (!profile)
    throw badRequest(`No member has the account ${is}`, { text: 'IMPORTS.NO_ACCOUNT', values: { value: is } });
  row.draft.organizer = named(profile);
}

/** Whoever imports a group organizes it, unless its row names somebody. */
async function organizeNew(row: Complete<Group>): Promise<void> {
  if (row.draft.organizer) return;
  const profile = await personWith({ path: 'user_id', is: row.work.caller.userId }, row);
  if (!profile) throw badRequest('The organizer is missing');
  row.draft.organizer = named(profile);
}

export default collection(group, {
  sort: 'group_name$1',
  sortAs: { group_names: 'group_name' },
  access: { read: 'guests' },
  // What is about a group is for those who may open it, so pickers for that don't offer the names of others.
  visible: ({ work, picking, query }) => visibleGroups(work, picking && !query?.['openable']),
  attributes: [{ changed: 'groupAttributes', added: 'newgroupAttributes' }],
  follows: [groupMember],
  pick: { where: { 'group_status.lookup_name': 'ACTIVE' }, fields: ['group_name'] },
  filters: {
    statusMobile: onTab,
    // "true", or the id of the profile whose groups are asked for.
    myProfile: async ({ value: whose, work }) =>
      whose === 'false'
        ? { all: [] }
        : {
            all: [
              { path: '_id', is: await groupsWithStatus(work, Number(whose) || work.caller.profileId, 'is_active') },
              // Pick lists name groups to some whose people they don't know.
              await visibleGroups(work),
            ],
          },
  },
  present,
  actions: { ...membershipChanges, activate: switchTo('ACTIVE'), inactivate: switchTo('INACTIVE') },
  reads: {
    // The groups whose posts the caller hears of: for platform roles all of an enterprise.
    mine: {
      openTo: 'guests',
      async run({ work, query }) {
        const there = { path: 'enterprise.enterprise_id', is: query['enterprise.enterprise_id'] ?? 0 };
        const ids = isPlatform(work.caller)
          ? (await work.records.find(group, there)).map(({ _id }) => _id)
          : await groupIdsOf(work);
        return ids.map((group_id) => ({ group_id }));
      },
    },
  },
  import: {
    key: ['group_name'],
    columns: [
      'group_name',
      'description',
      'privacy_type',
      'organizer.user_account',
      'is_mandatory',
      'messages_broadcasting',
    ],
    complete: findOrganizer,
    completeNew: organizeNew,
  },
  otherWritten: letGo,
  memberAdded: welcome,
  memberLeaving: handOver,
  beforeWrite: ({ draft, work, before }) => (before ? checkChange(draft, work, before) : checkNew(draft, work)),
  async afterWrite({ record: stored, work, before }) {
    for (const person of [stored.organizer, ...((!before && stored.coordinators) || [])])
      await enrol(work, stored, person);
    if (before) await followManagers(work, stored, before);
  },
  async beforeRemove({ record: { _id }, work }) {
    const members = await work.records.removeAll(groupMember, ofGroup(_id));
    await followAccess(work, { to: members.map(({ user_profile }) => user_profile.user_profile_id) });
  },
});
