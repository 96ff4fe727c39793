import { type Actor, isMe, isPrivileged, oversees } from '../records/actor.ts';
import type { EventRegistration, FeePayment } from './event-registration.ts';
import {
  coordinatesEvent,
  feeOf,
  isFree,
  isOpenEvent,
  isPublicEvent,
  managesEvent,
  minuteOf,
  ownsEvent,
  profileIdOf,
  runsEvent,
  takesRegistrations,
} from './event-rules.ts';
import type { Event } from './event.ts';

/** Nothing is allowed where the event is not known. */
export type MemberRule = (member: EventRegistration, actor: Actor, event: Event | undefined) => boolean;

const whileOpen =
  (allows: (memberId: number, actor: Actor, event: Event) => boolean): MemberRule =>
  (member, actor, event) =>
    !!event && isOpenEvent(event, actor.now) && allows(profileIdOf(member.user_profile)!, actor, event);

const isOwnerOrAdmin = (actor: Actor, event: Event) => ownsEvent(event, actor.me) || oversees(actor, 'EDIT');

export const getBlockStatus = whileOpen((id, actor, event) => !ownsEvent(event, id) && isOwnerOrAdmin(actor, event));
export const getcoordinatorStatus = whileOpen(
  (id, { me }, event) => !ownsEvent(event, id) && ownsEvent(event, me) && !coordinatesEvent(event, id),
);
export const toremovecoordinatorStatus = whileOpen(
  (id, actor, event) => !ownsEvent(event, id) && isOwnerOrAdmin(actor, event) && coordinatesEvent(event, id),
);
const takesTicketsBack = ({ start_datetime, ticket_configuration }: Event, now: Date) => {
  const minutes = ticket_configuration?.ticket_cancellation_period;
  return !minutes || minuteOf(now) <= minuteOf(start_datetime) - minutes;
};
export const tocancelStatus = whileOpen(
  (id, { me, now }, event) => ownsEvent(event, me) || (id === me && takesTicketsBack(event, now)),
);
export const getrequestRejectStatus: MemberRule = (_member, actor, event) =>
  !!event && (isOwnerOrAdmin(actor, event) || (coordinatesEvent(event, actor.me) && isOpenEvent(event, actor.now)));

/** Whoever accepts somebody says that a fee in cash or by cheque has come in. Others say so of their own. */
export const mayAccept: MemberRule = (member, actor, event) =>
  getrequestRejectStatus(member, actor, event) &&
  (isPrivileged(actor) || !isMe(profileIdOf(member.user_profile), actor) || !owesFee(event!, member));

type Own = EventRegistration | undefined;

export const isTakingPart = (own: Own) => own?.registration_status_field === 'is_active';
/** The address of a paid online event is what the fee is for. */
export const knowsOnlineAddress = (event: Event, own: Own, me: number) =>
  isFree(event) || managesEvent(event, me) || isTakingPart(own);
/** By their own answer to an invitation, not by a manager's to their request. */
export const hasDeclined = (own: Own) =>
  own?.registration_status_field === 'is_rejected' && own.rejected_from === 'is_invited';
/** Everybody else sees only their own registration. Anybody can become a fan, and everybody may be invited. */
export const seesAllMembers = (event: Event, own: Own, actor: Pick<Actor, 'me' | 'role'>) =>
  actor.role === 'ENTERPRISE_EXTERNAL_USER'
    ? coordinatesEvent(event, actor.me)
    : runsEvent(event, actor) || isTakingPart(own);

export const mayRequest = (event: Event, own: Own, now: Date) =>
  !own && event.is_enabled && isPublicEvent(event) && !event.invite_all && takesRegistrations(event, now);

const checkInOpens = ({ start_datetime, facility, settings }: Event) =>
  new Date(start_datetime).setUTCSeconds(0, 0) - ((facility && settings?.early_checkin_window_in_mins) || 0) * 60_000;

export const mayCheckIn = (event: Event, own: Own, { me, now }: Pick<Actor, 'me' | 'now'>) =>
  (ownsEvent(event, me) || isTakingPart(own)) &&
  isOpenEvent(event, now) &&
  now.getTime() >= checkInOpens(event) &&
  !own?.check_in_datetime;
export const mayCheckOut = (own: Own) => !!own?.check_in_datetime && !own.check_out_datetime;

export const isPaidOnline = ({ payment }: EventRegistration) => payment?.transaction_type.lookup_name === 'PAYMENT';
export const owesFee = (event: Event, { payment }: EventRegistration) => !isFree(event) && payment?.status !== 'PAID';

/**
 * What somebody has paid, or is to pay. Whoever waits with cash or a cheque keeps the fee that they have agreed to only where
 * it has been raised since.
 */
export function feeFor(event: Event, own: Own): Pick<FeePayment, 'amount' | 'currency'> {
  const [agreed, current] = [own?.payment, { amount: feeOf(event), currency: event.currency }];
  if (agreed?.status === 'PAID') return agreed;
  if (!agreed || own!.registration_status_field !== 'is_requested' || isPaidOnline(own!)) return current;
  const isRaised = current.amount > agreed.amount && current.currency?.lookup_name === agreed.currency?.lookup_name;
  return isRaised ? agreed : current;
}

/** An invited person accepts by paying; who has left the gateway's page without paying can try again. */
export const mayPay = (event: Event, own: Own, now: Date) =>
  !!own &&
  isOpenEvent(event, now) &&
  owesFee(event, own) &&
  (own.registration_status_field === 'is_invited' ||
    (own.registration_status_field === 'is_requested' && isPaidOnline(own)));
