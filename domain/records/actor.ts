import { administers } from '../admin/users/administrators.ts';
import { isPlatformRole } from '../admin/users/roles.ts';
import type { RightsField } from '../constants/rights.ts';

/** Who wants to do something with a record, and when: all that a shared rule may know besides the record. */
export interface Actor {
  /** The user profile's id. */
  readonly me: number;
  /** That one and the person's profiles in other enterprises, where the server knows them. */
  readonly ownProfileIds?: readonly number[];
  readonly role: string;
  /** The enterprise that the person works in. */
  readonly enterpriseId: number;
  readonly now: Date;
  /** The minutes that the person's clock is ahead of UTC; it decides which day it is. */
  readonly utcOffset?: number;
  /** Whether the person has this right on the record's page. */
  can(right: RightsField): boolean;
}

/** A person's id, or the profile that holds it. */
export type PersonId = number | string | { readonly _id?: number | string } | null;

export const isMe = (
  person: PersonId | undefined,
  { me, ownProfileIds = [me] }: Pick<Actor, 'me' | 'ownProfileIds'>,
): boolean => {
  const id = person !== null && typeof person === 'object' ? person._id : person;
  return id !== undefined && id !== null && id !== '' && ownProfileIds.includes(Number(id));
};

/** People who work for the platform. Anybody can sign in to it, as a guest or a fan. */
export const isOfPlatform = ({ role }: Pick<Actor, 'role'>): boolean => isPlatformRole(role);

/** People of the platform, and administrators of the enterprise. */
export const isPrivileged = (actor: Pick<Actor, 'role'>): boolean =>
  isOfPlatform(actor) || actor.role === 'ENTERPRISE_ADMIN';

/** These, and administrators whose user type has not lost the right on the record's page. */
export const oversees = (actor: Pick<Actor, 'role' | 'can'>, right: RightsField): boolean =>
  isPrivileged(actor) || (administers(actor.role) && actor.can(right));
