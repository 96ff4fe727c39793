import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { io, type Socket } from 'socket.io-client';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { socketEventsEnum } from '../../domain/constants/channels.ts';
import type { ListReply } from '../../domain/records/list-reply.ts';
import type { CallRecord } from '../../domain/messaging/call-record.ts';
import { callRoomOf, signalEvents } from '../../domain/messaging/call-signals.ts';
import { settingsFrom } from '../engine/settings.ts';
import { startServer, type RunningServer } from '../engine/start-server.ts';

interface Person {
  readonly id: number;
  readonly token: string;
  readonly socket: Socket;
  readonly heard: [event: string, payload: unknown][];
}

let folder: string;
let running: RunningServer;
let owen: Person;
let maya: Person;
let clara: Person;
let emil: Person;
let guest: Person;

const request = async <T>(method: string, path: string, token?: string, body?: object): Promise<{ status: number; body: T; headers: Headers }> => {
  const reply = await fetch(`${running.address}/api/v1/${path}`, {
    method,
    headers: { 'content-type': 'application/json', ...(token && { token }) },
    body: body && JSON.stringify(body),
  });
  return { status: reply.status, body: (await reply.json()) as T, headers: reply.headers };
};

async function enter(action: string, body: object): Promise<Person> {
  const reply = await request<{ user: { user_profile_id: number } }>('POST', `users?action=${action}`, undefined, body);
  const token = reply.headers.get('token')!;
  const socket = io(running.address, { query: { token }, transports: ['websocket'] });
  const heard: Person['heard'] = [];
  socket.onAny((event: string, payload: unknown) => heard.push([event, payload]));
  await new Promise<void>((resolve, reject) => socket.on('connect', resolve).on('connect_error', reject));
  return { id: reply.body.user.user_profile_id, token, socket, heard };
}
const signIn = (user_account: string) => enter('Login', { user_account, password: 'secret' });

const everyone = () => [owen, maya, clara, emil, guest];
const LAST = 'the last ring';

function ring(from: Person, to: Person, signal: object): void {
  from.socket.emit(socketEventsEnum.SET_VIDEO_AUDIO_ROOM, callRoomOf(to.id));
  from.socket.emit(signalEvents.CALL_SIGNAL, { data: signal });
}

/** What everyone has heard. The store answers in turn, so when a ring of now arrives, all earlier events have had theirs. */
async function settled(): Promise<string[][]> {
  const isLast = ([, payload]: Person['heard'][number]) => JSON.stringify(payload).includes(LAST);
  ring(clara, owen, { room: LAST });
  await vi.waitFor(() => expect(owen.heard.some(isLast)).toBe(true), 5000);
  await new Promise((resolve) => setTimeout(resolve, 100));
  return everyone().map((person) => person.heard.filter((event) => !isLast(event)).map(([event]) => event));
}
const start = (from: Person, to: readonly Person[], roomnumber: string) =>
  request<CallRecord>('POST', 'callrecords?action=start', from.token, { Name: 'User', Id: to.map((person) => person.id), roomnumber });
const missed = async (person: Person) => (await request('GET', 'callrecords?type=missedcount', person.token)).body;

beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'calls-'));
  running = await startServer({ ...settingsFrom({ DATA_DIR: folder, CLIENT_DIR: folder, DEMO_PASSWORD: 'secret' }), port: 0 });
  [owen, maya, clara, emil, guest] = await Promise.all([
    signIn('ridge.office'),
    signIn('ridge.member'),
    signIn('ridge.coach'),
    signIn('harbour.employee'),
    enter('GuestLogin', { enterprise: { enterprise_id: 1 } }),
  ]);
});
afterAll(async () => {
  for (const person of everyone()) person?.socket.close();
  await running?.close();
  await rm(folder, { recursive: true, force: true });
});
beforeEach(() => {
  for (const person of everyone()) person.heard.length = 0;
});

test('a call signal reaches the callee alone, with the sender that the session names', async () => {
  ring(owen, maya, { room: 'k3Tz', status: '', user: { _id: clara.id, f_name: 'Clara', l_name: 'Bennett' } });
  expect(await settled()).toEqual([[], [callRoomOf(maya.id)], [], [], []]);
  expect(maya.heard[0]![1]).toMatchObject({
    msg: { data: { room: 'k3Tz', status: '', user: { user_profile_id: owen.id, f_name: 'Owen', l_name: 'Pratt' } } },
  });
});

test('each signal goes to the callee named just before it', async () => {
  ring(owen, maya, { room: 'group' });
  ring(owen, clara, { room: 'group' });
  expect(await settled()).toEqual([[], [callRoomOf(maya.id)], [callRoomOf(clara.id)], [], []]);
});

test('guests, strangers and sockets without a session call nobody', async () => {
  ring(guest, maya, { room: 'a' });
  ring(emil, owen, { room: 'b' });
  ring(owen, guest, { room: 'c' });
  owen.socket.emit(signalEvents.MENU_NOTIFICATION, { msg: { notifyroom: `${emil.id}-menunotification` } });
  expect(await settled()).toEqual([[], [], [], [], []]);

  const forged = io(running.address, { query: { token: 'forged' }, transports: ['websocket'], reconnection: false });
  await expect(new Promise((resolve, reject) => forged.on('connect', () => resolve('in')).on('connect_error', reject))).rejects.toThrow('Not signed in');
});

test('a taken call is told to the own devices, and changed menus to the person they belong to', async () => {
  maya.socket.emit(signalEvents.CALL_STATUS, { msg: { room: 'k3Tz', status: 'callanswered', user_profile_id: owen.id } });
  maya.socket.emit(signalEvents.CALL_STATUS, { msg: { room: 'k3Tz', status: 'anything' } });
  owen.socket.emit(signalEvents.MENU_NOTIFICATION, { msg: { notifyroom: `${clara.id}-menunotification` } });
  expect(await settled()).toEqual([[], [`${maya.id},k3Tz`], [`${clara.id}-menunotification`], [], []]);
  expect(maya.heard[0]![1]).toEqual({ msg: { user_profile_id: maya.id, status: 'callanswered' } });
});

test('only participants of a call hear and send its caller tune', async () => {
  await start(owen, [maya], 'tune');
  clara.socket.emit(socketEventsEnum.USER_CALLER_TUNE, 'tune');
  clara.socket.emit(signalEvents.CALLER_TUNE, { msg: { status: 'left' } });
  expect(await settled()).toEqual([[], [], [], [], []]);
  maya.socket.emit(socketEventsEnum.USER_CALLER_TUNE, 'tune');
  maya.socket.emit(signalEvents.CALLER_TUNE, { msg: { status: 'not available', user_profile_id: clara.id } });
  expect(await settled()).toEqual([[signalEvents.CALLER_TUNE], [], [], [], []]);
  expect(owen.heard[0]![1]).toMatchObject({ msg: { status: 'not available', user_profile_id: maya.id, user: { f_name: 'Maya' } } });
});

test('an unanswered call is missed once, however many devices rang, and seen by its participants only', async () => {
  const call = await start(owen, [maya, emil], 'quiet');
  expect(call.body).toMatchObject({ status: 'ACTIVE', initiated_user: 'Pratt Owen' });
  expect(call.body.participants.map((one) => one.user_profile_id._id)).toEqual([owen.id, maya.id]);
  expect(await missed(maya)).toEqual({ missed_calls_count: 0 });

  const giveUp = { Name: 'User', Id: [maya.id], roomnumber: 'quiet', status: 'NOT_AVAILABLE', intiated_user: 'Somebody Else' };
  expect((await request('POST', 'callrecords?action=status', maya.token, { room: 'quiet', status: 'NOT_AVAILABLE' })).body).toMatchObject({
    status: 'NOT_AVAILABLE',
    participants: [{ status: 'JOINED' }, { status: 'NOT_AVAILABLE' }],
  });
  const entries = await Promise.all([1, 2].map(() => request<CallRecord>('POST', 'callrecords?action=start', maya.token, giveUp)));
  expect(entries[0]!.body).toMatchObject({ missed_by: maya.id, initiated_user: 'Pratt Owen' });
  expect(entries[1]!.body._id).toBe(entries[0]!.body._id);
  expect([await missed(maya), await missed(owen)]).toEqual([{ missed_calls_count: 1 }, { missed_calls_count: 0 }]);

  const roomsOf = async (person: Person) =>
    (await request<ListReply<CallRecord>>('GET', 'callrecords?type=list&search=quiet', person.token)).body.rows.map((row) => row._id);
  expect(await roomsOf(owen)).toEqual([call.body._id]);
  expect(await roomsOf(maya)).toEqual([entries[0]!.body._id, call.body._id]);
  expect(await roomsOf(clara)).toEqual([]);
  expect((await request('GET', `callrecords/${call.body._id}`, clara.token)).status).toBe(404);
});

test('a call can be neither taken over nor written from outside', async () => {
  const call = await start(owen, [maya], 'private');
  expect((await start(clara, [maya], 'private')).status).toBe(409);
  expect((await start(emil, [owen], 'other')).status).toBe(403);
  expect((await request('POST', 'callrecords?action=status', clara.token, { room: 'private', status: 'JOINED' })).status).toBe(404);
  expect((await request('PUT', `callrecords/${call.body._id}`, owen.token, { room: 'renamed' })).status).toBe(403);
  expect((await request('POST', 'callrecords?action=start', guest.token, { Id: [maya.id], roomnumber: 'guest' })).status).toBe(403);
});
