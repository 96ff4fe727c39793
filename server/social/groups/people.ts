import { userAttribute } from '../../../domain/admin/users/user-attribute.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { fullName } from '../../../domain/records/person.ts';
import { HONOURS } from '../../../domain/social/alumni/honours.ts';
import { groupMember } from '../../../domain/social/groups/group-member.ts';
import { group } from '../../../domain/social/groups/group.ts';
import { NO_SEARCH, type PeopleReply, type PersonRow } from '../../../domain/social/groups/person-row.ts';
import { peopleCalled } from '../../admin/users/people-called.ts';
import { notAllowed, notFound } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { readListRequest, type Query } from '../../engine/records/list-request.ts';
import { inCircle, mayActIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { activeMemberIds, managesGroup, ofGroup, ofPerson, withStatus } from './memberships.ts';
import { isListed, mayBeInvited, personRows } from './person-rows.ts';
import { visibleGroups } from './visible-groups.ts';

const MOST_ROWS = 200;

const visibleAmong = async (ids: readonly number[], work: Work) =>
  work.records.find(group, { all: [{ path: '_id', is: ids }, await visibleGroups(work)] }, { sort: 'group_name$1' });

async function membersOf(groupIds: string, work: Work): Promise<Condition> {
  const ids = [...new Set(groupIds.split(',').map(Number))];
  if ((await visibleAmong(ids, work)).length < ids.length) throw notFound();
  return { path: '_id', is: await activeMemberIds(work, ids) };
}

/** Those whom an invitation into the group can reach. */
async function candidatesFor(groupId: number, work: Work): Promise<Condition> {
  if (!Number.isSafeInteger(groupId) || !(await managesGroup(work, groupId))) throw notAllowed();
  const taken = await work.records.find(groupMember, {
    all: [ofGroup(groupId), withStatus('is_active', 'is_invited', 'is_requested', 'is_blocked')],
  });
  const is = taken.map(({ user_profile }) => user_profile.user_profile_id);
  return { all: [mayBeInvited, { not: { path: '_id', is } }] };
}

/** Names two of each person's groups, of those that the caller knows of. */
async function addGroups(rows: PersonRow[], { invitableTo }: Query, work: Work): Promise<void> {
  const memberships = await work.records.find(groupMember, ofPerson(rows.map(({ _id }) => _id)));
  const known = await visibleAmong([...new Set(memberships.map((one) => one.group.group_id))], work);
  const byPerson = Map.groupBy(memberships, ({ user_profile }) => user_profile.user_profile_id);
  for (const row of rows) {
    const theirs = byPerson.get(row._id) ?? [];
    const active = theirs.filter((one) => one.membership_status === 'is_active').map((one) => one.group.group_id);
    const [first, second] = known.filter(({ _id, is_everyone }) => !is_everyone && active.includes(_id));
    row.primaryGroup = first?.group_name ?? null;
    row.secondaryGroup = second?.group_name ?? null;
    if (invitableTo)
      row.participated_groups_info = theirs
        .map(({ group: { group_id } }) => ({ group_id }))
        .filter(({ group_id }) => group_id === Number(invitableTo));
  }
}

/** Of a person's attributes only the distinction is meant for everybody. */
async function addDistinctions(rows: PersonRow[], { records }: Work): Promise<void> {
  const found = await records.find(userAttribute, {
    all: [
      { path: 'attribute_name', is: HONOURS.DIST_ALUMNI },
      { path: 'user_profile.user_profile_id', is: rows.map(({ _id }) => _id) },
    ],
  });
  for (const row of rows)
    row.userAttributeValues = found
      .filter(({ user_profile }) => user_profile.user_profile_id === row._id)
      .map(({ attribute_name, attribute_values }) => ({
        attribute_value: attribute_values.join(', '),
        userAttributes: { attribute_name },
      }));
}

/** The people whom the caller may look for, and the page of them that is asked for. */
function listedFor({ caller }: Work, query: Query) {
  const enterpriseId = Number(query['enterprise.enterprise_id'] ?? caller.enterprise.enterprise_id);
  if (!mayActIn(caller, enterpriseId) || !inCircle(caller, 'members', enterpriseId)) throw notAllowed();
  const { page, limit: asked = MOST_ROWS, search } = readListRequest(query);
  const limit = Math.min(asked, MOST_ROWS);
  const all: Condition[] = [{ path: 'enterprise.enterprise_id', is: enterpriseId }, isListed];
  if (search !== NO_SEARCH) all.push(peopleCalled(search));
  return { all, order: { sort: 'f_name$1', limit, skip: (page - 1) * limit } };
}

/**
 * The people of an enterprise by name, for its members. `groupIds` narrows them to the active members of groups,
 * `invitableTo` to those who can be invited into one, `_id` to one person. `membersOnly` leaves external users out,
 * and `organizer_id` one person.
 */
const people = route('GET', 'api/v1/people', {
  async handle(work, { query }): Promise<PeopleReply> {
    const { records } = work;
    const { all, order } = listedFor(work, query);
    if (query['groupIds']) all.push(await membersOf(query['groupIds'], work));
    if (query['invitableTo']) all.push(await candidatesFor(Number(query['invitableTo']), work));
    if (query['membersOnly'] === 'true') all.push(mayBeInvited);
    if (query['_id']) all.push({ path: '_id', is: query['_id'] });
    if (query['organizer_id']) all.push({ not: { path: '_id', is: query['organizer_id'] } });
    const profiles = await records.find(userProfile, { all }, order);
    const rows = await personRows(profiles, work, query['language']);
    await addGroups(rows, query, work);
    await addDistinctions(rows, work);
    const { total } = await records.count(userProfile, { all });
    return { result: { result: { rows }, pageCount: Math.ceil(total / order.limit), totalCount: total } };
  },
});

/** The same people by their names alone, for the global search. */
const names = route('GET', 'api/v1/peoplenames', {
  async handle(work, { query }) {
    const { all, order } = listedFor(work, query);
    const profiles = await work.records.find(userProfile, { all }, order);
    return { rows: profiles.map((one) => ({ _id: one._id, name: fullName(one) })) };
  },
});

export default [people, names];
