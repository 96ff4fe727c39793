import {
  type AdvancedSearchConfig,
  moduleSettings,
  type ModuleSettings,
  SETTINGS_GROUPS,
  switchesAsFlags,
} from '../../../domain/admin/config/module-settings.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import { isPlainPath } from '../../engine/records/conditions.ts';
import { withoutBlanks } from './menu-entries.ts';

/** What a search field says, whichever way it spells "off" and "none". */
const meaningOf = (field: AdvancedSearchConfig) =>
  JSON.stringify(
    Object.entries({ ...field, field_type: field.field_type.lookup_name })
      .filter(([, value]) => value || value === 0)
      .sort(),
  );

function checkedSearchField(sent: AdvancedSearchConfig, page: ModuleSettings, at: string): AdvancedSearchConfig {
  const untouched = page.advanced_search_configurations.find((stored) => meaningOf(stored) === meaningOf(sent));
  if (untouched) return untouched;
  if (!page.module.underlying_tables?.some(({ name }) => name === sent.table_name)) throw notValid(`${at}.table_name`);
  if (!isPlainPath(sent.field)) throw notValid(`${at}.field`);
  return withoutBlanks(sent);
}

export default collection(moduleSettings, {
  scope: 'shared',
  // A page gets its settings with its definition, and keeps them.
  access: { pick: 'members', create: 'nobody', remove: 'nobody' },
  sort: 'page_display_name$1',
  pick: { fields: ['module', 'application'] },
  beforeWrite({ draft, before }) {
    const page = before!;
    // A body flips the page's switches; it neither adds nor removes any.
    for (const group of SETTINGS_GROUPS.filter((name) => name in draft)) {
      const sent = switchesAsFlags(draft[group] || []);
      draft[group] = page[group].map(({ field, is_enabled }) => ({ field, is_enabled: sent[field] ?? is_enabled }));
    }
    if ('page_configurations' in draft) {
      const [stored, sent] = [page.page_configurations, draft.page_configurations];
      draft.page_configurations = {
        ...stored,
        ...withoutBlanks({ display_advertisements: sent?.display_advertisements }),
        cache_config: sent?.cache_config
          ? withoutBlanks({ cache_frequency: sent.cache_config.cache_frequency })
          : stored.cache_config,
      };
    }
    if (draft.advanced_search_configurations)
      draft.advanced_search_configurations = draft.advanced_search_configurations.map((field, i) =>
        checkedSearchField(field, page, `advanced_search_configurations.${i}`),
      );
    if (!draft.language_translations) delete draft.language_translations;
  },
});
