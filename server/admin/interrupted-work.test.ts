import { setTimeout as pause } from 'node:timers/promises';
import { afterAll, expect, test } from 'vitest';
import { dataArchive } from '../../domain/admin/config/data-archive.ts';
import { chatMessage } from '../../domain/messaging/chat/chat-message.ts';
import { dataVersion } from '../../domain/admin/publishing/data-version.ts';
import { pageIdOf } from '../engine/pages/page-id.ts';
import { startServer } from '../engine/start-server.ts';
import { newSettings } from '../engine/testing/first-data.ts';
import { type Answer, Visitor } from '../engine/testing/visitor.ts';

const running = await startServer(await newSettings({ DEMO_PASSWORD: 'secret' }));
afterAll(() => running.close());

const run = (job: string) =>
  running.server.areas
    .all('job')
    .find(({ name }) => name === job)!
    .run(running.server);

test('an archive that a stop has interrupted is finished later, however many records it holds', async () => {
  const { server } = running;
  const enterprise = (await server.enterpriseNames()).get(4)!;
  const [archive, ids] = await server.write(server.itself, async ({ records }) => {
    const added = await records.nextIds(700);
    await records.insertAll(
      chatMessage,
      added.map((_id) => ({ _id, enterprise, message_room: 'Crew', message_text: 'Ahoy' })),
    );
    const page = { lookup_id: 1, lookup_name: 'conversation_messages' };
    const application = { lookup_id: 2, lookup_name: 'MESSAGING' };
    const interrupted = { archived_through: added[650]!, marked_through: added[99]! };
    return [await records.insert(dataArchive, { enterprise, application, page, ...interrupted }), added] as const;
  });
  await run('interrupted archives');
  await server.read(server.itself, async ({ records }) => {
    const own = { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id };
    const marked = await records.ids(chatMessage, { all: [own, { path: 'is_archive', is: true }] });
    expect(marked).toEqual(ids.slice(100, 650));
    expect(await records.get(dataArchive, archive._id)).not.toHaveProperty('marked_through');
  });
});

test('files of a version that was never stored are removed, and those of others stay', async () => {
  const { server } = running;
  const place = 'enterprises/4/dataversions';
  const enterprise = (await server.enterpriseNames()).get(4)!;
  const page = { page_id: 1, page_name: 'CUSTOM_SCREEN_STATIC_CONTENT' };
  const stored = await server.write(server.itself, ({ records }) =>
    records.insert(dataVersion, { enterprise, page, version: 1, is_current: true }),
  );
  for (const id of [7, stored._id]) await server.privateFiles.write(`${place}/${id}/en.json`, '[]');
  await run('files of interrupted versions');
  const left = await Promise.all([7, stored._id].map((id) => server.privateFiles.read(`${place}/${id}/en.json`)));
  expect(left.map(String)).toEqual(['undefined', '[]']);
});

test('a version that is published during a rollback holds the new files only', async () => {
  const { privateFiles, publicFiles } = running.server;
  const admin = await new Visitor(`${running.address}/`).signIn('ridge.admin', 'secret');
  const content_page_type = { lookup_id: 1, lookup_name: 'HELP' };
  const name = (content_page_display_name: string) => ({ content_page_display_name, content_page_type });
  const publish = () =>
    admin.post('dataversions?action=publish', {
      syncId: pageIdOf('CUSTOM_SCREEN_STATIC_CONTENT'),
      selectedEnterpriseId: 1,
      isMasterPublish: false,
    });
  const screen = await admin.post('customscreenstaticcontent', name('Summer'));
  const first = await publish();
  await admin.put(`customscreenstaticcontent/${screen._id}`, name('Winter'));

  const read = publicFiles.read.bind(publicFiles);
  let rollback: Promise<Answer> | undefined;
  publicFiles.read = async (path) => {
    const file = await read(path);
    if (!rollback) {
      rollback = admin.ask('PATCH', `dataversions/${first._id}?action=rollback`, {});
      await Promise.race([rollback, pause(2000)]);
    }
    return file;
  };
  const second = await publish().finally(() => (publicFiles.read = read));
  expect((await rollback)?.status).toBe(200);
  const folder = `enterprises/1/dataversions/${second._id}`;
  const files = await Promise.all(
    ['en', 'hd', 'sp', 'te'].map((language) =>
      privateFiles.read(`${folder}/custom_screen_static_content/${language}.json`),
    ),
  );
  for (const file of files) expect(String(file)).toContain('Winter');
});
