/*
 * Declares the form fields for an enterprise's UI settings and hands them out as titled tabs.
 * `editorValues` turns the stored settings into form values and adds fields that begin with `$`,
 * for things that have no stored field of that shape. The layouts address stored settings by
 * dotted paths, and `$menus` and `$buildingCode` turn themselves back into the stored shape
 * through `send`. Only the home tab depends on the enterprise's pages, so it is built by a
 * function, while the other layouts are constants made when the module loads.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { type DefaultUiSettings, defaultUiSettings } from '../../../../domain/admin/tenants/default-ui-settings.ts';
import type { LookupRef } from '../../../../domain/records/references.ts';
import { ConfigurationService } from '../../../core/configuration/configuration-service.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import type { KindField, KindLayout } from '../../../framework/forms/form-declaration.ts';
import { shown, type Values } from '../../../framework/forms/form-field.ts';
import { inSection } from '../../../framework/kinds/in-section.ts';
import { iconField } from '../icon-field.ts';
import type { PageChoice } from './default-ui-settings-service.ts';

export interface SettingsTab {
  readonly title: string;
  readonly fields: KindLayout;
}

/**
 * This dotted path is the field's key, while `pageOf` and `editorValues` read the same setting
 * through nested properties. If the setting moves, all of these places have to change together.
 */
const HOME_PATH = 'homeScreen.shortcutFilter.home_screen_path';
/** The pages that show entries of the enterprise's own choice. */
const HOME_SCREENS = ['HOME', 'HOMESCREEN1'];
/**
 * `menuChoiceOf` returns these IDs and the `send` of `$menus` compares with them, so an ID can't
 * be renamed here alone. The names are translation keys.
 */
const MENU_CHOICES = [
  { ID: 'top', NAME: 'NEW_VARIABLES.TOP_MENU' },
  { ID: 'sidebar', NAME: 'NEW_VARIABLES.SIDEBAR' },
  { ID: 'both', NAME: 'UI_SETTINGS.BOTH' },
];

/**
 * The cast is unchecked. It holds because `editorValues` spreads the whole settings object into
 * the form's values, so the nested objects can be read from there.
 */
const settingsIn = ({ values }: FormContext) => values as unknown as DefaultUiSettings;
const own = (name: string) => `UI_SETTINGS.${name}`;
/**
 * Makes fields that declare nothing but a label. The group is put directly before each name, so it
 * has to bring its own dot: 'theme_settings.' and 'header_bg_color' give
 * 'theme_settings.header_bg_color'.
 */
const labelled = (labels: Readonly<Record<string, string>>, group = ''): KindLayout =>
  Object.fromEntries(Object.entries(labels).map(([name, label]) => [group + name, { label }]));
const picture = (label: string): KindField => ({ label: own(label), frame: 'none' });

/** A coded choice; its first option counts only while none is stored. */
function coded(name: string, label: string, more: Partial<KindField> = {}): KindLayout {
  // The lookup type comes from the field's declaration in the domain, under the same dotted name.
  // The `map` and `facilities` layouts call this while the module loads, so a name that isn't
  // declared there throws on import, not when the tab is opened.
  const { type } = defaultUiSettings.fields![name as keyof DefaultUiSettings] as { type: string };
  // `inject` runs before the first `await`, so it is enough that the form calls this function
  // within an injection context.
  const options = async ({ enterprise }: FormContext) => {
    const codes = await inject(ConfigurationService).lookupOptions(type, '', enterprise.enterprise_id);
    // `toSorted` makes a new array and leaves the list from the service in its order. The order
    // follows the code name, not the displayed one, and relies on each option having a
    // `lookup_name`.
    return codes.toSorted((a: Partial<LookupRef>, b: Partial<LookupRef>) =>
      a.lookup_name!.localeCompare(b.lookup_name!),
    );
  };
  // `more` is spread last, so a caller can replace the options or the `pick` given here.
  return { [name]: { label, options, pick: 0, ...more } };
}

/**
 * Folds two stored flags into one choice: top and sidebar give 'both', one alone gives its own ID,
 * and neither gives undefined, which leaves the radio without a selection.
 */
function menuChoiceOf({ menu_display_settings: menus }: DefaultUiSettings): string | undefined {
  if (menus.is_top_menu_enabled) return menus.is_sidebar_menu_enabled ? 'both' : 'top';
  return menus.is_sidebar_menu_enabled ? 'sidebar' : undefined;
}

/** The values of the editor's own fields, from the stored settings. */
export const editorValues = (settings: DefaultUiSettings, pages: readonly PageChoice[]): Values => ({
  ...settings,
  $menus: menuChoiceOf(settings),
  $buildingCode: settings.buildingCode.join(', '),
  $offersFacilityTypes:
    settings.kiosk_screen.menu_name.page_name === 'FACILITY_TYPES' ||
    pages.some(
      ({ route, page_name }) =>
        page_name === 'FACILITY_TYPES' && route === settings.homeScreen.shortcutFilter.home_screen_path,
    ),
});

const body: KindLayout = {
  ...inSection(own('MENUS'), {
    $menus: {
      label: own('MENU_DISPLAY'),
      control: 'radio',
      wide: true,
      // The names are translated when the options are asked for, with the language that is active
      // then.
      options: () => {
        const texts = inject(TranslateService);
        return MENU_CHOICES.map(({ ID, NAME }) => ({ ID, NAME: texts.instant(NAME) as string }));
      },
      // Unfolds the choice into both flags by excluding the opposite one: 'top' gives true and
      // false, 'sidebar' gives false and true, and 'both' differs from either and so gives true
      // twice. Without a choice nothing is sent, so settings with both flags off aren't changed
      // merely by saving the form.
      send: ({ values: { $menus } }) =>
        $menus
          ? {
              menu_display_settings: {
                is_top_menu_enabled: $menus !== 'sidebar',
                is_sidebar_menu_enabled: $menus !== 'top',
              },
            }
          : {},
      view: { text: ({ values }) => MENU_CHOICES.find(({ ID }) => ID === values['$menus'])?.NAME },
    },
  }),
  ...inSection(
    own('HEADER_COLOURS'),
    labelled(
      {
        header_bg_color: own('HEADER_BG_COLOR'),
        header_text_color: own('HEADER_TEXT_COLOR'),
        topmenu_bg_color: 'NEW_VARIABLES.TOP_MENU_BACKGROUND_COLOR',
        topmenu_text_color: 'NEW_VARIABLES.TOP_MENU_TEXT_ICON_COLOR',
        topmenu_link_color: 'NEW_VARIABLES.TOP_MENU_LINK_COLOR',
        topmenu_link_active_color: 'NEW_VARIABLES.TOP_MENU_LINK_HIGHLIGHT_COLOR',
      },
      'theme_settings.',
    ),
  ),
  ...inSection(
    own('PAGE_COLOURS'),
    labelled(
      {
        button_primary_bg_color: 'NEW_VARIABLES.BUTTON_BACKGROUND_COLOR',
        button_primary_text_color: 'NEW_VARIABLES.BUTTON_TEXT_COLOR',
        button_secondary_bg_color: 'NEW_VARIABLES.BUTTON2_BACKGROUND_COLOR',
        button_secondary_text_color: 'NEW_VARIABLES.BUTTON2_TEXT_COLOR',
        tab_header_bg_color: 'NEW_VARIABLES.TAB_HEADER_BG_COLOR',
        tab_header_text_color: 'NEW_VARIABLES.TAB_HEADER_TEXT_ACTIVE_COLOR',
        table_header_bg_color: 'NEW_VARIABLES.TABLE_HEADER_BG_COLOR',
        table_header_text_color: 'NEW_VARIABLES.TABLE_HEADER_TEXT_COLOR',
        accordion_header_bg_color: 'NEW_VARIABLES.ACCORDION_HEADER_BG_COLOR',
        accordion_header_text_color: 'NEW_VARIABLES.ACCORDION_HEADER_TEXT_COLOR',
      },
      'theme_settings.',
    ),
  ),
};

/**
 * The callbacks below close over `pages`, so the layout fits only the list of pages it was made
 * from.
 */
function home(pages: readonly PageChoice[]): KindLayout {
  // Looks the page up by its route, as the settings store the path and not the page's ID. The
  // result is undefined when no page has that route, so the callers need a fallback.
  const pageOf = (context: FormContext) =>
    pages.find(({ route }) => route === settingsIn(context).homeScreen.shortcutFilter.home_screen_path);
  // An unknown page becomes an empty name, which isn't among the home screens, so the answer is
  // false.
  const isHomeScreen = (context: FormContext) => HOME_SCREENS.includes(pageOf(context)?.page_name ?? '');
  return {
    ...inSection(own('HOME'), {
      [HOME_PATH]: {
        label: own('HOME_PAGE'),
        control: 'search',
        options: pages.flatMap(({ route, NAME }) => (route ? { ID: route, NAME } : [])),
        changed: (context) => ({ $offersFacilityTypes: pageOf(context)?.page_name === 'FACILITY_TYPES' }),
        view: {
          // A stored path that belongs to none of the pages is shown as it is, so that the setting
          // doesn't look empty.
          text: (context) => pageOf(context)?.NAME ?? settingsIn(context).homeScreen.shortcutFilter.home_screen_path,
        },
      },
      ...coded('home_screen.menu_settings.action_type', 'NEW_VARIABLES.ACTION_TYPE'),
      home_custom_screens: { label: own('CUSTOM_SCREENS'), when: isHomeScreen },
      home_facility_types: {
        label: 'COMMON_PAGE_TITLES.FACILITY_TYPES',
        // The flag covers what the home path alone doesn't tell: with 'HOME' as the home page the
        // field is there anyway, and with another home page it appears once the flag is true, for
        // instance because the kiosk opens 'FACILITY_TYPES'.
        when: (context) => isHomeScreen(context) || context.values['$offersFacilityTypes'] === true,
        checksAtOnce: true,
      },
      'homeScreen.topText': { label: own('TOP_TEXT') },
      'homeScreen.bottomText': { label: own('BOTTOM_TEXT') },
      'homeScreen.phoneNumber': { label: 'COMMON_FIELDS.PHONE_NUMBER' },
      enterprise_address: { label: own('ADDRESS') },
    }),
    ...inSection(own('KIOSK'), {
      'kiosk_screen.menu_name': {
        label: 'NEW_VARIABLES.KIOSK_MENU_NAME',
        control: 'search',
        options: pages.toSorted((a, b) => a.page_name.localeCompare(b.page_name)),
        // The setting keeps its own small record of the page instead of the whole option. An
        // option with ID 5 and page_name 'FACILITIES' is stored with page_id 5, its NAME as
        // `page_display_name` and the same page_name, which the conditions in this layout compare.
        store: (option) => {
          const { ID, NAME, page_name } = option as PageChoice;
          return { page_display_name: NAME, page_id: ID, page_name };
        },
        // The optional access covers a field that has been emptied: without a kiosk page the
        // comparison is simply false.
        changed: (context) => ({
          $offersFacilityTypes: settingsIn(context).kiosk_screen.menu_name?.page_name === 'FACILITY_TYPES',
        }),
        view: { text: (context) => settingsIn(context).kiosk_screen.menu_name.page_display_name },
      },
      ...iconField('kiosk_screen.icon', 'NEW_VARIABLES.kIOSK_ICON_NAME'),
      ...coded('kiosk_screen.menu_settings.action_type', 'NEW_VARIABLES.KIOSK_ACTION_TYPE'),
      screen_saver_dispay_device_type: shown('COMMON_FIELDS.DEVICE_TYPE'),
      'kiosk_screen.menu_settings.include_special': {
        label: own('INCLUDE_SPECIAL'),
        // While editing, the setting is offered only if the kiosk opens 'FACILITIES'. The view
        // shows it for any page, so a stored value stays visible there.
        when: (context) =>
          context.mode === 'view' || settingsIn(context).kiosk_screen.menu_name?.page_name === 'FACILITIES',
      },
      $onlyKept: { ...shown('COMMON_FIELDS.NOTES', () => own('ONLY_KEPT')), wide: true },
    }),
    ...inSection(
      own('ENTRY'),
      labelled({
        'screens.loginScreen.is_signup_enabled': own('SIGN_UP'),
        'guest_user_settings.is_guest_user_enabled': own('GUESTS'),
        'guest_user_settings.is_guest_user_link_enable': own('GUEST_LINK'),
        'screens.onBoardingScreen.is_screen_enabled': own('ONBOARDING'),
        'screens.rules_remainder.is_screen_enabled': own('RULES_REMINDER'),
        'screens.bluetooth_screen.is_screen_enabled': own('BLUETOOTH'),
        'footer_menu_info.background_color': own('FOOTER_COLOR'),
      }),
    ),
  };
}

const map: KindLayout = {
  ...inSection(own('MAP'), {
    ...coded('map_settings.map_view_layer', own('MAP_LAYER')),
    ...coded('map_settings.search_map', own('SEARCH_MAP')),
    ...coded('map_settings.building_orientation', own('BEST_VIEW')),
    ...coded('map_settings.current_location_sensors', own('LOCATION_SENSOR')),
    ...coded('map_settings.distance_unit', own('DISTANCE_UNIT')),
    'map_settings.latitude': { label: 'NEW_VARIABLES.LATITUDE' },
    'map_settings.longitude': { label: 'NEW_VARIABLES.LONGITUDE' },
    'map_settings.rotation_angle': { label: 'NEW_VARIABLES.ROTATION_ANGLE' },
    'map_settings.radius_meters': { label: own('RADIUS') },
    'map_settings.cluster_level_zoom': { label: own('CLUSTER_ZOOM') },
    'map_settings.locate_cool_off_period': { label: own('COOL_OFF') },
    $buildingCode: {
      label: own('BUILDING_CODES'),
      max: 400,
      // Reverses the `join` in `editorValues`. The text '12, A4,,' becomes ['12', 'A4'], because
      // each piece is trimmed before the empty ones are dropped, and an empty text becomes an
      // empty list. The comma is the separator, so a code can't contain one.
      send: ({ values }) => ({
        buildingCode: String(values['$buildingCode'] ?? '')
          .split(',')
          .map((code) => code.trim())
          .filter(Boolean),
      }),
    },
  }),
  ...inSection(
    own('MAP_OFFERS'),
    labelled(
      {
        show_facilities: own('SHOW_FACILITIES'),
        is_facility_icon_enabled: own('FACILITIES_BUTTON'),
        is_reservations_enabled_on_map: own('RESERVATIONS'),
        is_directions_enabled: own('DIRECTIONS'),
        is_bookmarks_enabled: own('BOOKMARKS'),
        kiosk_map_orientation: own('KIOSK_ROTATION'),
      },
      'map_settings.',
    ),
  ),
};

/**
 * The sections follow what people look for, not where a setting is stored: the fields lie in
 * `general_settings`, in `map_settings` and at the top level of the settings, so each name here is
 * written with its full path.
 */
const facilities: KindLayout = {
  ...inSection(own('FACILITY_LISTS'), {
    ...coded('general_settings.facility_list_type', own('LIST_TYPE')),
    'general_settings.group_locate_selection_limit': { label: own('SELECTION_LIMIT') },
    ...iconField('general_settings.facility_icon', 'FACILITIES.FACILITY_ICON'),
    ...labelled({
      'general_settings.show_facility_name': own('SHOW_FACILITY_NAME'),
      'general_settings.show_grid_name': own('SHOW_GRID_NAME'),
      'general_settings.is_city_enabled': own('SHOW_CITY'),
      'map_settings.is_floor_details_enabled': own('SHOW_FLOORS'),
    }),
  }),
  ...inSection(
    own('DETAIL_PAGES'),
    labelled({
      is_follow_enabled: own('SHOW_FOLLOW'),
      is_description_enabled: own('SHOW_DESCRIPTION'),
      is_rating_enabled: own('SHOW_RATING'),
      is_similar_facilities_enabled: own('SHOW_SIMILAR'),
      is_contact_details_enabled: own('SHOW_CONTACT'),
    }),
  ),
  ...inSection(
    own('DETAIL_COLOURS'),
    labelled({
      application_color: own('ACCENT_COLOR'),
      link_text_color: own('LINK_COLOR'),
      background_color: own('FACILITY_BUTTON_COLOR'),
      button_text_color: own('FACILITY_BUTTON_TEXT_COLOR'),
      text_color: own('EVENT_BUTTON_TEXT_COLOR'),
    }),
  ),
};

const pictures: KindLayout = {
  ...inSection(own('PICTURES'), {
    enterprise_top_image_file_path: picture('LOGO'),
    'homeScreen.shortcutFilter.imageFilePath': picture('HOME_IMAGE'),
    background_image_path: picture('BACKGROUND_IMAGE'),
    'kiosk_screen.home_image_path': picture('KIOSK_HOME_IMAGE'),
    'kiosk_screen.background_image_path': picture('KIOSK_BACKGROUND_IMAGE'),
    'map_settings.degree_image_path': picture('DEGREE_IMAGE'),
    is_header_logo_enabled: { label: own('HEADER_LOGO'), wide: true },
  }),
  visuals: {
    section: 'NEW_VARIABLES.TOUR_IMAGES',
    label: 'NEW_VARIABLES.TOUR_IMAGES',
    // The component is imported only when the control is asked for, which keeps it out of the code
    // that loads with these declarations.
    control: () => import('./tour-files.component.ts').then((file) => file.TourFilesComponent),
    wide: true,
  },
};

/**
 * Each call builds a new home tab, but the other tabs share the constants above, so a change made
 * to their fields would show up in every later call.
 */
export const uiSettingsTabs = (pages: readonly PageChoice[]): readonly SettingsTab[] => [
  { title: own('BODY'), fields: body },
  { title: own('HOME'), fields: home(pages) },
  { title: own('MAP'), fields: map },
  { title: 'COMMON_PAGE_TITLES.FACILITIES', fields: facilities },
  { title: own('PICTURES'), fields: pictures },
];
