import { GUEST_ROLE } from '../admin/users/roles.ts';
import type { RightsField } from '../constants/rights.ts';

/** Who wants to do something with a record, and when: all that a shared rule may know besides the record. */
export interface Actor {
  /** The user profile's id. */
  readonly me: number;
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

export const isMe = (person: PersonId | undefined, { me }: Pick<Actor, 'me'>): boolean => {
  const id = person !== null && typeof person === 'object' ? person._id : person;
  return id !== undefined && id !== null && id !== '' && Number(id) === me;
};

/** People who work for the platform. Its guests can be anybody. */
export const isOfPlatform = ({ enterpriseId, role }: Pick<Actor, 'role' | 'enterpriseId'>): boolean =>
  enterpriseId === 0 && role !== GUEST_ROLE;

/** People of the platform, and administrators of the enterprise. */
export const isPrivileged = (actor: Pick<Actor, 'role' | 'enterpriseId'>): boolean =>
  isOfPlatform(actor) || actor.role === 'ENTERPRISE_ADMIN';
