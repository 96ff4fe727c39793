import { KEEPER_PAGES } from '../users/rights-keepers.ts';

const EDITORS: readonly string[] = ['MODULE_MANAGER', 'MENU_MANAGER', 'APPLICATION_MANAGER', ...KEEPER_PAGES];

/** Without these, nobody could switch anything on again. */
export const staysOn = (pageName: string | undefined, action: string): boolean =>
  EDITORS.includes(pageName ?? '') && (action === 'view' || action === 'edit');

export const locksEditors = (pageName: string | undefined, actions: Readonly<Record<string, boolean>>): boolean =>
  Object.entries(actions).some(([action, isOn]) => !isOn && staysOn(pageName, action));
