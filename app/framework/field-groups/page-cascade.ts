/*
 * Builds a chain of up to four search pickers in which a choice at one level narrows the options
 * of those below. Each level loads its options from the form's current values: the upper three
 * from the published page list, the lower two from a table's columns. `pageCascade` lists the
 * levels from top to bottom, drops those the group does not name, and works out from their
 * positions which fields a level depends on and which it clears. The order of the `levels` array
 * is therefore the order of the cascade.
 */
import { inject } from '@angular/core';
import type { ApplicationPage } from '../../../domain/admin/config/module-settings.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { ModuleManagerListJson, PublishedPage } from '../../core/configuration/configuration-service.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import type { Option } from '../controls/option.ts';
import type { FieldName, FormContext } from '../forms/form-context.ts';
import type { KindField, KindLayout } from '../forms/form-declaration.ts';
import type { Options, Values } from '../forms/form-field.ts';
import { storedId } from '../forms/stored-choice.ts';
import { type FieldGroup, groupOf } from './field-group.ts';
import { PublishedPages } from '../header/published-pages.ts';

export interface PageCascade<T> extends FieldGroup<T> {
  /** Holds a lookup. */
  readonly application: FieldName<T>;
  /** Holds an `ApplicationPage`. */
  readonly page: FieldName<T>;
  /** Applications and pages are offered as they are published, not by name. */
  readonly keepsOrder?: boolean;
  /** Leaves out pages, and the applications that have no other, when a record is made. */
  readonly offers?: (pageName: string) => boolean;
  /** Holds `{ name }`. */
  readonly table?: FieldName<T>;
  /** Holds `{ name, ref_table }`. While one is chosen, the columns are those of the table that it refers to. */
  readonly refColumn?: FieldName<T>;
  /** Holds the column's name. */
  readonly column?: FieldName<T>;
}

const named = (name: string): Option => ({ ID: name, NAME: name });
/**
 * Sorts in place, so callers hand over a freshly built array.
 */
const byName = (options: Option[]): Options => options.sort((a, b) => a.NAME.localeCompare(b.NAME));

export async function publishedPages({ enterprise }: FormContext): Promise<PublishedPage[]> {
  // `inject` works only before the first `await`, while the injection context is still there;
  // callers must therefore also reach this function before awaiting anything.
  const files = inject(PublishedFiles);
  const pages = await files.getDynamicJson<ModuleManagerListJson>(enterprise.enterprise_id, 'module_manager', 'list');
  // The reply is an object whose values hold the pages; its keys are dropped and the values joined
  // into one list.
  return Object.values(pages).flat();
}

/**
 * Without a table no request is made and both lists are empty.
 */
const columnsOf = async (table: unknown) =>
  table ? inject(RecordLookups).getTableColumns(String(table)) : { columns: [], refColumns: [] };

/** Application, page, table and column: each level offers what belongs to the one above, and empties those below. */
export function pageCascade<T = Values>(group: PageCascade<NoInfer<T>>): KindLayout<T> {
  const { application, page, table = '', refColumn = '', column = '' } = group as PageCascade<Values>;
  const ordered = (options: Option[]) => (group.keepsOrder ? options : byName(options));
  // `offers` counts only while a record is made. In the other modes the full list stays, so a page
  // chosen earlier is still found among the options.
  const offered = async (context: FormContext) =>
    (await publishedPages(context)).filter(
      ({ module }) => context.mode !== 'create' || !group.offers || group.offers(module.page_name),
    );
  const idAt = ({ values }: FormContext, name: string) => storedId(valueAt(values, name));

  const levels: [string, Partial<KindField>][] = [
    [
      application,
      {
        label: 'COMMON_FIELDS.APPLICATION_NAME',
        options: async (context) => {
          // Taken before the `await` below, after which `inject` would throw.
          const names = inject(LookupNames);
          const all = (await offered(context)).map(({ application: lookup }) => ({
            ...lookup,
            ID: lookup.lookup_id,
            NAME: names.lookupLanguageTranslations(lookup.lookup_id) || lookup.lookup_name,
          }));
          // An application comes back once for each of its pages, so the map keeps one option per
          // ID: pages of applications 4, 4 and 9 give two options, in the order of first
          // appearance.
          return ordered([...new Map(all.map((option) => [option.ID, option])).values()]);
        },
      },
    ],
    [
      page,
      {
        label: 'COMMON_FIELDS.PAGE',
        options: async (context) =>
          ordered(
            (await offered(context))
              .filter((one) => one.application.lookup_id === idAt(context, application))
              .map(({ module, page_display_name }) => ({ ID: module.page_id, NAME: page_display_name, module })),
          ),
        // The option carries its whole `module`, which is what the record keeps, together with the
        // display name.
        store: (option) => ({ ...(valueAt(option, 'module') as ApplicationPage), page_display_name: option.NAME }),
        view: {
          text: ({ values }) => inject(PublishedPages).shown(valueAt(values, page) as ApplicationPage | undefined),
        },
      },
    ],
    [
      table,
      {
        label: 'NEW_VARIABLES.TABLE_NAME',
        options: async (context) => {
          const chosen = (await publishedPages(context)).find(({ module }) => module.page_id === idAt(context, page));
          // No chosen page, or one that is no longer published, gives an empty list; tables
          // without a name are skipped.
          return (chosen?.module.underlying_tables ?? []).flatMap(({ name }) => (name ? named(name) : []));
        },
        store: ({ NAME }) => ({ name: NAME }),
      },
    ],
    [
      refColumn,
      {
        label: 'COMMON_FIELDS.REFERENCE_COLUMN',
        options: async (context) =>
          (await columnsOf(idAt(context, table))).refColumns.map((one) => ({ ...named(one.name), table: one.table })),
        // `ref_table` is stored along with the name because the column level reads it from the
        // form's values.
        store: (option) => ({ name: option.NAME, ref_table: valueAt(option, 'table') }),
      },
    ],
    [
      column,
      {
        label: 'GENERAL_SETTINGS.FIELD',
        options: async (context) => {
          // With `refColumn` set to `ref`, this reads `ref.ref_table`. While that is empty, the
          // columns of the chosen table are offered instead.
          const referred = refColumn && valueAt(context.values, `${refColumn}.ref_table`);
          return (await columnsOf(referred || idAt(context, table))).columns.map(named);
        },
      },
    ],
  ];
  // Dropping unnamed levels first keeps the links free of gaps. With application, page, table and
  // column in use, table is level 2: it depends on application and page, and clears column.
  const used = levels.filter(([name]) => name);
  const names = used.map(([name]) => name);
  const entries = used.map(([name, entry], level): [string, Partial<KindField>] => [
    name,
    { control: 'search', dependsOn: names.slice(0, level), clears: names.slice(level + 1), ...entry },
  ]);
  return groupOf<T>(Object.fromEntries(entries), group);
}
