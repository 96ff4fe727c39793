import { callRecord } from '../../domain/messaging/call-record.ts';
import { userProfile, type UserProfile } from '../../domain/admin/users/user-profile.ts';
import type { Stored } from '../engine/records/records.ts';
import { GUEST_ROLE, mayActIn } from '../engine/session/caller.ts';
import { isActive } from '../engine/session/sessions.ts';
import type { Work } from '../engine/work.ts';

const callTogether = (work: Work, profileId: number) =>
  work.records.first(callRecord, {
    all: [work.caller.profileId, profileId].map((is) => ({ path: 'participants.user_profile_id._id', is })),
  });

/** Those of the named people whom the caller may call or notify: they share an enterprise, or one has called the other. */
export async function reachablePeople(work: Work, profileIds: readonly number[]): Promise<Stored<UserProfile>[]> {
  if (!profileIds.length) return [];
  const people = await work.records.find(userProfile, { path: '_id', is: profileIds });
  const reachable: Stored<UserProfile>[] = [];
  for (const person of people) {
    if (person._id === work.caller.profileId || person.user_role.lookup_name === GUEST_ROLE || !isActive(person))
      continue;
    if (mayActIn(work.caller, person.enterprise.enterprise_id) || (await callTogether(work, person._id)))
      reachable.push(person);
  }
  return reachable;
}
