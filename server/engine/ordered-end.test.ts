import { io } from 'socket.io-client';
import { afterAll, expect, test } from 'vitest';
import { CHAT_EVENT } from '../../domain/messaging/chat/chat-changes.ts';
import type { ChatMessage } from '../../domain/messaging/chat/chat-message.ts';
import type { Conversation } from '../../domain/messaging/chat/conversation.ts';
import { newDataFolder } from './testing/first-data.ts';
import { startServerProcess, type ServerProcess } from './testing/server-process.ts';
import { Visitor } from './testing/visitor.ts';

let running: ServerProcess | undefined;
afterAll(() => running?.stop());

test('a server that is stopped while people use it refuses what is new, and stores what it had gathered', async () => {
  const folder = await newDataFolder();
  running = await startServerProcess(folder);
  const signIn = (account: string) => new Visitor(running!.address).signIn(account, 'secret');
  const [coach, maya] = await Promise.all(['ridge.coach', 'ridge.member'].map(signIn));
  const { rows } = await coach!.list<Conversation>('conversations?type=mine');
  const say = ({ message_room }: Conversation) =>
    coach!.post<ChatMessage>('conversationmessages', { message_room, message_text: 'Training is at five.' });
  const toTeam = await say(rows.find(({ group }) => group?.group_name === 'Basketball')!);
  const toMaya = await say(rows.find(({ group }) => !group)!);

  const socket = io(running.address, { query: { token: maya!.token }, transports: ['websocket'], reconnection: false });
  afterAll(() => void socket.close());
  const receipt = (status: string, { message_room, _id }: ChatMessage) =>
    socket.emit(CHAT_EVENT, { msg: { status, message_room, last_message_id: _id } });
  const answered = new Promise((resolve) => socket.once(toMaya.message_room, resolve));
  receipt('DELIVERED', toTeam);
  // Events keep their order: the answer to this one means that the other has arrived, too.
  receipt('MESSAGE_READ', toMaya);
  await answered;

  let isOver = false;
  const busy = Array.from({ length: 20 }, async () => {
    while (!isOver) await maya!.ask('GET', 'posts?type=feed&limit=10').catch(() => (isOver = true));
  });
  await running.stop();
  await Promise.all(busy);

  running = await startServerProcess(folder);
  const back = await signIn('ridge.coach');
  expect(await back.get(`message/${toTeam._id}`)).toMatchObject({ message_status: 'DELIVERED' });
});

test('changes that are under way when the server is stopped are answered', async () => {
  await running?.stop();
  running = await startServerProcess(await newDataFolder());
  const admin = await new Visitor(running.address).signIn('ridge.admin', 'secret');
  const changes = Array.from({ length: 40 }, (_, i) => admin.ask('POST', 'boats', { name: `Late ${i}` }));
  await Promise.race(changes);
  await running.stop();
  expect(new Set((await Promise.all(changes)).map(({ status }) => status))).toEqual(new Set([200]));
});
