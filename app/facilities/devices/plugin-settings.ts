import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { pluginSettingsCore } from '../../../domain/facilities/devices/plugin-settings.ts';
import type { Values } from '../../framework/forms/form-field.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { settings } from '../../framework/settings/settings.ts';

/** The reservation windows hold for facilities that have none of their own. */
export const pluginSettings = settings({
  page: 'TAVRIN_PLUGIN_SETTINGS',
  title: 'COMMON_PAGE_TITLES.TAVRIN_PLUGIN_SETTINGS',
  base: '/configoptions/tavrinpluginsettings/tavrinpluginsettings-list',
  module: 'tavrinpluginsettings',
  option: configOptionNamesEnum.tavrinpluginsettings,
  formRight: 'STATS',
  core: pluginSettingsCore,
  sections: {
    'COMMON_PAGE_TITLES.FACILITIES': { note: 'GENERAL_SETTINGS.ONLY_KEPT' },
    'PLUGIN_SETTINGS.APP': { note: 'GENERAL_SETTINGS.ONLY_KEPT' },
  },
  fields: {
    ...inSection<Values>('FACILITIES.RESERVATION_SETTINGS', {
      max_reservation_window_in_hours: { label: 'FACILITIES.LONGEST_HOURS' },
      advanced_reservation_window_in_days: { label: 'FACILITIES.DAYS_AHEAD' },
      max_reservations: { label: 'PLUGIN_SETTINGS.MAX_RESERVATIONS' },
      max_activity_reservations: { label: 'PLUGIN_SETTINGS.MAX_ACTIVITY_RESERVATIONS' },
      early_checkin_window_in_mins: { label: 'FACILITIES.EARLY_CHECK_IN' },
      expiration_grace_period_in_mins: { label: 'FACILITIES.GRACE_PERIOD' },
    }),
    ...inSection<Values>('COMMON_PAGE_TITLES.FACILITIES', {
      facility_common_name: { label: 'PLUGIN_SETTINGS.COMMON_NAME' },
      facility_expiry_date: { label: 'PLUGIN_SETTINGS.EXPIRY_DATE' },
      proximity_messaging_in_meters: { label: 'PLUGIN_SETTINGS.PROXIMITY' },
      longterm_reservation_possible: { label: 'NEW_VARIABLES.LONGTERM_RESERVATION_POSSIBLE' },
      reservation_canbe_bumped: { label: 'NEW_VARIABLES.RESERVATION_CANBE_BUMPED' },
      send_reservation_reminder: { label: 'NEW_VARIABLES.SEND_RESERVATION_REMINDER' },
    }),
    ...inSection<Values>('PLUGIN_SETTINGS.APP', {
      app_title: { label: 'PLUGIN_SETTINGS.APP_TITLE' },
      admin_email: { label: 'PLUGIN_SETTINGS.ADMIN_EMAIL' },
      analytics_tracker_id: { label: 'PLUGIN_SETTINGS.TRACKER_ID' },
      inactive_timeout_in_mins: { label: 'PLUGIN_SETTINGS.INACTIVE_TIMEOUT' },
      enable_captcha: { label: 'NEW_VARIABLES.ENABLE_CAPTCHA' },
      enable_password_reset: { label: 'NEW_VARIABLES.ENABLE_PASSWORD_RESET' },
      demoable: { label: 'NEW_VARIABLES.DEMOABLE' },
    }),
  },
});
