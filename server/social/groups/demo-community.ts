import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { groupMember } from '../../../domain/social/groups/group-member.ts';
import { group } from '../../../domain/social/groups/group.ts';
import { personOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';
import { named } from './enrolment.ts';
import { withStatus } from './memberships.ts';

function known<T>(found: T | undefined, name: string): T {
  if (!found) throw new Error(`The demo community has no ${name}`);
  return found;
}

/** The people and groups of a demo enterprise, by account and by name: for the seeds that tell its story. */
export async function demoCommunity({ records }: Work, enterpriseId: number) {
  const there = { path: 'enterprise.enterprise_id', is: enterpriseId };
  const people = await records.find(userProfile, there);
  const groups = await records.find(group, there);
  const members = await records.find(groupMember, { all: [there, withStatus('is_active')] });
  const person = (account: string) =>
    known(
      people.find(({ user_account }) => user_account === account),
      account,
    );
  return {
    people,
    groups,
    person,
    /** For `created_by`. */
    author: (account: string) => personOf(person(account), undefined),
    /** For a `person()` field. */
    named: (account: string) => named(person(account)),
    group: (name: string) =>
      known(
        groups.find(({ group_name }) => group_name === name),
        name,
      ),
    /** The accounts of a group's active members. */
    members: (name: string) =>
      members
        .filter((member) => member.group.group_name === name)
        .map(({ user_profile }) => people.find(({ _id }) => _id === user_profile.user_profile_id)!.user_account),
  };
}
