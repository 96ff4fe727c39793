import { isPlatformRole } from './roles.ts';

export const ADMINISTRATOR_ROLES = ['ADMIN', 'ENTERPRISE_ADMIN'];

/** Whether the role administers its enterprise. */
export const administers = (role: string | undefined): boolean => ADMINISTRATOR_ROLES.includes(role ?? '');

/** Whether the role has an administrator's rights: the platform's people have them everywhere. */
export const isStaff = (role: string): boolean => administers(role) || isPlatformRole(role);
