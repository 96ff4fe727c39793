import { administers } from '../../../domain/admin/users/administrators.ts';
import { GUEST_ROLE, PLATFORM_ROLES } from '../../../domain/admin/users/roles.ts';
import type { EnterpriseRef, PersonRef } from '../../../domain/records/references.ts';
import { networkOf } from './network.ts';

export { GUEST_ROLE, PLATFORM_ROLES };
const MEMBER_ROLE = 'ENTERPRISE_END_USER';

/** A person's role in an enterprise. */
export interface Membership {
  readonly role: string;
  readonly userTypes: readonly number[];
}

/** Who a request comes from: read from the session, never from the request. */
export interface Caller extends Membership {
  readonly sessionId: string;
  readonly profileId: number;
  /** With those that they have in other enterprises: whoever signs in there is still the same person. */
  readonly ownProfileIds: readonly number[];
  readonly userId: number;
  readonly person: PersonRef;
  readonly enterprise: EnterpriseRef;
  /** The enterprises where the caller may read and write: the signed-in one, other memberships, an administrator's children. */
  readonly enterprises: ReadonlySet<number>;
  /** The minutes that the time zone of the person's preferences is ahead of UTC. */
  readonly utcOffset?: number;
  /** The pattern in which the person's preferences write dates. */
  readonly dateFormat?: string;
  readonly amountSample?: string;
  /** The children of the signed-in enterprise, for collections that open them to its people. */
  readonly children?: ReadonlySet<number>;
  /** Memberships elsewhere: an administrator here may be a plain member there. */
  readonly elsewhere?: ReadonlyMap<number, Membership>;
  /** Where a visitor's or a guest's request came from. */
  readonly network?: string;
}

/** A visitor: someone without a session. */
export const NOBODY: Caller = {
  sessionId: '',
  profileId: 0,
  ownProfileIds: [],
  userId: 0,
  person: { _id: 0, user_profile_id: 0, user_id: 0, f_name: '', l_name: '' },
  enterprise: { enterprise_id: -1, enterprise_name: '', short_name: '' },
  role: '',
  userTypes: [],
  enterprises: new Set(),
};

export const isPlatform = (caller: Caller) => PLATFORM_ROLES.includes(caller.role);
export const isGuest = (caller: Caller) => caller.role === GUEST_ROLE;
export const mayActIn = (caller: Caller, enterpriseId: number) =>
  isPlatform(caller) || caller.enterprises.has(enterpriseId);

/** Whether somebody has signed in as themself: guests share one profile. */
export const isPerson = (caller: Caller) => caller.role !== '' && !isGuest(caller);

const STRANGER: Membership = { role: '', userTypes: [] };

/** The caller's role in the given enterprise; none where they can't act. What all share goes by the role at home. */
export function membershipIn(caller: Caller, enterpriseId: number): Membership {
  if (isPlatform(caller)) return caller;
  if (enterpriseId !== 0 && !mayActIn(caller, enterpriseId)) return STRANGER;
  return caller.elsewhere?.get(enterpriseId) ?? caller;
}

/**
 * From the widest to the narrowest; each includes all after it. Visitors have no session. Anyone can become a guest or
 * an external user (a fan), so neither is a member.
 */
const CIRCLES = ['visitors', 'guests', 'external', 'members', 'admins', 'platform'] as const;
export type Circle = (typeof CIRCLES)[number];

function circleOf(role: string): Circle {
  if (!role) return 'visitors';
  if (PLATFORM_ROLES.includes(role)) return 'platform';
  if (administers(role)) return 'admins';
  return role === MEMBER_ROLE ? 'members' : role === GUEST_ROLE ? 'guests' : 'external';
}

/** Whether the caller's role in an enterprise is within a circle. */
export const inCircle = (caller: Caller, circle: Circle, enterpriseId: number): boolean =>
  CIRCLES.indexOf(circleOf(membershipIn(caller, enterpriseId).role)) >= CIRCLES.indexOf(circle);

/** Anybody can be a visitor or a guest, as often as they like: what they do counts by their network. */
export const comingFrom = (caller: Caller, ip: string): Caller =>
  isPerson(caller) ? caller : { ...caller, network: networkOf(ip) };

/** Whose requests wait for each other. Empty for the server's own work, also where it acts for a person. */
export const senderOf = ({ network, sessionId, userId }: Caller): string => network ?? (sessionId && String(userId));
