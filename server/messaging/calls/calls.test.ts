/*
 * Runs the calling features against one test server, over HTTP for call records and over sockets
 * for ringing, statuses and conference rooms. Five people sign in once and keep their sockets for
 * the whole run, and what a socket receives piles up in its person's list. A test acts as one
 * person and then reads what the others heard, once the earlier signals have been handled. Records
 * outlive the test that made them, so the cleanup before each test ends running calls, marks
 * maya's missed ones as seen and empties the lists.
 */
import { io, type Socket } from 'socket.io-client';
import { afterAll, beforeEach, expect, test } from 'vitest';
import { eventually } from '../../engine/testing/eventually.ts';
import { socketEventsEnum } from '../../../domain/constants/channels.ts';
import type { CallRecord } from '../../../domain/messaging/call-record.ts';
import { callRoomOf, signalEvents } from '../../../domain/messaging/call-signals.ts';
import { personalRoom } from '../../../domain/messaging/chat/chat-rooms.ts';
import { conferenceEvents, type RoomNews } from '../../../domain/messaging/conference.ts';
import type { LoginReplyBody } from '../../../domain/admin/users/login.ts';
import type { Group } from '../../../domain/social/groups/group.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import { Visitor } from '../../engine/testing/visitor.ts';

/**
 * The socket listener holds the very array in `heard`, so it has to be emptied in place: with a
 * new array, tests would read a list that no longer grows.
 */
interface Person {
  readonly id: number;
  readonly http: Visitor;
  readonly socket: Socket;
  readonly heard: [event: string, payload: unknown][];
}

const server = await startTestServer();
const connect = (token: string) =>
  io(server.address, { query: { token }, transports: ['websocket'], reconnection: false });
const connected = (socket: Socket) =>
  new Promise<void>((resolve, reject) => socket.on('connect', resolve).on('connect_error', reject));

/**
 * Both kinds of login return the session token in a response header. The socket and the HTTP
 * visitor use that same token, so the two act as one session.
 */
async function enter(action: string, body: object): Promise<Person> {
  const reply = await server.visitor.ask('POST', `users?action=${action}`, body);
  expect(reply.status).toBe(200);
  const token = reply.headers.get('token')!;
  const socket = connect(token);
  const heard: Person['heard'] = [];
  // Listening starts before the connection is up, so that nothing sent right after connecting is
  // missed.
  socket.onAny((event: string, payload: unknown) => heard.push([event, payload]));
  await connected(socket);
  return {
    id: (reply.body as LoginReplyBody).user.user_profile_id,
    http: new Visitor(server.address, token),
    socket,
    heard,
  };
}
const signIn = (user_account: string) => enter('Login', { user_account, password: 'secret' });

const owen = await signIn('ridge.office');
const maya = await signIn('ridge.member');
const clara = await signIn('ridge.coach');
const emil = await signIn('harbour.employee');
const guest = await enter('GuestLogin', { enterprise: { enterprise_id: 1 } });
/**
 * This order fixes the positions in what `settled` returns: owen, maya, clara, emil, guest.
 */
const everyone = [owen, maya, clara, emil, guest];

afterAll(() => everyone.forEach((person) => person.socket.close()));
/** The server ends a call that everybody has left, some time later: that would ring and count in a later test. */
async function endCalls(): Promise<void> {
  for (const { http } of [owen, maya, clara])
    for (const { room, status } of (await http.list<CallRecord>('callrecords?type=list')).rows)
      if (status === 'ACTIVE') await http.post('callrecords?action=status', { room, status: 'LEFT' });
}
beforeEach(async () => {
  // Ending a call can itself send events and leave a missed call, so it comes before maya's are
  // marked as seen. The lists are emptied last, once those events have arrived.
  await endCalls();
  await maya.http.post('callrecords?action=seen', {});
  await settled();
  for (const person of everyone) person.heard.length = 0;
});

const LAST = 'last-ring';

/**
 * The first event names the callee for this connection, the second sends the signal to whoever was
 * named last. Swapped, the signal would go to the callee of the ring before.
 */
function ring(from: Person, to: Person, signal: object): void {
  from.socket.emit(socketEventsEnum.SET_VIDEO_AUDIO_ROOM, callRoomOf(to.id));
  from.socket.emit(signalEvents.CALL_SIGNAL, { data: signal });
}

/**
 * The events that everyone has received. One connection's signals are handled in order, so once a further one of each
 * caller has arrived, their earlier ones have too.
 */
async function settled(): Promise<string[][]> {
  const isLast = ([, payload]: Person['heard'][number]) => JSON.stringify(payload).includes(LAST);
  // The markers cover owen, maya and clara as senders. Signals of emil and the guest have just the
  // pause below to arrive in.
  for (const [from, to] of [
    [owen, clara],
    [maya, clara],
    [clara, owen],
  ] as const) {
    ring(from, to, { marker: LAST });
    await eventually(() => expect(to.heard.some(isLast)).toBe(true));
    to.heard.splice(to.heard.findIndex(isLast), 1);
  }
  await new Promise((resolve) => setTimeout(resolve, 100));
  // Gives event names, one list per person. The lists are not emptied here, so a second call
  // reports the earlier events again along with the new ones.
  return everyone.map((person) => person.heard.map(([event]) => event));
}
const callMessage = (to: readonly Person[], roomnumber: string) => ({
  Name: 'User',
  Id: to.map((person) => person.id),
  roomnumber,
});
const start = (from: Person, to: readonly Person[], room: string) =>
  from.http.post<CallRecord>('callrecords?action=start', callMessage(to, room));
const missed = (person: Person) => person.http.get<object>('callrecords?type=missedcount');

test('a call signal reaches the callee alone, with the sender that the session names', async () => {
  // The signal claims to come from clara, yet maya is shown owen's id and name, because he is
  // signed in on the sending socket.
  ring(owen, maya, { room: 'k3Tz', status: '', user: { _id: clara.id, f_name: 'Clara', l_name: 'Bennett' } });
  expect(await settled()).toEqual([[], [callRoomOf(maya.id)], [], [], []]);
  expect(maya.heard[0]![1]).toMatchObject({
    msg: { data: { room: 'k3Tz', status: '', user: { user_profile_id: owen.id, f_name: 'Owen', l_name: 'Pratt' } } },
  });
});

test('a device that connects while its owner is being rung rings, too, unless the call was taken, given up or missed', async () => {
  // The marker goes out on the new device's own connection after its request to join, so its
  // arrival at owen shows that the join was handled. An empty list is then not just the result of
  // looking too early.
  const heardByNewDevice = async () => {
    const device = await signIn('ridge.member');
    device.socket.emit(socketEventsEnum.SET_VIDEO_AUDIO_ROOM, callRoomOf(maya.id));
    ring(device, owen, { marker: 'joined' });
    await eventually(() => expect(JSON.stringify(owen.heard)).toContain('joined'));
    device.socket.close();
    owen.heard.length = 0;
    return device.heard;
  };
  // A ring ends when maya's first device takes the call, when owen cancels it by a signal, or when
  // it is reported over HTTP as unanswered.
  const ends: [room: string, end: () => unknown][] = [
    ['taken', () => maya.socket.emit(signalEvents.CALL_STATUS, { msg: { room: 'taken', status: 'callanswered' } })],
    ['given-up', () => ring(owen, maya, { room: 'given-up', status: 'intitatorCanceled' })],
    ['missed', () => maya.http.post('callrecords?action=status', { room: 'missed', status: 'NOT_AVAILABLE' })],
  ];
  for (const [room, end] of ends) {
    await start(owen, [maya], room);
    ring(owen, maya, { room });
    await settled();
    const rung = maya.heard.splice(0);
    expect(rung).toMatchObject([[callRoomOf(maya.id), { msg: { data: { room } } }]]);
    expect(await heardByNewDevice(), room).toEqual(rung);
    await end();
    await settled();
    expect(await heardByNewDevice(), room).toEqual([]);
    // Cancelling sends maya a further signal, which would otherwise be taken for part of the next
    // round's ring.
    maya.heard.length = 0;
  }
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

  await expect(connected(connect('forged'))).rejects.toThrow('Not signed in');
});

test('a taken call is told to the own devices, and changed menus to the person they belong to', async () => {
  // The id of owen in this message has no effect: the event's name and payload carry maya's id,
  // and owen hears nothing.
  maya.socket.emit(signalEvents.CALL_STATUS, {
    msg: { room: 'k3Tz', status: 'callanswered', user_profile_id: owen.id },
  });
  // A status that is not known is dropped, so maya hears one event and not two.
  maya.socket.emit(signalEvents.CALL_STATUS, { msg: { room: 'k3Tz', status: 'anything' } });
  owen.socket.emit(signalEvents.MENU_NOTIFICATION, { msg: { notifyroom: `${clara.id}-menunotification` } });
  expect(await settled()).toEqual([[], [`${maya.id},k3Tz`], [`${clara.id}-menunotification`], [], []]);
  expect(maya.heard[0]![1]).toEqual({ msg: { user_profile_id: maya.id, status: 'callanswered' } });
});

test('only participants of a call hear and send its caller tune', async () => {
  await start(owen, [maya], 'tune');
  // Clara is not in the call, so neither joining its tune nor sending a status has any effect.
  clara.socket.emit(socketEventsEnum.USER_CALLER_TUNE, 'tune');
  clara.socket.emit(signalEvents.CALLER_TUNE, { msg: { status: 'left' } });
  expect(await settled()).toEqual([[], [], [], [], []]);
  maya.socket.emit(socketEventsEnum.USER_CALLER_TUNE, 'tune');
  maya.socket.emit(signalEvents.CALLER_TUNE, { msg: { status: 'not available', user_profile_id: clara.id } });
  expect(await settled()).toEqual([[signalEvents.CALLER_TUNE], [], [], [], []]);
  expect(owen.heard[0]![1]).toMatchObject({
    msg: { status: 'not available', user_profile_id: maya.id, user: { f_name: 'Maya' } },
  });
});

test('an unanswered call is missed once, however many devices rang, and seen by its participants only', async () => {
  const call = await start(owen, [maya, emil], 'quiet');
  expect(call).toMatchObject({ status: 'ACTIVE', initiated_user: 'Pratt, Owen' });
  expect(call.participants.map((one) => one.user_profile_id._id)).toEqual([owen.id, maya.id]);
  expect(await missed(maya)).toEqual({ missed_calls_count: 0 });

  expect(await maya.http.post('callrecords?action=status', { room: 'quiet', status: 'NOT_AVAILABLE' })).toMatchObject({
    status: 'NOT_AVAILABLE',
    participants: [{ participant_status: 'LEFT' }, { participant_status: 'NOT_AVAILABLE' }],
  });
  // A start message with this status logs a missed call instead of opening a new one. The caller's
  // name given here is ignored, and the entry still shows Owen.
  const giveUp = { ...callMessage([maya], 'quiet'), status: 'NOT_AVAILABLE', intiated_user: 'Somebody Else' };
  // Two posts at once stand for two devices that rang. Both must get the same entry back, and
  // maya's count becomes 1, not 2.
  const [entry, again] = await Promise.all(
    [1, 2].map(() => maya.http.post<CallRecord>('callrecords?action=start', giveUp)),
  );
  expect(entry).toMatchObject({ missed_by: maya.id, initiated_user: 'Pratt, Owen' });
  expect(again!._id).toBe(entry!._id);
  expect([await missed(maya), await missed(owen)]).toEqual([{ missed_calls_count: 1 }, { missed_calls_count: 0 }]);

  // Owen finds the call itself, and maya finds her missed entry in its place. Clara was not in the
  // call, so she finds nothing and gets a 404 even with its id.
  const seenBy = async (person: Person) =>
    (await person.http.list('callrecords?type=list&search=quiet')).rows.map((row) => row._id);
  expect(await seenBy(owen)).toEqual([call._id]);
  expect(await seenBy(maya)).toEqual([entry!._id]);
  expect(await seenBy(clara)).toEqual([]);
  expect((await clara.http.ask('GET', `callrecords/${call._id}`)).status).toBe(404);
});

test('two who call each other at the same moment meet in one call', async () => {
  const calls = await Promise.all([start(clara, [maya], 'from-clara'), start(maya, [clara], 'from-maya')]);
  expect(calls[0]!._id).toBe(calls[1]!._id);
  const { room } = calls[0]!;
  // Either request may come first, and its room then serves both, so the room's name tells who was
  // first. Once that person leaves, the call is over, and 'later' opens a new one instead of
  // leading back into it.
  const first = room === 'from-clara' ? clara : maya;
  await first.http.post('callrecords?action=status', { room, status: 'LEFT' });
  expect((await start(maya, [clara], 'later')).room).toBe('later');
});

test('a call can be neither taken over nor written from outside', async () => {
  const call = await start(owen, [maya], 'private');
  // The last item is the expected status. Clara gets 409 for a name that another call is using and
  // 404 for a call that she is not in; owen gets 403 although the call is his own.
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

const newsOf = (person: Person) =>
  person.heard.filter(([event]) => event === conferenceEvents.NEWS).map(([, news]) => news as RoomNews);
/**
 * Emptying the list first makes the first news the answer to this entry. Rings heard earlier are
 * lost with it, so check those before entering.
 */
async function enterRoom(person: Person, room: string): Promise<RoomNews> {
  person.heard.length = 0;
  person.socket.emit(conferenceEvents.ENTER, room);
  await eventually(() => expect(newsOf(person)).not.toEqual([]));
  return newsOf(person)[0]!;
}
const logOf = async (person: Person, room: string) =>
  (await person.http.list<CallRecord>(`callrecords?type=list&search=${room}`)).rows;
const statusesOf = async (person: Person, room: string) => (await logOf(person, room)).map((call) => call.status);

test('a room admits those who were rung, and relays only between those who are in it', async () => {
  await start(owen, [maya], 'meet');
  await enterRoom(owen, 'meet');
  expect(await enterRoom(clara, 'MEET')).toMatchObject({ kind: 'refused' });
  expect((await clara.http.ask('POST', 'callrecords?action=admit', { room: 'meet' })).status).toBe(403);
  expect((await clara.http.ask('GET', 'callrecords?type=activepeople&roomnumber=meet')).status).toBe(403);
  // Ringing somebody into the room is no way in either.
  ring(clara, maya, { room: 'meet' });

  const entered = await enterRoom(maya, 'meet');
  expect(entered).toMatchObject({ kind: 'entered', peers: [{ user_profile_id: { _id: owen.id } }] });
  // An occupant's id is made anew at each entry and is not the profile id, so it has to be read
  // from the peers that maya was told of.
  const to = entered.kind === 'entered' && entered.peers[0]!.id;
  clara.socket.emit(conferenceEvents.RELAY, { to, data: 'from outside' });
  maya.socket.emit(conferenceEvents.RELAY, { to, data: 'offer' });
  await settled();
  // The first news is owen's own entry. Maya's relay arrives, while clara's is dropped because she
  // is in no room.
  expect(newsOf(owen).slice(1)).toMatchObject([{ kind: 'joined' }, { kind: 'relayed', data: 'offer' }]);
  expect(maya.heard.map(([event]) => event)).not.toContain(callRoomOf(maya.id));

  ring(maya, clara, { room: 'meet' });
  await eventually(() => expect(clara.heard.at(-1)![0]).toBe(callRoomOf(clara.id)));
  expect(await enterRoom(clara, 'meet')).toMatchObject({ kind: 'entered', peers: [{}, {}] });

  for (const person of [owen, maya, clara]) person.socket.emit(conferenceEvents.LEAVE, 'meet');
  await expect.poll(() => statusesOf(clara, 'meet')).toEqual(['COMPLETED']);
});

test('whoever is put out of a group is not called with it again', async () => {
  const [team] = (await clara.http.list<Group>('groups?type=list&search=basketball')).rows;
  const put = (currentStatus: string) =>
    clara.http.ask('PATCH', `groups/${team!._id}?action=membership`, {
      currentStatus,
      user_profile: { user_profile_id: maya.id },
    });
  const body = { ...callMessage([maya], 'tactics'), Name: 'Group', group: { group_id: team!._id } };
  const { _id } = await clara.http.post<CallRecord>('callrecords?action=start', body);
  const offered = async () =>
    (await clara.http.get<CallRecord>(`callrecords/${_id}`)).participants.some((one) => one.is_reachable);
  expect(await offered()).toBe(true);
  await clara.http.post('callrecords?action=status', { room: 'tactics', status: 'LEFT' });
  await put('is_blocked');
  expect(await offered()).toBe(false);
  // The first call is over, so this ring into its room must not give maya an active call in her
  // log, nor let her in.
  ring(clara, owen, { room: 'tactics' });
  await settled();
  expect(await statusesOf(maya, 'tactics')).not.toContain('ACTIVE');
  expect((await maya.http.ask('POST', 'callrecords?action=admit', { room: 'tactics' })).status).toBe(403);
  await put('is_active');
});

test('whoever was rung into the call of a group that they are not in, and calls again, can be called back', async () => {
  const [team] = (await clara.http.list<Group>('groups?type=list&search=basketball')).rows;
  const body = { ...callMessage([maya], 'coaching'), Name: 'Group', group: { group_id: team!._id } };
  await clara.http.post('callrecords?action=start', body);
  ring(clara, owen, { room: 'coaching' });
  await settled();
  await clara.http.post('callrecords?action=status', { room: 'coaching', status: 'LEFT' });
  // Clara's call has ended, so this ring opens a new one in the same room, with owen as the
  // caller.
  ring(owen, clara, { room: 'coaching' });
  await settled();
  // Reads the newest record in clara's log: first the running call, and after owen has given up,
  // the missed entry that stands in its place.
  const offered = async () =>
    (await logOf(clara, 'coaching'))[0]!.participants.find((one) => one.user_profile_id._id === owen.id)!.is_reachable;
  expect(await offered()).toBe(true);
  await owen.http.post('callrecords?action=status', { room: 'coaching', status: 'LEFT' });
  expect((await logOf(clara, 'coaching'))[0]).toMatchObject({ missed_by: clara.id });
  expect(await offered()).toBe(true);
});

test('a room without a record stays with the enterprise of its first person, and a person is in it once', async () => {
  // No call was started under this name, so the room takes owen's enterprise as its host. Maya
  // shares that enterprise and gets in; emil does not.
  await enterRoom(owen, 'open-day');
  expect((await enterRoom(maya, 'open-day')).kind).toBe('entered');
  expect((await enterRoom(emil, 'open-day')).kind).toBe('refused');
  expect((await clara.http.ask('POST', 'callrecords?action=start', callMessage([maya], 'open-day'))).status).toBe(409);

  const phone = await signIn('ridge.member');
  // Maya's first connection is put out before the phone gets its list of peers, so the list holds
  // owen alone.
  expect(await enterRoom(phone, 'open-day')).toMatchObject({ peers: [{ user_profile_id: { _id: owen.id } }] });
  await expect.poll(() => newsOf(maya).at(-1)!.kind).toBe('moved');
  phone.socket.close();
  // Owen's news in order: his own entry, maya joining, her first connection leaving as the phone
  // takes over, the phone joining, and the phone leaving when its socket closes. Emil's refusal
  // leaves no trace.
  await expect
    .poll(() => newsOf(owen).map(({ kind }) => kind))
    .toEqual(['entered', 'joined', 'left', 'joined', 'left']);
  // The cleanup before each test goes by call records, so it would not empty this room.
  owen.socket.emit(conferenceEvents.LEAVE, 'open-day');
});

test('a caller who gives up stops the ringing and leaves a missed call; calling again makes a new call', async () => {
  const first = await start(owen, [maya], 'again');
  // Owen has not entered the room, yet leaving counts as giving up, since the record has him as
  // joined from the start of the call.
  owen.socket.emit(conferenceEvents.LEAVE, 'again');
  await expect
    .poll(() => maya.heard)
    .toContainEqual([callRoomOf(maya.id), { msg: { data: { room: 'again', status: 'intitatorCanceled' } } }]);
  expect(await missed(maya)).toEqual({ missed_calls_count: 1 });

  // The ended call keeps its record and moves to second place in the log, behind a new active call
  // with maya as the caller.
  ring(maya, owen, { room: 'again' });
  await expect.poll(() => statusesOf(owen, 'again')).toEqual(['ACTIVE', 'NOT_AVAILABLE']);
  expect(await logOf(owen, 'again')).toMatchObject([
    { initiated_user: expect.stringMatching(/ Maya$/) },
    { _id: first._id },
  ]);
  await maya.http.post('callrecords?action=status', { room: 'again', status: 'LEFT' });
});

test("an old call shows its people's pictures of today", async () => {
  // Among the seeded calls, the oldest that maya shares with clara is the one of six days ago.
  const { rows } = await maya.http.list<CallRecord>('callrecords?type=list&search=Bennett&sort=createdAt$1');
  const inOldest = rows[0]!.participants.find((one) => one.user_profile_id._id === clara.id);
  expect(inOldest!.user_profile_id.user_image_name).toMatch(/svg$/);
});

test('saving participants changes their statuses only, and a second save keeps them', async () => {
  const call = await start(owen, [maya], 'saved');
  // The statuses belong to owen, maya and clara by position. Clara is not in the call, and since
  // the reply must list two participants, saving cannot add her.
  const save = (person: Person, ...statuses: string[]) =>
    person.http.ask('PATCH', `callrecords/${call._id}?action=participants`, {
      participants: [owen, maya, clara].map(({ id }, i) => ({ user_profile_id: { _id: id }, status: statuses[i] })),
    });
  expect((await save(clara, 'Active', 'Active', 'Active')).status).toBe(404);
  // The second round sends the form that the first one stored: 'Active' and 'ACTIVE' both end up
  // as 'ACTIVE'.
  for (const active of ['Active', 'ACTIVE'])
    expect((await save(maya, active, 'Inactive', active)).body).toMatchObject({
      participants: [{ status: 'ACTIVE', participantName: 'Owen' }, { status: 'INACTIVE' }],
    });
});

test('somebody who is blocked in the chat neither rings nor leaves a missed call, until the block is lifted', async () => {
  const message_room = personalRoom(maya.id, owen.id);
  const block = (blocked_user_profile_id: unknown) =>
    maya.http.post('conversations?action=block', { message_room, blocked_user_profile_id });
  const rings = async () => {
    ring(owen, maya, { room: 'unwanted' });
    await settled();
    return maya.heard.some(([event]) => event === callRoomOf(maya.id));
  };
  await block({ user_profile_id: owen.id });
  expect((await owen.http.ask('POST', 'callrecords?action=start', callMessage([maya], 'unwanted'))).status).toBe(403);
  expect(await rings()).toBe(false);
  await block('');
  // Each attempt rings anew, so the poll succeeds as soon as the lifted block has taken effect.
  await expect.poll(rings).toBe(true);
});
