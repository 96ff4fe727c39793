import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { EVERYONE_GROUP_NAME, group, type Group } from '../../../domain/social/groups/group.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import type { MemberAdded } from '../../engine/records/hooks.ts';
import { enterpriseOf } from '../../engine/records/read-records.ts';
import type { Work } from '../../engine/work.ts';
import { enrol, named } from './enrolment.ts';
import { everyoneGroupOf } from './memberships.ts';
import { isListed } from './person-rows.ts';

/** Makes the enterprise's own group with all who are there already. It takes an administrator to organize it. */
async function found(enterpriseId: number, work: Work): Promise<void> {
  const there = { path: 'enterprise.enterprise_id', is: enterpriseId };
  const people = await work.records.find(userProfile, { all: [there, isListed] });
  const organizer = people.find(({ user_role }) => user_role.lookup_name.endsWith('ADMIN'));
  if (!organizer) return;
  const everyone: Group = await work.records.insert(group, {
    enterprise: await enterpriseOf(work, enterpriseId),
    group_name: EVERYONE_GROUP_NAME,
    privacy_type: await lookupRef(work, 'GROUP_TYPES', 'PUBLIC'),
    group_status: await lookupRef(work, 'GROUP_STATUSES', 'ACTIVE'),
    organizer: named(organizer),
    is_everyone: true,
    is_mandatory: true,
    messages_broadcasting: false,
  });
  for (const person of people) await enrol(work, everyone, named(person));
}

/** Puts somebody who has just joined an enterprise into its own group. */
export async function welcome({ profile, work }: MemberAdded): Promise<void> {
  const { enterprise_id } = profile.enterprise;
  await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [`everyone of ${enterprise_id}`]);
  const everyone = await work.records.first(group, everyoneGroupOf(enterprise_id));
  await (everyone ? enrol(work, everyone, named(profile)) : found(enterprise_id, work));
}
