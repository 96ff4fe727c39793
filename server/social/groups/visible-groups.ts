import type { Condition } from '../../engine/records/conditions.ts';
import { inCircle, isGuest, isPlatform, type Circle } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { everyoneGroupOf, groupsWithStatus } from './memberships.ts';

/** The records of the enterprises in which the caller is within the circle. */
export const whereCallerIs = ({ caller }: Work, circle: Circle): Condition =>
  isPlatform(caller)
    ? { all: [] }
    : { path: 'enterprise.enterprise_id', is: [...caller.enterprises].filter((id) => inCircle(caller, circle, id)) };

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
