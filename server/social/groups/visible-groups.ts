import type { Condition } from '../../engine/records/conditions.ts';
import { whereCallerIs } from '../../engine/records/where-caller.ts';
import { isGuest } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { everyoneGroupOf, groupsWithStatus } from './memberships.ts';

/** People see their own groups, members also the open ones, and administrators all. */
export async function visibleGroups(work: Work): Promise<Condition> {
  const { caller } = work;
  if (isGuest(caller)) return everyoneGroupOf(caller.enterprise.enterprise_id);
  const open: Condition[] = [
    { path: 'group_status.lookup_name', is: 'ACTIVE' },
    { not: { path: 'privacy_type.lookup_name', is: 'PRIVATE' } },
  ];
  return {
    any: [
      { path: '_id', is: await groupsWithStatus(work, caller.profileId, 'is_active', 'is_invited', 'is_requested') },
      { all: [whereCallerIs(work, 'members'), ...open] },
      whereCallerIs(work, 'admins'),
    ],
  };
}
