import type { Actor } from '../../records/actor.ts';
import { workflow, type Transition } from '../../records/workflow.ts';
import type { GroupMember } from './group-member.ts';
import { coordinates, isActiveGroup, isPublicGroup, manages, organizes, type Group } from './group.ts';
import type { MembershipStatus } from './membership-statuses.ts';

/** The code of a refused membership change or invitation. */
export const MEMBERSHIP_REFUSED = 2028;

type Rule = (member: GroupMember, actor: Actor, parent: Group | undefined) => boolean;

export const managesItsGroup: Rule = (_member, { me }, parent) => !!parent && manages(parent, me);
const inviter: Rule = (member, actor, parent) => managesItsGroup(member, actor, parent) && actor.can('INVITE_MEMBERS');
const isOpen: Rule = (_member, _actor, parent) => !!parent && isActiveGroup(parent) && !parent.source_page;
/** Nobody can put the organizer out, the enterprise's own group keeps everybody, and an event's follows the event. */
const isRemovable: Rule = ({ user_profile: { user_profile_id } }, { me }, parent) =>
  !!parent &&
  !parent.is_everyone &&
  !parent.source_page &&
  user_profile_id !== me &&
  !organizes(parent, user_profile_id);

/** Coordinators lose their role first, so that nobody puts out those who look after a group by mistake. */
export const refusalToBlock = ({ user_profile: { user_profile_id } }: GroupMember, parent: Group) =>
  coordinates(parent, user_profile_id) && 'GROUPS.VALID_NOBLANK_GROUP_ADMIN';

const OUTSIDE = ['is_canceled', 'is_rejected', 'is_self_rejected'] as const;

/** By the name of the row action that takes each. */
export const MEMBERSHIP_TRANSITIONS = {
  REQUEST: {
    from: OUTSIDE,
    to: 'is_requested',
    who: ['owner'],
    when: (member, actor, parent) => isOpen(member, actor, parent) && isPublicGroup(parent!) && actor.can('REQUEST'),
  },
  ACCEPT_REQUEST: { from: ['is_requested'], to: 'is_active', who: [managesItsGroup], stamp: 'joined_at' },
  REJECT_REQUEST: { from: ['is_requested'], to: 'is_rejected', who: [managesItsGroup] },
  CANCEL_REQUEST: { from: ['is_requested'], to: 'is_canceled', who: ['owner'] },
  INVITE: { from: OUTSIDE, to: 'is_invited', who: [inviter], when: isOpen },
  ACCEPT_INVITE: { from: ['is_invited'], to: 'is_active', who: ['owner'], stamp: 'joined_at' },
  REJECT_INVITE: { from: ['is_invited'], to: 'is_rejected', who: ['owner'] },
  CANCEL_INVITE: { from: ['is_invited'], to: 'is_canceled', who: [managesItsGroup] },
  RESEND_INVITE: { from: ['is_rejected'], to: 'is_invited', who: [managesItsGroup], when: isOpen },
  BLOCK: {
    from: ['is_active'],
    to: 'is_blocked',
    who: [managesItsGroup],
    when: isRemovable,
    refuse: (member, _actor, parent) => refusalToBlock(member, parent!),
    stamp: 'removed_at',
  },
  UNBLOCK: { from: ['is_blocked'], to: 'is_active', who: [managesItsGroup], stamp: 'joined_at' },
  LEAVE: {
    from: ['is_active'],
    to: 'is_self_rejected',
    who: ['owner'],
    when: (_member, { me }, parent) => !!parent && !parent.is_mandatory && !organizes(parent, me),
  },
  REMOVE: {
    from: ['is_active'],
    to: 'is_self_rejected',
    who: [managesItsGroup],
    when: isRemovable,
    stamp: 'removed_at',
  },
} as const satisfies Record<string, Transition<GroupMember, MembershipStatus, Group>>;

export type MembershipAction = keyof typeof MEMBERSHIP_TRANSITIONS;

/** Somebody who has never had to do with a group is treated like one who withdrew. */
export const NO_MEMBERSHIP: MembershipStatus = 'is_canceled';

export const membershipWorkflow = workflow<GroupMember, MembershipStatus, Group>({
  field: 'membership_status',
  start: NO_MEMBERSHIP,
  transitions: MEMBERSHIP_TRANSITIONS,
});

export const actionsLeadingTo = (status: unknown) =>
  (Object.keys(MEMBERSHIP_TRANSITIONS) as MembershipAction[]).filter(
    (name) => MEMBERSHIP_TRANSITIONS[name].to === status,
  );
