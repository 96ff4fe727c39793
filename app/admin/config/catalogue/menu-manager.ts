import { inject } from '@angular/core';
import { MENU_SWITCHES, menuItem, type MenuItem, SUBMENU_IMAGES } from '../../../../domain/admin/config/menu.ts';
import { ConfigurationService } from '../../../core/configuration/configuration-service.ts';
import { LookupNames } from '../../../core/configuration/lookup-names.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import { inSection } from '../../../framework/kinds/in-section.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { iconField, pageField } from './menu-choices.ts';
import { menuTranslationLines } from './menu-translation-lines.ts';
import { submenuLines } from './submenu-lines.ts';
import { PublishedPages } from '../../../framework/header/published-pages.ts';
import { translates } from '../../../../domain/admin/config/menu-editing.ts';
import { session } from '../../../core/session/session.ts';

/** One part for each sub-menu up to the last that has a new picture. */
function submenuImages({ values }: FormContext<MenuItem>) {
  const chosen = (values.submenu ?? []).map(({ menu_image }): unknown => menu_image?.file_path);
  const parts = chosen.map((picture) => (picture instanceof Blob ? picture : ('' as const)));
  return { [SUBMENU_IMAGES]: parts.slice(0, parts.findLastIndex(Boolean) + 1) };
}

async function actionTypes() {
  const types = await inject(ConfigurationService).lookupOptions('MAP_ACTION_TYPES');
  return types.sort((a, b) => a.lookup_name.localeCompare(b.lookup_name));
}

/** As the menu itself is captioned where the reader sees it. */
const captionOf = ({ language_translations = [], menu_display_name }: MenuItem) =>
  language_translations.find(
    (entry) => entry.is_enabled && translates(entry) && entry.language.language_code === session.language,
  )?.display_name || menu_display_name;

export const menuManager = kind(menuItem, {
  title: 'COMMON_PAGE_TITLES.MENU_MANAGER',
  base: '/configoptions/menumanager',
  module: 'configoptions',
  fields: {
    menu_page: {
      ...pageField,
      view: { text: ({ values }) => inject(PublishedPages).shown(values.menu_page) },
    },
    menu_name: { label: 'MENU.MENU_NAME', locked: ({ record }) => !!record && !record.created_by },
    menu_display_name: { label: 'MENU.MENU_DISPLAY_NAME' },
    display_sequence: { label: 'COMMON_FIELDS.DISPLAY_SEQUENCE' },
    menu_type: { label: 'MENU.MENU_TYPE' },
    'icon.icon_name': { ...iconField('icon.'), send: ({ values: { icon } }) => ({ icon }) },
    is_show: { label: 'MENU.SHOW' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED', in: ['view'] },
    submenu: submenuLines,
    language_translations: menuTranslationLines,
    ...inSection<MenuItem>('MENU.SETTINGS', {
      'menu_settings.action_type': { label: 'NEW_VARIABLES.ACTION_TYPE', options: actionTypes, pick: 0 },
      ...Object.fromEntries(MENU_SWITCHES.map((name) => [`menu_settings.${name}`, { label: `MENU.${name}` }])),
    }),
    ...inSection<MenuItem>('MENU.PICTURES', {
      menu_image_path: { label: 'MENU.IMAGE', frame: 'free' },
      settings_image_path: { label: 'MENU.SETTINGS_IMAGE', frame: 'free' },
    }),
  },
  actions: {
    ACTIVATE: { only: 'sheet', label: 'COMMON_BUTTONS.BUTTON_ENABLE' },
    INACTIVATE: { only: 'sheet', label: 'COMMON_BUTTONS.BUTTON_DISABLE' },
    // An enterprise switches the platform's menus off instead.
    DELETE: {
      declined: 'reload',
      when: (menu, { enterprise }) => menu.enterprise.enterprise_id === enterprise.enterprise_id,
    },
    EDIT: {},
    VIEW: {},
    CHECKBOX: { only: 'table' },
  },
  list: {
    columns: 'getMenuConfiguration',
    track: 'MENU_LIST',
    lines: ['menu_display_name', ['menu_name', 'display_sequence']],
    cells: {
      menu_display_name: captionOf,
      menutypeDisplay: ({ menu_type }) =>
        menu_type
          .map((type) => inject(LookupNames).lookupLanguageTranslations(type.lookup_id) || type.lookup_name)
          .join(', '),
    },
  },
  create: {
    order: ['menu_page', 'menu_name', 'menu_display_name', 'display_sequence', 'menu_type', 'icon.icon_name'],
    start: () => ({ submenu: [], language_translations: [] }),
    files: submenuImages,
    exit: 'list',
  },
  edit: {
    title: ({ menu_display_name }) => menu_display_name,
    body: ({ enterprise }) => ({ enterprise }),
    files: submenuImages,
  },
  view: { title: ({ menu_display_name }) => menu_display_name },
});
