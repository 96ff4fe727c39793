import { callConstantsEnum } from '../../constants/calls.ts';
import { specsIn } from '../../records/contact-specs.ts';
import { color, flag, list, number, secret, text } from '../../records/fields.ts';
import type { SettingsCore } from '../../records/record-core.ts';
import { isEmpty, NOT_VALID } from '../../records/rules.ts';
import { LANGUAGES, type Language } from './languages.ts';

/** The settings object of the option "generalSettings": the enterprise's languages, limits, calls and links. */
export interface GeneralSettings {
  languages: Language[];
  generalConfigOptions: GeneralConfigOptions;
}

export interface GeneralConfigOptions {
  voice_calling: boolean;
  /** The name of the conference service in use; the other one is empty. */
  jitsi_service: string;
  jaas_service: string;
  /** Empty: calls run from browser to browser, unless the hosted service is chosen. */
  jitsi_domain_url: string;
  jaas_app_key: string;
  jaas_private_key_id: string;
  jaas_private_key: string;
  cool_of_period_in_hours: number;
  max_group_members: number;
  groupsCoordinators: number;
  groupsParticipants: number;
  eventsCoordinator: number;
  projectsCoordinator: number;
  max_call_records_in_parallel: number;
  number_of_devices_per_user: number;
  display_records_for_messages: number;
  message_edit_time_limit_in_minutes: number;
  message_delete_time_limit_in_minutes: number;
  maximum_data_backup_versions: number;
  maximum_files_backup_versions: number;
  share_post: boolean;
  is_offline_sync_enabled: boolean;
  proximity_settings: {
    radius_in_meters: number;
    cool_off_period_in_minutes: number;
    timeout_in_seconds: number;
    is_date_enabled: boolean;
    is_image_enabled: boolean;
  };
  store_settings: { google_play_store_url: string; app_store_url: string };
  facility_background_colors: { available: string; inactive: string; reserved: string; checkedIn: string };
  firebase_analytics_api_key: string;
  firebase_analytics_web_push_key: string;
  firebase_analytics_server_key: string;
  /** Scripts by the `lookup_name` of the social medium. */
  social_media_scripts: Record<string, string>;
}

export const firstGeneralSettings: GeneralSettings = {
  languages: [...LANGUAGES],
  generalConfigOptions: {
    voice_calling: true,
    jitsi_service: callConstantsEnum.JITSI_SERVICE,
    jaas_service: '',
    jitsi_domain_url: '',
    jaas_app_key: '',
    jaas_private_key_id: '',
    jaas_private_key: '',
    cool_of_period_in_hours: 24,
    max_group_members: 100,
    groupsCoordinators: 5,
    groupsParticipants: 8,
    eventsCoordinator: 5,
    projectsCoordinator: 5,
    max_call_records_in_parallel: 5,
    number_of_devices_per_user: 5,
    display_records_for_messages: 20,
    message_edit_time_limit_in_minutes: 15,
    message_delete_time_limit_in_minutes: 60,
    maximum_data_backup_versions: 5,
    maximum_files_backup_versions: 5,
    share_post: true,
    is_offline_sync_enabled: false,
    proximity_settings: {
      radius_in_meters: 50,
      cool_off_period_in_minutes: 10,
      timeout_in_seconds: 30,
      is_date_enabled: true,
      is_image_enabled: true,
    },
    store_settings: { google_play_store_url: '', app_store_url: '' },
    facility_background_colors: {
      available: '#178a4c',
      inactive: '#757575',
      reserved: '#d9730d',
      checkedIn: '#d32f2f',
    },
    firebase_analytics_api_key: '',
    firebase_analytics_web_push_key: '',
    firebase_analytics_server_key: '',
    social_media_scripts: {},
  },
};

const count = (digits: number, min = 0) => number({ required: true, min, max: 10 ** digits - 1 });
const link = text({ format: 'url', max: 400 });

const hostsCalls = ({ generalConfigOptions: calls }: Partial<GeneralSettings>) =>
  calls?.voice_calling === true && !!calls.jaas_service;
/** A secret that is left empty keeps its stored value. */
const callKey = (name: 'jaas_private_key' | 'jaas_private_key_id', max?: number) =>
  secret({
    max,
    required: (settings: Partial<GeneralSettings>, { before }: { before?: GeneralSettings }) =>
      hostsCalls(settings) && isEmpty(before?.generalConfigOptions?.[name]),
  });

/** By their names below `generalConfigOptions`. */
const fields = {
  max_group_members: count(6),
  groupsCoordinators: count(3, 1),
  eventsCoordinator: count(3, 1),
  projectsCoordinator: count(3, 1),
  share_post: flag(),
  is_offline_sync_enabled: flag(),
  display_records_for_messages: count(3, 1),
  message_edit_time_limit_in_minutes: count(5),
  message_delete_time_limit_in_minutes: count(5),
  maximum_data_backup_versions: count(3, 1),
  maximum_files_backup_versions: count(3, 1),
  voice_calling: flag(),
  groupsParticipants: count(3),
  max_call_records_in_parallel: count(3, 1),
  jitsi_domain_url: text({ max: 30 }),
  jaas_app_key: text({ max: 100, required: hostsCalls }),
  jaas_private_key_id: callKey('jaas_private_key_id', 200),
  jaas_private_key: callKey('jaas_private_key'),
  cool_of_period_in_hours: count(3, 1),
  number_of_devices_per_user: count(3, 1),
  'proximity_settings.radius_in_meters': count(6),
  'proximity_settings.cool_off_period_in_minutes': count(3),
  'proximity_settings.timeout_in_seconds': count(3),
  'proximity_settings.is_date_enabled': flag(),
  'proximity_settings.is_image_enabled': flag(),
  'store_settings.google_play_store_url': link,
  'store_settings.app_store_url': link,
  'facility_background_colors.available': color({ required: true }),
  'facility_background_colors.inactive': color({ required: true }),
  'facility_background_colors.reserved': color({ required: true }),
  'facility_background_colors.checkedIn': color({ required: true }),
  firebase_analytics_api_key: text({ max: 2000 }),
  firebase_analytics_web_push_key: text({ max: 2000 }),
  firebase_analytics_server_key: secret({ max: 2000 }),
};

export const generalSettingsCore: SettingsCore<GeneralSettings> = {
  fields: {
    languages: list({ required: true }),
    ...specsIn('generalConfigOptions', fields),
  },
  rules: [
    ({ languages = [] }) =>
      languages.every((one) => LANGUAGES.some(({ language_id }) => language_id === one.language_id))
        ? undefined
        : { text: NOT_VALID, field: 'languages' },
  ],
};
