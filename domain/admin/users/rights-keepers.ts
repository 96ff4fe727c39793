import { actionKey } from './rights-matrix.ts';

export const rightsRefusals = { GRANTS_MORE: 2410, LOCKS_OUT: 2411 } as const;

/** The pages on which every other loss of rights can be seen and undone. */
export const KEEPER_PAGES: readonly string[] = ['ROLE_RIGHTS_BY_PAGE', 'MENU_SETTINGS_BY_ROLE'];

export const KEEPER_RIGHTS: readonly string[] = KEEPER_PAGES.flatMap((page) => [
  page,
  actionKey(page, 'view'),
  actionKey(page, 'edit'),
]);

/** The highest roles of the platform and of an enterprise. They and their user types never lose the keeper's rights. */
export const isKeeper = (role: string | undefined): boolean => role === 'SUPER_ADMIN' || role === 'ENTERPRISE_ADMIN';
