/*
 * Declares the table in which a menu's captions are translated, one line for a language and a menu
 * entry. The choices come from the menu that holds the lines: first its sub-menus, then the
 * drop-down entries of the sub-menu picked. Entries are identified by the id of their page, and
 * the name picked is stored beside the id for viewing.
 */
import { isSameTranslation } from '../../../../domain/admin/config/menu-editing.ts';
import type { MenuItem, MenuTranslationEntry } from '../../../../domain/admin/config/menu.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { languageField } from '../../../framework/lines/language-field.ts';
import { lineTable } from '../../../framework/lines/lines-declaration.ts';

type Context = FormContext<MenuTranslationEntry>;

const menuOf = ({ parent }: Context) => parent as Partial<MenuItem>;

/** Translations know an entry by its page, so a page that has two entries is offered once. */
const once = (options: { ID: number; NAME: string }[]) => [...new Map(options.map((one) => [one.ID, one])).values()];

/**
 * Where two sub-menus share a page, the Map in once keeps the first one's position but the last
 * one's name.
 */
const submenus = (context: Context) =>
  once(
    (menuOf(context).submenu ?? []).map((one) => ({ ID: one.submenu_page.page_id, NAME: one.submenu_display_name })),
  );

/**
 * Two sub-menus may open the same page, so the entries of both are joined. With drop-down pages 8
 * and 9 under one and 9 and 10 under the other, the result is 8, 9 and 10.
 */
const dropdowns = (context: Context) =>
  once(
    (menuOf(context).submenu ?? [])
      .filter(({ submenu_page }) => submenu_page.page_id === context.values.submenu_page_id)
      .flatMap(({ dropdown_menu }) => dropdown_menu)
      .map((item) => ({ ID: item.dropdown_menu_name.page_id, NAME: item.dropdown_menu_display_name })),
  );

/**
 * Checked on creation only: language, sub-menu and drop-down menu are fixed on edit.
 */
const isTaken = (context: Context) =>
  context.mode === 'create' &&
  menuOf(context).language_translations?.some((other) =>
    isSameTranslation(other, context.values as MenuTranslationEntry),
  );

/** The captions of a menu, its sub-menus and their drop-down menus in other languages. */
export const menuTranslationLines = lineTable<MenuTranslationEntry, MenuItem>({
  label: 'COMMON_PAGE_TITLES.LANGUAGE_TRANSLATIONS',
  name: 'LINES.TRANSLATION',
  columns: ['language', 'submenu_page_id', 'dropdown_menu_id', 'display_name', 'is_enabled'],
  searchable: true,
  ids: { VIEW: {} },
  start: ({ values }) => ({ main_menu: values.menu_display_name ?? '' }),
  order: [
    'language',
    'display_name',
    (context) => (isTaken(context) ? 'COMMON_VALIDATION_MESSAGES.VALID_RECORD_ALREADY_EXISTS' : undefined),
  ],
  fields: {
    language: { ...languageField(), fixed: ['edit'] },
    display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
    submenu_page_id: {
      label: 'COMMON_BLOCK_TITLES.SUBMENU',
      control: 'search',
      fixed: ['edit'],
      options: submenus,
      clears: ['dropdown_menu_id', 'dropdown_page_name'],
      // The view shows this stored name, so it has to change together with the id.
      changed: ({ chosen }) => ({ submenu_page_name: chosen('submenu_page_id')?.NAME }),
      view: { text: ({ values }) => values.submenu_page_name ?? '' },
    },
    dropdown_menu_id: {
      label: 'NEW_VARIABLES.DROPDOWN_MENU',
      control: 'search',
      fixed: ['edit'],
      // Before a sub-menu is picked no page id matches, so the field stays hidden.
      when: (context) => dropdowns(context).length > 0,
      options: dropdowns,
      dependsOn: ['submenu_page_id'],
      changed: ({ chosen }) => ({ dropdown_page_name: chosen('dropdown_menu_id')?.NAME }),
      view: { text: ({ values }) => values.dropdown_page_name ?? '' },
    },
    description: { label: 'COMMON_FIELDS.DESCRIPTION' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
});
