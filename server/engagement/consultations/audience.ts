import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { fullName } from '../../../domain/records/person.ts';
import { group } from '../../../domain/social/groups/group.ts';
import { notAllowed } from '../../engine/http/refusal.ts';
import type { ActionRequest } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { inCircle, mayActIn } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { peopleCalled } from '../../admin/users/people-called.ts';
import { activeMemberIds, groupIdsOf, mayBeInvited, visibleGroups } from '../../social/index.ts';

type Query = ActionRequest<never>['query'];
const MOST_OPTIONS = 50;

/** Administrators address any active group that forms offer them, members their own. */
export async function addressableGroups(work: Work, enterpriseId: number, narrowed: Condition, limit?: number) {
  if (!mayActIn(work.caller, enterpriseId)) throw notAllowed();
  const all: Condition[] = [
    { path: 'enterprise.enterprise_id', is: enterpriseId },
    { path: 'group_status.lookup_name', is: 'ACTIVE' },
    narrowed,
  ];
  const administers = inCircle(work.caller, 'admins', enterpriseId);
  all.push(administers ? await visibleGroups(work, true) : { path: '_id', is: await groupIdsOf(work) });
  return work.records.find(group, { all }, { sort: 'group_name$1', limit });
}

const enterpriseIn = (query: Query, { caller }: Work) =>
  Number(query['enterprise.enterprise_id'] ?? caller.enterprise.enterprise_id);

export async function groupOptions(work: Work, query: Query) {
  const named: Condition = { path: 'group_name', contains: query['search'] ?? '' };
  const groups = await addressableGroups(work, enterpriseIn(query, work), named, MOST_OPTIONS);
  return groups.map(({ _id, group_name }) => ({ ID: _id, _id, NAME: group_name, group_name }));
}

/** The members of the chosen groups, after the caller. */
export async function organizerOptions(work: Work, query: Query) {
  const enterpriseId = enterpriseIn(query, work);
  const asked = (query['group_ids'] ?? '').split(',').map(Number);
  // Forms offer the names of more groups than those whose members an administrator may know.
  const known = { all: [{ path: '_id', is: asked }, await visibleGroups(work)] };
  const groups = await addressableGroups(work, enterpriseId, known);
  const members = await activeMemberIds(
    work,
    groups.map(({ _id }) => _id),
  );
  const among = (ids: number[]) =>
    work.records.find(
      userProfile,
      {
        all: [
          { path: 'enterprise.enterprise_id', is: enterpriseId },
          { path: '_id', is: ids },
          mayBeInvited,
          peopleCalled(query['search']),
        ],
      },
      { sort: 'f_name$1', limit: MOST_OPTIONS },
    );
  const me = work.caller.profileId;
  const people = [...(await among([me])), ...(await among(members.filter((id) => id !== me)))];
  return people.map(({ _id, f_name, l_name }) => ({
    ID: _id,
    _id,
    NAME: fullName({ f_name, l_name }),
    f_name,
    l_name,
  }));
}
