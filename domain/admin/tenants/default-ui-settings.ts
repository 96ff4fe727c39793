/*
 * Describes how an enterprise's app looks and starts: the shape of the settings, their first
 * values, and the checks on what administrators save. A stored record may lack groups or hold
 * nulls, so completeUiSettings lays it over firstUiSettings by way of filled, which works down
 * group by group. The record definition names nested fields by dotted paths, with an object()
 * entry for each group above them. A new setting therefore usually needs its place in the
 * interface, in the field definitions and, if readers count on a value, in firstUiSettings.
 */
import {
  color,
  files,
  flag,
  image,
  list,
  lookup,
  number,
  object,
  reference,
  type StoredFile,
  text,
} from '../../records/fields.ts';
import { type FacilityTypeRef, facilityTypeReference } from '../../facilities/sites/facility-type.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { NOT_VALID, WRONG_FILE } from '../../records/rules.ts';
import { type ChosenIcon, iconSpecs } from './chosen-icon.ts';

/**
 * Each name becomes a colour field under theme_settings when the record is defined, such as
 * "theme_settings.header_bg_color". Adding a name here is enough to have it checked; the interface
 * takes any string as a key there.
 */
const THEME_COLOURS = [
  'topmenu_bg_color',
  'topmenu_text_color',
  'topmenu_link_color',
  'topmenu_link_active_color',
  'tab_header_bg_color',
  'tab_header_text_color',
  'table_header_bg_color',
  'table_header_text_color',
  'accordion_header_bg_color',
  'accordion_header_text_color',
  'button_primary_text_color',
  'button_primary_bg_color',
  'button_secondary_text_color',
  'button_secondary_bg_color',
  'header_bg_color',
  'header_text_color',
] as const;

/**
 * Shared by the entries of screens that are simply on or off; loginScreen has a switch of another
 * name.
 */
interface ScreenSwitch {
  is_screen_enabled: boolean;
}

/** How the app looks for an enterprise and where it starts. Readers rely on every group being there. */
export interface DefaultUiSettings extends TenantRecord {
  enterprise_top_image_file_path: string;
  enterprise_top_image_file_name: string;
  is_header_logo_enabled: boolean;
  /** Folder and name of the background picture in one; follows the two fields below. */
  enterpriseBackgroundImage: string;
  /**
   * Declared as an image whose file name is kept in background_image_name, so the two belong
   * together and change together.
   */
  background_image_path?: string;
  background_image_name?: string;
  enterprise_address: string;
  buildingCode: string[];
  /**
   * Starts as an empty group, so a colour that nobody has chosen is absent even after
   * completeUiSettings.
   */
  theme_settings: Record<string, string>;
  /** The status bar's colour; follows the theme's header. */
  header_bg_color: string;
  application_color: string;
  background_color: string;
  text_color: string;
  button_text_color: string;
  link_text_color: string;
  is_follow_enabled: boolean;
  is_description_enabled: boolean;
  is_rating_enabled: boolean;
  is_similar_facilities_enabled: boolean;
  is_contact_details_enabled: boolean;
  menu_display_settings: { is_top_menu_enabled: boolean; is_sidebar_menu_enabled: boolean };
  homeScreen: {
    /**
     * The path may be empty, but otherwise has to pass isOwnRoute: "/facilities/list" does, while
     * "//facilities", "/list?id=1" and a lone "/" don't, as each slash before the optional last
     * one needs letters, digits, "_" or "-" after it.
     */
    shortcutFilter: { home_screen_path: string; imageFilePath: string; imageName: string };
    topText: string;
    bottomText: string;
    phoneNumber: string;
  };
  /**
   * A group apart from homeScreen, in spite of the similar name: this one holds the menu's action,
   * the other one the texts, the phone number and the shortcut. Both have field definitions and
   * first values of their own.
   */
  home_screen: { menu_settings: { action_type?: LookupRef } };
  /**
   * Shares one limit with home_custom_screens: three facility types and two custom screens make
   * five, which is over the limit of four. The error is shown at this field whichever list has
   * grown.
   */
  home_facility_types?: FacilityTypeRef[];
  home_custom_screens?: { custom_screen_static_content_id: number; content_page_display_name: string }[];
  kiosk_screen: {
    menu_name: { page_id?: number; page_name?: string; page_display_name?: string };
    icon: ChosenIcon;
    menu_settings: { action_type?: LookupRef; include_special: boolean };
    home_image_path?: string;
    home_image_name?: string;
    background_image_path?: string;
    background_image_name?: string;
  };
  screen_saver_dispay_device_type?: LookupRef;
  screens: {
    onBoardingScreen: ScreenSwitch;
    rules_remainder: ScreenSwitch;
    loginScreen: { is_signup_enabled: boolean };
    bluetooth_screen: ScreenSwitch;
  };
  /**
   * takesGuests refuses guests only when is_guest_user_enabled is exactly false; a missing group
   * or value lets them in.
   */
  guest_user_settings: { is_guest_user_enabled: boolean; is_guest_user_link_enable: boolean };
  general_settings: {
    /**
     * Starts at 5 and may be from 1 to 100.
     */
    group_locate_selection_limit: number;
    facility_list_type?: LookupRef;
    facility_icon?: ChosenIcon;
    is_city_enabled: boolean;
    show_facility_name: boolean;
    show_grid_name: boolean;
  };
  map_settings: {
    /**
     * The optional members of this group have no first value, so code that reads completed
     * settings still has to expect them to be absent.
     */
    current_location_sensors?: LookupRef;
    distance_unit?: LookupRef;
    search_map?: LookupRef;
    building_orientation?: LookupRef;
    map_view_layer?: LookupRef;
    /**
     * From -90 to 90, while longitude goes from -180 to 180. Neither has a first value, so 0 is a
     * real coordinate and not a sign that nothing was set.
     */
    latitude?: number;
    longitude?: number;
    rotation_angle?: number;
    kiosk_map_orientation?: boolean;
    degree_image_path?: string;
    degree_image_name?: string;
    is_reservations_enabled_on_map: boolean;
    /**
     * Starts at 5 and may be from 0 to 1440, so code that reads it mustn't take 0 for a missing
     * value.
     */
    locate_cool_off_period: number;
    is_bookmarks_enabled: boolean;
    is_facility_icon_enabled: boolean;
    is_directions_enabled: boolean;
    cluster_level_zoom: number;
    is_floor_details_enabled: boolean;
    /**
     * Starts at 500. Fractions are allowed, and the range is 1 to 1,000,000.
     */
    radius_meters: number;
    show_facilities: boolean;
  };
  footer_menu_info: { background_color: string };
  /** The pictures and videos of the tour. */
  visuals?: (StoredFile & { createdAt?: string })[];
}

/** A page that people can start on. */
export interface StartPage {
  /**
   * Kept apart from the route, which is the part that leads somewhere.
   */
  readonly page_name: string;
  readonly route: string;
}

/** What every enterprise starts with. */
export const firstUiSettings = {
  enterprise_top_image_file_path: '',
  enterprise_top_image_file_name: '',
  enterpriseBackgroundImage: '',
  enterprise_address: '',
  buildingCode: [] as string[],
  is_header_logo_enabled: true,
  theme_settings: {},
  header_bg_color: '#0057b2',
  application_color: '#0057b2',
  background_color: '#0057b2',
  text_color: '#000000',
  button_text_color: '#ffffff',
  link_text_color: '#0057b2',
  is_follow_enabled: true,
  is_description_enabled: true,
  is_rating_enabled: true,
  is_similar_facilities_enabled: true,
  is_contact_details_enabled: true,
  menu_display_settings: { is_top_menu_enabled: false, is_sidebar_menu_enabled: true },
  homeScreen: {
    shortcutFilter: { home_screen_path: '', imageFilePath: '', imageName: '' },
    topText: '',
    bottomText: '',
    phoneNumber: '',
  },
  home_screen: { menu_settings: {} },
  kiosk_screen: { menu_name: {}, icon: {}, menu_settings: { include_special: false } },
  screens: {
    onBoardingScreen: { is_screen_enabled: false },
    rules_remainder: { is_screen_enabled: false },
    loginScreen: { is_signup_enabled: true },
    bluetooth_screen: { is_screen_enabled: false },
  },
  guest_user_settings: { is_guest_user_enabled: true, is_guest_user_link_enable: true },
  general_settings: {
    group_locate_selection_limit: 5,
    is_city_enabled: false,
    show_facility_name: true,
    show_grid_name: true,
  },
  map_settings: {
    is_reservations_enabled_on_map: true,
    locate_cool_off_period: 5,
    is_bookmarks_enabled: true,
    is_facility_icon_enabled: true,
    is_directions_enabled: true,
    cluster_level_zoom: 17,
    is_floor_details_enabled: true,
    radius_meters: 500,
    show_facilities: true,
  },
  footer_menu_info: { background_color: '#0057b2' },
} satisfies Partial<DefaultUiSettings>;

/**
 * Tells the objects that filled merges from the values it takes whole. null has to be ruled out by
 * hand because its typeof is also "object", and arrays are left out so that a saved list replaces
 * the first one instead of being mixed with it.
 */
const isGroup = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * Starts from the first values and lays the record's own over them, calling itself for each nested
 * group. Only null counts as emptied: '', 0, false and an empty list stay as saved. With
 * map_settings { radius_meters: null, cluster_level_zoom: 12 } the radius becomes 500 again, the
 * zoom is 12 and the rest of the group has its first values. A nulled key without a first value
 * disappears. Groups that the record lacks are the very objects of firstUiSettings, so copy them
 * before changing anything in the result.
 */
const filled = (first: unknown, own: unknown): unknown =>
  isGroup(own)
    ? {
        ...(isGroup(first) && first),
        ...Object.fromEntries(
          Object.entries(own)
            .filter(([, value]) => value !== null)
            .map(([name, value]) => [name, filled(isGroup(first) ? first[name] : undefined, value)]),
        ),
      }
    : own;

/** The settings with every group; what is missing or was emptied has its first value. */
export const completeUiSettings = (own: Partial<DefaultUiSettings> = {}) =>
  filled(firstUiSettings, own) as DefaultUiSettings;

/**
 * Counts facility types and custom screens together; exactly four still pass.
 */
const MOST_HOME_ENTRIES = 4;

/** A route of the app itself; "//" would lead to another site. */
export const isOwnRoute = (path: string): boolean => /^(\/[\w-]+)+\/?$/.test(path);
/**
 * Takes 1 to 60 letters, marks, digits, underscores, spaces or hyphens of any script, so "B-12
 * Süd" passes and "B/12" doesn't. The marks let through accents that are stored as characters of
 * their own. The typeof check is needed because test() turns its argument into text, and the
 * number 12 would pass as "12".
 */
const isBuildingCode = (code: unknown) => typeof code === 'string' && /^[\p{L}\p{M}\p{N}_ -]{1,60}$/u.test(code);
/**
 * Looks only at the end of the name and knows only lower case: "tour.mp4" passes, "tour.MP4"
 * doesn't.
 */
const TOUR_FILE = /\.(jpe?g|png|gif|webp|svg|mp4|webm|mov)$/;

/**
 * One options object for every picture field here and for the tour's files, so a change to it
 * reaches all of them.
 */
const shown = { public: true };
/** New settings start with values for these, so they are asked for once the record is complete. */
const kept = { required: () => true };

/**
 * The rules give missing lists an empty default and so pass a record that leaves them out. The
 * theme's colours are spread in after the theme_settings group they belong to. Uniqueness is
 * declared on the enterprise's id, which means one settings record for each enterprise.
 */
export const defaultUiSettings = core<DefaultUiSettings>({
  path: 'defaultuisettings',
  display: 'enterprise.short_name',
  page: 'DEFAULT_UI_SETTINGS',
  json: 'DefaultUiSettingsData',
  rules: [
    ({ home_facility_types = [], home_custom_screens = [] }) =>
      home_facility_types.length + home_custom_screens.length > MOST_HOME_ENTRIES
        ? { text: 'NEW_VARIABLES.VALID_HOME_MENUS_LENGTH_RESTRICTED', field: 'home_facility_types' }
        : undefined,
    ({ homeScreen }) => {
      // Each step may be missing in what is checked, hence the optional chaining; a missing or
      // empty path is accepted as no shortcut at all.
      const path = homeScreen?.shortcutFilter?.home_screen_path;
      return path && !isOwnRoute(path)
        ? { text: NOT_VALID, field: 'homeScreen.shortcutFilter.home_screen_path' }
        : undefined;
    },
    ({ buildingCode = [] }) =>
      buildingCode.every(isBuildingCode) ? undefined : { text: NOT_VALID, field: 'buildingCode' },
    // A file that has just been chosen has no name of the server's yet.
    ({ visuals = [] }) =>
      visuals.some(({ file_name: name }) => name && !TOUR_FILE.test(name))
        ? { text: WRONG_FILE, field: 'visuals' }
        : undefined,
  ],
  fields: {
    enterprise_top_image_file_path: image('topImage', 'enterprise_top_image_file_name', shown),
    is_header_logo_enabled: flag(true),
    background_image_path: image('backgroundHomeImage', 'background_image_name', shown),
    enterprise_address: text({ max: 1000 }),
    buildingCode: list(),
    visuals: files('tourFiles', shown),

    theme_settings: object(),
    ...Object.fromEntries(THEME_COLOURS.map((name) => [`theme_settings.${name}`, color()])),
    header_bg_color: color(),
    application_color: color(),
    background_color: color(),
    text_color: color(),
    button_text_color: color(),
    link_text_color: color(),
    footer_menu_info: object(),
    'footer_menu_info.background_color': color(),

    is_follow_enabled: flag(true),
    is_description_enabled: flag(true),
    is_rating_enabled: flag(true),
    is_similar_facilities_enabled: flag(true),
    is_contact_details_enabled: flag(true),

    menu_display_settings: object(),
    'menu_display_settings.is_top_menu_enabled': flag(false),
    'menu_display_settings.is_sidebar_menu_enabled': flag(true),

    homeScreen: object(),
    'homeScreen.shortcutFilter': object(),
    'homeScreen.shortcutFilter.home_screen_path': text({ max: 400 }),
    'homeScreen.shortcutFilter.imageFilePath': image('homeImage', 'homeScreen.shortcutFilter.imageName', shown),
    'homeScreen.topText': text({ max: 200 }),
    'homeScreen.bottomText': text({ max: 400 }),
    'homeScreen.phoneNumber': text({ max: 40 }),
    home_screen: object(),
    'home_screen.menu_settings': object(),
    'home_screen.menu_settings.action_type': lookup('PAGE_ACTION_TYPE'),
    home_facility_types: facilityTypeReference({ many: true }),
    home_custom_screens: reference('customscreenstaticcontent', {
      many: true,
      id: 'custom_screen_static_content_id',
      copy: ['content_page_display_name'],
    }),

    kiosk_screen: object(),
    'kiosk_screen.menu_name': object(),
    'kiosk_screen.menu_name.page_id': number(),
    'kiosk_screen.menu_name.page_name': text({ max: 120 }),
    'kiosk_screen.menu_name.page_display_name': text({ max: 120 }),
    ...iconSpecs('kiosk_screen.icon'),
    'kiosk_screen.menu_settings': object(),
    'kiosk_screen.menu_settings.action_type': lookup('PAGE_ACTION_TYPE'),
    'kiosk_screen.menu_settings.include_special': flag(false),
    'kiosk_screen.home_image_path': image('kioskHomeImage', 'kiosk_screen.home_image_name', shown),
    'kiosk_screen.background_image_path': image('kioskBackgroundImage', 'kiosk_screen.background_image_name', shown),
    screen_saver_dispay_device_type: lookup('SCREEN_SAVER_DEVICE_TYPES'),

    screens: object(),
    'screens.onBoardingScreen': object(),
    'screens.onBoardingScreen.is_screen_enabled': flag(false),
    'screens.rules_remainder': object(),
    'screens.rules_remainder.is_screen_enabled': flag(false),
    'screens.loginScreen': object(),
    'screens.loginScreen.is_signup_enabled': flag(true),
    'screens.bluetooth_screen': object(),
    'screens.bluetooth_screen.is_screen_enabled': flag(false),
    guest_user_settings: object(),
    'guest_user_settings.is_guest_user_enabled': flag(true),
    'guest_user_settings.is_guest_user_link_enable': flag(true),

    general_settings: object(),
    'general_settings.group_locate_selection_limit': number({ ...kept, min: 1, max: 100 }),
    'general_settings.facility_list_type': lookup('CALENDAR_DISPLAY_TYPES', kept),
    ...iconSpecs('general_settings.facility_icon'),
    'general_settings.is_city_enabled': flag(false),
    'general_settings.show_facility_name': flag(true),
    'general_settings.show_grid_name': flag(true),

    map_settings: object(),
    'map_settings.current_location_sensors': lookup('CURRENT_LOCATION_SENSORS'),
    'map_settings.distance_unit': lookup('DISTANCE_UNITS'),
    'map_settings.search_map': lookup('SEARCH_MAP', kept),
    'map_settings.building_orientation': lookup('BUILDING_ORIENTATION', kept),
    'map_settings.map_view_layer': lookup('MAP_VIEW_LAYERS', kept),
    'map_settings.latitude': number({ min: -90, max: 90, decimals: 'point' }),
    'map_settings.longitude': number({ min: -180, max: 180, decimals: 'point' }),
    'map_settings.rotation_angle': number({ min: 0, max: 360, decimals: true }),
    'map_settings.kiosk_map_orientation': flag(false),
    'map_settings.degree_image_path': image('degreeImage', 'map_settings.degree_image_name', shown),
    'map_settings.locate_cool_off_period': number({ ...kept, min: 0, max: 1440 }),
    'map_settings.cluster_level_zoom': number({ ...kept, min: 1, max: 24 }),
    'map_settings.radius_meters': number({ ...kept, min: 1, max: 1_000_000, decimals: true }),
    'map_settings.is_reservations_enabled_on_map': flag(true),
    'map_settings.is_bookmarks_enabled': flag(true),
    'map_settings.is_facility_icon_enabled': flag(true),
    'map_settings.is_directions_enabled': flag(true),
    'map_settings.is_floor_details_enabled': flag(true),
    'map_settings.show_facilities': flag(true),
    enterpriseBackgroundImage: text({ owned: true }),
  },
  unique: [['enterprise.enterprise_id']],
});
