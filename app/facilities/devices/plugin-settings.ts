import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import type { Values } from '../../framework/forms/form-field.ts';
import { inSection } from '../../framework/kinds/in-section.ts';
import { settings } from '../../framework/settings/settings.ts';

const figure = (label: string, min: number, max: number) => ({ label, control: 'number', min, max }) as const;
const box = (label: string) => ({ label: `NEW_VARIABLES.${label}`, control: 'check' }) as const;

/** The reservation windows hold for facilities that have none of their own. */
export const pluginSettings = settings({
  page: 'TAVRIN_PLUGIN_SETTINGS',
  title: 'COMMON_PAGE_TITLES.TAVRIN_PLUGIN_SETTINGS',
  base: '/configoptions/tavrinpluginsettings/tavrinpluginsettings-list',
  module: 'tavrinpluginsettings',
  option: configOptionNamesEnum.tavrinpluginsettings,
  formRight: 'STATS',
  fields: {
    ...inSection<Values>('FACILITIES.RESERVATION_SETTINGS', {
      max_reservation_window_in_hours: figure('FACILITIES.LONGEST_HOURS', 1, 8760),
      advanced_reservation_window_in_days: figure('FACILITIES.DAYS_AHEAD', 1, 3650),
      max_reservations: figure('PLUGIN_SETTINGS.MAX_RESERVATIONS', 1, 1000),
      max_activity_reservations: figure('PLUGIN_SETTINGS.MAX_ACTIVITY_RESERVATIONS', 1, 1000),
      early_checkin_window_in_mins: figure('FACILITIES.EARLY_CHECK_IN', 0, 1440),
      expiration_grace_period_in_mins: figure('FACILITIES.GRACE_PERIOD', 0, 1440),
      longterm_reservation_possible: box('LONGTERM_RESERVATION_POSSIBLE'),
      reservation_canbe_bumped: box('RESERVATION_CANBE_BUMPED'),
      send_reservation_reminder: box('SEND_RESERVATION_REMINDER'),
    }),
    ...inSection<Values>('COMMON_PAGE_TITLES.FACILITIES', {
      facility_common_name: { label: 'PLUGIN_SETTINGS.COMMON_NAME', max: 40 },
      facility_expiry_date: { label: 'PLUGIN_SETTINGS.EXPIRY_DATE', control: 'date' },
      proximity_messaging_in_meters: figure('PLUGIN_SETTINGS.PROXIMITY', 1, 1000),
    }),
    ...inSection<Values>('PLUGIN_SETTINGS.APP', {
      app_title: { label: 'PLUGIN_SETTINGS.APP_TITLE', max: 80 },
      admin_email: { label: 'PLUGIN_SETTINGS.ADMIN_EMAIL', control: 'email', max: 200 },
      analytics_tracker_id: { label: 'PLUGIN_SETTINGS.TRACKER_ID', max: 40 },
      inactive_timeout_in_mins: figure('PLUGIN_SETTINGS.INACTIVE_TIMEOUT', 1, 1440),
      enable_captcha: box('ENABLE_CAPTCHA'),
      enable_password_reset: box('ENABLE_PASSWORD_RESET'),
      demoable: box('DEMOABLE'),
    }),
  },
});
