const ROLES = ['ADMIN', 'ENTERPRISE_ADMIN'];

/** Whether people with the role look after their enterprise. */
export const administers = (role: string | undefined): boolean => ROLES.includes(role ?? '');
