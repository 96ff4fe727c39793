import { expect, it } from 'vitest';
import type { DataArchiveRecord } from '../../../domain/admin/config/data-archive.ts';
import type { MessagePage } from '../../../domain/messaging/chat/chat-message.ts';
import type { Conversation } from '../../../domain/messaging/chat/conversation.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import type { FeedPage } from '../../../domain/social/posts/feed-rows.ts';
import type { Post } from '../../../domain/social/posts/post.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, member, other] = await Promise.all([
  server.signIn('ridge.admin'),
  server.signIn('ridge.member'),
  server.signIn('harbour.admin'),
]);

async function code(type: string, lookup_name: string): Promise<LookupRef> {
  const codes = await admin.get<(LookupRef & { ID: number })[]>(
    `lookupcodes?type=drop&lookupType.lookup_type_name=${type}`,
  );
  return { lookup_id: codes.find((one) => one.lookup_name === lookup_name)!.ID, lookup_name };
}
const archive = async (application: string, page: string, who = admin) =>
  who.ask('POST', 'dataarchives', {
    application: await code('APPLICATION_NAMES', application),
    page: await code('ARCHIVE_PAGES', page),
  });
const unarchive = (record: unknown, who = admin) =>
  who.ask('PATCH', `dataarchives/${(record as DataArchiveRecord)._id}?action=unarchive`, {});
const feed = async (who = member, query = '') => (await who.list<Post>(`posts?type=feed&limit=100${query}`)).rows;
const ids = (rows: readonly { _id?: number }[]) => rows.map(({ _id }) => _id);

it('takes posts out of the feeds of one enterprise, and brings them back whole', async () => {
  const [before, elsewhere] = [await feed(), await feed(other)];
  const { body } = await archive('COLLABORATION', 'posts');
  expect(body).toMatchObject({ page: { lookup_name: 'posts' }, last_archived_by: { f_name: expect.any(String) } });
  expect([await feed(), await feed(other)]).toEqual([[], elsewhere]);
  const end = async (who: typeof member) => (await who.get<FeedPage>('posts?type=feed&limit=100')).isArchived;
  expect([await end(member), await end(other)]).toEqual([true, false]);

  // An author still reaches their own, and can bring one back.
  const me = before.find(({ created_by }) => created_by?.f_name === 'Maya')!.created_by!._id;
  const [own] = await feed(member, `&created_by._id=${me}`);
  expect(own).toMatchObject({ is_archive: true });
  await member.ask('PATCH', `posts/${own!._id}?action=unarchive`, {});
  expect(ids(await feed())).toEqual([own!._id]);

  expect((await unarchive(body)).status).toBe(200);
  const after = await feed();
  expect(ids(after)).toEqual(ids(before));
  const whole = before.find((post) => post.post_file_path && post._id !== own!._id)!;
  expect(after.find(({ _id }) => _id === whole._id)).toEqual({ ...whole, is_archive: false });
  expect((await unarchive(body)).status).toBe(409);
  expect((await archive('COLLABORATION', 'posts')).body).toMatchObject({ _id: (body as DataArchiveRecord)._id });
  const { application, page } = body as DataArchiveRecord;
  const disguised = { application, page: { ...page, lookup_name: 'other' } };
  expect((await admin.ask('POST', 'dataarchives', disguised)).status).toBe(409);
});

it('takes chat messages and their conversations out of the lists, except for later ones', async () => {
  const rooms = async () => (await member.list<Conversation>('conversations?type=mine')).rows;
  const before = await rooms();
  const { message_room } = before.find(({ flag }) => flag !== 3)!;
  const messages = async () =>
    (await member.get<MessagePage>(`conversationmessages?type=room&message_room=${message_room}`)).rows;
  const history = await messages();

  const { body } = await archive('MESSAGING', 'conversation_messages');
  expect([await rooms(), await messages()]).toEqual([[], []]);
  expect(await member.get('conversations?type=mine')).toMatchObject({ isArchived: true });
  await member.ask('POST', 'conversationmessages', { message_room, message_text: 'Still there?' });
  expect([(await rooms()).length, (await messages()).map(({ plain_text }) => plain_text)]).toEqual([
    1,
    ['Still there?'],
  ]);

  await unarchive(body);
  expect((await messages()).slice(0, -1)).toMatchObject(history);
  expect(await rooms()).toHaveLength(before.length);
});

it('refuses a page of another application, and anybody without the right', async () => {
  expect((await archive('EVENTS', 'posts')).status).toBe(400);
  expect((await archive('COLLABORATION', 'posts', member)).status).toBe(403);
  const { body } = await archive('COLLABORATION', 'posts');
  for (const who of [member, other]) expect([403, 404]).toContain((await unarchive(body, who)).status);
});
