import { workflow, type Transition } from '../records/workflow.ts';
import type { EventMemberStatus, EventRegistration } from './event-registration.ts';
import { EVENT_REFUSALS, isOpenEvent, managesEvent, seatAllowance } from './event-rules.ts';
import type { Event } from './event.ts';
import {
  getBlockStatus,
  getrequestRejectStatus,
  hasDeclined,
  isPaidOnline,
  mayAccept,
  owesFee,
  tocancelStatus,
  type MemberRule,
} from './member-rules.ts';

type Move = Transition<EventRegistration, EventMemberStatus, Event>;

const manager: MemberRule = (_member, { me }, parent) => !!parent && managesEvent(parent, me);
const isOpen: MemberRule = (_member, { now }, parent) => !!parent && isOpenEvent(parent, now);

/** A registration holds its seat already, unless it was blocked or the seats have been cut since. */
const whenFull = (parent: Event) =>
  (parent.count_active_registrations ?? 0) >= seatAllowance(parent) && EVENT_REFUSALS.FULL;

/** Some callers name the state by a word. */
const WORDS: { readonly [status in EventMemberStatus]?: string } = { is_blocked: 'BLOCKED', is_rejected: 'REJECTED' };

/** A request names the state that it leaves too, so that a page that is out of date can't make another move. */
const move = (
  from: EventMemberStatus,
  to: EventMemberStatus,
  who: Move['who'][number],
  refuse?: Move['refuse'],
): Move[] =>
  [to, WORDS[to]]
    .filter((word) => word !== undefined)
    .map((currentStatus) => ({
      from: [from],
      to,
      who: [who],
      when: isOpen,
      refuse,
      body: { currentStatus, previousStatus: from },
    }));

export const registrationWorkflow = workflow<EventRegistration, EventMemberStatus, Event>({
  field: 'registration_status_field',
  start: 'is_requested',
  transitions: {
    // Accepting confirms a check or cash. An online payment is confirmed by the gateway alone.
    ACCEPT_REQUEST: move('is_requested', 'is_active', mayAccept, (member, _actor, parent) =>
      owesFee(parent!, member) && isPaidOnline(member) ? EVENT_REFUSALS.FEE_UNPAID : whenFull(parent!),
    ),
    REJECT_REQUEST: move('is_requested', 'is_rejected', getrequestRejectStatus),
    CANCEL_REQUEST: move('is_requested', 'is_canceled', 'owner'),
    ACCEPT_INVITE: move('is_invited', 'is_active', 'owner', (member, _actor, parent) =>
      owesFee(parent!, member) ? EVENT_REFUSALS.FEE_UNPAID : whenFull(parent!),
    ),
    REJECT_INVITE: move('is_invited', 'is_rejected', 'owner'),
    CANCEL_INVITE: move('is_invited', 'is_canceled', manager),
    // Whoever has given up their place still holds its seat.
    RESEND_INVITE: [...move('is_rejected', 'is_invited', manager), ...move('is_canceled', 'is_invited', manager)],
    // People undo their own answer only: undoing a manager's would let them admit themselves.
    UNDO: move('is_rejected', 'is_invited', 'owner').map((row) => ({
      ...row,
      when: (member, actor, parent) => isOpen(member, actor, parent) && hasDeclined(member),
    })),
    CANCEL_PARTICIPATION: move('is_active', 'is_canceled', tocancelStatus),
    BLOCK: move('is_active', 'is_blocked', getBlockStatus),
    UNBLOCK: move('is_blocked', 'is_active', getBlockStatus, (_member, _actor, parent) => whenFull(parent!)),
  },
});
