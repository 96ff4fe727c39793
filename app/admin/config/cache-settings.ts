import { type CacheSettings, cacheSettingsCore } from '../../../domain/admin/config/cache-settings.ts';
import { settings } from '../../framework/settings/settings.ts';

/** How often the app polls for new data, and how long a session may be idle. */
export const cacheSettings = settings<CacheSettings>({
  page: 'CACHE_SETTINGS',
  title: 'COMMON_PAGE_TITLES.CACHE_SETTINGS',
  base: '/configoptions/cachesettings',
  module: 'cachesettings',
  option: 'cacheConfigOptions',
  core: cacheSettingsCore,
  sections: { '': { note: 'GENERAL_SETTINGS.ONLY_KEPT' } },
  fields: {
    'cacheConfigOptions.page_refresh_rate': { label: 'CONFIG_OPTIONS.PAGE_REFRESH_RATE' },
    'cacheConfigOptions.data_refresh_rate': { label: 'CONFIG_OPTIONS.DATA_REFRESH_RATE' },
    'cacheConfigOptions.sync_data': { label: 'CONFIG_OPTIONS.SYNC_DATA' },
    'cacheConfigOptions.session_timeout': { label: 'CONFIG_OPTIONS.SESSION_TIMEOUT' },
  },
});
