import type { EnterpriseRef, PersonRef } from '../../../domain/records/references.ts';

export const PLATFORM_ROLES: readonly string[] = ['SUPER_ADMIN', 'SUB_ADMIN', 'TECH_HELP'];
export const GUEST_ROLE = 'GUEST_USER';

/** What someone is in an enterprise. */
export interface Membership {
  readonly role: string;
  readonly userTypes: readonly number[];
}

/** Who a request comes from: read from the session, never from the request. */
export interface Caller extends Membership {
  readonly sessionId: string;
  readonly profileId: number;
  readonly userId: number;
  readonly person: PersonRef;
  readonly enterprise: EnterpriseRef;
  /** The enterprises where the caller may read and write: the signed-in one, its children and other memberships. */
  readonly enterprises: ReadonlySet<number>;
  /** Memberships elsewhere: an administrator here may be a plain member there. */
  readonly elsewhere?: ReadonlyMap<number, Membership>;
}

export const isPlatform = (caller: Caller) => PLATFORM_ROLES.includes(caller.role);
export const isGuest = (caller: Caller) => caller.role === GUEST_ROLE;
export const mayActIn = (caller: Caller, enterpriseId: number) =>
  isPlatform(caller) || caller.enterprises.has(enterpriseId);

/** What the caller is in the given enterprise. */
export const membershipIn = (caller: Caller, enterpriseId: number): Membership =>
  (isPlatform(caller) ? undefined : caller.elsewhere?.get(enterpriseId)) ?? caller;
