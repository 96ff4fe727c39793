import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { listView, type ListViewField } from '../../../../domain/admin/config/list-view.ts';
import { LanguageTranslationsService } from '../../../core/configuration/language-translations-service.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import { enterpriseLookups } from '../../../framework/field-groups/field-group.ts';
import { pageCascade } from '../../../framework/field-groups/page-cascade.ts';
import type { FormContext } from '../../../framework/forms/form-context.ts';
import type { Options } from '../../../framework/forms/form-field.ts';
import { storedChoice, storedId } from '../../../framework/forms/stored-choice.ts';
import { kind } from '../../../framework/kinds/kind.ts';
import { linkCell } from '../../../framework/table/link-cell.ts';
import { PublishedPages } from '../../../framework/header/published-pages.ts';

type Context = FormContext<ListViewField>;

const NONE = -1;
const FIXED = { fixed: ['edit'] } as const;

/** With a reference field chosen: what the rows carry of the record that it names. */
async function getFields({ values: { module_view } }: Context): Promise<Options> {
  if (!module_view?.table?.name) return [];
  const { columns, refColumns } = await inject(RecordLookups).getTableColumns(module_view.table.name);
  const reference = refColumns.find(({ name }) => name === module_view.ref_field?.name);
  return (reference?.copies ?? columns).map((name) => ({ ID: name, NAME: name }));
}

async function getDateFormatOptions(context: Context): Promise<Options> {
  const none = { ID: NONE, NAME: inject(TranslateService).instant('LIST_VIEWS.NONE') as string };
  const formats = await enterpriseLookups('CONFIG_FIELD_DATE_TYPES')(context);
  return formats.length ? [...formats, none] : [];
}

/** The group is not stored, so all keys are offered while none is chosen. */
const getLableKeysDropdown = ({ values }: Context) =>
  inject(LanguageTranslationsService).getLanguageTranslationDropdownList(storedId(values.$label_group) ?? '');

const pageName = ({ module_view }: ListViewField) => inject(PublishedPages).shown(module_view.page);

export const listViews = kind(listView, {
  title: 'COMMON_PAGE_TITLES.LIST_VIEWS',
  base: '/configoptions/listviews',
  module: 'configoptions',
  fields: {
    ...pageCascade<ListViewField>({
      application: 'module_view.application',
      page: 'module_view.page',
      table: 'module_view.table',
      refColumn: 'module_view.ref_field',
      column: 'module_view.field',
      fields: {
        'module_view.application': { ...FIXED, required: true },
        'module_view.page': FIXED,
        'module_view.table': { ...FIXED, pick: 0 },
        'module_view.field': { options: getFields },
      },
    }),
    row_number: { label: 'GENERAL_SETTINGS.ROW_NUM', section: 'LIST_VIEWS.PLACE' },
    seq_number: { label: 'COMMON_FIELDS.SEQUENCE', section: 'LIST_VIEWS.PLACE' },
    is_alignment_enabled: { label: 'NEW_VARIABLES.ALIGNMENT_ENABLED', section: 'LIST_VIEWS.PLACE' },
    display_enterprise: { label: 'NEW_VARIABLES.SHOW_ENTERPRISE', section: 'LIST_VIEWS.PLACE' },
    $label_group: {
      label: 'COMMON_FIELDS.LABEL_GROUP',
      section: 'LIST_VIEWS.LOOK',
      in: ['create', 'edit'],
      control: 'search',
      options: enterpriseLookups('LABEL_GROUPS'),
      clears: ['label_lang_translation_id'],
    },
    label_lang_translation_id: {
      label: 'COMMON_FIELDS.LABEL_KEY',
      section: 'LIST_VIEWS.LOOK',
      control: 'search',
      options: getLableKeysDropdown,
      dependsOn: ['$label_group'],
      store: 'id',
      in: ['create', 'edit'],
    },
    $label_key: {
      label: 'COMMON_FIELDS.LABEL_KEY',
      section: 'LIST_VIEWS.LOOK',
      in: ['view'],
      control: 'shown',
      derive: async (context) =>
        (await getLableKeysDropdown(context)).find(({ ID }) => ID === context.values.label_lang_translation_id)?.NAME,
      dependsOn: ['label_lang_translation_id'],
    },
    prefix: { label: 'GENERAL_SETTINGS.PREFIX', section: 'LIST_VIEWS.LOOK' },
    suffix: { label: 'GENERAL_SETTINGS.SUFFIX', section: 'LIST_VIEWS.LOOK' },
    enclosed: { label: 'GENERAL_SETTINGS.ENCLOSED', section: 'LIST_VIEWS.LOOK' },
    date_type: {
      label: 'LIST_VIEWS.DATE_FORMAT',
      section: 'LIST_VIEWS.LOOK',
      options: getDateFormatOptions,
      store: (option) => (option.ID === NONE ? '' : storedChoice(option, 'lookup')),
    },
  },
  actions: { DELETE: { declined: 'reload', logAs: 'deleteListview' }, EDIT: {}, VIEW: {} },
  list: {
    columns: 'getListViewColumnHeaders',
    track: 'LISTVIEW_LIST',
    empty: 'LIST_VIEWS.EMPTY',
    cells: {
      'enterprise.short_name': ({ _id, enterprise: { short_name: text, enterprise_id } }) => ({
        text,
        markup: linkCell(text, `enterprise.short_name${_id}`, `enterprises/enterprises/${enterprise_id}/view`),
      }),
      'module_view.field': ({ module_view: { ref_field, field } }) =>
        [ref_field?.name, field].filter(Boolean).join('.'),
      'module_view.place': (row) => inject(TranslateService).instant('LIST_VIEWS.AT', row) as string,
      target_table: ({ target_table, module_view: { field, table } }) =>
        target_table && `Field: ${field}; (Source: ${table.name})`,
    },
    lines: ['module_view.page.page_display_name', 'module_view.place', 'target_table'],
    picture: () => undefined,
  },
  create: {
    track: 'LISTVIEW_CREATE',
    order: [
      'module_view.application',
      'module_view.page',
      'module_view.table',
      'module_view.field',
      'row_number',
      'seq_number',
    ],
    exit: 'previous',
  },
  edit: {
    track: 'LISTVIEW_EDIT',
    title: pageName,
    order: ['module_view.field'],
    body: ({ values }) => ({ date_type: values.date_type || '' }),
  },
  view: { track: 'LISTVIEW_VIEW', title: pageName },
});
