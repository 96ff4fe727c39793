import { expect, test } from 'vitest';
import type { SyncSetting } from '../../../domain/admin/config/sync-setting.ts';
import type { DataVersion } from '../../../domain/admin/publishing/data-version.ts';
import type { CustomScreenContent } from '../../../domain/admin/tenants/custom-screen-content.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const { visitor } = server;
const admin = await server.signIn('ridge.admin');

const SCREENS = 'customscreenstaticcontent';
const content_page_type = { lookup_id: 1, lookup_name: 'HELP' };
const syncId = pageIdOf('CUSTOM_SCREEN_STATIC_CONTENT');
const picture = (name: string) => `<svg xmlns="http://www.w3.org/2000/svg"><title>${name}</title></svg>`;

interface ModuleEntry {
  _id: number;
  last_published_date?: string;
  page_configurations: { sync_config: { last_published_version?: string; last_upadted_date?: string } };
}

const publish = (isMasterPublish = false) =>
  admin.post<DataVersion>(`dataversions?action=${isMasterPublish ? 'master' : ''}publish`, {
    syncId,
    selectedEnterpriseId: 1,
    isMasterPublish,
  });
const rollBack = (id: number, action = 'rollback') => admin.ask('PATCH', `dataversions/${id}?action=${action}`, {});
const published = async ({ _id, enterprise }: CustomScreenContent) =>
  (
    await visitor.get<CustomScreenContent[]>(
      `/assets/enterprises/${enterprise.enterprise_id}/custom_screen_static_content/en.json`,
    )
  ).find((screen) => screen._id === _id)!;
const moduleEntry = async () =>
  Object.values(await visitor.get<Record<string, ModuleEntry[]>>('/assets/enterprises/1/module_manager/list/en.json'))
    .flat()
    .find(({ _id }) => _id === syncId)!;

test('a rollback brings old texts and pictures back and tells devices; the next publish brings the new ones', async () => {
  const form = (name: string) =>
    admin.form(
      ['Data', { content_page_display_name: name, content_page_type }],
      ['customScreenImage', 'a.svg', picture(name)],
    );
  const screen = await admin.post<CustomScreenContent>(SCREENS, form('Summer'));
  const first = await publish();
  await admin.put(`${SCREENS}/${screen._id}`, form('Winter'));
  await publish();
  const before = await moduleEntry();
  expect(before.page_configurations.sync_config.last_published_version).toBe('2');

  expect((await rollBack(first._id)).status).toBe(200);
  const old = await published(screen);
  expect(old.content_page_display_name).toBe('Summer');
  expect(await visitor.get(`/${old.image_path}/${old.image_name}`)).toBe(picture('Summer'));
  const after = await moduleEntry();
  expect(after.page_configurations.sync_config).toMatchObject({
    last_published_version: '1',
    last_upadted_date: expect.any(String),
  });
  expect(after.last_published_date! < before.last_published_date!).toBe(true);

  expect(await publish()).toMatchObject({ version: 3 });
  expect((await published(screen)).content_page_display_name).toBe('Winter');
});

test('only a master publish and its rollback reach the enterprises below', async () => {
  const body = { content_page_display_name: 'Boat house', content_page_type, enterprise: { enterprise_id: 2 } };
  const screen = await admin.post<CustomScreenContent>(SCREENS, body);
  const [master, plain] = [await publish(true), await publish()];
  await admin.put(`${SCREENS}/${screen._id}`, { content_page_display_name: 'Jetty' });

  expect((await rollBack(plain._id, 'masterrollback')).status).toBe(400);
  await rollBack(master._id);
  expect((await published(screen)).content_page_display_name).toBe('Jetty');
  await rollBack(master._id, 'masterrollback');
  expect((await published(screen)).content_page_display_name).toBe('Boat house');
});

test.for([
  ['another enterprise', { selectedEnterpriseId: 3 }, 403],
  ['a path for an enterprise', { selectedEnterpriseId: '../3' }, 400],
  ['a page that is not publishable', { syncId: pageIdOf('ENTERPRISES') }, 409],
  ['a master publish by the plain right', { isMasterPublish: true }, 400],
] as const)('publishing refuses %s', async ([, change, status]) => {
  const body = { syncId, selectedEnterpriseId: 1, isMasterPublish: false, ...change };
  expect((await admin.ask('POST', 'dataversions?action=publish', body)).status).toBe(status);
});

test('a sync setting is for one real page of its application, and stays with it', async () => {
  const { application } = (await admin.list<SyncSetting>('syncsettings?type=list')).rows[0]!;
  const add = (page_id: number) =>
    admin.ask('POST', 'syncsettings', { application, page: { page_id, page_name: 'X' } });
  const made = (await add(pageIdOf('ENTERPRISES'))).body as SyncSetting;
  expect(made).toMatchObject({ page: { page_name: 'ENTERPRISES' }, is_syncable: true, sync_frequency: 600 });
  for (const [pageId, status] of [
    [pageIdOf('ENTERPRISES'), 409],
    [pageIdOf('POSTS'), 400],
    [7, 400],
  ] as const)
    expect((await add(pageId)).status).toBe(status);
  // The date that the list shows isn't stored, and can be asked for all the same.
  const today = new Date().toISOString().slice(0, 10);
  const syncedOn = async (start_date: string) => {
    const asked = encodeURIComponent(JSON.stringify({ last_synced_date: { start_date } }));
    return (await admin.list<SyncSetting>(`syncsettings?type=list&advSearchString=${asked}`)).rows.map(
      ({ _id }) => _id,
    );
  };
  expect(await syncedOn(today)).toContain(made._id);
  expect(await syncedOn('2100-01-01')).toEqual([]);
  const changed = await admin.put(`syncsettings/${made._id}`, { page: { page_id: syncId }, sync_frequency: 60 });
  expect(changed).toMatchObject({ page: made.page, sync_frequency: 60 });
});
