import { statDefinition } from '../../../domain/reports/statistics/stat-definition.ts';
import { badRequest, notAllowed } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import { inCircle, mayActIn } from '../../engine/session/caller.ts';
import { askedEnterprise } from '../asked-enterprise.ts';
import { checkQuery, markFaults } from '../query/check-query.ts';
import { checkedStatistic, onPage, pageStatistics, shownStatistics } from './page-statistics.ts';

export default collection(statDefinition, {
  sort: 'page.page_name$1',
  async beforeWrite({ draft, work, before }) {
    if (before) draft.page = before.page;
    await checkQuery(work, 'stats_query', draft);
  },
  present: ({ records, work }) => markFaults(records, (one) => checkQuery(work, 'stats_query', one)),
  async narrowsLists({ id, listed, work }) {
    const stat = await work.records.get(statDefinition, id);
    const isReached = stat && mayActIn(work.caller, stat.enterprise.enterprise_id);
    const checked = isReached && (await checkedStatistic(work, stat));
    if (!checked || checked.table.collection.core.path !== listed.core.path) throw badRequest('Not a condition');
    return checked.condition;
  },
  reads: {
    // All of a page's, also the disabled ones, for its setting.
    pagestats: {
      openTo: 'members',
      async run({ work, query }) {
        const enterpriseId = askedEnterprise(work, query);
        if (!(await work.server.rights.can(work.caller, 'STAT_SETTINGS', 'VIEW', enterpriseId))) throw notAllowed();
        const all = [
          onPage(enterpriseId, query['page'] ?? ''),
          { path: 'application.lookup_name', is: query['application'] ?? '' },
          { path: 'stat_name', contains: query['search'] ?? '' },
        ];
        const stats = await work.records.find(statDefinition, { all }, { sort: 'seq_number$1' });
        return stats.map(({ _id, stat_name }) => ({ ID: _id, NAME: stat_name }));
      },
    },
    // Every list page asks, whoever opens it, also a parent's people in its children; only members get any.
    pagelevelstats: {
      openTo: 'guests',
      concerns: () => undefined,
      async run({ work, query }) {
        const enterpriseId = Number(query['enterprise.enterprise_id'] ?? work.caller.enterprise.enterprise_id);
        const isMember = mayActIn(work.caller, enterpriseId) && inCircle(work.caller, 'members', enterpriseId);
        const stats = isMember ? await shownStatistics(work, enterpriseId, query['page'] ?? '') : [];
        return pageStatistics(work, stats, query['search'], query['language']);
      },
    },
  },
});
