import { expect, it } from 'vitest';
import type { AdvancedSearchConfig, ModuleSettings } from '../../../domain/admin/config/module-settings.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { startTestServer } from '../testing/test-server.ts';
import { pageIdOf } from './page-id.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');

const SAMPLES: Readonly<Record<string, unknown>> = {
  TEXT_FIELD: 'a b',
  LIST_FIELD: 1,
  MULTI_SELECT_FIELD: [1, 2],
  CHECKBOX: true,
  DATE: { start_date: '2020-01-01T00:00:00.000Z' },
};
const searching = (table: string, filter: object) =>
  `${table}?type=list&limit=50&advSearchString=${encodeURIComponent(JSON.stringify(filter))}`;
const sampleOf = (fields: readonly AdvancedSearchConfig[]) =>
  Object.fromEntries(fields.map(({ field, field_type }) => [field, SAMPLES[field_type.lookup_name]]));

it.each([
  ['ridge.admin', 'ENTERPRISE_ADMIN'],
  ['ridge.member', 'ENTERPRISE_END_USER'],
])('%s can use the first search fields of every list', async (account, role) => {
  const person = await server.signIn(account);
  const { rows: pages } = await admin.list<ModuleSettings>('modulesettings?type=list');
  const rights = await person.get<Record<string, { enabled: boolean }>>(
    `/assets/enterprises/1/role_rights_by_page/user_roles/${role}/role_rights_by_page.json`,
  );
  const lists = pages.filter(
    (page) => page.advanced_search_configurations.length && rights[page.module.page_name]?.enabled,
  );
  expect(lists.length).toBeGreaterThan(10);
  const refused: string[] = [];
  for (const { advanced_search_configurations: fields } of lists) {
    const table = fields[0]!.table_name;
    if ((await person.ask('GET', `${table}?type=list&limit=1`)).status !== 200) continue;
    const pickLists = fields.flatMap(({ url = '' }) =>
      url.startsWith('api/v1/') ? url.replace('api/v1/', '').replace('${enterpriseId}', '1') : [],
    );
    for (const path of [searching(table, sampleOf(fields)), ...pickLists])
      if ((await person.ask('GET', path)).status !== 200) refused.push(path);
  }
  expect(refused).toEqual([]);
});

it('finds records by a lookup, by a reference, and by the words of a name', async () => {
  type Row = {
    _id: number;
    privacy_type: { lookup_id: number };
    organizer: { user_profile_id: number; f_name: string; l_name: string };
  };
  const { rows } = await admin.list<Row>(searching('groups', {}));
  const { privacy_type, organizer } = rows[0]!;
  const found = async (filter: object) => (await admin.get<ListReply<Row>>(searching('groups', filter))).rows;
  const ofOrganizer = rows.filter((row) => row.organizer.user_profile_id === organizer.user_profile_id);
  const ofType = rows.filter((row) => row.privacy_type.lookup_id === privacy_type.lookup_id);
  expect(Math.max(ofOrganizer.length, ofType.length)).toBeLessThan(rows.length);

  expect(await found({ privacy_type: [privacy_type.lookup_id] })).toEqual(ofType);
  expect(await found({ organizer: organizer.user_profile_id })).toEqual(ofOrganizer);
  expect(await found({ organizer: `${organizer.l_name} ${organizer.f_name}` })).toEqual(ofOrganizer);
});

it('gives a list the filters and views that fit its records, and a settings page none', async () => {
  const switchedOn = async (page: Parameters<typeof pageIdOf>[0]) => {
    const { filters, display_setttings } = await admin.get<ModuleSettings>(`modulesettings/${pageIdOf(page)}`);
    return [...filters, ...display_setttings].flatMap(({ field, is_enabled }) => (is_enabled ? field : [])).join(' ');
  };
  expect(await switchedOn('GROUP')).toBe('advanced_search MINE LAST_7 LAST_30 LIST_VIEW GRID_VIEW');
  expect(await switchedOn('LOOKUP_TYPES')).toBe('advanced_search ENABLED DISABLED LIST_VIEW');
  expect(await switchedOn('CACHE_SETTINGS')).toBe('LIST_VIEW');
});
