import { pageOf } from '../../domain/admin/config/pick-lists.ts';
import { userProfile, type UserProfile } from '../../domain/admin/users/user-profile.ts';
import type { InviteCandidate, PersonOption } from '../../domain/events/event-people.ts';
import { eventRegistration } from '../../domain/events/event-registration.ts';
import { ownsEvent } from '../../domain/events/event-rules.ts';
import { event, type Event } from '../../domain/events/event.ts';
import { group } from '../../domain/social/groups/group.ts';
import { peopleCalled } from '../admin/users/people-called.ts';
import { contactOf, seesContact } from '../admin/users/profile-privacy.ts';
import { notAllowed } from '../engine/http/refusal.ts';
import { checkRules } from '../engine/records/action-rules.ts';
import type { Action } from '../engine/records/collection.ts';
import type { Condition } from '../engine/records/conditions.ts';
import { readListRequest, type Query } from '../engine/records/list-request.ts';
import { whereCallerOversees } from '../engine/records/where-caller.ts';
import { GUEST_ROLE, inCircle, mayActIn } from '../engine/session/caller.ts';
import { personOf } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';
import { activeMemberIds, groupIdsOf, groupsClosedTo, mayBeInvited, visibleGroups } from '../social/index.ts';
import { memberIdOf } from './event-notices.ts';
import { accountsOf } from './event-replies.ts';
import { ofEvent, withStatus } from './own-registrations.ts';

const MOST_OPTIONS = 100;
const MOST_CANDIDATES = 5000;

const ofEnterprise = (is: number): Condition => ({ path: 'enterprise.enterprise_id', is });
const nameOf = ({ f_name, l_name }: UserProfile) => `${f_name} ${l_name}`;

/** The active people of an enterprise, or of some of its groups. */
async function peopleIn(work: Work, enterpriseId: number, groupIds?: readonly number[]): Promise<Condition[]> {
  return [
    ofEnterprise(enterpriseId),
    { path: 'status.lookup_name', is: 'ACTIVE' },
    { not: { path: 'is_enabled', is: ['false'] } },
    { not: { path: 'user_role.lookup_name', is: GUEST_ROLE } },
    ...(groupIds ? [{ path: '_id', is: await activeMemberIds(work, groupIds) }] : []),
  ];
}

/** Administrators who create events choose among the people of all groups; others name groups alone in other forms. */
const seenGroups = async (work: Work, is: readonly number[], ...more: Condition[]) => {
  const seen: Condition = { any: [await visibleGroups(work), await whereCallerOversees(work, 'EVENTS', 'CREATE')] };
  return work.records.find(group, { all: [{ path: '_id', is }, seen, ...more] }, { sort: 'group_name$1' });
};

/** Members of the event's groups who have no registration, or only a cancelled one. */
export async function invitable(work: Work, to: Event, ...more: Condition[]): Promise<UserProfile[]> {
  // Whoever was put out of a private group doesn't learn who is in it now.
  const closed = await groupsClosedTo(work, work.caller.profileId);
  const seen = (await seenGroups(work, closed)).map(({ _id }) => _id);
  const isKnown = (id: number) => !closed.includes(id) || seen.includes(id);
  const groupIds = to.group?.length ? to.group.map(({ group_id }) => group_id).filter(isKnown) : undefined;
  const registered = await work.records.find(eventRegistration, {
    all: [ofEvent(to._id), { not: withStatus('is_canceled') }],
  });
  const all = [
    ...(await peopleIn(work, to.enterprise.enterprise_id, groupIds)),
    { not: { path: '_id', is: registered.map(memberIdOf) } },
    ...more,
  ];
  const found = await work.records.find(userProfile, { all }, { sort: 'f_name$1', limit: MOST_CANDIDATES });
  return found.filter(({ _id }) => !ownsEvent(to, _id));
}

function enterpriseAsked({ caller }: Work, query: Query): number {
  const id = Number(query['enterprise.enterprise_id'] ?? caller.enterprise.enterprise_id);
  if (!mayActIn(caller, id) || !inCircle(caller, 'members', id)) throw notAllowed();
  return id;
}

const searching = (query: Query): Condition[] =>
  (query['search']?.split(/\s+/) ?? [])
    .filter(Boolean)
    .slice(0, 4)
    .map((search) => ({ search }));

const peopleOptions = (asOwners: boolean): Action<Event> => ({
  openTo: 'members',
  async run({ work, query }): Promise<PersonOption[]> {
    const enterpriseId = enterpriseAsked(work, query);
    const asked = query['groupIds']?.split(',').map(Number);
    const groupIds = asked && (await seenGroups(work, asked)).map(({ _id }) => _id);
    const all =
      asOwners && !inCircle(work.caller, 'admins', enterpriseId)
        ? [{ path: '_id', is: work.caller.profileId }]
        : [
            ...(await peopleIn(work, enterpriseId, groupIds)),
            peopleCalled(query['search']),
            // Fans can coordinate an event, but not own it.
            ...(asOwners ? [mayBeInvited] : []),
          ];
    const profiles = await work.records.find(userProfile, { all }, { sort: 'f_name$1', limit: MOST_OPTIONS });
    const options: PersonOption[] = [];
    for (const profile of profiles) {
      const { _id, f_name, l_name, user_role } = profile;
      const address = asOwners && (await seesContact(profile, work)) ? profile.address : undefined;
      options.push({ _id, ID: _id, NAME: nameOf(profile), f_name, l_name, user_role, ...(address && { address }) });
    }
    return options;
  },
});

/** What the pickers of the event forms and the invitation page offer. */
export const eventReads: Record<string, Action<Event>> = {
  organizers: peopleOptions(true),
  coordinators: peopleOptions(false),
  ownergroups: {
    openTo: 'members',
    async run({ work, query }) {
      const ids = await groupIdsOf(work, Number(query['owner']) || work.caller.profileId);
      const groups = await seenGroups(work, ids, ofEnterprise(enterpriseAsked(work, query)), ...searching(query));
      return groups.map(({ _id, group_name }) => ({ _id, ID: _id, NAME: group_name, group_name }));
    },
  },
  candidates: {
    right: 'INVITE_MEMBERS',
    async run({ work, record, query }) {
      if (!record) throw notAllowed();
      await checkRules(event, ['INVITE'], record, work);
      const profiles = await invitable(work, record, peopleCalled(query['search']));
      const accounts = await accountsOf(work, profiles);
      const rows: Partial<InviteCandidate>[] = [];
      for (const profile of profiles) {
        const account = accounts.get(profile._id);
        const contact = await contactOf(profile, account, work);
        const [address] = contact.addresses;
        const { _id, f_name, l_name, user_image_path, user_image_name } = personOf(profile, account);
        rows.push({
          _id,
          f_name,
          l_name,
          user_image_path,
          user_image_name,
          enterprise: profile.enterprise,
          user: nameOf(profile),
          city: address?.city,
          state_name: address?.state?.state_name,
          country: address?.country,
          mobile_number: contact.phone,
        });
      }
      const { page, limit = MOST_OPTIONS, sort } = readListRequest(query);
      const { data } = pageOf(rows, [], '', sort, page, limit);
      return { rows: data, totalCount: rows.length, pages: Math.max(1, Math.ceil(rows.length / limit)) };
    },
  },
};
