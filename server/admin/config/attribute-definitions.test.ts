import { expect, it } from 'vitest';
import type { AttributeDefinition } from '../../../domain/admin/config/attribute-definition.ts';
import type { LookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const { rows: types } = await admin.list<LookupCode>('lookupcodes?lookupType.lookup_type_name=ATTRIBUTE_TYPES');

const ofType = (lookup_name: string) => ({
  attribute_type: { lookup_id: types.find((type) => type.lookup_name === lookup_name)!._id, lookup_name },
});
const definition = (attribute_name: string, more: object) => ({
  page_name: { page_name: 'GROUP' },
  attribute_name,
  attribute_display_name: attribute_name,
  sequence_order: 1,
  is_mandatory: false,
  ...ofType('TEXT_FIELD'),
  ...more,
});
const RANGE = { ...ofType('RANGE_FIELD'), min_value: 1, max_value: 5, prefix: 'Low' };

it.each([
  ['an unknown page', { page_name: { page_name: 'NOWHERE' } }],
  ['a page whose records have no attributes', { page_name: { page_name: 'TEAMS' } }],
  ['a sequence of zero', { sequence_order: 0 }],
  ['a list without a lookup type', ofType('LIST_FIELD')],
  [
    'a list of an unknown lookup type',
    { ...ofType('LIST_FIELD'), attribute_lookup: { lookup_type_name: 'NO_SUCH_TYPE' } },
  ],
  ['a reversed range', { ...RANGE, min_value: 9 }],
  ['a default outside its range', { ...RANGE, default_value: '6' }],
  [
    'a field level without a value',
    { is_field_level_attribute: true, table: { name: 'groups' }, ref_field: 'privacy_type' },
  ],
])('refuses %s', async (_what, more) => {
  expect((await admin.ask('POST', 'attributedefinitions', definition('REFUSED', more))).status).toBe(400);
});

it('keeps its name and page, drops what its new type has no use for, and leaves the forms when disabled', async () => {
  const { _id } = await admin.post<AttributeDefinition>('attributedefinitions', definition('LEVEL', RANGE));
  const path = `attributedefinitions/${_id}`;
  const list = { ...ofType('LIST_FIELD'), attribute_lookup: { lookup_type_name: 'BOOLEAN' } };
  await admin.put(path, definition('RENAMED', { ...list, page_name: { page_name: 'EVENTS' } }));
  expect(await admin.get(path)).toMatchObject({
    attribute_name: 'LEVEL',
    page_name: { page_name: 'GROUP' },
    prefix: '',
    attribute_lookup: { lookup_type_id: expect.any(Number), lookup_type_name: 'BOOLEAN' },
    attribute_lookupcodes: [{}, {}],
  });

  const offered = async () =>
    (await admin.get<AttributeDefinition[]>('attributedefinitions?type=drop&page_name.page_name=GROUP')).map(
      (one) => one._id,
    );
  expect(await offered()).toContain(_id);
  await admin.put(path, { is_enabled: false });
  expect(await offered()).not.toContain(_id);
  expect((await admin.list('attributedefinitions?search=LEVEL')).stats).toMatchObject({ TOTAL_ATTRIBUTES_DISABLED: 1 });
});
