import type { Actor } from '../../records/actor.ts';
import { flag, list, lookup, number, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { maySetRights } from './managing-people.ts';

export interface RightsField {
  field: string;
  displayname?: string;
  is_enabled: boolean;
}

/** One row of a rights matrix: a page or a menu, with what the role may do there. */
export interface RightsRow {
  page_id?: number;
  page_name?: string;
  menu_management_id?: number;
  displayname: string;
  is_enabled: boolean;
  children: RightsChildRow[];
}
export interface RightsChildRow {
  submenu_id?: number;
  /** The page that a menu entry opens. */
  page_name?: string;
  /** The page setting that the fields belong to, such as "actions". */
  setting?: string;
  displayname: string;
  is_enabled: boolean;
  actions?: RightsField[];
  setting_fields?: RightsField[];
}

/** What a role, or one user type of it, may see and do in an enterprise. */
export interface RoleRights extends TenantRecord {
  user_role: LookupRef & { lookup_display_name?: string };
  /** Absent when the record covers the whole role. */
  user_type_id?: number;
  /** Shown beside the record; never stored. */
  user_type_display_name?: string;
  role_rights: RightsRow[];
  is_enabled: boolean;
}

const sets = {
  who: ({ user_role }: Partial<RoleRights>, { role }: Actor) => !user_role || maySetRights(role, user_role.lookup_name),
};

const rights = (path: string, page: 'ROLE_RIGHTS' | 'ROLE_RIGHTS_BY_PAGE' | 'MENU_SETTINGS_BY_ROLE') =>
  core<RoleRights>({
    path,
    display: 'user_role.lookup_display_name',
    page,
    search: ['user_role.lookup_name', 'user_role.lookup_display_name', 'user_type_display_name'],
    fields: {
      user_role: lookup('USER_ROLES', { required: true, fixed: 'kept' }),
      user_type_id: number({ fixed: 'kept' }),
      user_type_display_name: text(),
      role_rights: list(),
      is_enabled: flag(true),
    },
    actions: { CREATE: sets, EDIT: sets, ACTIVATE: sets, INACTIVATE: sets },
    indexed: ['user_role.lookup_name', 'user_type_id'],
    unique: [['user_role.lookup_name', 'user_type_id']],
    perEnterprise: ['role_rights', 'is_enabled'],
  });

export const roleRights = rights('rolerights', 'ROLE_RIGHTS');
export const roleRightsByPage = rights('rolerightsbypage', 'ROLE_RIGHTS_BY_PAGE');
export const menuSettingsByRole = rights('menusettingsbyrole', 'MENU_SETTINGS_BY_ROLE');
