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

const isOpen: Condition = { not: { path: 'privacy_type.lookup_name', is: 'PRIVATE' } };

/** Administrators who have the groups' page look after the open ones, and after private ones if they may edit groups. */
export const overseenGroups = async (work: Work): Promise<Condition> => ({
  any: [
    { all: [isOpen, await whereCallerOversees(work, 'GROUP', 'VIEW')] },
    await whereCallerOversees(work, 'GROUP', 'EDIT'),
  ],
});

/**
 * People see their own groups, members also the open ones that are active, and administrators those that they look after.
 * `picking` is for the choices of a form, which take a group's name alone.
 */
export async function visibleGroups(work: Work, picking = false): Promise<Condition> {
  const { caller } = work;
  if (isGuest(caller)) return everyoneGroupOf(caller.enterprise.enterprise_id);
  const any = [
    { path: '_id', is: await groupsWithStatus(work, caller.profileId, 'is_active', 'is_invited', 'is_requested') },
    { all: [whereCallerIs(work, 'members'), isOpen, { path: 'group_status.lookup_name', is: 'ACTIVE' }] },
    await overseenGroups(work),
  ];
  for (const [page, ...rights] of picking ? CHOOSING : []) any.push(await whereCallerOversees(work, page, ...rights));
  return { any };
}
