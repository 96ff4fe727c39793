import { io } from 'socket.io-client';
import { afterAll, expect, test } from 'vitest';
import { eventually } from '../../engine/testing/eventually.ts';
import type { LoginReplyBody } from '../../../domain/admin/users/login.ts';
import { CHAT_EVENT, type ChatChange } from '../../../domain/messaging/chat/chat-changes.ts';
import type { ChatMessage, MessagePage } from '../../../domain/messaging/chat/chat-message.ts';
import { groupRoom, groupSummaryRoom, personalRoom } from '../../../domain/messaging/chat/chat-rooms.ts';
import type { Conversation, InboxReply, Participant } from '../../../domain/messaging/chat/conversation.ts';
import type { Group } from '../../../domain/social/groups/group.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import { Visitor, type Part } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
const MESSAGES = 'conversationmessages';
const PNG = Uint8Array.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 1, 2, 3]);

async function signIn(user_account: string) {
  const reply = await server.visitor.ask('POST', 'users?action=Login', {
    user_account,
    password: 'secret',
    loginEnterpriseId: user_account === 'demo.admin' ? 1 : undefined,
  });
  expect(reply.status, user_account).toBe(200);
  const token = reply.headers.get('token')!;
  const http = new Visitor(server.address, token);
  const socket = io(server.address, { query: { token }, transports: ['websocket'], reconnection: false });
  const heard: [string, ChatChange][] = [];
  socket.onAny(
    (event: string, payload?: { msg?: ChatChange }) => payload?.msg?.message_room && heard.push([event, payload.msg]),
  );
  await new Promise<void>((resolve, reject) => socket.on('connect', resolve).on('connect_error', reject));
  afterAll(() => void socket.close());
  const tryToSend = (message_room: string, message_text: string, more: object = {}, ...files: Part[]) =>
    http.ask('POST', MESSAGES, http.form(['messageData', { message_room, message_text, ...more }], ...files));
  return {
    id: (reply.body as LoginReplyBody).user.user_profile_id,
    http,
    socket,
    heard,
    tryToSend,
    async send(...sent: Parameters<typeof tryToSend>) {
      const { status, body } = await tryToSend(...sent);
      expect(status, JSON.stringify(body)).toBeLessThan(300);
      return body as ChatMessage;
    },
    room: (name: string, query = '') => http.get<MessagePage>(`${MESSAGES}?type=room&message_room=${name}${query}`),
    summary: async (name: string) =>
      (await http.list<Conversation>('conversations?type=mine')).rows.find((one) => one.message_room === name),
    read: ({ message_room, _id }: ChatMessage) =>
      http.post('conversations?action=read', { message_room, last_message_id: _id }),
  };
}

const [maya, player, owen, admin, root, emil, parent] = [
  await signIn('ridge.member'),
  await signIn('ridge.athlete'),
  await signIn('ridge.office'),
  await signIn('ridge.admin'),
  await signIn('super.admin'),
  await signIn('harbour.employee'),
  await signIn('demo.admin'),
];
const groups = (await admin.http.list<Group>('groups?type=list')).rows;
const groupId = (name: string) => groups.find(({ group_name }) => group_name === name)!._id;
const pair = personalRoom(maya.id, player.id);
const team = groupRoom(groupId('Basketball'));
const fileOf = (one: ChatMessage) => `/${one.message_file_path}/${one.message_file_name}`;

test('a message is announced, counted, delivered and read', async () => {
  const sent = await maya.send(pair, 'Hello <img src=x onerror=alert(1)>there', {
    message_number: 9,
    user2_id: owen.id,
  });
  expect(sent).toMatchObject({ message_text: 'Hello there', message_number: 1, user2_id: player.id });
  await eventually(() => expect(player.heard.map(([event]) => event)).toEqual([pair, String(player.id)]));
  expect(await player.summary(pair)).toMatchObject({
    flag: 2,
    last_message: 'Hello there',
    conversation_summary: { unread_count: 1 },
  });
  const status = async () => (await maya.http.get<{ message_status: string }>(`message/${sent._id}`)).message_status;
  expect(await status()).toBe('UNREAD');

  player.socket.emit(CHAT_EVENT, { msg: { status: 'DELIVERED', message_room: pair, last_message_id: sent._id } });
  await eventually(async () => expect(await status()).toBe('DELIVERED'));
  await player.read(sent);
  expect(await status()).toBe('READ');
  expect((await player.summary(pair))!.conversation_summary.unread_count).toBe(0);
  await eventually(() =>
    expect(maya.heard.at(-1)![1]).toMatchObject({ status: 'MESSAGE_READ', last_read_message_id: sent._id }),
  );
  expect(await maya.http.get(`${MESSAGES}/${sent._id}?type=readers&displayStatus=Read`)).toMatchObject({
    messageInfo: { totalCount: 2, rows: [{}, { user_profile_id: { _id: player.id }, read_at: expect.any(String) }] },
  });
  expect((await player.http.ask('GET', `message/${sent._id}`)).status).toBe(403);

  const { http } = maya;
  await http.put(`userprofiles/${maya.id}`, http.form(['userProfilesData', {}], ['userProfileImage', 'me', PNG]));
  expect((await player.room(pair)).rows.at(-1)!.created_by!.user_image_name).toMatch(/\.png$/);
});

test('nobody but the participants reads, hears, quotes, forwards or changes a message', async () => {
  const sent = await maya.send(pair, 'Private', {}, ['messageFile', 'a.png', PNG]);
  const [theirs] = (await player.room(pair, `&after=${sent._id - 1}`)).rows;
  expect((await server.visitor.ask('GET', fileOf(theirs!))).status).toBe(200);
  expect(JSON.stringify(player.heard)).not.toContain('message_file_path');
  for (const other of [owen, admin, root, emil]) {
    const own = personalRoom(other.id, maya.id);
    const forward = { forwardMessages: [sent], conversationArr: [{ message_room: own }] };
    const answers = await Promise.all([
      other.http.ask('GET', `${MESSAGES}/${sent._id}`),
      other.http.ask('GET', `message/${sent._id}`),
      other.http.ask('GET', `${MESSAGES}?type=room&message_room=${pair}`),
      other.http.ask('GET', `conversations/${sent.conversation.conversation_id}`),
      other.http.ask('PUT', `${MESSAGES}/${sent._id}`, { message_text: 'x' }),
      other.http.ask('PATCH', `${MESSAGES}/${sent._id}?action=delete`, {}),
      other.http.ask('POST', `${MESSAGES}?action=forward`, forward),
      other.tryToSend(pair, 'x'),
      other.tryToSend(own, 'x', { parent_message_id: sent._id, enterprise: sent.enterprise }),
    ]);
    for (const { status } of answers) expect([403, 404]).toContain(status);
    expect((await other.http.list(`${MESSAGES}?type=list&search=Private`)).rows).toEqual([]);
    expect(other.heard).toEqual([]);
  }
  expect((await player.http.ask('PUT', `${MESSAGES}/${sent._id}`, { message_text: 'x' })).status).toBe(403);
  expect((await emil.tryToSend(personalRoom(emil.id, maya.id), 'Hi')).status).toBe(404);
  expect((await owen.tryToSend(team, 'Not a member')).status).toBe(404);
});

test('messages written at once are numbered without gaps, a repeat is stored once, and pages go back to the start', async () => {
  const room = personalRoom(player.id, owen.id);
  await Promise.all(
    Array.from({ length: 50 }, (_, i) =>
      (i % 2 ? player : owen).send(room, `Line ${i % 44}`, { offline_msg_id: `id${i % 44}` }),
    ),
  );
  const newest = await player.room(room);
  const older = await player.room(room, `&before=${newest.rows[0]!._id}`);
  expect([newest.hasMore, older.hasMore]).toEqual([true, false]);
  const all = [...older.rows, ...newest.rows];
  expect(all.map((one) => one.message_number)).toEqual(Array.from({ length: 44 }, (_, i) => i + 1));
  expect(all.slice(1).map((one) => one.previousMessageId)).toEqual(all.slice(0, -1).map((one) => one._id));
  expect((await player.room(room, '&search=line 43')).rows).toHaveLength(1);
  expect((await player.room(room, `&sender=${player.id}`)).rows).toHaveLength(22);
});

test("what others write while one's own message waits for a connection stays unread", async () => {
  const room = personalRoom(maya.id, admin.id);
  const unread = async () => {
    const { rooms } = await maya.http.get<InboxReply>('conversations?type=unread');
    const counted = rooms.find(({ message_room }) => message_room === room)!.unread_count;
    expect((await maya.summary(room))!.conversation_summary.unread_count).toBe(counted);
    return counted;
  };
  const { _id: seen_message_id } = await admin.send(room, 'See you at training');
  await maya.read({ message_room: room, _id: seen_message_id } as ChatMessage);
  for (const text of ['Shall I bring', 'the balls?']) await maya.send(room, text, { seen_message_id });
  expect(await unread()).toBe(0);
  await admin.send(room, 'Training is cancelled');
  await maya.send(room, 'I have left', { seen_message_id });
  const last = await maya.send(room, 'and am nearly there', { seen_message_id });
  expect(await unread()).toBe(1);
  await maya.read(last);
  expect(await unread()).toBe(0);
  await admin.send(room, 'Oh no');
  await maya.http.post(`${MESSAGES}?action=forward`, { forwardMessages: [last], conversationArr: [last] });
  expect(await unread()).toBe(1);
  // An older app doesn't say what it has in sight.
  await maya.send(room, 'Never mind');
  expect(await unread()).toBe(0);
});

test('a drawing is shown as a picture, also once its text has changed', async () => {
  const drawing = '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>';
  const sent = await maya.send(pair, 'The pitch', {}, ['messageFile', 'pitch.svg', drawing]);
  const changed = await maya.http.put(`${MESSAGES}/${sent._id}`, { message_text: 'Our pitch', message_room: pair });
  for (const one of [sent, changed]) expect(one).toMatchObject({ message_type: { lookup_name: 'IMAGE' } });
});

test('a forwarded file outlasts its original, and a deletion leaves nothing in quotes or summaries', async () => {
  const original = await maya.send(pair, 'Notes', { file_title: 'notes.txt' }, [
    'messageFile',
    'notes.txt',
    'plain words',
  ]);
  expect(original.message_type.lookup_name).toBe('OTHER');
  await player.http.post(`${MESSAGES}?action=forward`, {
    forwardMessages: [original],
    conversationArr: [{ message_room: team }],
  });
  const answer = await player.send(pair, 'Thanks', { parent_message_id: original._id });
  await maya.http.ask('PATCH', `${MESSAGES}/${original._id}?action=delete`, {});
  expect(JSON.stringify(await player.room(pair))).not.toMatch(/notes/i);
  expect((await server.visitor.ask('GET', fileOf(original))).status).toBe(404);
  const copy = (await maya.room(team)).rows.at(-1)!;
  expect(copy).toMatchObject({ is_forwarded: true, file_title: 'notes.txt' });
  expect((await server.visitor.ask('GET', fileOf(copy))).body).toBe('plain words');

  await player.http.put(`${MESSAGES}/${answer._id}`, { message_text: 'Thank you', message_room: team });
  expect((await maya.room(pair)).rows.at(-1)).toMatchObject({ message_text: 'Thank you', editSend: true });
  await player.http.ask('PATCH', `${MESSAGES}/${answer._id}?action=delete`, {});
  expect((await maya.summary(pair))!.last_message).toBe('DELETED');
});

test('groups count tags of members only, keep reads to the reader, and may be closed to all but managers', async () => {
  const taggedusers = [{ user_profile_id: admin.id }, { user_profile_id: owen.id }];
  const sent = await maya.send(team, 'Look', { taggedusers });
  expect(sent.taggedusers).toMatchObject([{ user_profile_id: admin.id }]);
  await eventually(() =>
    expect(admin.heard.at(-1)).toMatchObject([groupSummaryRoom(groupId('Basketball')), { _id: sent._id }]),
  );
  expect((await admin.summary(team))!.conversation_summary.unread_tagcount).toBe(1);
  expect(JSON.stringify(await admin.http.list('notifications?type=list'))).toContain('mentioned you in Basketball');
  await admin.read(sent);
  expect((await admin.summary(team))!.conversation_summary).toEqual({ unread_count: 0, unread_tagcount: 0 });
  expect(maya.heard.filter(([, change]) => change.message_room === team && 'status' in change)).toEqual([]);

  const parents = groupRoom(groupId("Parents' Circle"));
  expect((await parent.summary(parents))!.group!.isAllowedToSendMessage).toBe(false);
  expect((await parent.tryToSend(parents, 'Hello')).status).toBe(409);
  await admin.send(parents, 'News');
});

test('a block stops both sides until the blocker lifts it', async () => {
  const block = (who: typeof maya, blocked_user_profile_id: unknown) =>
    who.http.ask('POST', 'conversations?action=block', { message_room: pair, blocked_user_profile_id });
  expect((await block(maya, { user_profile_id: maya.id })).body).toMatchObject({
    blocked_user_profile_id: { user_profile_id: player.id },
  });
  for (const who of [maya, player]) expect((await who.tryToSend(pair, 'Hi')).status).toBe(409);
  const mention = await player.send(team, 'Look', { taggedusers: [{ user_profile_id: maya.id }] });
  expect(mention.taggedusers).toEqual([]);
  for (const wish of ['', { user_profile_id: maya.id }]) expect((await block(player, wish)).status).toBe(403);
  await block(maya, '');
  await player.send(pair, 'Hi again');
});

test('messages can be looked for by everybody who wrote them, also by those who have left', async () => {
  const senders = (who: typeof maya) => who.http.ask('GET', `${MESSAGES}?type=senders&message_room=${team}`);
  await player.send(team, 'Good luck without me');
  const leaving = { currentStatus: 'is_self_rejected', user_profile: null };
  await player.http.ask('PATCH', `groups/${groupId('Basketball')}?action=membership`, leaving);
  expect((await senders(player)).status).toBe(404);
  const names = ((await senders(maya)).body as Participant[]).map(({ f_name }) => f_name);
  expect(names).toContain('Arjun');
  // A member who has written nothing.
  expect(names).not.toContain('Dev');
});

test("a deleted group's messages and files go with it", async () => {
  const { privacy_type } = groups.find(({ group_name }) => group_name === 'Basketball')!;
  const made = await admin.http.post<Group>('groups', { group_name: 'Bake sale', privacy_type, organizer: admin.id });
  const room = groupRoom(made._id);
  const sent = await admin.send(room, 'The poster', {}, ['messageFile', 'a.png', PNG]);
  expect((await server.visitor.ask('GET', fileOf(sent))).status).toBe(200);
  expect((await admin.http.ask('DELETE', `groups/${made._id}`)).status).toBe(200);
  expect(await admin.summary(room)).toBeUndefined();
  expect((await admin.tryToSend(room, 'Anybody?')).status).toBe(404);
  expect((await server.visitor.ask('GET', fileOf(sent))).status).toBe(404);
});
