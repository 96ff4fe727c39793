import { flag, image, list, object, text, translations } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LanguageTranslationEntry, LookupRef, TenantRecord } from '../../records/references.ts';
import type { ApplicationPage } from './module-settings.ts';

interface MenuEntry {
  display_sequence: string;
  icon_id?: number;
  icon_name: string;
  icon_display_name: string;
  is_mobile_enabled: boolean;
  is_web_enabled: boolean;
  default_view: string;
  /** The route that the entry opens; the server works it out. */
  navigation_path: string;
}

export interface DropdownMenuItem extends MenuEntry {
  dropdown_menu_name: ApplicationPage;
  dropdown_menu_display_name: string;
  parent_dropdown_page_id?: number | '' | null;
}

export interface SubmenuItem extends MenuEntry {
  submenu_id: number;
  submenu_name: string;
  submenu_page: ApplicationPage;
  submenu_display_name: string;
  facility_types?: object[];
  /** A parent makes the entry a page about one record of the parent's list. */
  parent_submenu_id?: number | '';
  is_url_override?: boolean;
  submenu_static_routing_url?: string;
  dropdown_menu: DropdownMenuItem[];
  menu_image?: { file_path: string; name: string };
}

export interface MenuItem extends TenantRecord {
  menu_name: string;
  menu_display_name: string;
  display_sequence: string;
  menu_page?: ApplicationPage;
  menu_type: LookupRef[];
  is_show: boolean;
  /** `icon_color` colours the menu's link in the top menu. */
  icon: { icon_id?: number; icon_name: string; icon_display_name: string; icon_color?: string };
  menu_settings: Record<string, unknown>;
  language_translations: LanguageTranslationEntry[];
  submenu: SubmenuItem[];
  is_enabled: boolean;
  menu_image_path?: string;
  menu_image_name?: string;
}

export const menuItem = core<MenuItem>({
  path: 'menus',
  display: 'menu_name',
  search: ['menu_name', 'menu_display_name'],
  page: 'MENU_MANAGER',
  json: 'MenusData',
  fields: {
    menu_name: text({ required: true, max: 80 }),
    menu_display_name: text({ required: true, max: 80 }),
    display_sequence: text({ max: 4, format: 'digits' }),
    menu_type: list({ required: true }),
    is_show: flag(true),
    icon: object(),
    menu_settings: object(),
    submenu: list(),
    language_translations: translations(),
    is_enabled: flag(true),
    menu_image_path: image('menuImage', 'menu_image_name', { public: true }),
    settings_image_path: image('settingsImage', 'settings_image_name', { public: true }),
  } as never,
  indexed: ['menu_name', 'menu_display_name', 'display_sequence'],
  unique: [['menu_name']],
  perEnterprise: [
    'menu_display_name',
    'display_sequence',
    'menu_type',
    'is_show',
    'icon',
    'menu_settings',
    'submenu',
    'language_translations',
    'is_enabled',
  ],
});
