import type { RightsRow } from './role-rights.ts';
import type { MenuSettingsByRoleJson, RoleRightsByPageJson } from './page-rights.ts';

/** The published form of a page rights matrix. */
export const pageRightsOf = (rows: readonly RightsRow[]): RoleRightsByPageJson =>
  Object.fromEntries(
    rows.map((row) => [
      row.page_name!,
      {
        enabled: row.is_enabled,
        page_settings: Object.fromEntries(
          row.children.map((child) => [
            child.setting!,
            {
              setting_fields: Object.fromEntries(
                (child.setting_fields ?? []).map((entry) => [entry.field, entry.is_enabled]),
              ),
            },
          ]),
        ),
      },
    ]),
  );

/** The published form of a menu settings matrix. */
export const menuSettingsOf = (rows: readonly RightsRow[]): MenuSettingsByRoleJson =>
  Object.fromEntries(
    rows.map((row) => [
      row.menu_management_id!,
      Object.fromEntries(
        row.children.map((child) => [child.submenu_id!, { enabled: row.is_enabled && child.is_enabled }]),
      ),
    ]),
  );
