import { object, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';

interface ScreenSwitch {
  is_screen_enabled: boolean;
}

/** How the app looks for an enterprise and where it starts. Readers rely on every group being there. */
export interface DefaultUiSettings extends TenantRecord {
  enterprise_top_image_file_path: string;
  enterprise_top_image_file_name: string;
  enterpriseBackgroundImage: string;
  enterprise_address: string;
  buildingCode: string[];
  theme_settings: Record<string, string>;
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
    shortcutFilter: { home_screen_path: string; imageFilePath: string; imageName: string };
    topText: string;
    bottomText: string;
    phoneNumber: string;
  };
  home_screen: { menu_settings: { action_type?: LookupRef } };
  kiosk_screen: {
    menu_name: object;
    icon: object;
    menu_settings: { action_type?: LookupRef; include_special: boolean };
  };
  screen_saver_dispay_device_type?: LookupRef;
  screens: {
    onBoardingScreen: ScreenSwitch;
    rules_remainder: ScreenSwitch;
    loginScreen: { is_signup_enabled: boolean };
    bluetooth_screen: ScreenSwitch;
  };
  guest_user_settings: { is_guest_user_enabled: boolean; is_guest_user_link_enable: boolean };
  general_settings: {
    group_locate_selection_limit: number;
    facility_list_type?: LookupRef;
    is_city_enabled: boolean;
    show_facility_name: boolean;
    show_grid_name: boolean;
  };
  map_settings: Record<string, unknown>;
  footer_menu_info: { background_color: string };
}

/** What every enterprise starts with. */
export const firstUiSettings = {
  enterprise_top_image_file_path: '',
  enterprise_top_image_file_name: '',
  enterpriseBackgroundImage: '',
  enterprise_address: '',
  buildingCode: [] as string[],
  theme_settings: {} as Record<string, string>,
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
  } as Record<string, unknown>,
  footer_menu_info: { background_color: '#0057b2' },
} satisfies Partial<DefaultUiSettings>;

export const defaultUiSettings = core<DefaultUiSettings>({
  path: 'defaultuisettings',
  display: 'enterprise.short_name',
  page: 'DEFAULT_UI_SETTINGS',
  json: 'DefaultUiSettingsData',
  fields: {
    theme_settings: object(),
    menu_display_settings: object(),
    homeScreen: object(),
    home_screen: object(),
    kiosk_screen: object(),
    screens: object(),
    guest_user_settings: object(),
    general_settings: object(),
    map_settings: object(),
    footer_menu_info: object(),
    enterprise_address: text({ max: 1000 }),
  },
  unique: [['enterprise.enterprise_id']],
});
