import { shownNumber } from '../../../domain/records/written-number.ts';
import { filledMarkup, type WriteFigure } from '../../../domain/reports/filled-markup.ts';
import { queryValues } from '../../../domain/reports/parameter-values.ts';
import {
  statDefinition,
  type PageStat,
  type StatDefinition,
} from '../../../domain/reports/statistics/stat-definition.ts';
import { statSetting } from '../../../domain/reports/statistics/stat-setting.ts';
import { Refusal } from '../../engine/http/refusal.ts';
import { searchFor } from '../../engine/records/asked-fields.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Work } from '../../engine/work.ts';
import { checkedQuery } from '../query/check-query.ts';
import { queryRows } from '../query/run-query.ts';

export const onPage = (enterpriseId: number, page: string): Condition => ({
  all: [
    { path: 'enterprise.enterprise_id', is: enterpriseId },
    { path: 'page.page_name', is: page },
  ],
});

/** The enabled definitions that the page's setting names, in their sequence. */
export async function shownStatistics(work: Work, enterpriseId: number, page: string): Promise<StatDefinition[]> {
  const enabled: Condition = { all: [onPage(enterpriseId, page), { path: 'is_enabled', is: true }] };
  const settings = await work.records.find(statSetting, enabled);
  const ids = settings.flatMap(({ enabled_stats }) => enabled_stats.map(({ ID }) => ID));
  if (!ids.length) return [];
  return work.records.find(statDefinition, { all: [enabled, { path: '_id', is: ids }] }, { sort: 'seq_number$1' });
}

export const checkedStatistic = (work: Work, { stats_query, stat_params }: StatDefinition) =>
  checkedQuery(work, stats_query, queryValues(stat_params));

async function pageStat(work: Work, stat: StatDefinition, search: string, language?: string): Promise<PageStat> {
  const checked = await checkedStatistic(work, stat);
  const { collection } = checked.table;
  const isListed = work.server.collection(stat.page.underlying_tables?.[0]?.name ?? '') === collection;
  const found =
    isListed && search ? [await searchFor(collection, work, search, false, stat.enterprise.enterprise_id)] : [];
  const options = { enterpriseId: stat.enterprise.enterprise_id, language, most: 1 };
  const firstRow = async (...all: Condition[]) =>
    (await queryRows(work, { ...checked, condition: { all } }, options))[0] ?? [];
  const cells = await firstRow(checked.condition, ...found);
  if (stat.stat_type.lookup_name === 'PERCENTAGE') {
    const whole = Number((await firstRow(...found))[0]);
    cells[0] = whole ? Math.round((Number(cells[0]) / whole) * 100) : null;
  }
  const write: WriteFigure = (figure, mostDecimals) =>
    work.caller.amountSample
      ? shownNumber(String(Number(figure.toFixed(mostDecimals))), work.caller.amountSample)
      : figure.toLocaleString(language === 'sp' ? 'es' : 'en', { maximumFractionDigits: mostDecimals });
  const row = Object.fromEntries(checked.query.columns.map(({ heading }, i) => [heading, cells[i] ?? null]));
  return {
    stat_display_name: stat.stat_name,
    stat_html: filledMarkup(stat.stat_html, row, write).replaceAll('"', '&#34;'),
    ...(isListed && { whereCond: { [statDefinition.path]: stat._id } }),
  };
}

/** Those that the caller may not see, or whose query no longer fits its table, are left out. */
export async function pageStatistics(work: Work, stats: readonly StatDefinition[], search = '', language?: string) {
  const shown: PageStat[] = [];
  for (const stat of stats)
    try {
      shown.push(await pageStat(work, stat, search.trim(), language));
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
    }
  return shown;
}
