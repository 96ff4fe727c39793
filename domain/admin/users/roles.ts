export const PLATFORM_ROLES: readonly string[] = ['SUPER_ADMIN', 'SUB_ADMIN', 'TECH_HELP'];
export const GUEST_ROLE = 'GUEST_USER';

export const isPlatformRole = (role: string): boolean => PLATFORM_ROLES.includes(role);

/** Whether administrators give this role to people, and divide it into user types. */
export const isGivenRole = (role: string): boolean => !isPlatformRole(role) && role !== GUEST_ROLE;
