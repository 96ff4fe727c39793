import { callConstantsEnum } from '../../constants/calls.ts';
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
