import { recordStatusEnum } from '../constants/record-statuses.ts';
import type { RowAction as ActionName } from '../constants/row-actions.ts';
import { isOpen } from './organizers.ts';
import { isMe, type PersonId } from '../records/actor.ts';
import { type RowContext, type RowRule } from './row-context.ts';

/** A member of a group, as its lists show one. */
interface GroupMember {
  readonly _id?: number;
  readonly accordionStatus?: string;
  /** The viewer administers the group. */
  readonly enable?: boolean;
  readonly blockenable?: boolean;
  readonly coordinatorEnabled?: boolean;
  readonly isLargeGroup?: boolean;
}
interface EventMember {
  readonly accordionStatus?: string;
  readonly status?: { readonly is_canceled?: boolean; readonly is_closed?: boolean };
  readonly eventOwnerId?: PersonId;
  readonly isCoordinator?: boolean;
  readonly user_profile?: { readonly user_profile_id?: PersonId };
  readonly registration_status?: { readonly is_active?: boolean };
}

type MemberRule<Member> = readonly [section: string, allows: (member: Member, context: RowContext) => unknown];
type MemberRules<Member> = { readonly [action in ActionName]?: MemberRule<Member> };

const isOwn = ({ _id }: GroupMember, context: RowContext) => isMe(_id, context);
const runsGroup = ({ enable, coordinatorEnabled }: GroupMember) => enable || coordinatorEnabled;

/** What can be done with the members of a group, and in which section of its page. */
const GROUP: MemberRules<GroupMember> = {
  BLOCK: [
    'active',
    (member, context) => member.blockenable === true && !isOwn(member, context) && !member.isLargeGroup,
  ],
  LEAVE: ['active', isOwn],
  REMOVE: ['active', (member, context) => !isOwn(member, context) && member.enable && !member.isLargeGroup],
  REMOVE_COORDINATOR: ['active', (member) => member.enable && member.coordinatorEnabled],
  MAKE_COORDINATOR: ['active', (member) => member.enable && !member.coordinatorEnabled],
  CANCEL_REQUEST: ['requested', isOwn],
  ACCEPT_REQUEST: ['requested', runsGroup],
  REJECT_REQUEST: ['requested', runsGroup],
  ACCEPT_INVITE: ['invited', isOwn],
  CANCEL_INVITE: ['invited', (member) => member.enable],
  REJECT_INVITE: ['invited', isOwn],
  RESEND_INVITE: ['rejected', runsGroup],
  UNBLOCK: ['blocked', (member) => member.blockenable],
};

const isRegistrant = ({ user_profile }: EventMember, context: RowContext) =>
  isMe(user_profile?.user_profile_id, context);
const isOwner = ({ eventOwnerId }: EventMember, context: RowContext) => isMe(eventOwnerId, context);
const runsEvent = (member: EventMember, context: RowContext) => isOwner(member, context) || member.isCoordinator;
const { IS_ACTIVE, IS_REQUESTED, IS_INVITED, IS_REJECTED } = recordStatusEnum;

const EVENT: MemberRules<EventMember> = {
  CANCEL_PARTICIPATION: [
    IS_ACTIVE,
    (member, context) =>
      member.registration_status?.is_active && (isOwner(member, context) || isRegistrant(member, context)),
  ],
  CANCEL_REQUEST: [IS_REQUESTED, isRegistrant],
  ACCEPT_REQUEST: [IS_REQUESTED, runsEvent],
  REJECT_REQUEST: [IS_REQUESTED, runsEvent],
  CANCEL_INVITE: [IS_INVITED, runsEvent],
  ACCEPT_INVITE: [IS_INVITED, isRegistrant],
  REJECT_INVITE: [IS_INVITED, isRegistrant],
  RESEND_INVITE: [IS_REJECTED, runsEvent],
  UNDO: [IS_REJECTED, isRegistrant],
};

/** A rule of its own for each action; it has nothing to say about members of other sections. */
const judge =
  <Member extends { readonly accordionStatus?: string }>(
    rules: MemberRules<Member>,
    isOver: (member: Member) => boolean = () => false,
  ) =>
  (action: ActionName): RowRule => {
    const [section, allows] = rules[action] ?? [];
    return (row, context) => {
      const member = row as Member;
      if (!allows || member.accordionStatus !== section || isOver(member)) return undefined;
      return { answer: Boolean(allows(member, context)) };
    };
  };

export const getGroupViewStatus = judge(GROUP);
export const getEventViewStatus = judge(EVENT, (member) => !isOpen(member));
