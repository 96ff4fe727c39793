/*
 * Declares the record that says which statistics are enabled for a page of an application. Its
 * fields narrow one another: the application decides the pages, the page decides the statistics on
 * offer, and a change further up clears what was chosen below it. The list shows the stored
 * statistics by their names and offers no creation.
 */
import { inject } from '@angular/core';
import {
  statNames,
  statSetting,
  type StatOption,
  type StatSetting,
} from '../../../domain/reports/statistics/stat-setting.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { pageCascade } from '../../framework/field-groups/page-cascade.ts';
import { kind } from '../../framework/kinds/kind.ts';

/** Its fields are those of the working table's dialogs. */
export const statSettings = kind(statSetting, {
  title: 'COMMON_PAGE_TITLES.STAT_SETTINGS',
  base: '/configoptions/statsettings',
  fields: {
    ...pageCascade<StatSetting>({
      application: 'application',
      page: 'page',
      fields: {
        application: { clears: ['page', 'enabled_stats'] },
        page: { clears: ['enabled_stats'], fixed: ['edit'] },
      },
    }),
    enabled_stats: {
      label: 'STAT_SETTINGS.ENABLED_STATS',
      control: 'multi',
      dependsOn: ['page'],
      // Both choices must be made before the lookup is asked; until then the options are an empty
      // list, and no property of an absent page is read. `inject` makes this callable only in an
      // injection context.
      options: ({ enterprise, values: { application, page } }) =>
        application && page
          ? inject(RecordLookups).getpagestats<StatOption[]>(
              enterprise.enterprise_id,
              application.lookup_name,
              page.page_name,
            )
          : [],
      // Only these two properties of a chosen option are kept; anything else that the lookup
      // returned with it is dropped.
      store: ({ ID, NAME }) => ({ ID, NAME }),
    },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
  list: {
    columns: 'getStatSettingsColumnHeaders',
    cells: { enabled_stats_display: ({ enabled_stats }) => statNames(enabled_stats) },
    create: false,
    wraps: true,
    empty: 'STAT_SETTINGS.EMPTY',
  },
});
