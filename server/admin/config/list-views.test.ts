import { expect, it } from 'vitest';
import type { ListViewField } from '../../../domain/admin/config/list-view.ts';
import type { PhoneRow } from '../../../domain/records/phone-list-lines.ts';
import type { NamedPerson, StoredRecord } from '../../../domain/records/references.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const member = await server.signIn('ridge.member');

type Row = PhoneRow & StoredRecord & { organizer: NamedPerson; is_mandatory?: boolean; start_datetime: string };

const cell = (page_name: string, table: string, source: object, more: object = {}) => ({
  module_view: { page: { page_name }, table: { name: table }, ...source },
  row_number: '2',
  seq_number: '1',
  ...more,
});
const firstRow = async (query: string, reader = member) =>
  (await reader.list<Row>(`${query}&limit=1&mobileview=true`)).rows[0]!;

it('composes labels, references and flags, for one table of one page', async () => {
  const [label] = (await admin.list<StoredRecord>('languagetranslations?search=JOIN_NOW')).rows;
  for (const body of [
    cell('GROUP', 'groups', { field: 'organizer' }, { label_lang_translation_id: label!._id }),
    cell('GROUP', 'groups', { ref_field: { name: 'organizer' }, field: 'l_name' }, { row_number: '10', prefix: '#' }),
    cell('GROUP', 'groups', { field: 'is_mandatory' }, { row_number: '3' }),
    cell('GROUP', 'groupmembers', { field: 'createdAt' }),
  ])
    await admin.post('listviews', body);

  const { organizer, is_mandatory, ...row } = await firstRow('groups?language=sp&sort=_id$1');
  expect(row).toMatchObject({
    mobile_lines_above: 1,
    mobile_display_data: [
      `Únete ahora: ${organizer.f_name} ${organizer.l_name}`,
      is_mandatory ? 'Sí' : 'No',
      `#${organizer.l_name}`,
    ],
  });
  expect(await firstRow('groups?listed_page=PEOPLE')).not.toHaveProperty('mobile_display_data');
});

it("writes a moment in the reader's time zone", async () => {
  const [zone] = (
    await admin.list<StoredRecord & { lookup_name: string }>(
      `lookupcodes?lookupType.lookup_type_name=TIME_ZONES&advSearchString=${encodeURIComponent('{"description":"+05:30"}')}`,
    )
  ).rows;
  const made = await admin.post<StoredRecord>('listviews', cell('EVENTS', 'events', { field: 'start_datetime' }));
  await admin.put(`userprofiles/${made.created_by!._id}`, {
    preferences: { default_timezone: { lookup_id: zone!._id, lookup_name: zone!.lookup_name } },
  });
  const formats = await admin.list<StoredRecord & { lookup_name: string }>(
    'lookupcodes?lookupType.lookup_type_name=CONFIG_FIELD_DATE_TYPES',
  );
  const date_type = { lookup_id: formats.rows.find((code) => code.lookup_name === 'HH:mm')!._id, lookup_name: 'HH:mm' };
  await admin.put(`listviews/${made._id}`, { date_type });
  const { start_datetime, mobile_display_data } = await firstRow('events?type=list', admin);
  expect(mobile_display_data).toEqual([
    new Date(Date.parse(start_datetime) + 330 * 60_000).toISOString().slice(11, 16),
  ]);
});

it("takes only a page's own tables and plain fields, and a change keeps the page", async () => {
  for (const body of [
    cell('NOWHERE', 'groups', { field: 'group_name' }),
    cell('GROUP', 'users', { field: 'password' }),
    cell('GROUP', 'groups', { field: "a'b" }),
    cell('GROUP', 'groups', { field: 7 }),
  ])
    expect((await admin.ask('POST', 'listviews', body)).status).toBe(400);
  const made = await admin.post<ListViewField>('listviews', cell('CLIENT', 'clients', { field: 'client_name' }));
  expect((await admin.ask('PUT', `listviews/${made._id}`, { module_view: { page: {} } })).status).toBe(400);
  await admin.put(`listviews/${made._id}`, cell('GROUP', 'groups', { field: 'status' }, { date_type: '' }));
  expect((await admin.get<ListViewField>(`listviews/${made._id}`)).module_view).toEqual({
    ...made.module_view,
    field: 'status',
  });
  expect((await member.ask('GET', 'tablecolumnsapi?tablename=groups')).status).toBe(403);
});
