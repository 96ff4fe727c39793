import type { EnterpriseRef, PersonRef } from '../../../domain/records/references.ts';

export const PLATFORM_ROLES: readonly string[] = ['SUPER_ADMIN', 'SUB_ADMIN', 'TECH_HELP'];
export const GUEST_ROLE = 'GUEST_USER';

/** Who a request comes from: read from the session, never from the request. */
export interface Caller {
  readonly sessionId: string;
  readonly profileId: number;
  readonly userId: number;
  readonly person: PersonRef;
  readonly enterprise: EnterpriseRef;
  readonly role: string;
  readonly userTypes: readonly number[];
  /** The enterprises where the caller may read and write: the signed-in one, its children and other memberships. */
  readonly enterprises: ReadonlySet<number>;
}

export const isPlatform = (caller: Caller) => PLATFORM_ROLES.includes(caller.role);
export const isGuest = (caller: Caller) => caller.role === GUEST_ROLE;
export const mayActIn = (caller: Caller, enterpriseId: number) =>
  isPlatform(caller) || caller.enterprises.has(enterpriseId);
