import { syncSetting } from '../../../domain/admin/config/sync-setting.ts';
import { collection } from '../../engine/records/collection.ts';

const FIRST_FREQUENCY = 600;

export default collection(syncSetting, {
  scope: 'settings',
  // Every app asks how long it may keep a page's replies.
  access: { read: 'guests' },
  owned: ['last_synced_date'],
  defaults: () => ({ sync_frequency: FIRST_FREQUENCY }),
  beforeWrite(draft, _work, before) {
    if (!before) return;
    delete draft.application;
    delete draft.page;
  },
  present: (settings, { server }) => {
    for (const setting of settings)
      setting.last_synced_date = server.pageChanges.lastOf(setting.page.page_name, setting.enterprise.enterprise_id);
  },
});
