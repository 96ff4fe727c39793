import type { StoredAttribute } from '../../../domain/admin/tenants/enterprise.ts';
import type { PageKind } from '../../../domain/constants/pages.ts';
import type { KindPart } from '../forms/form-declaration.ts';
import { withValue } from '../forms/form-store.ts';

const hasValue = ({ attribute_values: [value] }: StoredAttribute) =>
  value !== undefined && value !== '' && value !== null;

/**
 * The attributes that an enterprise has defined for a page's records. An edit sends those that the record has already,
 * even emptied ones, under `changed`, and new ones that aren't blank under `added`.
 */
export const attributesPart = <T>(page: PageKind, changed: string, added: string): KindPart<T> => ({
  title: 'COMMON_PAGE_TITLES.ATTRIBUTES',
  part: () => import('./record-attributes.component.ts').then((file) => file.RecordAttributesComponent),
  inputs: { page },
  sendAs(values: readonly StoredAttribute[], { mode }) {
    if (mode !== 'edit') return undefined;
    const saved = values.filter(({ _id }) => _id !== undefined);
    const fresh = values.filter((value) => value._id === undefined && hasValue(value));
    return withValue(withValue({}, changed, saved), added, fresh);
  },
});
