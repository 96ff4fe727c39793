import { displayViewsEnum } from '../../constants/vocabulary.ts';
import { color, digits, flag, image, lines, lookup, number, object, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LanguageTranslationEntry, LookupRef, TenantRecord } from '../../records/references.ts';
import { type Condition, type Fault, NOT_VALID } from '../../records/rules.ts';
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
  /** The page's name when the entry was made. A caption that equals it follows the page's name. */
  dropdown_menu_lookup_name?: string;
  dropdown_menu_display_name: string;
  parent_dropdown_page_id?: number | '' | null;
}

export interface MenuFacilityType {
  facility_type_id: number;
  facility_type_name: string;
  lookup_id?: number;
}

export interface SubmenuItem extends MenuEntry {
  submenu_id: number;
  /** The page's name when the entry was made. A caption that equals it follows the page's name. */
  submenu_name: string;
  submenu_page: ApplicationPage;
  submenu_display_name: string;
  /** A facilities list that is opened through the entry shows these types only. */
  facility_types?: MenuFacilityType[];
  /** A parent makes the entry a page about one record of the parent's list. */
  parent_submenu_id?: number | '';
  is_url_override?: boolean;
  submenu_static_routing_url?: string;
  dropdown_menu: DropdownMenuItem[];
  menu_image?: { file_path: string; name: string };
}

/** Without a sub-menu it translates the menu; without a drop-down, the sub-menu. Both are named by their page's id. */
export interface MenuTranslationEntry extends LanguageTranslationEntry {
  display_name: string;
  description?: string;
  /** The menu's caption when the entry was made. */
  main_menu: string;
  submenu_page_id?: number | '' | null;
  submenu_page_name?: string;
  dropdown_menu_id?: number | '' | null;
  dropdown_page_name?: string;
}

export const MENU_SWITCHES = [
  'show_search',
  'include_special',
  'enable_funfact',
  'check_for_updates',
  'show_languages',
] as const;

export interface MenuItem extends TenantRecord {
  menu_name: string;
  menu_display_name: string;
  display_sequence: string;
  menu_page?: ApplicationPage;
  menu_type: LookupRef[];
  is_show: boolean;
  /** `icon_color` colours the menu's link in the top menu. */
  icon: { icon_id?: number; icon_name: string; icon_display_name: string; icon_color?: string };
  menu_settings: { [name in (typeof MENU_SWITCHES)[number]]?: boolean } & { action_type?: LookupRef };
  language_translations: MenuTranslationEntry[];
  submenu: SubmenuItem[];
  is_enabled: boolean;
  menu_image_path?: string;
  menu_image_name?: string;
  settings_image_path?: string;
  settings_image_name?: string;
}

/** The server's code for a change that would leave no menu entry for the menu editor. */
export const NO_WAY_BACK = 3001;
/** The multipart part that carries the sub-menus' new pictures, each at its sub-menu's position. */
export const SUBMENU_IMAGES = 'subMenuImage';

const ADDRESS = /^(\/(?!\/)|https?:\/\/|www\.)\S*$/;
/** A route of the app, or a web address. */
export const isAddress = (text: string | null | undefined): boolean => ADDRESS.test(text ?? '');

/** Icon names become part of a class attribute. */
const isIcon = (name: string | undefined) => /^[a-z0-9-]+$/.test(name ?? '');
const iconFault = ({ icon_name }: Partial<MenuEntry>): Fault<'icon_name'> | undefined =>
  isIcon(icon_name) ? undefined : { text: NOT_VALID, field: 'icon_name' };

/** One of the app's own menus has no page for as long as it has no entries. */
const hasPage: Condition<MenuItem> = (_menu, { before }) => !before || !!before.menu_page;
/** A menu without entries shows nowhere. One that was stored so can still be renamed. */
const needsEntries: Condition<MenuItem> = ({ is_show }, { changes }) =>
  !!is_show && (changes('is_show') || changes('submenu'));
const overridesUrl = ({ is_url_override }: Partial<SubmenuItem>) => !!is_url_override;

const VIEWS = Object.fromEntries(Object.keys(displayViewsEnum).map((view) => [view, `PAGE_HEADER.${view}`]));

const caption = text({ required: true, max: 80 });
const sequence = digits({ required: true, max: 4 });
const entryFields = {
  display_sequence: sequence,
  icon_id: number(),
  icon_name: text({ required: true, max: 80 }),
  icon_display_name: text({ max: 80 }),
  is_mobile_enabled: flag(),
  is_web_enabled: flag(),
  default_view: text({ options: VIEWS }),
};

export const menuItem = core<MenuItem>({
  path: 'menus',
  display: 'menu_name',
  search: ['menu_name', 'menu_display_name', 'submenu.submenu_display_name'],
  page: 'MENU_MANAGER',
  json: 'MenusData',
  fields: {
    menu_page: object({ required: hasPage }),
    'menu_page.page_id': number({ required: hasPage }),
    menu_name: text({ required: true, max: 80 }),
    menu_display_name: caption,
    display_sequence: sequence,
    menu_type: lookup('MENU_TYPES', { required: true, many: true }),
    is_show: flag(true),
    'icon.icon_id': number(),
    'icon.icon_name': text({ required: true, max: 80 }),
    'icon.icon_display_name': text({ max: 80 }),
    'icon.icon_color': color(),
    ...Object.fromEntries(MENU_SWITCHES.map((name) => [`menu_settings.${name}`, flag()])),
    'menu_settings.action_type': lookup('MAP_ACTION_TYPES'),
    submenu: lines<SubmenuItem>({
      required: needsEntries,
      fields: {
        submenu_id: number({ min: 1, max: 1_000_000 }),
        submenu_name: text({ max: 80 }),
        'submenu_page.page_id': number({ required: true }),
        submenu_display_name: caption,
        ...entryFields,
        parent_submenu_id: number(),
        facility_types: lines<MenuFacilityType>({
          fields: {
            facility_type_id: number({ required: true }),
            facility_type_name: text({ required: true, max: 120 }),
            lookup_id: number(),
          },
          withoutIds: true,
        }),
        'menu_image.name': text({ max: 80 }),
        is_url_override: flag(),
        submenu_static_routing_url: text({ max: 400, required: overridesUrl }),
        dropdown_menu: lines<DropdownMenuItem>({
          fields: {
            'dropdown_menu_name.page_id': number({ required: true }),
            dropdown_menu_lookup_name: text({ max: 80 }),
            dropdown_menu_display_name: caption,
            ...entryFields,
            parent_dropdown_page_id: number(),
          },
          max: 50,
          rules: [iconFault],
          withoutIds: true,
        }),
      },
      max: 300,
      unique: ['submenu_id'],
      rules: [
        iconFault,
        (entry) =>
          overridesUrl(entry) && !isAddress(entry.submenu_static_routing_url)
            ? { text: 'MENU.NOT_AN_ADDRESS', field: 'submenu_static_routing_url' }
            : undefined,
        ({ parent_submenu_id: parent, submenu_id }) =>
          parent && parent === submenu_id ? { text: NOT_VALID, field: 'parent_submenu_id' } : undefined,
      ],
      withoutIds: true,
    }),
    language_translations: lines<MenuTranslationEntry>({
      fields: {
        'language.language_id': number({ required: true }),
        'language.language_name': text({ required: true, max: 40 }),
        'language.language_code': text({ required: true, max: 10 }),
        main_menu: text({ max: 80 }),
        submenu_page_id: number(),
        submenu_page_name: text({ max: 80 }),
        dropdown_menu_id: number(),
        dropdown_page_name: text({ max: 80 }),
        display_name: caption,
        description: text({ max: 400 }),
        is_enabled: flag(true),
      },
      removed: 'deleted_translation_ids',
    }),
    is_enabled: flag(true),
    menu_image_path: image('menuImage', 'menu_image_name', { public: true }),
    settings_image_path: image('settingsImage', 'settings_image_name', { public: true }),
  },
  rules: [({ icon }) => (isIcon(icon?.icon_name) ? undefined : { text: NOT_VALID, field: 'icon.icon_name' })],
  indexed: ['menu_name', 'menu_display_name', 'display_sequence'],
  unique: [['menu_name']],
  perEnterprise: [
    'menu_page',
    'menu_display_name',
    'display_sequence',
    'menu_type',
    'is_show',
    'icon',
    'menu_settings',
    'submenu',
    'language_translations',
    'is_enabled',
    'menu_image_path',
    'menu_image_name',
    'settings_image_path',
    'settings_image_name',
  ],
});
