import { number } from '../../records/fields.ts';
import type { SettingsCore } from '../../records/record-core.ts';

export interface CacheSettings {
  cacheConfigOptions: Record<'page_refresh_rate' | 'data_refresh_rate' | 'sync_data' | 'session_timeout', number>;
}

const seconds = number({ min: 1, max: 86_400 });

/** How often the app polls for new data, and how long a session may be idle. */
export const cacheSettingsCore: SettingsCore<CacheSettings> = {
  fields: {
    'cacheConfigOptions.page_refresh_rate': seconds,
    'cacheConfigOptions.data_refresh_rate': seconds,
    'cacheConfigOptions.sync_data': seconds,
    'cacheConfigOptions.session_timeout': number({ min: 1, max: 1440 }),
  },
};
