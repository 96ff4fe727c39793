import { list } from '../../../domain/records/fields.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { statDefinition } from '../../../domain/reports/statistics/stat-definition.ts';
import { statSetting } from '../../../domain/reports/statistics/stat-setting.ts';
import { badRequest, notValid } from '../../engine/http/refusal.ts';
import { checkRight } from '../../engine/records/access.ts';
import { collection, action } from '../../engine/records/collection.ts';
import { onPage } from './page-statistics.ts';

export default collection(statSetting, {
  scope: 'settings',
  sort: 'page.page_display_name$1',
  async beforeWrite({ draft, work, before }) {
    if (before) draft.page = before.page;
    if (!draft.enabled_stats) return;
    const { enterprise = work.caller.enterprise, page } = { ...before, ...draft };
    const offered = await work.records.find(statDefinition, onPage(enterprise.enterprise_id, page!.page_name));
    const chosen = [...new Set(draft.enabled_stats.map((one) => Number(valueAt(one, 'ID'))))];
    draft.enabled_stats = chosen.map((ID) => {
      const stat = offered.find(({ _id }) => _id === ID);
      if (!stat) throw notValid('enabled_stats');
      return { ID, NAME: stat.stat_name };
    });
  },
  follows: [statDefinition],
  async present({ records: settings, work }) {
    const options = settings.flatMap(({ enabled_stats }) => enabled_stats);
    const stats = await work.records.find(statDefinition, { path: '_id', is: options.map(({ ID }) => ID) });
    for (const option of options) option.NAME = stats.find(({ _id }) => _id === option.ID)?.stat_name ?? option.NAME;
  },
  actions: {
    // Settings are removed as part of editing the table of them.
    remove: action({
      right: 'EDIT',
      takes: { ids: list() },
      async run({ work, values: { ids } }) {
        if (!ids || !ids.every(Number.isSafeInteger)) throw badRequest('Not a list of ids');
        const settings = await work.records.find(statSetting, { path: '_id', is: ids as number[] });
        for (const { _id, enterprise } of settings) {
          await checkRight(work.server.collection(statSetting.path)!, work, 'EDIT', enterprise.enterprise_id);
          await work.records.remove(statSetting, _id);
        }
        return { removed: settings.length };
      },
    }),
  },
});
