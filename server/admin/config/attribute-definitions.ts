import {
  attributeDefinition,
  type AttributeDefinition,
  isRangeType,
  needsLookupType,
} from '../../../domain/admin/config/attribute-definition.ts';
import { isOfferedOn, lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { lookupType } from '../../../domain/admin/config/lookup-type.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { page } from '../../engine/pages/page.ts';
import { collection } from '../../engine/records/collection.ts';
import { sharedWithDisabled } from '../../engine/records/shared-records.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import type { BeforeWrite, Present } from '../../engine/records/hooks.ts';
import { seed } from '../../engine/seeds/seed.ts';
import type { Work } from '../../engine/work.ts';
import { storedPage } from './stored-page.ts';

/** The name says which type is meant: some stored definitions have no id beside it. */
async function typesNamed(work: Work, names: readonly string[]): Promise<Map<string, number>> {
  const types = names.length
    ? await work.records.find(lookupType, { all: [{ path: 'lookup_type_name', is: [...new Set(names)] }] })
    : [];
  return new Map(types.map(({ lookup_type_name, _id }) => [lookup_type_name, _id]));
}

/** The choices of list attributes, as the enterprise of each definition has named them. */
async function addChoices({ records: definitions, work }: Present<AttributeDefinition>): Promise<void> {
  const types = await typesNamed(
    work,
    definitions.flatMap(({ attribute_lookup }) => attribute_lookup?.lookup_type_name ?? []),
  );
  for (const definition of definitions) {
    const type = definition.attribute_lookup?.lookup_type_name;
    if (!type) continue;
    const codes = await sharedWithDisabled(work.records, lookupCode, definition.enterprise.enterprise_id, [
      { path: 'lookupType.lookup_type_name', is: type },
    ]);
    Object.assign(definition, {
      attribute_lookup: { lookup_type_id: types.get(type), lookup_type_name: type },
      attribute_lookupcodes: codes.map(({ _id, lookup_name, lookup_display_name, ...use }) => ({
        lookup_id: _id,
        lookup_name,
        lookup_display_name,
        is_enabled: isOfferedOn(work.now.toISOString().slice(0, 10), use),
      })),
    });
  }
}

const VALUE_FIELDS = [
  'attribute_type',
  'attribute_lookup',
  'default_value',
  'min_value',
  'max_value',
  'is_field_level_attribute',
  'table',
  'ref_field',
  'ref_field_value',
];

/** A definition keeps nothing of a type or a reference that it no longer has. */
async function checkDefinition({ draft, work, before }: BeforeWrite<AttributeDefinition>) {
  if (before && !VALUE_FIELDS.some((name) => name in draft)) return;
  const now = { ...before, ...draft };
  const table = now.is_field_level_attribute ? String(now.table?.name) : undefined;
  const { enterprise_id } = (before ?? draft).enterprise!;
  draft.page_name = (await storedPage(work, enterprise_id, now.page_name, table, 'page_name')).page;
  if (!needsLookupType(now.attribute_type)) Object.assign(draft, { attribute_lookup: '' });
  else if (draft.attribute_lookup) {
    const { lookup_type_name } = draft.attribute_lookup;
    const lookup_type_id = (await typesNamed(work, [lookup_type_name])).get(lookup_type_name);
    if (!lookup_type_id) throw notValid('attribute_lookup');
    draft.attribute_lookup = { lookup_type_id, lookup_type_name };
  }
  if (!isRangeType(now.attribute_type))
    Object.assign(draft, { min_value: null, max_value: null, prefix: '', suffix: '' });
  if (!table) Object.assign(draft, { table: null, ref_field: '', ref_field_value: null });
}

export default [
  page('ATTRIBUTE_DEFINITIONS', {
    names: { en: 'Attributes', hd: 'विशेषताएँ', sp: 'Atributos', te: 'లక్షణాలు' },
    application: 'CORE_FEATURES_MANAGER',
    route: 'admin/attributedefinitions/list',
    tables: ['attributedefinitions'],
    searchFields: false,
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'STATS'] },
    places: [{ menu: 'SETTINGS', icon: 'tags', order: 9 }],
  }),
  collection(attributeDefinition, {
    sort: 'sequence_order$1',
    // Every form and view that has attributes asks for their definitions.
    access: { pick: 'guests', remove: 'nobody' },
    beforeWrite: checkDefinition,
    pick: {
      by: ['page_name.page_name'],
      fields: [
        'attribute_name',
        'attribute_type',
        'attribute_lookupcodes',
        'is_mandatory',
        'default_value',
        'min_value',
        'max_value',
        'prefix',
        'suffix',
        'is_field_level_attribute',
        'ref_field',
        'ref_field_value',
        'sequence_order',
      ],
      sort: 'sequence_order$1',
    },
    present: addChoices,
  }),
  seed('attributes', 30, async ({ addAll, lookup, enterprise }) => {
    const page_name = { page_id: pageIdOf('ENTERPRISES'), page_name: 'ENTERPRISES', page_display_name: 'Enterprises' };
    const common = {
      enterprise: enterprise(0),
      page_name,
      attribute_group: lookup('ATTRIBUTE_GROUPS', 'GENERAL'),
      is_enabled: true,
      is_mandatory: false,
      is_field_level_attribute: false,
    };
    await addAll(attributeDefinition, [
      {
        ...common,
        attribute_name: 'FOUNDED_IN',
        attribute_display_name: 'Founded in',
        attribute_type: lookup('ATTRIBUTE_TYPES', 'TEXT_FIELD'),
        sequence_order: 1,
      },
      {
        ...common,
        attribute_name: 'LICENSING',
        attribute_display_name: 'Licensing',
        attribute_type: lookup('ATTRIBUTE_TYPES', 'LIST_FIELD'),
        attribute_lookup: { lookup_type_name: 'LICENSING_MODES' },
        sequence_order: 2,
      },
      {
        ...common,
        attribute_name: 'SUPPORT_HOURS',
        attribute_display_name: 'Support hours a week',
        attribute_type: lookup('ATTRIBUTE_TYPES', 'RANGE_FIELD'),
        min_value: 0,
        max_value: 40,
        prefix: 'None',
        suffix: 'Full time',
        sequence_order: 3,
      },
    ]);
  }),
];
