import { sponsorSettingsCore } from '../../../../domain/commerce/banner-logging.ts';
import { configOptionNamesEnum } from '../../../../domain/constants/config-options.ts';
import { settings } from '../../../framework/settings/settings.ts';

const [DELIVERY, LOGGING] = ['SPONSOR_BANNER_DELIVERY_SETTINGS', 'SPONSOR_BANNER_LOGGING_SETTINGS'];

/** How banners are delivered and counted. The keys are stored exactly as they stand here. */
export const sponsorSettings = settings({
  page: 'SPONSOR_SETTINGS',
  title: 'COMMON_PAGE_TITLES.SPONSOR_SETTINGS',
  base: '/configoptions/sponsorsettings',
  module: 'sponsorsettings',
  option: configOptionNamesEnum.SPONSOR_SETTINGS,
  track: 'SPONSOR_SETTINGS',
  core: sponsorSettingsCore,
  sections: { '': { note: 'SPONSOR_SETTINGS.NOTE' } },
  fields: {
    'Time_Between_Banner_Cache_Updates_(seconds)': { label: `${DELIVERY}.CACHE_UPDATES` },
    Anonymise_viewer_IP_addresses: { label: `${DELIVERY}.SPONSOR_ANONYMISE_VIEWER_IP_ADDRESSES` },
    Log_a_request_every_time_a_banner_is_requested: { label: `${LOGGING}.SPONSOR_LOG_REQUEST_WHEN_BANNER_REQUESTED` },
    Log_an_impression_every_time_a_banner_is_viewed: { label: `${LOGGING}.SPONSOR_LOG_IMPRESSION_WHEN_BANNER_VIEWED` },
    Log_a_click_every_time_a_viewer_clicks_on_a_banner: { label: `${LOGGING}.SPONSOR_LOG_CLICK_WHEN_BANNER_CLICKS` },
    Dont_log_any_statistics_for_viewers_using_any_of_the_following_IP_addresses: {
      label: `${LOGGING}.IGNORED_ADDRESSES`,
    },
    'Dont_log_statistics_from_clients_with_any_of_the_following_strings_in_their_user-agent_(one-per-line)': {
      label: `${LOGGING}.IGNORED_AGENTS`,
    },
    'Only_log_statistics_from_clients_with_any_of_the_following_strings_in_their_user-agent_(one-per-line)': {
      label: `${LOGGING}.ONLY_AGENTS`,
    },
    Enable_Conversion_Tracking: { label: 'SPONSOR_SETTINGS.SPONSOR_ENABLE_CONVERSION_TRACKING' },
    'Default_Ad_Impression_Conversion_Window_(seconds)': { label: 'SPONSOR_SETTINGS.IMPRESSION_WINDOW' },
    'Default_Ad_Click_Conversion_Window_(seconds)': { label: 'SPONSOR_SETTINGS.CLICK_WINDOW' },
  },
});
