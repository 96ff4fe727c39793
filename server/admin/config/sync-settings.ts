/*
 * Keeps how often each page is to be synchronised per enterprise, and tells apps when its records
 * last changed. That moment is not taken from the draft but asked of server.pageChanges, both for
 * the settings themselves and for the `lastchange` read.
 */
import { moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import { syncSetting, type SyncSetting } from '../../../domain/admin/config/sync-setting.ts';
import { collection } from '../../engine/records/collection.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';
import type { Work } from '../../engine/work.ts';

const FIRST_FREQUENCY = 600;

const computed = ({ page, enterprise }: SyncSetting, { server }: Work) => ({
  last_synced_date: server.pageChanges.lastOf(page.page_name, enterprise.enterprise_id),
});

export default collection(syncSetting, {
  scope: 'settings',
  // Every app asks how long it may keep a page's replies.
  access: { read: 'guests' },
  defaults: () => ({ sync_frequency: FIRST_FREQUENCY }),
  reads: {
    /** How long ago the page's records last changed: an age, since the clocks of devices differ. */
    lastchange: {
      openTo: 'guests',
      async run({ work: { server, now }, query }) {
        const enterpriseId = Number(query['enterprise.enterprise_id']);
        const last_synced_date = server.pageChanges.lastOf(query['page_name'] ?? '', enterpriseId);
        // A change later than this request's `now` would give a negative age: three seconds ahead
        // is -3000, which becomes 0.
        return { last_synced_date, age_ms: Math.max(0, now.getTime() - Date.parse(last_synced_date)) };
      },
    },
  },
  sortAs: { enterprise_value: 'enterprise.short_name' },
  async beforeWrite({ draft, work, before }) {
    // An update that leaves the frequency out keeps the stored one; one that sends null or text
    // gets 600.
    if ('sync_frequency' in draft && typeof draft.sync_frequency !== 'number') draft.sync_frequency = FIRST_FREQUENCY;
    if (before) return;
    const [entry] = await sharedRecords(work.records, moduleSettings, draft.enterprise!.enterprise_id, [
      { path: '_id', is: draft.page!.page_id },
    ]);
    // A page that isn't found leaves `entry` undefined, which never equals a number, so it is
    // refused just like a wrong application.
    if (entry?.application.lookup_id !== Number(draft.application!.lookup_id)) throw notValid('page');
    const { page_id, page_name } = entry.module;
    // Only the id is taken from the body; the names come from the module settings.
    draft.page = { page_id, page_name, page_display_name: entry.page_display_name };
  },
  computed,
  present: ({ records: settings, work }) => {
    for (const setting of settings) Object.assign(setting, computed(setting, work));
  },
});
