/*
 * Tests calls end to end, with five signed-in people who each have an HTTP visitor and a live
 * socket to one test server. Each socket logs what it hears, and settled() waits until earlier
 * events must have arrived before it returns the logs. That makes silence testable as well as
 * delivery. The server keeps its records between tests, so each test that starts a call uses a
 * room name of its own.
 */
import { io, type Socket } from 'socket.io-client';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { socketEventsEnum } from '../../domain/constants/channels.ts';
import type { CallRecord } from '../../domain/messaging/call-record.ts';
import { callRoomOf, signalEvents } from '../../domain/messaging/call-signals.ts';
import type { LoginReplyBody } from '../../domain/users/login.ts';
import { startTestServer } from '../engine/testing/test-server.ts';
import { Visitor } from '../engine/testing/visitor.ts';

interface Person {
  readonly id: number;
  readonly http: Visitor;
  readonly socket: Socket;
  readonly heard: [event: string, payload: unknown][];
}

const server = await startTestServer();
/**
 * Without reconnection a refused socket fails once and stays closed, which the test with the
 * forged token needs.
 */
const connect = (token: string) => io(server.address, { query: { token }, transports: ['websocket'], reconnection: false });
const connected = (socket: Socket) =>
  new Promise<void>((resolve, reject) => socket.on('connect', resolve).on('connect_error', reject));

/**
 * Signs in over HTTP, then opens a socket with the token from the reply header, so both act for
 * the same session.
 */
async function enter(action: string, body: object): Promise<Person> {
  const reply = await server.visitor.ask('POST', `users?action=${action}`, body);
  expect(reply.status).toBe(200);
  const token = reply.headers.get('token')!;
  const socket = connect(token);
  const heard: Person['heard'] = [];
  // Listening starts before the connection is awaited, so that no early event is lost.
  socket.onAny((event: string, payload: unknown) => heard.push([event, payload]));
  await connected(socket);
  return { id: (reply.body as LoginReplyBody).user.user_profile_id, http: new Visitor(server.address, token), socket, heard };
}
const signIn = (user_account: string) => enter('Login', { user_account, password: 'secret' });

const owen = await signIn('ridge.office');
const maya = await signIn('ridge.member');
const clara = await signIn('ridge.coach');
/**
 * Emil stands for a stranger: the tests expect that he and the people of the school can't reach
 * each other.
 */
const emil = await signIn('harbour.employee');
const guest = await enter('GuestLogin', { enterprise: { enterprise_id: 1 } });
/**
 * This order is the order of the columns in what settled() returns: Owen, Maya, Clara, Emil,
 * guest.
 */
const everyone = [owen, maya, clara, emil, guest];

afterAll(() => everyone.forEach((person) => person.socket.close()));
beforeEach(() => {
  // Emptied in place, since the socket listeners hold on to these very arrays.
  for (const person of everyone) person.heard.length = 0;
});

const LAST = 'the last ring';

/**
 * Emits both events without waiting in between, as a client would, so the signal may overtake the
 * lookup of its callee.
 */
function ring(from: Person, to: Person, signal: object): void {
  from.socket.emit(socketEventsEnum.SET_VIDEO_AUDIO_ROOM, callRoomOf(to.id));
  from.socket.emit(signalEvents.CALL_SIGNAL, { data: signal });
}

/** What everyone has heard. The store answers in turn, so when a ring of now arrives, all earlier events have had theirs. */
async function settled(): Promise<string[][]> {
  const isLast = ([, payload]: Person['heard'][number]) => JSON.stringify(payload).includes(LAST);
  // Clara may call Owen, so this ring is sure to arrive and can mark the end.
  ring(clara, owen, { room: LAST });
  await vi.waitFor(() => expect(owen.heard.some(isLast)).toBe(true), 5000);
  // A short extra wait catches events that come slightly later than the marker.
  await new Promise((resolve) => setTimeout(resolve, 100));
  // The marker is taken out again, so tests see only their own events.
  owen.heard.splice(owen.heard.findIndex(isLast), 1);
  return everyone.map((person) => person.heard.map(([event]) => event));
}
const callMessage = (to: readonly Person[], roomnumber: string) => ({ Name: 'User', Id: to.map((person) => person.id), roomnumber });
const start = (from: Person, to: readonly Person[], room: string) =>
  from.http.post<CallRecord>('callrecords?action=start', callMessage(to, room));
const missed = (person: Person) => person.http.get<object>('callrecords?type=missedcount');

test('a call signal reaches the callee alone, with the sender that the session names', async () => {
  // The signal claims to come from Clara; the expected payload names Owen, who really sent it.
  ring(owen, maya, { room: 'k3Tz', status: '', user: { _id: clara.id, f_name: 'Clara', l_name: 'Bennett' } });
  expect(await settled()).toEqual([[], [callRoomOf(maya.id)], [], [], []]);
  expect(maya.heard[0]![1]).toMatchObject({
    msg: { data: { room: 'k3Tz', status: '', user: { user_profile_id: owen.id, f_name: 'Owen', l_name: 'Pratt' } } },
  });
});

// Four events go out at once. If the second naming replaced the callee of the first signal, Clara
// would hear two and Maya none.
test('each signal goes to the callee named just before it', async () => {
  ring(owen, maya, { room: 'group' });
  ring(owen, clara, { room: 'group' });
  expect(await settled()).toEqual([[], [callRoomOf(maya.id)], [callRoomOf(clara.id)], [], []]);
});

test('guests, strangers and sockets without a session call nobody', async () => {
  ring(guest, maya, { room: 'a' });
  ring(emil, owen, { room: 'b' });
  ring(owen, guest, { room: 'c' });
  // A menu notice to somebody in another enterprise has to stay unheard as well.
  owen.socket.emit(signalEvents.MENU_NOTIFICATION, { msg: { notifyroom: `${emil.id}-menunotification` } });
  expect(await settled()).toEqual([[], [], [], [], []]);

  await expect(connected(connect('forged'))).rejects.toThrow('Not signed in');
});

test('a taken call is told to the own devices, and changed menus to the person they belong to', async () => {
  // Maya names Owen in the payload, but the notice must reach her own devices and carry her id.
  maya.socket.emit(signalEvents.CALL_STATUS, { msg: { room: 'k3Tz', status: 'callanswered', user_profile_id: owen.id } });
  // An unknown status is dropped, which is why Maya hears one event and not two.
  maya.socket.emit(signalEvents.CALL_STATUS, { msg: { room: 'k3Tz', status: 'anything' } });
  owen.socket.emit(signalEvents.MENU_NOTIFICATION, { msg: { notifyroom: `${clara.id}-menunotification` } });
  expect(await settled()).toEqual([[], [`${maya.id},k3Tz`], [`${clara.id}-menunotification`], [], []]);
  expect(maya.heard[0]![1]).toEqual({ msg: { user_profile_id: maya.id, status: 'callanswered' } });
});

test('only participants of a call hear and send its caller tune', async () => {
  await start(owen, [maya], 'tune');
  // Clara takes no part in the call, so her tune has no partners to go to.
  clara.socket.emit(socketEventsEnum.USER_CALLER_TUNE, 'tune');
  clara.socket.emit(signalEvents.CALLER_TUNE, { msg: { status: 'left' } });
  expect(await settled()).toEqual([[], [], [], [], []]);
  maya.socket.emit(socketEventsEnum.USER_CALLER_TUNE, 'tune');
  // Again a false sender id, which must arrive as Maya's own.
  maya.socket.emit(signalEvents.CALLER_TUNE, { msg: { status: 'not available', user_profile_id: clara.id } });
  expect(await settled()).toEqual([[signalEvents.CALLER_TUNE], [], [], [], []]);
  expect(owen.heard[0]![1]).toMatchObject({ msg: { status: 'not available', user_profile_id: maya.id, user: { f_name: 'Maya' } } });
});

test('an unanswered call is missed once, however many devices rang, and seen by its participants only', async () => {
  const call = await start(owen, [maya, emil], 'quiet');
  expect(call).toMatchObject({ status: 'ACTIVE', initiated_user: 'Pratt Owen' });
  // Emil was called too but is out of reach, so he is left out while the call goes ahead.
  expect(call.participants.map((one) => one.user_profile_id._id)).toEqual([owen.id, maya.id]);
  // The call is still ringing, and an open call doesn't count as missed.
  expect(await missed(maya)).toEqual({ missed_calls_count: 0 });

  // Maya is the only callee, so her answer ends the whole call.
  expect(await maya.http.post('callrecords?action=status', { room: 'quiet', status: 'NOT_AVAILABLE' })).toMatchObject({
    status: 'NOT_AVAILABLE',
    participants: [{ status: 'JOINED' }, { status: 'NOT_AVAILABLE' }],
  });
  // The made-up name must lose to the initiator stored with the call.
  const giveUp = { ...callMessage([maya], 'quiet'), status: 'NOT_AVAILABLE', intiated_user: 'Somebody Else' };
  // Two devices report at the same moment; the lock in missCall makes the second wait and get the
  // entry of the first.
  const [entry, again] = await Promise.all([1, 2].map(() => maya.http.post<CallRecord>('callrecords?action=start', giveUp)));
  expect(entry).toMatchObject({ missed_by: maya.id, initiated_user: 'Pratt Owen' });
  expect(again!._id).toBe(entry!._id);
  // Owen is a participant in the entry, yet the count is Maya's alone.
  expect([await missed(maya), await missed(owen)]).toEqual([{ missed_calls_count: 1 }, { missed_calls_count: 0 }]);

  const seenBy = async (person: Person) => (await person.http.list('callrecords?type=list&search=quiet')).rows.map((row) => row._id);
  expect(await seenBy(owen)).toEqual([call._id]);
  // Newest first: Maya sees her missed-call entry before the call, whereas Owen sees only the
  // call.
  expect(await seenBy(maya)).toEqual([entry!._id, call._id]);
  expect(await seenBy(clara)).toEqual([]);
  // A direct request by id gets 404, the same as for a record that doesn't exist.
  expect((await clara.http.ask('GET', `callrecords/${call._id}`)).status).toBe(404);
});

test('a call can be neither taken over nor written from outside', async () => {
  const call = await start(owen, [maya], 'private');
  // Each row has its own reason: the room is taken, the callee is out of reach, guests may not
  // call, Clara takes no part in the call, and records can't be written directly.
  const refusals: [Person, string, string, object, number][] = [
    [clara, 'POST', 'callrecords?action=start', callMessage([maya], 'private'), 409],
    [emil, 'POST', 'callrecords?action=start', callMessage([owen], 'other'), 403],
    [guest, 'POST', 'callrecords?action=start', callMessage([maya], 'other'), 403],
    [clara, 'POST', 'callrecords?action=status', { room: 'private', status: 'JOINED' }, 404],
    [owen, 'PUT', `callrecords/${call._id}`, { room: 'renamed' }, 403],
  ];
  for (const [person, method, path, body, status] of refusals)
    expect(await person.http.ask(method, path, body), `${method} ${path}`).toMatchObject({ status });
});
