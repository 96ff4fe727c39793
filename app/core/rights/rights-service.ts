import { inject, Injectable } from '@angular/core';
import type { PageKind } from '../../../domain/constants/pages.ts';
import {
  pageSettingEnum,
  responsibilityLevelsEnum,
  type RightsField,
  pageSettingFieldsEnum,
} from '../../../domain/constants/rights.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import {
  grants,
  mergeMenuSettings,
  mergePageRights,
  type MenuSettingsByRoleJson,
  type RoleRightsByPageJson,
} from '../../../domain/admin/users/page-rights.ts';
import { enterpriseFolder, PublishedFiles } from '../configuration/published-files.ts';
import { LocalStorageUtils, stored, storedObject } from '../local-storage.ts';
import { session } from '../session/session.ts';

interface RightsFiles {
  readonly menus: MenuSettingsByRoleJson;
  readonly pages: RoleRightsByPageJson;
  /** Every file could be read; one without any rights is empty. */
  readonly isWhole: boolean;
}
type UserTypes = readonly { user_type_id: number }[];

const PAGE_FILE = 'role_rights_by_page';
const MENU_FILE = 'menu_settings_by_role';

/** Caches the parsed JSON until the stored text changes. */
class Snapshot<T extends object> {
  readonly #key: string;
  #text: string | undefined;
  #value = {} as T;

  constructor(key: string) {
    this.#key = key;
  }

  read(): T {
    const text = stored(this.#key);
    if (text !== this.#text) {
      this.#text = text;
      this.#value = storedObject<T>(this.#key) ?? ({} as T);
    }
    return this.#value;
  }
}

/** The signed-in role's page and menu rights, from two snapshots stored at sign-in. */
@Injectable({ providedIn: 'root' })
export class RightsService {
  readonly #files = inject(PublishedFiles);
  readonly #pages = new Snapshot<RoleRightsByPageJson>(storageKeysEnum.ROLE_BY_PAGE_JSON);
  readonly #menus = new Snapshot<MenuSettingsByRoleJson>(storageKeysEnum.MENU_SETTINGS_BY_ROLE_JSON);

  async getLoginRoleRightsObj(enterpriseId: string | number, role: string, userTypes: UserTypes = []): Promise<void> {
    this.keep(await this.readAll(enterpriseId, role, userTypes));
  }

  /** Takes the snapshots again, since administrators may have changed the rights. Without a connection they stay. */
  async catchUp(): Promise<void> {
    const user = session.user;
    if (!user) return;
    const home = session.enterpriseId;
    const rights = await this.readAll(home, user.user_role.lookup_name, user.user_types ?? []);
    // Somebody else may have signed in meanwhile.
    const isTheirs = JSON.stringify(session.user) === JSON.stringify(user);
    if (isTheirs && rights.isWhole) this.keep(rights);
  }

  /** Reads the files of the person's user types one after the other, or the role's own for a person without any. */
  async readAll(enterpriseId: string | number, role: string, userTypes: UserTypes = []): Promise<RightsFiles> {
    const base = enterpriseFolder(enterpriseId);
    const menus: MenuSettingsByRoleJson = {};
    const pages: RoleRightsByPageJson = {};
    const places = userTypes.length
      ? userTypes.map((type) => `${role}/user_types/${type.user_type_id}/`)
      : [`${role}/`];
    let isWhole = true;
    const read = async <T extends object>(name: string, place: string): Promise<T> => {
      const folder = `${base}${name}/user_roles/${place}`;
      const content = await this.#files.getDynamicJsonByPath<T | []>(folder, `${name}.json`, true);
      if (!Array.isArray(content)) return content;
      isWhole = false;
      return {} as T;
    };
    for (const place of places) {
      this.getRoleRightsDataJson(await read<MenuSettingsByRoleJson>(MENU_FILE, place), menus);
      this.getRoleRightsByPageDataJson(await read<RoleRightsByPageJson>(PAGE_FILE, place), pages);
    }
    return { menus, pages, isWhole };
  }

  keep({ menus, pages }: RightsFiles): void {
    LocalStorageUtils.storeValue(storageKeysEnum.MENU_SETTINGS_BY_ROLE_JSON, menus);
    LocalStorageUtils.storeValue(storageKeysEnum.ROLE_BY_PAGE_JSON, pages);
  }

  getRoleRightsDataJson(file: MenuSettingsByRoleJson, merged: MenuSettingsByRoleJson): void {
    mergeMenuSettings(merged, file);
  }
  getRoleRightsByPageDataJson(file: RoleRightsByPageJson, merged: RoleRightsByPageJson): void {
    mergePageRights(merged, file);
  }

  /** Whether the role may use the page at all, or one field of the page's settings. */
  page(page: string, setting: string = pageSettingEnum.ACTIONS, field?: string): boolean {
    const rights = this.#pages.read();
    return field === undefined ? rights[page]?.enabled === true : grants(rights, page, field, setting);
  }

  /** Whether the role has one of the page's action rights. */
  can(page: PageKind, field: RightsField): boolean {
    return this.page(page, pageSettingEnum.ACTIONS, pageSettingFieldsEnum[field]);
  }

  /** A right that is asked for by menu and sub-menu; the sub-menu is the page whose rights answer. */
  byMenu(_menu: string, submenu: string, field: string): boolean {
    const wanted = submenu.replace(/_/g, '').toLowerCase();
    const pages = this.#pages.read();
    const name = Object.keys(pages).find((page) => page.replace(/_/g, '').toLowerCase() === wanted);
    if (!name) return false;
    return field.toLowerCase() === 'enabled' ? pages[name]!.enabled === true : grants(pages, name, field.toLowerCase());
  }

  getRoleBasedMenuFlagFromJson(menuId: number | string, submenuId: number | string): boolean {
    return this.#menus.read()[menuId]?.[submenuId]?.['enabled'] === true;
  }

  /**
   * "MENUS.<menu>.SUBMENUS.<sub-menu>.<field>", with or without the middle word. An entry is visible when the role may
   * open its page; a page that the rights don't list is closed.
   */
  getRoleFlagFromJson(path: string, pageName: string): boolean {
    const steps = path.split('.').filter((step) => !(step in responsibilityLevelsEnum));
    const field = steps.at(-1) ?? 'ENABLED';
    const page = this.#pages.read()[pageName];
    if (!page) return false;
    return field.toUpperCase() === 'ENABLED'
      ? page.enabled === true
      : grants(this.#pages.read(), pageName, field.toLowerCase());
  }

  /** True for a guest, who must sign in before doing more than looking around. */
  validateAccess(): boolean {
    return session.isGuest;
  }
}
