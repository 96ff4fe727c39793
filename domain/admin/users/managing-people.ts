import { registrationKindsEnum } from '../../constants/vocabulary.ts';
import type { Actor } from '../../records/actor.ts';
import { administers, isStaff } from './administrators.ts';
import { GUEST_ROLE, isGivenRole, isPlatformRole } from './roles.ts';
import type { UserProfile } from './user-profile.ts';

/** Whether someone in the role may change people in the other one: never those who stand above them. */
export const mayManage = (role: string, theirs: string): boolean =>
  isPlatformRole(theirs) ? role === 'SUPER_ADMIN' : !administers(theirs) || isStaff(role);

export const mayGiveRole = (role: string, given: string): boolean => isGivenRole(given) && mayManage(role, given);

export const maySetExpiry = (role: string): boolean => role === 'SUPER_ADMIN' || role === 'SUB_ADMIN';

/** The user types whose profiles are shown to fans. */
export const PRESENTED_TYPES: readonly string[] = [registrationKindsEnum.ATHLETES, registrationKindsEnum.COACHES];

/** Whether someone in the role can open another person's profile. */
export const mayOpenProfile = (role: string, { user_types = [] }: { user_types?: readonly HeldType[] }): boolean =>
  role === 'ENTERPRISE_EXTERNAL_USER'
    ? user_types.some(({ user_type_name = '' }) => PRESENTED_TYPES.includes(user_type_name))
    : role !== GUEST_ROLE;

/** Where a person's name leads; nothing for those who can't open the profile. */
export function profilePageOf(
  person: { readonly _id: number; readonly user_types?: readonly HeldType[] },
  { me, role }: Pick<Actor, 'me' | 'role'>,
): string | undefined {
  if (person._id === me) return `/myprofile/${me}/view`;
  return mayOpenProfile(role, person) ? `/users/users/${person._id}/view` : undefined;
}

type HeldType = Partial<UserProfile['user_types'][number]>;
