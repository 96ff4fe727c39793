export const PLATFORM_ROLES: readonly string[] = ['SUPER_ADMIN', 'SUB_ADMIN', 'TECH_HELP'];
export const GUEST_ROLE = 'GUEST_USER';

export const isPlatformRole = (role: string): boolean => PLATFORM_ROLES.includes(role);

/** Whether administrators give this role to people, and divide it into user types. */
export const isGivenRole = (role: string): boolean => !isPlatformRole(role) && role !== GUEST_ROLE;

/** From the highest to the lowest; all others share the place after these. Technical help appoints no administrators. */
const ORDER: readonly string[] = ['SUPER_ADMIN', 'SUB_ADMIN', 'ENTERPRISE_ADMIN', 'ADMIN', 'TECH_HELP'];
const placeOf = (role: string) => (ORDER.includes(role) ? ORDER.indexOf(role) : ORDER.length);

export const standsAbove = (role: string, other: string): boolean => placeOf(role) < placeOf(other);
