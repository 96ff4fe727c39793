import { type Actor, isMe, isPrivileged } from '../../records/actor.ts';
import type { FacilityReservation } from './reservation.ts';

type Person = Pick<Actor, 'me' | 'ownProfileIds' | 'role'>;
type Clock = Pick<Actor, 'now'>;

/** For whom the reservation was made, and those who may act for them. */
export const holdsReservation = ({ reserved_by }: FacilityReservation, actor: Person) =>
  isMe(reserved_by?.user_profile_id, actor) || isPrivileged(actor);
/** These, and whoever made it. */
export const hasReserved = (one: FacilityReservation, actor: Person) =>
  isMe(one.created_by, actor) || holdsReservation(one, actor);

/** One that nobody checked in to in time is closed before its end. */
export const isFinished = (one: FacilityReservation): boolean =>
  !!(one.check_out_datetime || one.is_canceled || one.is_closed);
/** An extended reservation ends at its new end. */
export const isBeforeEnd = (one: FacilityReservation, { now }: Clock) =>
  now.getTime() < Date.parse(one.extended_end_datetime);
export const isOpen = (one: FacilityReservation, actor: Clock) => !isFinished(one) && isBeforeEnd(one, actor);

/** What is over can be booked again, unless it was called off. */
export const mayCopy = (one: FacilityReservation, actor: Person & Clock) =>
  hasReserved(one, actor) && !one.is_canceled && !isOpen(one, actor);
