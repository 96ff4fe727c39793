import { datetime, flag, lookup, number, object } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import type { ApplicationPage } from './module-settings.ts';

/** Whether devices may keep a page's data, for how long, and whether administrators may publish them. */
export interface SyncSetting extends TenantRecord {
  application: LookupRef;
  page: ApplicationPage;
  /** Seconds after which kept data expire. */
  sync_frequency: number;
  last_synced_date?: string;
  is_syncable: boolean;
  is_publishable: boolean;
  is_enabled_for_enterprise_users: boolean;
  is_enabled: boolean;
}

export const syncSetting = core<SyncSetting>({
  path: 'syncsettings',
  display: 'page.page_display_name',
  search: ['page.page_display_name', 'page.page_name', 'application.lookup_name'],
  page: 'SYNC_SETTINGS',
  fields: {
    application: lookup('APPLICATION_NAMES', { required: true, fixed: 'kept' }),
    page: object({ required: true, fixed: 'kept' }),
    'page.page_id': number({ required: true }),
    sync_frequency: number({ min: 0, max: 31_536_000 }),
    last_synced_date: datetime({ owned: true }),
    is_syncable: flag(true),
    is_publishable: flag(false),
    is_enabled_for_enterprise_users: flag(false),
    is_enabled: flag(false),
  },
  indexed: ['page.page_name'],
  unique: [['page.page_name']],
});
