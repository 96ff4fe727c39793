export const ADMINISTRATOR_ROLES = ['ADMIN', 'ENTERPRISE_ADMIN'];

/** Whether the role administers its enterprise. */
export const administers = (role: string | undefined): boolean => ADMINISTRATOR_ROLES.includes(role ?? '');
