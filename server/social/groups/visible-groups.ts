import type { Condition } from '../../engine/records/conditions.ts';
import { whereCallerIs, whereCallerOversees } from '../../engine/records/where-caller.ts';
import { isGuest } from '../../engine/session/caller.ts';
import type { Work } from '../../engine/work.ts';
import { everyoneGroupOf, groupsWithStatus } from './memberships.ts';

/** The forms in which administrators choose among all groups. */
const CHOOSING = [
  ['EVENTS', 'CREATE'],
  ['SURVEYS', 'CREATE', 'EDIT'],
  ['POLL', 'CREATE', 'EDIT'],
  ['DONATE_PROJECTS', 'CREATE'],
] as const;

/**
 * People see their own groups, members also the open ones, and administrators who have the groups' page all. `picking` is for
 * the choices of a form, which take a group's name alone.
 */
export async function visibleGroups(work: Work, picking = false): Promise<Condition> {
  const { caller } = work;
  if (isGuest(caller)) return everyoneGroupOf(caller.enterprise.enterprise_id);
  const open: Condition[] = [
    { path: 'group_status.lookup_name', is: 'ACTIVE' },
    { not: { path: 'privacy_type.lookup_name', is: 'PRIVATE' } },
  ];
  const any = [
    { path: '_id', is: await groupsWithStatus(work, caller.profileId, 'is_active', 'is_invited', 'is_requested') },
    { all: [whereCallerIs(work, 'members'), ...open] },
    await whereCallerOversees(work, 'GROUP', 'EDIT'),
  ];
  for (const [page, ...rights] of picking ? CHOOSING : []) any.push(await whereCallerOversees(work, page, ...rights));
  return { any };
}
