/*
 * Declares the settings page for the live boards: the shared settings() builder gets the option to
 * edit, its defaults, its core and the labels of its fields. Keys with a dot reach into nested
 * groups, so 'super_cheer.cheers_count' is cheers_count within super_cheer. The body function then
 * prepares the device settings for saving.
 */
import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { boardCore, type DashboardSettings, firstDashboardSettings } from '../../../domain/health/board-settings.ts';
import { settings } from '../../framework/settings/settings.ts';

/** How often the live boards work, and what they call their figures. */
export const dashboardSettings = settings<DashboardSettings>({
  page: 'DASHBOARD_SETTINGS',
  title: 'COMMON_PAGE_TITLES.DASHBOARD_SETTINGS',
  base: '/configoptions/dashboardsettings',
  module: 'dashboardsettings',
  track: 'DASHBOARD_SETTINGS',
  option: configOptionNamesEnum.DASHBOARD_SETTINGS,
  defaults: firstDashboardSettings,
  core: boardCore,
  fields: {
    'super_cheer.cheers_count': { label: 'BOARD_SETTINGS.CHEERS_COUNT' },
    'super_cheer.share_count': { label: 'BOARD_SETTINGS.SHARE_COUNT' },
    scheduler_frequency_in_event_sec: { label: 'BOARD_SETTINGS.SCHEDULER_IN_EVENT' },
    scheduler_frequency_no_event_sec: { label: 'BOARD_SETTINGS.SCHEDULER_NO_EVENT' },
    'device_settings.sync_vitals_in_event_server_sec': { label: 'BOARD_SETTINGS.VITALS_IN_EVENT' },
    'device_settings.sync_vitals_no_event_server_sec': { label: 'BOARD_SETTINGS.VITALS_NO_EVENT' },
    'dashboard_lables.my_fan_metric': { label: 'BOARD_SETTINGS.MY_FAN_METRIC' },
    'dashboard_lables.avg_fan_metric': { label: 'BOARD_SETTINGS.AVG_FAN_METRIC' },
    'dashboard_lables.user_hr': { label: 'BOARD_SETTINGS.USER_HR' },
    'dashboard_lables.team_avg_hr': { label: 'BOARD_SETTINGS.TEAM_AVG_HR' },
  },
  // The analytics interval has no field here and takes its value from the defaults. It stands
  // after the spread, so it replaces whatever the values held under that key, while the other
  // device settings go through as entered.
  body: ({ values }) => ({
    device_settings: {
      ...values.device_settings,
      analytics_landing_dashboard_in_event_sec:
        firstDashboardSettings.device_settings.analytics_landing_dashboard_in_event_sec,
    },
  }),
});
