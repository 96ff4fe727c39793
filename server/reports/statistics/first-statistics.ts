import type { PageKind } from '../../../domain/constants/pages.ts';
import { statDefinition } from '../../../domain/reports/statistics/stat-definition.ts';
import { statSetting } from '../../../domain/reports/statistics/stat-setting.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { seed } from '../../engine/seeds/seed.ts';

type Sample = readonly [name: string, description: string, type: string, colour: string, match: object, total?: object];

const SAMPLES: readonly (readonly [enterpriseId: number, page: PageKind, stats: readonly Sample[]])[] = [
  [1, 'POST', [['Written by me', 'The posts of whoever looks.', 'COUNT', 'bg-info', { created_by: { mine: true } }]]],
  [
    1,
    'FACILITIES',
    [
      ['Open facilities', 'Facilities that are in use.', 'COUNT', 'bg-success', { status: 'ACTIVE' }],
      [
        'With a floor plan',
        'The share that has a floor plan.',
        'PERCENTAGE',
        'bg-info',
        { is_floor_plan_available: true },
      ],
    ],
  ],
  [
    3,
    'WORK_PROJECTS',
    [
      ['Hours budgeted', 'The hours budgeted for all projects.', 'SUM', 'bg-primary', {}, { sum: 'budgeted_hours' }],
      [
        'More than half done',
        'Projects beyond their half.',
        'COUNT',
        'bg-success',
        { percentage_completed: { from: 51 } },
      ],
    ],
  ],
];

export default seed('statistics', 90, async ({ add, addAll, enterprise, lookup, work }) => {
  for (const [enterpriseId, name, stats] of SAMPLES) {
    const { application, names, tables } = work.server.areas.all('page').find(({ page }) => page === name)!;
    const common = {
      enterprise: enterprise(enterpriseId),
      application: lookup('APPLICATION_NAMES', application),
      page: {
        page_id: pageIdOf(name),
        page_name: name,
        page_display_name: names.en,
        underlying_tables: tables.map((table) => ({ name: table })),
      },
      is_enabled: true,
    };
    const added = await addAll(
      statDefinition,
      stats.map(([stat_name, description, type, colour, match, value = { count: true }], place) => ({
        ...common,
        stat_name,
        description,
        seq_number: place + 1,
        stat_type: lookup('STAT_TYPES', type),
        stats_query: JSON.stringify({ tablename: tables[0], match, columns: { value } }, null, 2),
        stat_html: `<span class="${colour}">{{value}}${type === 'PERCENTAGE' ? '%' : ''}</span>`,
      })),
    );
    await add(statSetting, {
      ...common,
      enabled_stats: added.map(({ _id, stat_name }) => ({ ID: _id, NAME: stat_name })),
    });
  }
});
