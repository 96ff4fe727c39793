import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import type { Candidate } from '../../../domain/commerce/donations/donate-project.ts';
import { fullName } from '../../../domain/records/person.ts';
import { group } from '../../../domain/social/groups/group.ts';
import { peopleCalled } from '../../admin/users/people-called.ts';
import { seesContact } from '../../admin/users/profile-privacy.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { whereCallerOversees } from '../../engine/records/where-caller.ts';
import { isPlatform } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { activeMemberIds, groupIdsOf, mayBeInvited } from '../../social/index.ts';

type Query = Readonly<Record<string, string>>;

const MOST_OPTIONS = 100;

/** Of these groups, those whose people the caller may appoint: their own, and for administrators all. */
const groupsAmong = async (work: Work, ids: readonly number[], ...more: Condition[]) =>
  work.records.find(group, {
    all: [
      { path: '_id', is: ids },
      {
        any: [
          { path: '_id', is: await groupIdsOf(work) },
          await whereCallerOversees(work, 'DONATE_PROJECTS', 'CREATE', 'EDIT'),
        ],
      },
      ...more,
    ],
  });

const asked = (query: Query): Condition[] => (query['search'] ? [{ search: query['search'] }] : []);
const inEnterprise = (query: Query, { caller }: Work): Condition => ({
  path: 'enterprise.enterprise_id',
  is: query['enterprise.enterprise_id'] ?? caller.enterprise.enterprise_id,
});

/** The people of the groups who may lead a project. */
export async function candidatesIn(work: Work, groupIds: readonly number[], ...more: Condition[]) {
  const groups = await groupsAmong(work, groupIds);
  const ids = await activeMemberIds(
    work,
    groups.map(({ _id }) => _id),
  );
  return work.records.find(userProfile, { all: [{ path: '_id', is: ids }, mayBeInvited, ...more] });
}

export async function candidateOptions(work: Work, query: Query): Promise<Candidate[]> {
  const groupIds = (query['group_ids'] ?? '').split(',').map(Number);
  const people = await candidatesIn(work, groupIds, inEnterprise(query, work), peopleCalled(query['search']));
  const { caller } = work;
  const options: Candidate[] = [];
  for (const profile of people) {
    const { _id, f_name, l_name, address = [] } = profile;
    const NAME = fullName({ f_name, l_name });
    options.push({ ID: _id, NAME, _id, f_name, l_name, address: (await seesContact(profile, work)) ? address : [] });
  }
  return options
    .sort(
      (a, b) => Number(b.ID === caller.profileId) - Number(a.ID === caller.profileId) || a.NAME.localeCompare(b.NAME),
    )
    .slice(0, MOST_OPTIONS);
}

/** The organizer's groups. Platform staff are in none, and are offered all of the enterprise. */
export async function groupOptions(work: Work, query: Query) {
  const organizer = Number(query['user_profile_id']) || work.caller.profileId;
  const narrowed = [inEnterprise(query, work), ...asked(query)];
  const groups =
    organizer === work.caller.profileId && isPlatform(work.caller)
      ? await work.records.find(group, { all: [{ path: 'group_status.lookup_name', is: 'ACTIVE' }, ...narrowed] })
      : await groupsAmong(work, await groupIdsOf(work, organizer), ...narrowed);
  return groups
    .map(({ _id, group_name }) => ({ ID: _id, NAME: group_name, _id, group_name }))
    .sort((a, b) => a.NAME.localeCompare(b.NAME));
}
