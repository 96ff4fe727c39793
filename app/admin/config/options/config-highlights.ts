import { inject, Injector, runInInjectionContext } from '@angular/core';
import { configOptionNamesEnum } from '../../../../domain/constants/config-options.ts';
import { type ConfigHighlightEntry as Entry, highlightsCore } from '../../../../domain/social/posts/highlights.ts';
import { DatesService } from '../../../core/dates/dates-service.ts';
import { recordsOfTable } from '../../../framework/field-groups/object-reference-fields.ts';
import { publishedPages } from '../../../framework/field-groups/page-cascade.ts';
import { timeWindow } from '../../../framework/field-groups/time-window.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import type { Options } from '../../../framework/forms/form-field.ts';
import { type LinesDeclaration, lineTable } from '../../../framework/lines/lines-declaration.ts';
import { settings } from '../../../framework/settings/settings.ts';
import { PublishedPages } from '../../../framework/header/published-pages.ts';

interface Highlights {
  entries: Entry[];
}
type Context = FormContext<Entry>;

const A_WEEK = 7 * 24 * 60;

async function offeredPages(context: Context) {
  return (await publishedPages(context as FormContext))
    .filter(({ module_settings }) => module_settings?.['is_config_highlights_enabled'] === true)
    .map(({ module: { page_id, page_name, underlying_tables }, page_display_name }) => ({
      ID: page_id,
      NAME: page_display_name,
      table: underlying_tables?.[0]?.name,
      page: { _id: page_id, page_id, page_name, page_display_name },
    }));
}

async function recordsOfPage(search: string, context: Context): Promise<Options> {
  const { values, enterprise } = context;
  const injector = inject(Injector);
  const table = (await offeredPages(context)).find(({ ID }) => ID === values.object_type)?.table;
  const found = await runInInjectionContext(injector, () => recordsOfTable(table, search, enterprise.enterprise_id));
  // The stored record may lie beyond the first options, or be over.
  const stored = !search && values.object_name && values.object_name_obj;
  return stored && !found.some(({ ID }) => ID === stored.ID) ? [stored, ...found] : found;
}

/** Gives new and changed entries the texts that repeat their period and their flag. */
function asStored({ values, record }: FormContext<Highlights>): Highlights {
  const dates = inject(DatesService);
  const unchanged = new Set(record?.entries?.map((entry) => JSON.stringify(entry)));
  const complete = (entry: Entry): Entry => {
    const [start, end] = [entry.start_datetime, entry.close_datetime].map((time) =>
      dates.dbTimezoneFormatWithHours(time),
    );
    const period = { start_date: start, start_date_formate: start, end_date: end, end_date_formate: end };
    return { ...entry, ...period, Enabled: entry.enabled ? 'Yes' : 'No' };
  };
  return {
    entries: (values.entries ?? []).map((entry) => (unchanged.has(JSON.stringify(entry)) ? entry : complete(entry))),
  };
}

const period = timeWindow<Entry>({
  start: 'start_datetime',
  end: 'close_datetime',
  length: A_WEEK,
  duration: { name: '$duration' },
  fields: { $duration: { in: ['create', 'edit'] } },
}) as LinesDeclaration<Entry>['fields'];

/** The records that are shown above the posts for a period. */
export const configHighlights = settings<Highlights>({
  page: 'CONFIG_HIGHLIGHTS',
  title: 'COMMON_FIELDS.CONFIG_HIGHLIGHTS',
  base: '/configoptions/confighighlights',
  module: 'confighighlights',
  option: configOptionNamesEnum.configHighlights,
  listAs: 'entries',
  sections: { '': { note: 'CONFIG_OPTIONS.HIGHLIGHTS_NOTE' } },
  core: highlightsCore,
  fields: {
    entries: {
      ...lineTable<Entry, Highlights>({
        label: 'COMMON_FIELDS.CONFIG_HIGHLIGHTS',
        name: 'CONFIG_OPTIONS.HIGHLIGHT',
        ids: {
          ADD: { dialog: 'exampleModal1' },
          EDIT: { dialog: 'exampleModal2' },
          DELETE: { dialog: 'exampleModal3' },
        },
        fields: {
          object_type: {
            label: 'COMMON_FIELDS.PAGE',
            control: 'select',
            options: offeredPages,
            pick: 0,
            clears: ['object_name'],
            changed: ({ chosen }) => {
              const { NAME, page } = chosen<{ page: Entry['object_type_obj'] }>('object_type') ?? {};
              return { objectTypeName: NAME, object_type_Name: NAME, object_type_obj: page };
            },
            view: {
              text: ({ values }) =>
                inject(PublishedPages).shown(values.object_type_obj) || (values.objectTypeName ?? ''),
            },
          },
          object_name: {
            label: 'COMMON_FIELDS.OBJECT_NAME',
            control: 'search',
            options: (context) => recordsOfPage('', context),
            find: recordsOfPage,
            dependsOn: ['object_type'],
            changed: ({ chosen }) => {
              const { ID, NAME } = chosen('object_name') ?? {};
              return { object_Name: NAME, object_name_obj: { ID, NAME, _id: ID } };
            },
            view: { text: ({ values }) => values.object_Name ?? '' },
          },
          ...period,
          enabled: { label: 'COMMON_FIELDS.ENABLED' },
        },
        order: ['object_type', 'object_name'],
      }),
      send: asStored,
    },
  },
});
