import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import {
  firstGeneralSettings,
  type GeneralSettings,
  generalSettingsCore,
} from '../../../../domain/admin/config/general-settings.ts';
import { LANGUAGES } from '../../../../domain/admin/config/languages.ts';
import { callConstantsEnum } from '../../../../domain/constants/calls.ts';
import { configOptionNamesEnum } from '../../../../domain/constants/config-options.ts';
import { ConfigurationService } from '../../../core/configuration/configuration-service.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import type { KindEntry, KindField } from '../../../framework/forms/form-declaration.ts';
import { type SectionLook, settings } from '../../../framework/settings/settings.ts';

type Context = FormContext<GeneralSettings>;
type Entries = Record<string, KindEntry<GeneralSettings>>;

const SERVICES = ['HOSTED', 'OWN', 'DIRECT'] as const;
const serviceLabel = (service: unknown) => `GENERAL_SETTINGS.SERVICE_${String(service)}`;

/** Without a domain, calls run from device to device. */
function serviceOf({ record }: Context): (typeof SERVICES)[number] {
  const options = record?.generalConfigOptions;
  return options?.jaas_service ? 'HOSTED' : options?.jitsi_domain_url ? 'OWN' : 'DIRECT';
}

function serviceSettings(context: Context): object {
  const service = context.values['$service'];
  if (service === serviceOf(context)) return {};
  return {
    generalConfigOptions: {
      jaas_service: service === 'HOSTED' ? callConstantsEnum.JAAS_SERVICE : '',
      jitsi_service: service === 'HOSTED' ? '' : callConstantsEnum.JITSI_SERVICE,
      ...(service !== 'OWN' && { jitsi_domain_url: '' }),
    },
  };
}

const neededFor = (service: (typeof SERVICES)[number]): Partial<KindField<GeneralSettings>> => ({
  when: ({ values }) => values['$service'] === service,
  required: ({ values }) => values.generalConfigOptions?.voice_calling === true,
});
const link = (label: string) => ({ label, wide: true }) as const;

const ONLY_KEPT = 'GENERAL_SETTINGS.ONLY_KEPT';

/** Fields are named by their place below `generalConfigOptions`, unless the section says `whole`. */
const SECTIONS: Record<string, SectionLook & { fields: Entries; whole?: true }> = {
  'GENERAL_SETTINGS.LANGUAGES': {
    icon: 'language',
    whole: true,
    fields: {
      languages: {
        label: 'GENERAL_SETTINGS.TRANSLATION_LANGUAGES',
        control: 'multi',
        wide: true,
        options: LANGUAGES.map(({ language_id, language_display_name }) => ({
          ID: language_id,
          NAME: language_display_name,
        })),
        view: {
          text: ({ values }) =>
            values.languages?.map((one) => one.language_display_name ?? one.language_name).join(', '),
        },
        store: ({ ID }) => LANGUAGES.find(({ language_id }) => language_id === Number(ID)),
      },
    },
  },
  'GENERAL_SETTINGS.LIMITS': {
    icon: 'gauge',
    fields: {
      max_group_members: { label: 'GENERAL_SETTINGS.MAX_GROUP_MEMBERS' },
      groupsCoordinators: { label: 'GENERAL_SETTINGS.GROUP_COORDINATORS' },
      eventsCoordinator: { label: 'GENERAL_SETTINGS.EVENT_COORDINATORS' },
      projectsCoordinator: { label: 'GENERAL_SETTINGS.PROJECT_COORDINATORS' },
      share_post: { label: 'GENERAL_SETTINGS.SHARE_POST' },
      is_offline_sync_enabled: { label: 'GENERAL_SETTINGS.OFFLINE_SYNC' },
    },
  },
  'GENERAL_SETTINGS.MESSAGES_AND_BACKUPS': {
    icon: 'clock-rotate-left',
    note: ONLY_KEPT,
    fields: {
      display_records_for_messages: { label: 'GENERAL_SETTINGS.DISPLAY_RECORDS' },
      message_edit_time_limit_in_minutes: { label: 'GENERAL_SETTINGS.EDIT_TIME_LIMIT' },
      message_delete_time_limit_in_minutes: { label: 'GENERAL_SETTINGS.DELETE_TIME_LIMIT' },
      maximum_data_backup_versions: { label: 'GENERAL_SETTINGS.DATA_BACKUPS' },
      maximum_files_backup_versions: { label: 'GENERAL_SETTINGS.FILE_BACKUPS' },
    },
  },
  'COMMON_PAGE_TITLES.CALL_SETTINGS': {
    icon: 'phone',
    note: 'GENERAL_SETTINGS.CALLS_NOTE',
    fields: {
      voice_calling: { label: 'GENERAL_SETTINGS.VOICE_CALLING', wide: true },
      groupsParticipants: { label: 'COMMON_LIMITS.NO_OF_PARTICIPANTS_FOR_GROUPCALL' },
      max_call_records_in_parallel: { label: 'COMMON_LIMITS.MAX_CALL_RECORDS_IN_PARALLEL' },
      $service: {
        label: 'GENERAL_SETTINGS.CALL_SERVICE',
        control: 'radio',
        wide: true,
        options: () =>
          SERVICES.map((ID) => ({ ID, NAME: inject(TranslateService).instant(serviceLabel(ID)) as string })),
        derive: serviceOf,
        dependsOn: [],
        locked: false,
        send: serviceSettings,
        view: { text: (context) => serviceLabel(serviceOf(context)) },
      },
      jitsi_domain_url: { label: 'COMMON_FIELDS.JITSI_CALL_URL', ...neededFor('OWN') },
      jaas_app_key: { label: 'COMMON_FIELDS.JAAS_APP_ID', ...neededFor('HOSTED') },
      jaas_private_key_id: { label: 'CONFIG_OPTIONS.JAAS_KEY_ID', ...neededFor('HOSTED') },
      jaas_private_key: {
        label: 'GENERAL_SETTINGS.PRIVATE_KEY',
        control: () => import('./key-file-field.component.ts').then((file) => file.KeyFileFieldComponent),
        view: { format: 'secret' },
        wide: true,
        ...neededFor('HOSTED'),
      },
      cool_of_period_in_hours: { label: 'NEW_VARIABLES.COOL_OF_PERIOD_IN_HOURS' },
      number_of_devices_per_user: { label: 'NEW_VARIABLES.NUMBER_OF_DEVICES_PER_USER' },
    },
  },
  'COMMON_PAGE_TITLES.PROXIMITY_SETTINGS': {
    icon: 'tower-broadcast',
    note: ONLY_KEPT,
    fields: {
      'proximity_settings.radius_in_meters': { label: 'CONFIG_OPTIONS.RADIUS_IN_METERS' },
      'proximity_settings.cool_off_period_in_minutes': { label: 'CONFIG_OPTIONS.COOL_OFF_PERIOD' },
      'proximity_settings.timeout_in_seconds': { label: 'CONFIG_OPTIONS.PROXIMITY_TIMEOUT' },
      'proximity_settings.is_date_enabled': { label: 'GENERAL_SETTINGS.PROXIMITY_DATE' },
      'proximity_settings.is_image_enabled': { label: 'GENERAL_SETTINGS.PROXIMITY_IMAGE' },
    },
  },
  'COMMON_PAGE_TITLES.STORE_SETTINGS': {
    icon: 'store',
    plainTitle: true,
    fields: {
      'store_settings.google_play_store_url': link('GENERAL_SETTINGS.GOOGLE_PLAY_STORE'),
      'store_settings.app_store_url': link('GENERAL_SETTINGS.APP_STORE'),
    },
  },
  'COMMON_PAGE_TITLES.FACILITY_BACKGROUND_SETTINGS': {
    icon: 'palette',
    fields: {
      'facility_background_colors.available': { label: 'NEW_VARIABLES.AVAILABLE' },
      'facility_background_colors.inactive': { label: 'COMMON_FIELDS.INACTIVE' },
      'facility_background_colors.reserved': { label: 'NEW_VARIABLES.RESERVED' },
      'facility_background_colors.checkedIn': { label: 'NEW_VARIABLES.CHECKED_IN' },
    },
  },
  'GENERAL_SETTINGS.FIREBASEANAlYTICS_API_KEY': {
    icon: 'key',
    note: ONLY_KEPT,
    fields: {
      firebase_analytics_api_key: { label: 'GENERAL_SETTINGS.FIREBASEANAlYTICS_API_KEY' },
      firebase_analytics_web_push_key: {
        label: 'GENERAL_SETTINGS.FIREBASEANAlYTICS_WEB_PUSH_KEY',
        control: 'text',
      },
      firebase_analytics_server_key: { label: 'GENERAL_SETTINGS.FIREBASEANAlYTICS_SERVER_KEY' },
    },
  },
  'GENERAL_SETTINGS.SOCIAL_MEDIA': {
    icon: 'share-nodes',
    note: 'GENERAL_SETTINGS.SCRIPTS_NOTE',
    fields: {
      social_media_scripts: {
        label: 'GENERAL_SETTINGS.SCRIPT',
        control: () =>
          import('../../../framework/social-scripts/social-scripts-field.component.ts').then(
            (file) => file.SocialScriptsFieldComponent,
          ),
        inputs: { showsScripts: true },
        readsItself: true,
        wide: true,
      },
    },
  },
  'CONFIG_OPTIONS.DATA_ARCHIVE': {
    icon: 'box-archive',
    note: 'CONFIG_OPTIONS.ARCHIVE_NOTE',
    fields: {
      $archives: { block: () => import('./data-archive.component.ts').then((file) => file.DataArchiveComponent) },
    },
  },
};

/** An enterprise's languages, limits, calls, links and keys, and its data archive. */
export const generalSettings = settings<GeneralSettings>({
  page: 'GENERAL_SETTINGS',
  title: 'COMMON_PAGE_TITLES.GENERAL_SETTINGS',
  base: '/configoptions/generalsettings',
  module: 'generalsettings',
  option: configOptionNamesEnum.GENERAL_SETTINGS,
  core: generalSettingsCore,
  defaults: { languages: firstGeneralSettings.languages },
  folded: true,
  sections: SECTIONS,
  fields: Object.fromEntries(
    Object.entries(SECTIONS).flatMap(([section, { fields, whole }]) =>
      Object.entries(fields).map(([name, entry]) => [
        whole || name.startsWith('$') ? name : `generalConfigOptions.${name}`,
        { ...entry, section },
      ]),
    ),
  ),
  // Other pages read the stored copy, which would otherwise be renewed only by the next page load.
  saved() {
    const [configuration, { enterprise_id }] = [
      inject(ConfigurationService),
      inject(RecordLookups).getSelcetedEnterpriseObj(),
    ];
    void configuration.getCallfeatureData(enterprise_id, true);
    return configuration.getgeneralsettings(enterprise_id);
  },
});
