import { settings } from '../../framework/settings/settings.ts';

const seconds = (label: string) => ({ label, control: 'number', min: 1, max: 86_400 }) as const;

/** How often the app polls for new data, and how long a session may be idle. */
export const cacheSettings = settings({
  page: 'CACHE_SETTINGS',
  title: 'COMMON_PAGE_TITLES.CACHE_SETTINGS',
  base: '/configoptions/cachesettings',
  module: 'cachesettings',
  option: 'cacheConfigOptions',
  sections: { '': { note: 'GENERAL_SETTINGS.ONLY_KEPT' } },
  fields: {
    'cacheConfigOptions.page_refresh_rate': seconds('CONFIG_OPTIONS.PAGE_REFRESH_RATE'),
    'cacheConfigOptions.data_refresh_rate': seconds('CONFIG_OPTIONS.DATA_REFRESH_RATE'),
    'cacheConfigOptions.sync_data': seconds('CONFIG_OPTIONS.SYNC_DATA'),
    'cacheConfigOptions.session_timeout': {
      label: 'CONFIG_OPTIONS.SESSION_TIMEOUT',
      control: 'number',
      min: 1,
      max: 1440,
    },
  },
});
