import type { RoleRightsByPageJson } from '../users/page-rights.ts';
import { KEEPER_PAGES } from '../users/rights-keepers.ts';
import { type ModuleSettings, switchesAsFlags } from './module-settings.ts';

const EDITORS: readonly string[] = ['MODULE_MANAGER', 'MENU_MANAGER', 'APPLICATION_MANAGER', ...KEEPER_PAGES];

/** Without these, nobody could switch anything on again. */
export const staysOn = (pageName: string | undefined, action: string): boolean =>
  EDITORS.includes(pageName ?? '') && (action === 'view' || action === 'edit');

export const locksEditors = (pageName: string | undefined, actions: Readonly<Record<string, boolean>>): boolean =>
  Object.entries(actions).some(([action, isOn]) => !isOn && staysOn(pageName, action));

/** No role has an action that is switched off for its page. Without "view" the page leaves the menus too. */
export function withinActions(rights: RoleRightsByPageJson, pages: readonly ModuleSettings[]): RoleRightsByPageJson {
  const limited = { ...rights };
  for (const { module, actions } of pages) {
    const granted = rights[module.page_name];
    const off = switchesAsFlags(actions.filter(({ is_enabled }) => !is_enabled));
    if (!granted || !Object.keys(off).length) continue;
    const setting_fields = { ...granted.page_settings?.['actions']?.setting_fields, ...off };
    limited[module.page_name] = {
      enabled: granted.enabled && !('view' in off),
      page_settings: { ...granted.page_settings, actions: { setting_fields } },
    };
  }
  return limited;
}
