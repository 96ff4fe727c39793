/*
 * Seeds sync settings for enterprises 1 and 3. For each of three pages it reads the module
 * settings record, takes the application and page names from it, and adds one setting per
 * enterprise, six in all.
 */
import { moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import { syncSetting } from '../../../domain/admin/config/sync-setting.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { seed } from '../../engine/seeds/seed.ts';

const SECONDS = { CUSTOM_SCREEN_STATIC_CONTENT: 3600, DEFAULT_UI_SETTINGS: 86_400, LOOKUP_CODES: 86_400 } as const;

export default seed('sync settings', 30, async ({ addAll, enterprise, work }) => {
  for (const [name, sync_frequency] of Object.entries(SECONDS)) {
    // The `!` checks nothing at run time: without stored module settings for the page, the
    // destructuring throws and the seed fails.
    const { application, module } = (await work.records.get(moduleSettings, pageIdOf(name as keyof typeof SECONDS)))!;
    const { page_id, page_name, page_display_name } = module;
    await addAll(
      syncSetting,
      [1, 3].map((id) => ({
        enterprise: enterprise(id),
        application,
        page: { page_id, page_name, page_display_name },
        sync_frequency,
        is_syncable: true,
        is_publishable: name !== 'LOOKUP_CODES',
        is_enabled_for_enterprise_users: true,
        is_enabled: true,
      })),
    );
  }
});
