import { flag, lookup, number, object, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import type { ApplicationPage } from './module-settings.ts';

/** Places one value of a record on a line of the page's phone list. */
export interface ListViewField extends TenantRecord {
  module_view: {
    application: LookupRef;
    page: ApplicationPage;
    table: { name: string };
    ref_field?: { name: string; ref_table: string };
    field: string;
  };
  /** The table that holds the value; the server adds it to replies. */
  target_table?: string;
  row_number: string;
  seq_number: string;
  enclosed?: LookupRef;
  date_type?: LookupRef;
  label_lang_translation_id?: number;
  prefix?: string;
  suffix?: string;
  is_alignment_enabled: boolean;
  display_enterprise: boolean;
}

export const listView = core<ListViewField>({
  path: 'listviews',
  display: 'module_view.page.page_display_name',
  search: ['module_view.page.page_display_name', 'module_view.field', 'module_view.table.name'],
  page: 'LIST_VIEWS',
  fields: {
    module_view: object({ required: true }),
    'module_view.application': lookup('APPLICATION_NAMES'),
    'module_view.page': object({ required: true }),
    'module_view.table': object({ required: true }),
    'module_view.ref_field.name': text({ max: 160 }),
    'module_view.ref_field.ref_table': text({ max: 80 }),
    'module_view.field': text({ required: true, max: 160 }),
    row_number: text({ required: true, max: 3, format: 'digits' }),
    seq_number: text({ required: true, max: 3, format: 'digits' }),
    enclosed: lookup('FIELD_ENCLOSINGS', { fixed: true }),
    date_type: lookup('CONFIG_FIELD_DATE_TYPES'),
    label_lang_translation_id: number({ min: 1 }),
    prefix: text({ max: 40, spaced: true }),
    suffix: text({ max: 40, spaced: true }),
    is_alignment_enabled: flag(false),
    display_enterprise: flag(false),
    target_table: text({ owned: true }),
  },
  indexed: ['module_view.page.page_name', 'module_view.table.name'],
});
