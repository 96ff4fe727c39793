/*
 * Declares the collection, the settings page and the first records of the list views, each of
 * which puts one field of a table at a row and a place. A write goes through beforeWrite, where
 * checkedSource fixes the page and table the field belongs to and checks the field's path. On the
 * way out, present adds the table that the field leads to. The seed builds its records with the
 * same module_view shape that checkedSource returns.
 */
import { labelTranslation } from '../../../domain/admin/config/label-translation.ts';
import { listView, type ListViewField } from '../../../domain/admin/config/list-view.ts';
import { inside, notValid } from '../../engine/http/refusal.ts';
import { page } from '../../engine/pages/page.ts';
import { collection } from '../../engine/records/collection.ts';
import { isPlainPath } from '../../engine/records/conditions.ts';
import { seed } from '../../engine/seeds/seed.ts';
import type { Work } from '../../engine/work.ts';
import { storedPage } from './stored-page.ts';

type Source = ListViewField['module_view'];

/**
 * A path may not begin with a digit, so "nick_name" can pass while "0.nick_name" is refused.
 */
const startsAtField = (path: string) => isPlainPath(path) && !/^\d/.test(path);

/** A change keeps the page and the table. */
async function checkedSource(sent: Source, enterpriseId: number, work: Work, before?: Source): Promise<Source> {
  // On a change the stored table name wins over the sent one.
  const table = { name: String((before ?? sent).table?.name) };
  // Only a new record has its page looked up; a change takes page and application from the stored
  // record.
  const { page: listed, application } =
    before ?? (await inside('module_view', storedPage(work, enterpriseId, sent.page, table.name)));
  // From here on, ref_field and field come from the body even on a change; a missing ref_field
  // becomes one with empty names.
  const { ref_field, field = '' } = sent;
  const { name = '', ref_table = '' } = ref_field || {};
  // The path is checked as a whole: ref_field name "sport" with field "title" is tested as
  // "sport.title", and without a name just "title".
  if (!startsAtField(name ? `${name}.${field}` : field)) throw notValid('module_view.field');
  return { application, page: listed, table, ref_field: { name, ref_table }, field };
}

export default [
  collection(listView, {
    scope: 'settings',
    sort: 'module_view.page.page_display_name$1',
    // The enterprise is read from the stored record where there is one, since a change need not
    // carry it. A draft without module_view leaves the stored source alone.
    async beforeWrite({ draft, work, before }) {
      const { enterprise_id } = (before ?? draft).enterprise!;
      if (draft.module_view)
        draft.module_view = await checkedSource(draft.module_view, enterprise_id, work, before?.module_view);
    },
    // An empty ref_table must fall through to the view's own table, hence || and not ??, because
    // checkedSource stores '' where there is no reference.
    present({ records: rows }) {
      for (const row of rows) row.target_table = row.module_view.ref_field?.ref_table || row.module_view.table.name;
    },
  }),
  page('LIST_VIEWS', {
    names: { en: 'List views', hd: 'सूची दृश्य', sp: 'Vistas de lista', te: 'జాబితా వీక్షణలు' },
    application: 'CORE_FEATURES_MANAGER',
    route: 'configoptions/listviews',
    tables: ['listviews'],
    searchFields: false,
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'DELETE'] },
    places: [{ menu: 'SETTINGS', icon: 'table-list', order: 8 }],
  }),
  // The school has laid out the rows of its teachers.
  seed('list views', 30, async ({ addAll, enterprise, lookup, work }) => {
    const { page: teachers, application } = await storedPage(work, 1, { page_name: 'TEACHERS' });
    const since = await work.records.first(labelTranslation, { path: 'label_key', is: 'MEMBER_SINCE' });
    // The members in more are spread last, so a cell can override any default. Row and place are
    // stored as texts: cell(1, 2, …) gives "1" and "2".
    const cell = (row: number, place: number, field: string, more: Partial<ListViewField> = {}) => ({
      enterprise: enterprise(1),
      module_view: { application, page: teachers, table: { name: 'teachers' }, field },
      row_number: String(row),
      seq_number: String(place),
      is_alignment_enabled: false,
      display_enterprise: false,
      ...more,
    });
    await addAll(listView, [
      cell(1, 1, 'teacher_name'),
      cell(1, 2, 'nick_name', { enclosed: lookup('FIELD_ENCLOSINGS', 'QUOTES') }),
      cell(2, 1, 'summary'),
      cell(3, 1, 'createdAt', {
        label_lang_translation_id: since?._id,
        date_type: lookup('CONFIG_FIELD_DATE_TYPES', 'MMM YYYY'),
      }),
    ]);
  }),
];
