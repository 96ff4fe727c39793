import { ACCOUNT_REFUSALS } from '../../../domain/admin/users/account-refusals.ts';
import { administers } from '../../../domain/admin/users/administrators.ts';
import type { OrganizedGroup, Successor } from '../../../domain/admin/users/group-hand-over.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { NamedPerson } from '../../../domain/records/references.ts';
import { coordinates, group, type Group } from '../../../domain/social/groups/group.ts';
import { mayForUsers } from '../../admin/users/profile-privacy.ts';
import { notFound, ruleBroken } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Stored } from '../../engine/records/records.ts';
import type { MemberLeaving } from '../../engine/records/hooks.ts';
import { changeAndTell } from '../../engine/records/tell-others.ts';
import { isActive } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { enrol, named } from './enrolment.ts';
import { followManagers } from './membership-notices.ts';
import { activeMemberIds } from './memberships.ts';
import { mayBeInvited } from './person-rows.ts';

const inEnterprise = ({ enterprise }: Group | UserProfile): Condition => ({
  path: 'enterprise.enterprise_id',
  is: enterprise.enterprise_id,
});

const organizedBy = (profile: UserProfile, { records }: Work) =>
  records.find(
    group,
    { all: [inEnterprise(profile), { path: 'organizer.user_profile_id', is: profile._id }] },
    { sort: 'group_name$1' },
  );

/** The group's other members who can lead it; without any, the enterprise's first administrator. */
async function successorsIn(one: Group, work: Work): Promise<UserProfile[]> {
  const others = [inEnterprise(one), mayBeInvited, { not: { path: '_id', is: one.organizer.user_profile_id } }];
  const inIt = { path: '_id', is: await activeMemberIds(work, [one._id]) };
  const find = async (who: Condition, sort: string) =>
    (await work.records.find(userProfile, { all: [...others, who] }, { sort })).filter(isActive);
  const members = await find(inIt, 'f_name$1');
  if (members.length) return members;
  const administrators = (is: string) => find({ path: 'user_role.lookup_name', is }, '_id$1');
  // An "ADMIN" may lack the groups' page.
  return [...(await administrators('ENTERPRISE_ADMIN')), ...(await administrators('ADMIN'))].slice(0, 1);
}

/** The group needs a new organizer, who is then no coordinator any more. */
export async function passGroup(work: Work, before: Stored<Group>, organizer: NamedPerson): Promise<void> {
  const after = await changeAndTell(work, group, before, {
    organizer,
    coordinators: before.coordinators?.filter((one) => one.user_profile_id !== organizer.user_profile_id),
  });
  await enrol(work, after, organizer);
  await followManagers(work, after, before);
}

/** Whoever leaves names no successors. An event's group stays with the event's organizer. */
export async function passOn(work: Work, profile: UserProfile): Promise<void> {
  for (const { _id, source_page } of await organizedBy(profile, work)) {
    if (source_page) continue;
    const before = (await work.records.hold(group, _id))!;
    const successors = await successorsIn(before, work);
    const successor =
      successors.find((one) => coordinates(before, one._id)) ??
      successors.find((one) => administers(one.user_role.lookup_name)) ??
      successors[0];
    if (successor) await passGroup(work, before, named(successor));
  }
}

/** Gives each group that the person organizes to the successor named for it; one without refuses the inactivation. */
export async function handOver({ profile, sent: { dependent_groups }, work }: MemberLeaving): Promise<void> {
  for (const { _id } of await organizedBy(profile, work)) {
    const before = (await work.records.hold(group, _id))!;
    const entry = (dependent_groups || []).find((one) => Number(one.group?._id ?? one.group?.ID) === _id);
    const chosen = Number(entry?.organizer?.user_profile_id);
    const successor = (await successorsIn(before, work)).find((one) => one._id === chosen);
    if (!successor)
      throw ruleBroken(ACCOUNT_REFUSALS.GROUPS_NOT_HANDED_OVER, 'A group needs a new organizer', before.group_name);
    await passGroup(work, before, named(successor));
  }
}

/** Who may inactivate people learns what a hand-over needs, of private groups too. */
async function forHandOver<T extends Group | UserProfile>(record: T | undefined, work: Work): Promise<T> {
  if (!record || !(await mayForUsers(work, 'INACTIVATE', record.enterprise.enterprise_id))) throw notFound();
  return record;
}
const idIn = (text: string | undefined) => (/^\d{1,15}$/.test(text ?? '') ? Number(text) : -1);

export default [
  route('GET', 'api/v1/organizedgroups', {
    async handle(work, { query }): Promise<OrganizedGroup[]> {
      const profile = await forHandOver(await work.records.get(userProfile, idIn(query['user_profile_id'])), work);
      return (await organizedBy(profile, work)).map(({ _id, group_name }) => ({ _id, ID: _id, NAME: group_name }));
    },
  }),
  route('GET', 'api/v1/groupsuccessors', {
    async handle(work, { query }): Promise<Successor[]> {
      const one = await forHandOver(await work.records.get(group, idIn(query['group_id'])), work);
      const people = await successorsIn(one, work);
      return people.map((person) => ({ ID: person._id, NAME: `${person.f_name} ${person.l_name}`, ...named(person) }));
    },
  }),
];
