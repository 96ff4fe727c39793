import type { AttributePage } from '../../../domain/admin/config/attribute-definition.ts';
import type { StoredAttribute } from '../../../domain/admin/tenants/enterprise.ts';
import type { KindPart } from '../forms/form-declaration.ts';
import { withValue } from '../forms/form-store.ts';

const hasValue = ({ attribute_values: [value] }: StoredAttribute) =>
  value !== undefined && value !== '' && value !== null;

/** The attributes that an enterprise has defined for a page's records. */
export const storedAttributes = <T>(page: AttributePage): KindPart<T> => ({
  title: 'COMMON_PAGE_TITLES.ATTRIBUTES',
  part: () => import('./record-attributes.component.ts').then((file) => file.RecordAttributesComponent),
  inputs: { page },
});

/**
 * The same for a record that takes its attributes apart: an edit sends those that the record has already,
 * even emptied ones, under `changed`, and new ones that aren't blank under `added`.
 */
export const attributesPart = <T>(page: AttributePage, changed: string, added: string): KindPart<T> => ({
  ...storedAttributes<T>(page),
  sendAs(values: readonly StoredAttribute[], { mode }) {
    if (mode !== 'edit') return undefined;
    const saved = values.filter(({ _id }) => _id !== undefined);
    const fresh = values.filter((value) => value._id === undefined && hasValue(value));
    return withValue(withValue({}, changed, saved), added, fresh);
  },
});
