import { registrationKindsEnum } from '../../constants/vocabulary.ts';
import type { Actor } from '../../records/actor.ts';
import { isKeeper } from './rights-keepers.ts';
import { GUEST_ROLE, isGivenRole, isPlatformRole, standsAbove } from './roles.ts';

/**
 * Whether someone in the role may change people in the other one: never those who stand above them. The platform's
 * people answer to its highest role alone. Who has no role there manages nobody.
 */
export const mayManage = (role: string, theirs: string): boolean =>
  role !== '' && (isPlatformRole(theirs) ? role === 'SUPER_ADMIN' : !standsAbove(theirs, role));

/** The roles that someone gives to people, and divides into user types. */
export const mayGiveRole = (role: string, given: string): boolean => isGivenRole(given) && mayManage(role, given);

/** Whether someone gives every role and type up to their own, also with rights that they lack: who sets up enterprises. */
export const givesAllTypes = (role: string): boolean => isKeeper(role) || role === 'SUB_ADMIN';

/** Whether someone sets the rights of a role and its types. Only the highest roles, above whom nobody is left, set their own. */
export const maySetRights = (role: string, theirs: string): boolean =>
  theirs === role ? isKeeper(role) : !standsAbove(theirs, role);

export const maySetExpiry = (role: string): boolean => role === 'SUPER_ADMIN' || role === 'SUB_ADMIN';

/** The user types whose profiles are shown to fans. */
export const PRESENTED_TYPES: readonly string[] = [registrationKindsEnum.ATHLETES, registrationKindsEnum.COACHES];

/** As replies name people. */
interface Named {
  /** The server would refuse their profile to the reader. */
  readonly is_closed?: boolean;
}

/** Whether someone in the role can open another person's profile. */
export const mayOpenProfile = (role: string, { is_closed }: Named): boolean => !is_closed && role !== GUEST_ROLE;

/** Whether someone in the role writes to other people and calls them first. Anybody can become a fan, so fans only answer. */
export const beginsWithPeople = (role: string): boolean => role !== 'ENTERPRISE_EXTERNAL_USER';

/** Where a person's name leads; nothing for those who can't open the profile. */
export function profilePageOf(
  person: Named & { readonly _id: number },
  { me, role }: Pick<Actor, 'me' | 'role'>,
): string | undefined {
  if (person._id === me) return `/myprofile/${me}/view`;
  return mayOpenProfile(role, person) ? `/users/users/${person._id}/view` : undefined;
}
