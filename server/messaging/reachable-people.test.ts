import { io } from 'socket.io-client';
import { afterAll, expect, test } from 'vitest';
import type { LoginReplyBody } from '../../domain/admin/users/login.ts';
import type { UserProfile } from '../../domain/admin/users/user-profile.ts';
import { socketEventsEnum } from '../../domain/constants/channels.ts';
import type { Event } from '../../domain/events/event.ts';
import type { EventRegistration } from '../../domain/events/event-registration.ts';
import type { CallRecord } from '../../domain/messaging/call-record.ts';
import { callRoomOf, signalEvents } from '../../domain/messaging/call-signals.ts';
import { groupRoom, personalRoom } from '../../domain/messaging/chat/chat-rooms.ts';
import type { Conversation, InboxReply } from '../../domain/messaging/chat/conversation.ts';
import type { Group } from '../../domain/social/groups/group.ts';
import { eventually } from '../engine/testing/eventually.ts';
import { startTestServer } from '../engine/testing/test-server.ts';
import { Visitor } from '../engine/testing/visitor.ts';

const server = await startTestServer();
let calls = 0;

async function enter(user_account: string, loginEnterpriseId?: number) {
  const login = { user_account, password: 'secret', loginEnterpriseId };
  const { headers, body } = await server.visitor.ask('POST', 'users?action=Login', login);
  const token = headers.get('token')!;
  const http = new Visitor(server.address, token);
  const { user_profile_id: id } = (body as LoginReplyBody).user;
  const socket = io(server.address, { query: { token }, transports: ['websocket'], reconnection: false });
  const heard: string[] = [];
  socket.onAny((event: string) => heard.push(event));
  await new Promise<void>((resolve, reject) => socket.on('connect', resolve).on('connect_error', reject));
  afterAll(() => void socket.close());
  const conversation = (to: { id: number }) =>
    http.ask('GET', `conversations?type=with&kind=USER&with=${to.id}`) as Promise<{
      status: number;
      body: Conversation;
    }>;
  const call = (to: readonly { id: number }[], more: object = {}) =>
    http.ask('POST', 'callrecords?action=start', {
      Name: 'User',
      Id: to.map((one) => one.id),
      roomnumber: `call-${++calls}`,
      ...more,
    }) as Promise<{ status: number; body: CallRecord }>;
  return {
    id,
    http,
    heard,
    conversation,
    call,
    say: async (message_room: string, enterprise?: object) =>
      (await http.ask('POST', 'conversationmessages', { message_room, message_text: 'Hello', enterprise })).status,
    async write(to: { id: number }) {
      return this.say(personalRoom(id, to.id), (await conversation(to)).body.enterprise);
    },
    block: async (to: { id: number }, isBlocked: boolean) =>
      (
        await http.ask('POST', 'conversations?action=block', {
          message_room: personalRoom(id, to.id),
          blocked_user_profile_id: isBlocked ? { user_profile_id: to.id } : '',
        })
      ).status,
    ring(to: { id: number }, room: string) {
      socket.emit(socketEventsEnum.SET_VIDEO_AUDIO_ROOM, callRoomOf(to.id));
      socket.emit(signalEvents.CALL_SIGNAL, { data: { room, status: '' } });
    },
  };
}
type Person = Awaited<ReturnType<typeof enter>>;

await server.admit('harbour.head', 2, 'ENTERPRISE_END_USER');
const people = {
  pupil: await enter('ridge.athlete'),
  coach: await enter('ridge.coach'),
  admin: await enter('ridge.admin'),
  fan: await enter('ridge.fan'),
  employee: await enter('harbour.employee'),
  // Lakeside is a child of Ridge, whose administrators administer it, too.
  lakeside: await enter('harbour.head', 2),
  platform: await enter('super.admin'),
};
type Name = keyof typeof people;
const { pupil, coach, admin, fan, employee } = people;
const names = Object.keys(people) as Name[];

const BEGINS_WITH: Readonly<Record<Name, readonly Name[]>> = {
  pupil: ['coach', 'admin', 'fan'],
  coach: ['pupil', 'admin', 'fan'],
  admin: ['pupil', 'coach', 'fan', 'lakeside'],
  fan: [],
  employee: [],
  lakeside: ['employee'],
  platform: ['pupil', 'coach', 'admin', 'fan', 'employee', 'lakeside'],
};

test('members begin with the people of their enterprises, and everybody answers who has turned to them', async () => {
  const pairs = names.flatMap((from) => names.filter((to) => to !== from).map((to) => [from, to] as const));
  const reach = async ([from, to]: readonly [Name, Name]) => {
    const [one, other] = [people[from], people[to]];
    const answers = [(await one.conversation(other)).status, await one.write(other), (await one.call([other])).status];
    return `${from} to ${to}: ${answers.map((status) => status < 300).join()}`;
  };
  const [open, closed] = [true, false].map((is) => pairs.filter(([from, to]) => BEGINS_WITH[from].includes(to) === is));
  for (const pair of closed!) expect(await reach(pair)).toBe(`${pair.join(' to ')}: false,false,false`);
  for (const pair of open!) expect(await reach(pair)).toBe(`${pair.join(' to ')}: true,true,true`);
  for (const [from, to] of open!) expect(await reach([to, from])).toBe(`${to} to ${from}: true,true,true`);
});

const reportOf = (user_profile_id: number) => ({
  reported_user_profile: { user_profile_id },
  user_flag_reason: { lookup_id: 0, lookup_name: 'SPAM' },
});
const profileIn = async (account: string, enterpriseId: number) =>
  (
    await people.platform.http.list<UserProfile & { _id: number }>(
      `userprofiles?mobileStatus=true&enterprise.enterprise_id=${enterpriseId}&search=${account}`,
    )
  ).rows[0]!._id;

test('whoever is rung can open the conversation, report and block the caller, which holds for all their profiles', async () => {
  await server.admit('harbour.employee', 1, 'ENTERPRISE_END_USER');
  const [atHarbour, atRidge] = [await enter('harbour.employee', 3), await enter('harbour.employee', 1)];
  expect((await atHarbour.call([coach])).status).toBe(200);
  expect((await coach.conversation(atHarbour)).body).toMatchObject({ is_out_of_reach: false });
  const report = reportOf(atHarbour.id);
  expect((await coach.http.ask('POST', 'flaggedusers?action=report', report)).status).toBe(200);
  expect((await pupil.http.ask('POST', 'flaggedusers?action=report', report)).status).toBe(404);

  expect(await atRidge.write(coach)).toBe(200);
  expect(await coach.block(atHarbour, true)).toBe(200);
  for (const one of [atHarbour, atRidge]) {
    expect([await one.write(coach), (await one.call([coach])).status]).toEqual([409, 403]);
    expect((await one.conversation(coach)).body.blocked_user_profile_id).toMatchObject({ user_profile_id: one.id });
    expect((await coach.conversation(one)).body.blocked_user_profile_id).toMatchObject({ user_profile_id: one.id });
    expect(await one.block(coach, false)).toBe(403);
  }
  // In a group's call the blocker isn't rung, but may come.
  const { _id } = (await admin.http.list<Group>('groups?type=list&search=All')).rows.find((one) => one.is_everyone)!;
  const toAll = { Name: 'Group', group: { group_id: _id } };
  expect((await atRidge.call([coach], toAll)).status).toBe(403);
  const { room, participants } = (await atRidge.call([coach, pupil], toAll)).body;
  expect(participants.map((one) => one.user_profile_id._id)).toEqual([atRidge.id, pupil.id]);
  expect((await coach.http.ask('POST', 'callrecords?action=admit', { room })).status).toBe(200);
  expect(await coach.block(atRidge, false)).toBe(200);
  expect([await atHarbour.write(coach), await atRidge.write(coach)]).toEqual([200, 200]);
});

test('whom the school has switched off reaches nobody there from another enterprise, nor by an earlier call', async () => {
  const away = await enter('harbour.employee', 3);
  const { body: earlier } = await away.call([pupil]);
  expect([await away.write(pupil), await pupil.write(away)]).toEqual([200, 200]);
  const _id = await profileIn('harbour.employee', 1);
  await pupil.http.post('flaggedusers?action=report', reportOf(_id));
  await admin.http.put('flaggedusers', { _id, status: 'INACTIVE' });

  pupil.heard.length = 0;
  away.ring(pupil, earlier.room);
  expect([await away.write(pupil), (await away.call([pupil])).status]).toEqual([404, 403]);
  expect((await away.http.ask('POST', 'callrecords?action=admit', { room: earlier.room })).status).toBe(403);
  const again = (await away.http.get<CallRecord>(`callrecords/${earlier._id}`)).participants;
  expect(again.map(({ is_reachable }) => is_reachable)).toEqual([false, false]);
  expect((await pupil.conversation(away)).body.is_out_of_reach).toBe(true);
  expect(await pupil.write(away)).toBe(409);
  expect(pupil.heard).not.toContain(callRoomOf(pupil.id));
});

test("a fan takes no part in the enterprise's own group, but in those that took them in", async () => {
  const groups = (await admin.http.list<Group>('groups?type=list')).rows;
  const everybody = groups.find(({ is_everyone }) => is_everyone)!;
  const inHours = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString();
  const trip = await coach.http.post<Event>('events', {
    event_name: 'Match trip',
    organizer: { user_profile_id: coach.id },
    group: [{ group_id: everybody._id }],
    privacy_type: { lookup_id: 1, lookup_name: 'PUBLIC' },
    event_location_type: { lookup_id: 1, lookup_name: 'EXTERNAL' },
    address: {
      venue: 'Stadium',
      address_line1: '2 Quay Street',
      city: 'Kochi',
      country: { lookup_id: 1, lookup_name: 'INDIA' },
    },
    start_datetime: inHours(24),
    registration_close_datetime: inHours(24),
    duration: 90,
    seat_limit: 20,
    create_group: true,
    event_group_name: 'Trip',
  });
  const { _id } = await fan.http.post<EventRegistration>('eventregistrations?action=request', {
    event: { event_id: trip._id },
  });
  await coach.http.put(`eventregistrations/${_id}`, { currentStatus: 'is_active', previousStatus: 'is_requested' });

  const ask = async (who: Person, { _id: id }: { _id: number }) => {
    const room = groupRoom(id);
    const reads = [
      `conversations?type=members&message_room=${room}`,
      `conversationmessages?type=room&message_room=${room}`,
    ];
    const statuses = await Promise.all(reads.map(async (path) => (await who.http.ask('GET', path)).status));
    return [
      ...statuses,
      await who.say(room),
      (await who.call([coach], { Name: 'Group', group: { group_id: id } })).status,
    ];
  };
  const ofTrip = { _id: trip.event_group!.group_id };
  fan.heard.length = 0;
  expect(await ask(pupil, everybody)).toEqual([200, 200, 200, 200]);
  expect(await ask(fan, everybody)).toEqual([404, 404, 404, 403]);
  expect(await ask(fan, ofTrip)).toEqual([200, 200, 200, 200]);
  await eventually(() => expect(fan.heard).toContain(groupRoom(ofTrip._id)));
  expect(fan.heard).not.toContain(groupRoom(everybody._id));
  const { groupIds } = await fan.http.get<InboxReply>('conversations?type=unread');
  expect(groupIds).toEqual([ofTrip._id]);
  const all = { Name: 'Group', group: { group_id: everybody._id } };
  const { participants } = (await coach.call([pupil, fan], all)).body;
  expect(participants.map((one) => one.user_profile_id._id)).toEqual([coach.id, pupil.id]);
  expect(employee.heard).not.toContain(groupRoom(everybody._id));
});

test('whoever has two profiles writes from each to the other, as a fan too, and blocks neither', async () => {
  await server.admit('ridge.fan', 3, 'ENTERPRISE_END_USER');
  const atHarbour = await enter('ridge.fan', 3);
  expect([await fan.write(atHarbour), await atHarbour.write(fan), await fan.write(atHarbour)]).toEqual([200, 200, 200]);
  expect(await atHarbour.block(fan, true)).toBe(400);
});
