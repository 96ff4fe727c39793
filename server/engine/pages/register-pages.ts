import { translationsOf } from '../../../domain/config/languages.ts';
import { lookupCode } from '../../../domain/config/lookup-code.ts';
import { menuItem, type SubmenuItem } from '../../../domain/config/menu.ts';
import { moduleSettings, type ApplicationPage } from '../../../domain/config/module-settings.ts';
import { pageSettingFieldsEnum } from '../../../domain/constants/rights.ts';
import type { EnterpriseRef, LookupRef } from '../../../domain/records/references.ts';
import { menuSettingsByRole, roleRightsByPage, type RightsRow } from '../../../domain/users/role-rights.ts';
import type { Server } from '../server.ts';
import type { Work } from '../work.ts';
import { pageIdOf, type Menu, type MenuPlace, type Page } from './page.ts';
import { fieldsOf, firstRights } from './role-access.ts';

export const applicationPage = (page: Page): ApplicationPage => ({
  page_id: pageIdOf(page.page),
  page_name: page.page,
  page_display_name: page.names.en,
  underlying_tables: page.tables.map((name) => ({ name })),
});

const switches = (group: Readonly<Record<string, boolean>> = {}) =>
  Object.entries(group).map(([field, is_enabled]) => ({ field, is_enabled }));

function submenuOf(page: Page, place: MenuPlace, id: number, parentId: number | undefined): SubmenuItem {
  return {
    submenu_id: id,
    submenu_name: page.names.en,
    submenu_page: applicationPage(page),
    submenu_display_name: place.caption ?? page.names.en,
    display_sequence: String(place.order),
    icon_name: place.icon,
    icon_display_name: place.icon,
    is_mobile_enabled: place.phone ?? true,
    is_web_enabled: place.web ?? true,
    default_view: place.view ?? '',
    navigation_path: page.route ?? '',
    parent_submenu_id: parentId ?? '',
    dropdown_menu: [],
  };
}

async function registerMenus(work: Work, owner: EnterpriseRef, menus: readonly Menu[], pages: readonly Page[], codes: LookupsByType) {
  const known = new Map((await work.records.find(menuItem)).map((menu) => [menu.menu_name, menu]));
  for (const menu of menus) {
    const wanted = pages
      .flatMap((page) => page.places.filter((place) => place.menu === menu.key).map((place) => ({ page, place })))
      .sort((a, b) => a.place.order - b.place.order);
    const stored = known.get(menu.key);
    const entries = stored?.submenu ?? [];
    const fresh = wanted.filter(({ page }) => !entries.some((entry) => entry.submenu_page.page_name === page.page));
    if (stored && !fresh.length) continue;
    const submenu = [...entries];
    for (const { page, place } of fresh) {
      const parent = submenu.find((entry) => entry.submenu_page.page_name === place.below);
      submenu.push(submenuOf(page, place, Math.max(0, ...submenu.map((entry) => entry.submenu_id)) + 1, parent?.submenu_id));
    }
    if (stored) await work.records.update(menuItem, stored._id, { submenu });
    else
      await work.records.insert(menuItem, {
        enterprise: owner,
        menu_name: menu.key,
        menu_display_name: menu.names.en,
        display_sequence: String(menu.order),
        menu_type: menu.types.map((type) => codes.get('MENU_TYPES')!.find((code) => code.lookup_name === type)!),
        is_show: true,
        icon: { icon_name: menu.icon, icon_display_name: menu.icon },
        menu_settings: {},
        language_translations: translationsOf(menu.names, 'display_name').map((entry) => ({ ...entry, main_menu: menu.names.en })),
        submenu,
        is_enabled: true,
      });
  }
}

type LookupsByType = ReadonlyMap<string, LookupRef[]>;

const rightsRow = (page: Page, role: string): RightsRow => {
  const granted = firstRights(role, page.access);
  return {
    page_id: pageIdOf(page.page),
    page_name: page.page,
    displayname: page.names.en,
    is_enabled: granted.size > 0,
    children: [
      {
        setting: 'actions',
        displayname: 'actions',
        is_enabled: granted.size > 0,
        setting_fields: fieldsOf(page.access).map((field) => ({ field: pageSettingFieldsEnum[field], is_enabled: granted.has(field) })),
      },
      {
        setting: 'cache_settings',
        displayname: 'cache_settings',
        is_enabled: granted.size > 0,
        setting_fields: [{ field: 'is_enabled', is_enabled: granted.size > 0 }],
      },
    ],
  };
};

async function registerRights(work: Work, owner: EnterpriseRef, pages: readonly Page[], roles: readonly LookupRef[]) {
  const known = new Map((await work.records.find(roleRightsByPage, { path: 'enterprise.enterprise_id', is: 0 })).map((record) => [record.user_role.lookup_name, record]));
  const menus = await work.records.find(menuItem, { path: 'enterprise.enterprise_id', is: 0 });
  const knownMenus = new Map((await work.records.find(menuSettingsByRole, { path: 'enterprise.enterprise_id', is: 0 })).map((record) => [record.user_role.lookup_name, record]));
  for (const role of roles) {
    const stored = known.get(role.lookup_name);
    const rows = stored?.role_rights ?? [];
    const fresh = pages.filter((page) => !rows.some((row) => row.page_name === page.page)).map((page) => rightsRow(page, role.lookup_name));
    const role_rights = [...rows, ...fresh];
    if (!stored) await work.records.insert(roleRightsByPage, { enterprise: owner, user_role: role, role_rights, is_enabled: true });
    else if (fresh.length) await work.records.update(roleRightsByPage, stored._id, { role_rights });

    // A role sees the entries of the pages that are open to it.
    const open = new Set(role_rights.filter((row) => row.is_enabled).map((row) => row.page_name));
    const settings = knownMenus.get(role.lookup_name);
    const shown = menus.map((menu): RightsRow => {
      const before = settings?.role_rights.find((row) => row.menu_management_id === menu._id);
      return {
        menu_management_id: menu._id,
        displayname: menu.menu_display_name,
        is_enabled: before?.is_enabled ?? true,
        children: menu.submenu.map(
          (entry) =>
            before?.children.find((child) => child.submenu_id === entry.submenu_id) ?? {
              submenu_id: entry.submenu_id,
              displayname: entry.submenu_display_name,
              is_enabled: open.has(entry.submenu_page.page_name),
            },
        ),
      };
    });
    if (!settings) await work.records.insert(menuSettingsByRole, { enterprise: owner, user_role: role, role_rights: shown, is_enabled: true });
    else if (JSON.stringify(shown) !== JSON.stringify(settings.role_rights))
      await work.records.update(menuSettingsByRole, settings._id, { role_rights: shown });
  }
}

/** Gives pages that the installation does not know yet their settings, rights and menu entries. */
export async function registerPages(server: Server): Promise<void> {
  const pages = server.areas.all('page');
  const menus = server.areas.all('menu');
  await server.write(server.itself, async (work) => {
    const known = new Set((await work.records.find(moduleSettings)).map((settings) => settings.module.page_name));
    const fresh = pages.filter((page) => !known.has(page.page));
    if (!fresh.length) return;
    const owner = (await server.enterpriseNames()).get(0)!;
    const codes: LookupsByType = Map.groupBy(
      (await work.records.find(lookupCode)).map((code) => ({
        type: code.lookupType.lookup_type_name,
        lookup_id: code._id,
        lookup_name: code.lookup_name,
      })),
      (code) => code.type,
    );
    const application = (name: string): LookupRef => {
      const found = codes.get('APPLICATION_NAMES')?.find((code) => code.lookup_name === name);
      if (!found) throw new Error(`No application ${name}`);
      return { lookup_id: found.lookup_id, lookup_name: found.lookup_name };
    };
    for (const page of fresh)
      await work.records.insert(moduleSettings, {
        _id: pageIdOf(page.page),
        enterprise: owner,
        module: applicationPage(page),
        application: application(page.application),
        page_display_name: page.names.en,
        actions: [...fieldsOf(page.access).map((field) => ({ field: pageSettingFieldsEnum[field], is_enabled: true }))],
        cache_settings: switches({ is_enabled: true, ...page.settings?.['cache_settings'] }),
        display_setttings: switches({ LIST_VIEW: true, ...page.settings?.['display_setttings'] }),
        module_settings: switches(page.settings?.['module_settings']),
        filters: switches({ advanced_search: false, ...page.settings?.['filters'] }),
        sync_settings: switches({ is_enabled: false, is_publishable: false, ...page.settings?.['sync_settings'] }),
        page_configurations: { sync_config: {}, cache_config: { cache_frequency: 600 } },
        advanced_search_configurations: [],
        language_translations: translationsOf(page.names, 'page_display_name'),
        is_enabled: true,
      });
    await registerMenus(work, owner, menus, pages, codes);
    await registerRights(work, owner, pages, codes.get('USER_ROLES') ?? []);
  });
}
