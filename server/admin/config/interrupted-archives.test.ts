import { afterAll, expect, test } from 'vitest';
import { dataArchive } from '../../../domain/admin/config/data-archive.ts';
import { chatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';

const running = await startServer(await newSettings());
afterAll(() => running.close());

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
  await server.areas
    .all('job')
    .find(({ name }) => name === 'interrupted archives')!
    .run(server);
  await server.read(server.itself, async ({ records }) => {
    const own = { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id };
    const marked = await records.ids(chatMessage, { all: [own, { path: 'is_archive', is: true }] });
    expect(marked).toEqual(ids.slice(100, 650));
    expect(await records.get(dataArchive, archive._id)).not.toHaveProperty('marked_through');
  });
});
