/** What a role may do on each page, by page name. */
export interface PageRights {
  enabled?: boolean;
  page_settings?: Record<string, { setting_fields?: Record<string, boolean> }>;
}
export type RoleRightsByPageJson = Record<string, PageRights>;

/** Which sub-menus a role sees: menu, sub-menu, field. */
export type MenuSettingsByRoleJson = Record<string, Record<string, Record<string, boolean>>>;

/** The field of a page's actions is granted; what the rights do not mention is not. */
export const grants = (rights: RoleRightsByPageJson, page: string, field: string, setting = 'actions'): boolean =>
  rights[page]?.page_settings?.[setting]?.setting_fields?.[field] === true;

/**
 * Adds a page rights file to those already merged: a field is granted when any file grants it, while the last file that
 * lists a page decides whether the page is open.
 */
export function mergePageRights(merged: RoleRightsByPageJson, file: RoleRightsByPageJson): void {
  for (const [name, page] of Object.entries(file)) {
    const entry = (merged[name] ??= {});
    entry.enabled = page.enabled;
    const settings = (entry.page_settings ??= {});
    for (const [setting, { setting_fields }] of Object.entries(page.page_settings ?? {})) {
      const fields = ((settings[setting] ??= {}).setting_fields ??= {});
      for (const [field, value] of Object.entries(setting_fields ?? {})) if (value === true) fields[field] = true;
    }
  }
}

/** Adds a menu settings file: menus and sub-menus appear with it, but only granted fields are taken over. */
export function mergeMenuSettings(merged: MenuSettingsByRoleJson, file: MenuSettingsByRoleJson): void {
  for (const [menuId, submenus] of Object.entries(file)) {
    const menu = (merged[menuId] ??= {});
    for (const [submenuId, fields] of Object.entries(submenus)) {
      const submenu = (menu[submenuId] ??= {});
      for (const [field, value] of Object.entries(fields)) if (value === true) submenu[field] = true;
    }
  }
}
