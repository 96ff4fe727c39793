import { afterAll, expect, test } from 'vitest';
import { moduleSettings } from '../../../domain/admin/config/module-settings.ts';
import type { SyncedFiles } from '../../../domain/admin/config/synced-files.ts';
import type { StaticContent } from '../../../domain/admin/tenants/custom-screen-content.ts';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';
import { Visitor } from '../../engine/testing/visitor.ts';

const running = await startServer(await newSettings());
afterAll(() => running.close());
const visitor = new Visitor(running.address);
const member = await visitor.signIn('ridge.member', 'secret', 1);

const sync = async (is_enabled: boolean, is_publishable: boolean, name = 'LOOKUP_CODES') => {
  const { server } = running;
  await server.write(server.itself, async ({ records }) => {
    const page = await records.first(moduleSettings, { path: 'module.page_name', is: name });
    await records.update(moduleSettings, page!._id, {
      // A table with pictures, which the page itself does not have.
      module: { ...page!.module, underlying_tables: [{ name: 'lookupcodes' }, { name: 'enterprises' }] },
      sync_settings: Object.entries({ is_enabled, is_publishable }).map(([field, on]) => ({ field, is_enabled: on })),
    });
  });
};
const ask = (enterpriseId: number, who = member, name = 'LOOKUP_CODES') =>
  who.ask('GET', `syncedfiles?page=${name}&enterprise.enterprise_id=${enterpriseId}`);

test('a device is told what to copy of the pages that take part in offline sync', async () => {
  const files = ['list', 'view'].flatMap((level) =>
    ['en', 'hd', 'sp', 'te'].map((code) => `assets/enterprises/1/lookup_codes/${level}/${code}.json`),
  );
  await sync(false, true);
  expect((await ask(1)).status).toBe(404);
  await sync(true, false);
  expect((await ask(1)).body).toEqual({ files, media: {} });
  expect((await ask(4)).status).toBe(403);
  expect((await ask(1, visitor)).status).toBe(401);
});

test("a page's folder may have another name than the page", async () => {
  await sync(true, false, 'FACILITY_SPOTLIGHT');
  const { files } = (await ask(1, member, 'FACILITY_SPOTLIGHT')).body as SyncedFiles;
  expect(files).toContain('assets/enterprises/1/facility_spotlight_screens/en.json');
});

test('pictures are named with the records that the person may see', async () => {
  await sync(true, true);
  const { server } = running;
  const ridge = await server.read(server.itself, ({ records }) => records.get(enterprise, 1));
  const { media } = (await ask(1)).body as SyncedFiles;
  expect(media['assets/enterprises/1/media/enterprises']).toEqual([
    ridge!.enterprise_icon,
    ridge!.enterprise_background_image,
  ]);
  expect(Object.keys(media)).not.toContain('assets/enterprises/4/media/enterprises');
});

test('pictures that are published are named to people who may not read their records', async () => {
  expect((await member.ask('GET', 'customscreenstaticcontent')).status).toBe(403);
  const pages = await visitor.get<StaticContent[]>(
    '/assets/enterprises/1/custom_screen_static_content/staticcontent.json',
  );
  const { media } = (await ask(1, member, 'CUSTOM_SCREEN_STATIC_CONTENT')).body as SyncedFiles;
  const named = Object.entries(media).flatMap(([folder, names]) => names.map((name) => `${folder}/${name}`));
  const icons = pages.flatMap(({ SVGImage }) => SVGImage ?? []);
  expect(icons).toHaveLength(1);
  expect(named).toEqual(expect.arrayContaining(icons));
});
