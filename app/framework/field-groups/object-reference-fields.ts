import { inject } from '@angular/core';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { ObjectReference } from '../../../domain/notifications/object-reference.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { queryText } from '../../core/rest/query-text.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import type { FormContext } from '../forms/form-context.ts';
import type { KindField } from '../forms/form-declaration.ts';
import type { Options } from '../forms/form-field.ts';
import { type FieldGroup, groupOf } from './field-group.ts';
import { PublishedPages } from '../header/published-pages.ts';
import { publishedPages } from './page-cascade.ts';

type About = { readonly object: ObjectReference };

const TYPE = 'object.object_type';
const PAGE = 50;

export const objectTypeText = async ({ object: { object_type } }: About): Promise<string> =>
  (await inject(PublishedPages).nameOf(object_type.page_name)) ?? object_type.page_display_name ?? '';

export async function objectTypes(context: FormContext): Promise<Options> {
  const rights = inject(RightsService);
  return (await publishedPages(context))
    .flatMap(({ module: { page_id, page_name, underlying_tables }, page_display_name }) => {
      const table = underlying_tables?.[0]?.name;
      const isOffered = table && rights.can(page_name as PageKind, 'VIEW');
      return isOffered ? { ID: page_id, NAME: page_display_name, page_name, table } : [];
    })
    .sort((a, b) => a.NAME.localeCompare(b.NAME));
}

/** The first records of a page's table that match and that the person may open, as options. */
export async function recordsOfTable(
  table: string | undefined,
  search: string,
  enterpriseId: number,
): Promise<Options> {
  if (!table) return [];
  const query = queryText([
    ['type', 'drop'],
    ['enterprise.enterprise_id', enterpriseId],
    ['search', search],
    ['limit', PAGE],
    ['openable', true],
  ]);
  const found = await inject(AuthService).read<Options>(`api/v1/${encodeURIComponent(table)}?${query}`, {
    fresh: true,
  });
  return found.map(({ ID, NAME }) => ({ ID, NAME, foundBy: search }));
}

const objectNames = (search: string, { chosen, enterprise }: FormContext) =>
  recordsOfTable(chosen<{ table?: string }>(TYPE)?.table, search, enterprise.enterprise_id);

async function storedTypeName({ values, enterprise }: FormContext): Promise<string> {
  const { page_id, page_display_name = '' } = valueAt(values, TYPE) as ObjectReference['object_type'];
  const pages = await inject(PublishedFiles).getDynamicJson<Record<string, { page_display_name?: string }>>(
    enterprise.enterprise_id,
    'module_manager',
    'view',
  );
  return pages[page_id]?.page_display_name ?? page_display_name;
}

const entries: Readonly<Record<string, KindField>> = {
  [TYPE]: {
    label: 'COMMON_FIELDS.OBJECT_TYPE',
    in: ['create'],
    control: 'search',
    required: true,
    options: objectTypes,
    store: (option) => ({
      page_id: option.ID,
      page_name: valueAt(option, 'page_name'),
      page_display_name: option.NAME,
    }),
    clears: ['object.object_id'],
  },
  'object.object_id': {
    label: 'COMMON_FIELDS.OBJECT_NAME',
    in: ['create'],
    control: 'search',
    required: true,
    options: (context) => objectNames('', context),
    find: objectNames,
    dependsOn: [TYPE],
  },
  $objectType: {
    label: 'COMMON_FIELDS.OBJECT_TYPE',
    in: ['edit', 'view'],
    control: 'shown',
    derive: storedTypeName,
    dependsOn: [],
  },
  'object.object_name': { label: 'COMMON_FIELDS.OBJECT_NAME', in: ['edit', 'view'], control: 'shown' },
};

/** The page and the record that something is about: chosen when it is made, and shown afterwards. */
export const objectReferenceFields = <T extends About>(group: FieldGroup<NoInfer<T>> = {}) =>
  groupOf<T>(entries, group);
