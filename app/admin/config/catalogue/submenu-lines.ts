/*
 * Declares the sub-menu lines of a menu, with the table of drop-down menus nested in each of them.
 * Both tables share entryFields, newEntry and removal, and both copy the picked page's name into
 * their own name fields. Sub-menus refer to each other by submenu_id, drop-down menus to a parent
 * by page id, so views have to look the names up. Which fields a sub-menu shows depends on its
 * page, such as facility types for a page built on the facilities table.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { nextSubmenuId, possibleParents } from '../../../../domain/admin/config/menu-editing.ts';
import type { DropdownMenuItem, MenuItem, SubmenuItem } from '../../../../domain/admin/config/menu.ts';
import type { FacilityType } from '../../../../domain/facilities/sites/facility-type.ts';
import type { PublishedPage } from '../../../core/configuration/configuration-service.ts';
import { UiUtilsService } from '../../../core/notices/ui-utils.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import type { Option } from '../../../framework/controls/option.ts';
import type { FieldName, FormContext } from '../../../framework/forms/form-context.ts';
import type { KindField } from '../../../framework/forms/form-declaration.ts';
import { shown } from '../../../framework/forms/form-field.ts';
import { lineTable } from '../../../framework/lines/lines-declaration.ts';
import { entryPageField, iconField, pageOptions, viewsOf } from './menu-choices.ts';
import { PublishedPages } from '../../../framework/header/published-pages.ts';

const removal = {
  removeQuestion: 'COMMON_CONFIRM_MESSAGES.CONFIRM_RECORD_DELETE',
  removed() {
    inject(UiUtilsService).displaytoastMessage('COMMON_TOAST_MESSAGES.TOAST_SUCCESS_DELETE');
    return false;
  },
};

/** A new entry comes last, and is shown everywhere. */
const newEntry = (others: readonly { display_sequence: string }[] | null | undefined) => ({
  display_sequence: String(
    Math.min(9999, Math.max(0, ...(others ?? []).map((one) => Number(one.display_sequence))) + 10),
  ),
  is_mobile_enabled: true,
  is_web_enabled: true,
});

/** What sub-menus and drop-down menus have in common; `page` is the field that names their page. */
function entryFields<T extends SubmenuItem | DropdownMenuItem>(page: FieldName<T>) {
  // Gives the whole option picked in the page field, from which the page's views are read.
  const pageOf = ({ chosen }: FormContext<T>) => chosen<PublishedPage>(page);
  const default_view: KindField<T> = {
    label: 'MENU.DEFAULT_VIEW',
    // A page with a single view leaves nothing to choose, but a view already stored is still
    // shown.
    when: (context) => viewsOf(pageOf(context)).length > 1 || !!context.values.default_view,
    required: ({ mode }) => mode === 'create',
    pick: 0,
    dependsOn: [page],
    // The translation service is injected before the first await, as inject fails after it. The
    // page's views are then found through its id among the page options, and fewer than two views
    // give an empty list.
    async options(context) {
      const texts = inject(TranslateService);
      const id = (context.values[page as 'default_view'] as unknown as { page_id: number } | null)?.page_id;
      const views = viewsOf((await pageOptions(context)).find(({ ID }) => ID === id));
      return views.length > 1 ? views.map((ID) => ({ ID, NAME: texts.instant(`PAGE_HEADER.${ID}`) as string })) : [];
    },
  };
  // Spread into both tables, whose records use the same names for these fields.
  return {
    display_sequence: { label: 'COMMON_FIELDS.DISPLAY_SEQUENCE' },
    icon_name: { ...iconField(), view: { text: ({ values }: FormContext<T>) => values.icon_display_name ?? '' } },
    is_web_enabled: { label: 'SUBMENU.WEB' },
    is_mobile_enabled: { label: 'SUBMENU.MOBILE' },
    default_view,
  };
}

const dropdownLines = lineTable<DropdownMenuItem, SubmenuItem>({
  label: 'SUBMENU.DROPDOWN_MENUS',
  name: 'NEW_VARIABLES.DROPDOWN_MENU',
  columns: ['dropdown_menu_name', 'dropdown_menu_display_name', 'display_sequence'],
  ids: { VIEW: {} },
  // The key joins parent and name, so Reports under page 12 and under page 15 are different
  // entries, 12/Reports and 15/Reports. Without a parent the key is /Reports.
  listedOnce: (item) => `${item.parent_dropdown_page_id ?? ''}/${item.dropdown_menu_display_name}`,
  // Sequences 10 and 25 give the new entry 35, and an empty list gives 10. The result is capped at
  // 9999, so entries added at the top of the range can share that number.
  start: ({ values }) => newEntry(values.dropdown_menu),
  ...removal,
  fields: {
    dropdown_menu_name: {
      ...entryPageField,
      clears: ['default_view'],
      view: { text: ({ values }) => inject(PublishedPages).shown(values.dropdown_menu_name) },
      // Picking another page overwrites a display name typed before; clearing the page empties
      // both names.
      changed({ values }) {
        const name = values.dropdown_menu_name?.page_display_name ?? '';
        return { dropdown_menu_lookup_name: name, dropdown_menu_display_name: name };
      },
    },
    dropdown_menu_display_name: { label: 'COMMON_FIELDS.DISPLAY_NAME' },
    ...entryFields<DropdownMenuItem>('dropdown_menu_name'),
    parent_dropdown_page_id: {
      label: 'SUBMENU.PARENT_PAGE',
      control: 'search',
      options: pageOptions,
      store: 'id',
      in: ['create', 'edit'],
    },
    $parent: {
      label: 'SUBMENU.PARENT_PAGE',
      in: ['view'],
      dependsOn: ['parent_dropdown_page_id'],
      // The record holds only the parent's page id, so the view searches the page options for its
      // name. It stays undefined if no option has that id.
      derive: async (context) =>
        (await pageOptions(context)).find(({ ID }) => ID === context.values.parent_dropdown_page_id)?.NAME,
    },
  },
});

type Context = FormContext<SubmenuItem>;

/**
 * The sibling entries are read from the menu that holds the lines, and a menu without sub-menus
 * counts as empty.
 */
const entriesOf = ({ parent }: Context) => (parent as MenuItem).submenu ?? [];
/**
 * Prefers the route of the page just picked over the stored path. Only null or undefined falls
 * through to the next value, so an empty route is kept.
 */
const routeOf = ({ values, chosen }: Context) =>
  chosen<PublishedPage>('submenu_page')?.page_routing ?? values.navigation_path ?? '';
const listsFacilities = ({ values }: Context) =>
  !!values.submenu_page?.underlying_tables?.some(({ name }) => name === 'facilities');

export const submenuLines = lineTable<SubmenuItem, MenuItem>({
  label: 'SUBMENU.SUBMENUS',
  name: 'COMMON_BLOCK_TITLES.SUBMENU',
  columns: [
    'submenu_display_name',
    'submenu_page',
    'parent_submenu_id',
    'display_sequence',
    'is_web_enabled',
    'is_mobile_enabled',
  ],
  phone: ['submenu_display_name', 'submenu_page', 'parent_submenu_id'],
  searchable: true,
  ids: { VIEW: {} },
  // The id is worked out from the existing sub-menus, because parent_submenu_id points to entries
  // by it. The empty list lets drop-down menus be added at once.
  start: ({ values }) => ({
    ...newEntry(values.submenu),
    submenu_id: nextSubmenuId(values.submenu ?? []),
    dropdown_menu: [],
  }),
  ...removal,
  fields: {
    submenu_page: {
      ...entryPageField,
      clears: ['default_view', 'facility_types'],
      view: { text: ({ values }) => inject(PublishedPages).shown(values.submenu_page) },
      // Both names follow the page, as with drop-down menus. The default view and the facility
      // types are cleared as well, since they belong to the page before.
      changed({ values }) {
        const name = values.submenu_page?.page_display_name ?? '';
        return { submenu_name: name, submenu_display_name: name };
      },
    },
    submenu_display_name: { label: 'SUBMENU.SUBMENU_DISPLAY_NAME' },
    ...entryFields<SubmenuItem>('submenu_page'),
    parent_submenu_id: {
      label: 'SUBMENU.PARENT',
      control: 'search',
      // Such a page has no address until a record is open.
      required: (context) => !context.values.is_url_override && routeOf(context).includes(':id'),
      // The line's own id goes along with the entries, and the parents offered are identified by
      // submenu_id, not by page.
      options: (context) =>
        possibleParents(entriesOf(context), context.values.submenu_id).map((entry) => ({
          ID: entry.submenu_id,
          NAME: entry.submenu_display_name,
        })),
      view: {
        // Turns the stored id back into the parent's display name; no parent gives undefined.
        text: (context) =>
          entriesOf(context).find(({ submenu_id }) => submenu_id === context.values.parent_submenu_id)
            ?.submenu_display_name,
      },
    },
    facility_types: {
      label: 'SUBMENU.FACILITY_TYPES',
      control: 'multi',
      when: listsFacilities,
      dependsOn: ['submenu_page'],
      async options(context) {
        // Spares the lookup for pages that do not list facilities.
        if (!listsFacilities(context)) return [];
        const { enterprise_id } = context.enterprise;
        const types = await inject(RecordLookups).getObjectName<(Option & FacilityType)[]>(
          'facilitytypes',
          '',
          '',
          enterprise_id,
        );
        return types.map((type) => ({ ...type, NAME: type.facility_type_display_name }));
      },
      // Keeps only the id and the name of the option, with ID renamed to the facility_type_id that
      // the record uses.
      store(option) {
        const { ID, facility_type_name } = option as Option & FacilityType;
        return { facility_type_id: ID, facility_type_name };
      },
    },
    $route: { ...shown<SubmenuItem>('SUBMENU.ROUTING_URL', routeOf), when: ({ values }) => !!values.submenu_page },
    is_url_override: { label: 'SUBMENU.URL_OVERRIDE' },
    submenu_static_routing_url: {
      label: 'SUBMENU.SUBMENU_STATIC_ROUTING_URL',
      // A fixed address is asked for only when the override is ticked; the same tick lifts the
      // need for a parent on routes with :id.
      when: ({ values }) => !!values.is_url_override,
    },
    'menu_image.file_path': {
      label: 'SUBMENU.IMAGE',
      control: 'image',
      fileName: 'menu_image.name',
      frame: 'free',
      clears: ['menu_image.name'],
    },
    dropdown_menu: dropdownLines,
  },
});
