import { type Actor, isMe, isPrivileged, type PersonId } from '../../records/actor.ts';

interface Reserved {
  readonly created_by?: PersonId;
  readonly reserved_by?: { readonly user_profile_id?: PersonId };
}

/** For whom the reservation was made, and those who may act for them. */
export const holdsReservation = ({ reserved_by }: Reserved, actor: Pick<Actor, 'me' | 'role' | 'enterpriseId'>) =>
  isMe(reserved_by?.user_profile_id, actor) || isPrivileged(actor);
/** These, and whoever made it. */
export const hasReserved = (one: Reserved, actor: Pick<Actor, 'me' | 'role' | 'enterpriseId'>) =>
  isMe(one.created_by, actor) || holdsReservation(one, actor);
