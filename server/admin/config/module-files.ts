import { LANGUAGES, textIn } from '../../../domain/admin/config/languages.ts';
import { moduleSettings, switchesAsFlags } from '../../../domain/admin/config/module-settings.ts';
import { dataVersion } from '../../../domain/admin/publishing/data-version.ts';
import { pageFolder } from '../../engine/pages/page-folder.ts';
import { publication } from '../../engine/publisher/publication.ts';
import { sharedRecords } from '../../engine/records/shared-records.ts';

/** The settings of every page, grouped by application, and the names of all pages by their id. */
export default publication('module_manager', {
  from: ['modulesettings', 'applicationmanager', 'enterprises', 'dataversions'],
  async files(work, enterpriseId) {
    const pages = await sharedRecords(work.records, moduleSettings, enterpriseId);
    const owner = (await work.server.enterpriseNames()).get(enterpriseId);
    const versions = await work.records.find(dataVersion, {
      all: [
        { path: 'enterprise.enterprise_id', is: enterpriseId },
        { path: 'is_current', is: true },
      ],
    });
    const entries = pages.map((page) => {
      const current = versions.find((version) => version.page.page_id === page._id);
      const {
        enterprises: _,
        enterpriseObj: __,
        language_translations: ___,
        created_by: _creator,
        updated_by: _editor,
        ...settings
      } = page as typeof page & Record<'enterprises' | 'enterpriseObj', unknown>;
      return {
        ...settings,
        enterprise: owner,
        ID: page._id,
        actions: switchesAsFlags(page.actions),
        cache_settings: switchesAsFlags(page.cache_settings),
        display_setttings: switchesAsFlags(page.display_setttings),
        module_settings: switchesAsFlags(page.module_settings),
        // The filters' own switches count only while the page has filters at all.
        filters: switchesAsFlags(page.actions)['filters'] === false ? {} : switchesAsFlags(page.filters),
        sync_settings: switchesAsFlags(page.sync_settings),
        page_configurations: {
          ...page.page_configurations,
          sync_config: {
            ...page.page_configurations?.sync_config,
            last_synced_date: work.server.pageChanges.lastOf(page.module.page_name, enterpriseId),
            ...(current && { last_published_version: String(current.version) }),
            ...(current?.restored_at && { last_upadted_date: current.restored_at }),
          },
        },
        last_published_date: current?.createdAt,
        file_path: `assets/enterprises/${enterpriseId}/${pageFolder(page.module.page_name, work.server.areas)}`,
      };
    });
    return Object.fromEntries(
      LANGUAGES.flatMap(({ language_code }) => {
        const named = entries.map((entry, i) => {
          const name = textIn(pages[i]!, 'page_display_name', language_code);
          return {
            ...entry,
            NAME: name,
            page_display_name: name,
            module: { ...entry.module, page_display_name: name },
          };
        });
        const byApplication = Map.groupBy(named, (entry) => entry.application.lookup_name);
        return [
          [`module_manager/list/${language_code}.json`, Object.fromEntries(byApplication)],
          [
            `module_manager/view/${language_code}.json`,
            Object.fromEntries(named.map((entry) => [entry.ID, { page_display_name: entry.NAME }])),
          ],
        ];
      }),
    );
  },
});
