import { expect, it } from 'vitest';
import type { PersonOption } from '../../domain/events/event-people.ts';
import type { EventRegistration } from '../../domain/events/event-registration.ts';
import type { Event } from '../../domain/events/event.ts';
import type { Notification } from '../../domain/notifications/notification.ts';
import type { GroupMember } from '../../domain/social/groups/group-member.ts';
import type { Group } from '../../domain/social/groups/group.ts';
import { setRights } from '../engine/testing/set-rights.ts';
import { startTestServer } from '../engine/testing/test-server.ts';
import type { Visitor } from '../engine/testing/visitor.ts';

const server = await startTestServer();
const [admin, office, coach, maya, arjun, fan] = (await Promise.all(
  ['ridge.admin', 'ridge.office', 'ridge.coach', 'ridge.member', 'ridge.athlete', 'ridge.fan'].map((one) =>
    server.signIn(one, 1),
  ),
)) as [Visitor, Visitor, Visitor, Visitor, Visitor, Visitor];
const people = await admin.get<PersonOption[]>('events?type=coordinators');
const person = (name: string) => ({ user_profile_id: people.find(({ f_name }) => f_name === name)!._id });
const all = (await admin.list<Group>('groups?type=list')).rows.filter(({ group_name }) => group_name === 'All');

const code = (lookup_name: string) => ({ lookup_id: 1, lookup_name });
const inHours = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString();
const make = (owner: string, more: object = {}) =>
  admin.post<Event>('events', {
    event_name: 'Trial lesson',
    organizer: person(owner),
    group: all.map(({ _id }) => ({ group_id: _id })),
    privacy_type: code('PUBLIC'),
    event_location_type: code('EXTERNAL'),
    address: { venue: 'Pool', address_line1: '2 Quay Street', city: 'Kochi', country: code('INDIA') },
    start_datetime: inHours(24),
    registration_close_datetime: inHours(24),
    duration: 90,
    seat_limit: 20,
    ...more,
  });
const request = (who: Visitor, { _id }: Event) =>
  who.post<EventRegistration>('eventregistrations?action=request', { event: { event_id: _id } });
const take = async (who: Visitor, action: string, { _id }: EventRegistration) =>
  (await who.ask('PUT', `eventregistrations/${_id}?action=${action}`, {})).status;
const requestsTold = async (who: Visitor, { _id }: Event) =>
  (await who.list<Notification>('notifications?type=list')).rows.filter(
    ({ object, notification_message }) => object?.object_id === _id && notification_message.includes('asks to join'),
  ).length;
const turn = (name: string, lookup_name: string) =>
  admin.put(`userprofiles/${person(name).user_profile_id}`, { user_role: { lookup_id: -1, lookup_name } });

it('leaves who takes part to those who run the event, and to administrators who may edit events', async () => {
  const [theirs, own] = [await make('Clara'), await make('Owen')];
  const [ofMaya, ofArjun] = [await request(maya, theirs), await request(arjun, theirs)];
  expect(await take(office, 'ACCEPT_REQUEST', ofMaya)).toBe(200);

  const restore = await setRights(admin, 'ADMIN', { 'EVENTS/actions/edit': false });
  const secret = await make('Clara', { privacy_type: code('PRIVATE'), invitesObj: [person('Maya')] });
  const off = await make('Clara', { is_enabled: false });
  const seen = [theirs, off, secret].map(async ({ _id }) => [
    (await office.list(`eventregistrations?type=list&event.event_id=${_id}`)).rows.length > 0,
    (await office.ask('GET', `events/${_id}`)).status,
  ]);
  expect(await Promise.all(seen)).toEqual([
    [true, 200],
    [true, 200],
    [false, 404],
  ]);
  for (const [action, one] of [
    ['ACCEPT_REQUEST', ofArjun],
    ['REJECT_REQUEST', ofArjun],
    ['BLOCK', ofMaya],
  ] as const)
    expect(await take(office, action, one), action).toBe(403);
  expect(await take(admin, 'ACCEPT_REQUEST', ofArjun)).toBe(200);
  const agreed = { registration_fee: '350', currency: code('INR') };
  const [event_id, transaction_type] = [(await make('Clara', agreed))._id, code('CASH')];
  const payment = { transaction_type, amount: 350, currency: code('INR') };
  await maya.post('eventregistrations?Transaction=true', { event: { event_id }, payment });
  const paid = async (who: Visitor) =>
    (await who.list<EventRegistration>(`eventregistrations?type=list&event.event_id=${event_id}`)).rows.some(
      (one) => one.payment,
    );
  expect([await paid(admin), await paid(office)]).toEqual([true, false]);
  // Whoever runs an event needs no right for it, be it as its owner or its coordinator.
  expect(await take(office, 'ACCEPT_REQUEST', await request(maya, own))).toBe(200);
  const coordinated = await make('Clara', { coordinators: [person('Owen')] });
  expect(await take(office, 'ACCEPT_REQUEST', await request(maya, coordinated))).toBe(200);
  await restore();
});

it('shows an administrator without the page nothing of events, not even as counts', async () => {
  const { user_profile_id } = person('Arjun');
  const counted = async () =>
    (await office.get<{ count_events_active?: number }>(`userprofiles/${user_profile_id}`)).count_events_active;
  const own = await make('Owen');
  expect(await counted()).toBeGreaterThan(0);
  const restore = await setRights(admin, 'ADMIN', { EVENTS: false });
  expect(await counted()).toBe(0);
  // Nor can they answer there.
  await request(maya, own);
  expect([await requestsTold(office, own), await requestsTold(admin, own)]).toEqual([0, 1]);
  await restore();
});

it('asks the administrators who may answer while the organizer is a fan, and then the organizer again', async () => {
  const made = await make('Clara', { create_group: true, event_group_name: 'Pupils' });
  const waiting = await request(maya, made);
  const isInGroup = async () => {
    const { rows } = await admin.list<GroupMember>(`groupmembers?groupId=${made.event_group!.group_id}`);
    return rows.some((one) => one.user_profile.f_name === 'Clara' && one.membership_status === 'is_active');
  };
  const asked = () => Promise.all([coach, admin, office].map((who) => requestsTold(who, made)));
  expect([await asked(), await isInGroup()]).toEqual([[1, 0, 0], true]);
  const restore = await setRights(admin, 'ADMIN', { 'EVENTS/actions/edit': false });
  await turn('Clara', 'ENTERPRISE_EXTERNAL_USER');
  expect([await asked(), await isInGroup()]).toEqual([[0, 1, 0], false]);
  expect(await take(coach, 'ACCEPT_REQUEST', waiting)).toBe(404);
  // Nobody else could change it.
  const change = async (who: Visitor) => (await who.ask('PUT', `events/${made._id}`, { description: 'Moved' })).status;
  expect([await change(office), await change(admin)]).toEqual([403, 200]);
  await request(arjun, made);
  expect(await asked()).toEqual([0, 2, 0]);
  const copy = await admin.ask('POST', 'events', { ...made, _id: undefined });
  expect([copy.status, copy.body]).toMatchObject([400, { text: 'EVENTS.MEMBERS_ORGANIZE', field: 'organizer' }]);

  // Somebody else may have been given the group meanwhile.
  await admin.put(`groups/${made.event_group!.group_id}`, { organizer: person('Owen').user_profile_id });
  await turn('Clara', 'ENTERPRISE_END_USER');
  expect([await asked(), await isInGroup(), await change(admin)]).toEqual([[2, 0, 0], true, 409]);
  expect(await take(coach, 'ACCEPT_REQUEST', waiting)).toBe(200);
  await restore();
});

/** A private group of Rita's, with Clara and Maya, and ways to put Clara out and to take her in again. */
async function classOf(group_name: string) {
  const group = await admin.post<Group>('groups', {
    group_name,
    privacy_type: code('PRIVATE'),
    organizer: person('Rita'),
  });
  const act = (who: Visitor, action: string, body: object) =>
    who.ask('PATCH', `groups/${group._id}?action=${action}`, body);
  const join = async (who: Visitor, name: string) => {
    await act(admin, 'invite', { user_profile_ids: [person(name).user_profile_id] });
    await act(who, 'membership', { currentStatus: 'is_active' });
  };
  await join(coach, 'Clara');
  await join(maya, 'Maya');
  const leave = (who: Visitor) =>
    act(who, 'membership', { currentStatus: 'is_self_rejected', user_profile: person('Clara') });
  return { group, leave, back: () => join(coach, 'Clara') };
}

it('offers nobody of a private group to an organizer who was put out of it', async () => {
  const { group, leave, back } = await classOf('Class 5b');
  const made = await make('Clara', { group: [{ group_id: group._id }] });
  const offered = async () =>
    (await coach.list<{ f_name: string }>(`events/${made._id}?type=candidates`)).rows.map(({ f_name }) => f_name);
  expect(await offered()).toContain('Maya');
  await leave(admin);
  expect(await offered()).toEqual([]);
  // All members see who is in an open group.
  await admin.put(`groups/${group._id}`, { privacy_type: code('PUBLIC') });
  expect(await offered()).toContain('Maya');
  // The next flow is about somebody who was put out of no other group.
  await back();
});

it('closes a private event to whoever ran it and was put out of its group, until they are back', async () => {
  const { group, leave, back } = await classOf('Class 6a');
  const lesson = { group: [{ group_id: group._id }], privacy_type: code('PRIVATE'), invitesObj: [person('Maya')] };
  const fee = { registration_fee: '350', currency: code('INR') };
  const made = await make('Clara', { ...lesson, ...fee, create_group: true, event_group_name: 'Lessons of 6a' });
  const coordinated = await make('Rita', { ...lesson, coordinators: [person('Clara')] });
  const payment = { transaction_type: code('CASH'), amount: 350, currency: code('INR') };
  await maya.put('eventregistrations?Transaction=true', { event: { event_id: made._id }, payment });
  const standing = async () => {
    const opens = [made, coordinated].map(async ({ _id }) => (await coach.ask('GET', `events/${_id}`)).status);
    const { rows } = await coach.list<EventRegistration>(`eventregistrations?type=list&event.event_id=${made._id}`);
    const own = (await coach.list<Group>('groups?type=list&limit=100')).rows.map(({ _id }) => _id);
    const isLeft = [made, coordinated].map(async ({ _id }) => (await admin.get<Event>(`events/${_id}`)).is_left);
    return {
      opens: await Promise.all(opens),
      comes: rows.length,
      isInGroup: own.includes(made.event_group!.group_id),
      asked: await Promise.all([coach, admin].map((who) => requestsTold(who, made))),
      isLeft: await Promise.all(isLeft),
    };
  };
  const runs = { opens: [200, 200], comes: 2, isInGroup: true, asked: [1, 0], isLeft: [false, false] };
  expect(await standing()).toEqual(runs);
  await leave(admin);
  // Her own place tells of a lesson without its time.
  expect(await standing()).toEqual({
    opens: [404, 404],
    comes: 1,
    isInGroup: false,
    asked: [0, 1],
    isLeft: [true, false],
  });
  await back();
  expect(await standing()).toEqual(runs);
  await leave(admin);
  // As an import does.
  await admin.post('groupmembers', { group: { group_id: group._id }, user_profile: person('Clara') });
  expect(await standing()).toEqual(runs);
  // Whoever leaves by themself keeps what they run.
  await leave(coach);
  expect(await standing()).toEqual(runs);
});

it('closes a copy to whoever its model is closed to, until they are in any of its groups', async () => {
  const [one, other] = [await classOf('Class 6b'), await classOf('Class 6c')];
  await other.leave(coach);
  const lesson = {
    group: [one, other].map(({ group: { _id } }) => ({ group_id: _id })),
    privacy_type: code('PRIVATE'),
    coordinators: [person('Clara')],
    period: code('DAILY'),
    repeat_until: inHours(72),
  };
  const model = await make('Rita', lesson);
  await one.leave(admin);
  const { updatedAt } = await admin.get<Event>(`events/${model._id}`);
  expect(updatedAt).toBe(model.updatedAt);
  await make('Rita', lesson);
  const seen = async () => (await coach.list(`events?type=list&group.group_id=${one.group._id}`)).rows.length;
  expect(await seen()).toBe(0);
  await other.back();
  const all = (await admin.list(`events?type=list&group.group_id=${one.group._id}`)).rows.length;
  expect([all > 2, await seen()]).toEqual([true, all]);
});

it('lets enterprise administrators choose who runs a series that its organizer can no longer open', async () => {
  const { group, leave, back } = await classOf('Class 7c');
  const made = await make('Clara', {
    group: [{ group_id: group._id }],
    privacy_type: code('PRIVATE'),
    period: code('DAILY'),
    repeat_until: inHours(72),
    create_group: true,
    event_group_name: 'Lessons of 7c',
  });
  const owners = async () => {
    const { rows } = await admin.list<Event>(`events?type=list&group.group_id=${group._id}`);
    return [...new Set(rows.map(({ organizer }) => organizer.f_name))];
  };
  const hand = async (who: Visitor, to: string) =>
    (await who.ask('PUT', `events/${made._id}`, { organizer: person(to) })).status;
  // Nobody else's to give away, nor the organizer's.
  expect([await hand(admin, 'Maya'), await hand(coach, 'Maya'), await owners()]).toEqual([409, 200, ['Clara']]);
  await leave(admin);
  expect([await hand(office, 'Maya'), await hand(admin, 'Felix'), await owners()]).toEqual([409, 400, ['Clara']]);
  expect([await hand(admin, 'Maya'), await owners()]).toEqual([200, ['Maya']]);
  const change = async (who: Visitor) => (await who.ask('PUT', `events/${made._id}`, { description: 'Moved' })).status;
  expect([await change(maya), await change(admin), await change(coach)]).toEqual([200, 409, 404]);
  expect((await maya.get<Group>(`groups/${made.event_group!.group_id}`)).organizer).toMatchObject(person('Maya'));
  await back();
  expect(await change(coach)).toBe(409);
});

it('closes a private event to those alone whose place somebody else has cancelled', async () => {
  const invitesObj = [person('Maya'), person('Arjun')];
  const made = await make('Clara', { privacy_type: code('PRIVATE'), invitesObj });
  const { rows } = await coach.list<EventRegistration>(`eventregistrations?type=list&event.event_id=${made._id}`);
  const [ofMaya, ofArjun] = ['Maya', 'Arjun'].map((name) => rows.find((one) => one.user_profile.f_name === name)!);
  expect(await take(arjun, 'ACCEPT_INVITE', ofArjun!)).toBe(200);
  expect([await take(coach, 'CANCEL_INVITE', ofMaya!), await take(arjun, 'CANCEL_PARTICIPATION', ofArjun!)]).toEqual([
    200, 200,
  ]);
  const open = [maya, arjun].map(async (who) => (await who.ask('GET', `events/${made._id}`)).status);
  expect(await Promise.all(open)).toEqual([404, 200]);
  const own = await maya.get<EventRegistration>(`eventregistrations/${ofMaya!._id}`);
  expect(own).not.toHaveProperty('eventdata');
  expect(await take(coach, 'RESEND_INVITE', ofMaya!)).toBe(200);
  expect((await maya.ask('GET', `events/${made._id}`)).status).toBe(200);
});

it('lets a fan coordinate an event, but not somebody who was made one since', async () => {
  const made = await make('Clara', { coordinators: [person('Felix'), person('Arjun')] });
  const waiting = await request(maya, made);
  await turn('Arjun', 'ENTERPRISE_EXTERNAL_USER');
  expect([await requestsTold(arjun, made), await requestsTold(fan, made)]).toEqual([0, 1]);
  expect(await take(arjun, 'REJECT_REQUEST', waiting)).toBe(404);
  expect(await take(fan, 'ACCEPT_REQUEST', waiting)).toBe(200);
  await turn('Arjun', 'ENTERPRISE_END_USER');
});
