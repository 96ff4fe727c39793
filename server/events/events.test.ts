import { expect, it } from 'vitest';
import { profilePageOf } from '../../domain/admin/users/managing-people.ts';
import type { GatewayForm, GatewayOrder } from '../../domain/commerce/payment-order.ts';
import type { InviteCandidate, PersonOption } from '../../domain/events/event-people.ts';
import type { EventRegistration } from '../../domain/events/event-registration.ts';
import type { Event, PersonCard } from '../../domain/events/event.ts';
import type { Facility } from '../../domain/facilities/sites/facility.ts';
import type { Notification } from '../../domain/notifications/notification.ts';
import type { LookupRef } from '../../domain/records/references.ts';
import type { GroupMember } from '../../domain/social/groups/group-member.ts';
import type { Group } from '../../domain/social/groups/group.ts';
import { startTestServer } from '../engine/testing/test-server.ts';
import type { Answer, Visitor } from '../engine/testing/visitor.ts';

const server = await startTestServer();
const [admin, owner, maya, arjun, fan] = (await Promise.all(
  ['ridge.admin', 'ridge.coach', 'ridge.member', 'ridge.athlete', 'ridge.fan'].map((one) => server.signIn(one, 1)),
)) as [Visitor, Visitor, Visitor, Visitor, Visitor];
const people = await admin.get<PersonOption[]>('events?type=coordinators');
const person = (name: string) => ({ user_profile_id: people.find(({ f_name }) => f_name === name)!._id });
const groups = (await admin.list<Group>('groups?type=list')).rows;
const groupOf = (name: string) => [{ group_id: groups.find(({ group_name }) => group_name === name)!._id }];

const code = (lookup_name: string) => ({ lookup_id: 1, lookup_name });
const inHours = (hours: number) => new Date(Math.floor(Date.now() / 60_000) * 60_000 + hours * 3_600_000).toISOString();
const address = { venue: 'Harbour Grill', address_line1: '2 Quay Street', city: 'Kochi', country: code('INDIA') };
const body = (more: object = {}) => ({
  event_name: 'Team dinner',
  organizer: person('Clara'),
  group: groupOf('All'),
  privacy_type: code('PUBLIC'),
  event_location_type: code('EXTERNAL'),
  address,
  start_datetime: inHours(24),
  registration_close_datetime: inHours(24),
  duration: 90,
  seat_limit: 20,
  ...more,
});
const make = (more?: object) => owner.post<Event>('events', body(more));
const read = (who: Visitor, { _id }: Event) => who.get<Event>(`events/${_id}`);
const outcome = ({ status, body }: Answer) => (body as { code?: string }).code ?? status;
const to = ({ _id }: Event) => ({ event: { event_id: _id } });

const request = async (who: Visitor, made: Event) =>
  outcome(await who.ask('POST', 'eventregistrations?action=request', to(made)));
const invite = async (who: Visitor, made: Event, ...names: string[]) =>
  outcome(
    await who.ask('POST', 'eventregistrations?action=invite', { ...to(made), invitedMembers: names.map(person) }),
  );
const act = async (who: Visitor, { _id }: Event, action: string, sent: object = {}) =>
  outcome(await who.ask('PATCH', `events/${_id}?action=${action}`, sent));
const ownOf = async (who: Visitor, made: Event) => (await read(who, made)).eventRegistrationData!;
async function move(who: Visitor, member: Visitor, made: Event, currentStatus: string) {
  const { _id, registration_status_field: previousStatus } = await ownOf(member, made);
  return outcome(await who.ask('PUT', `eventregistrations/${_id}`, { currentStatus, previousStatus }));
}
const members = async (who: Visitor, made: Event, status: string) =>
  (await who.list<EventRegistration>(`eventregistrations?type=list&event.event_id=${made._id}&statusfield=${status}`))
    .rows;
const told = async (who: Visitor, { _id }: Pick<Event, '_id'>) =>
  (await who.list<Notification>('notifications?type=list')).rows
    .filter((one) => one.object?.object_id === _id)
    .map((one) => one.notification_message);
/** Who is in the event's group, and who asks to be. */
const groupOfEvent = (made: Event) =>
  Promise.all(
    ['ACTIVE', 'REQUESTED'].map(async (status) => {
      const asked = `groupId=${made.event_group!.group_id}&membership_status.lookup_name=${status}`;
      return (await owner.list<GroupMember>(`groupmembers?${asked}`)).rows.map(
        ({ user_profile }) => user_profile.f_name,
      );
    }),
  );

it('gives five seats to five of twenty who ask or are invited at once', async () => {
  const others = await Promise.all(['ridge.office', 'demo.admin', 'demo.user'].map((one) => server.signIn(one, 1)));
  const invited = 'Leo Aisha Ben Chloe Mateo Hana Isla Noor Grace Daniel Miriam Paula Vikram'.split(' ');
  const made = await make({ seat_limit: 5, register_owner: false });
  const outcomes = await Promise.all([
    ...[admin, maya, arjun, fan, ...others].map((who) => request(who, made)),
    ...invited.map((name) => invite(owner, made, name)),
  ]);
  expect(outcomes.filter((one) => one === '2020')).toHaveLength(15);
  const { count_requested_registrations: asking, count_invited_registrations: asked } = await read(owner, made);
  expect(asking! + asked!).toBe(5);
});

it('keeps a place taken that was given up, and says so to whom it refuses', async () => {
  const made = await make({ seat_limit: 2, invitesObj: [person('Maya')] });
  const refusal = async () => (await arjun.ask('POST', 'eventregistrations?action=request', to(made))).body;
  expect(await refusal()).toMatchObject({ code: '2020', text: 'VALIDATION_MESSAGES.2020' });
  await move(maya, maya, made, 'is_rejected');
  expect(await refusal()).toMatchObject({ code: '2020', text: 'EVENTS.FULL_WITH_GIVEN_UP' });
});

it('lets only the right person make each move, and keeps the counters and the group in step', async () => {
  const made = await make({ create_group: true, event_group_name: 'Dinner guests' });
  const inGroup = async () => (await owner.get<Group>(`groups/${made.event_group!.group_id}`)).count_active_members;
  await request(maya, made);
  expect(await request(maya, made)).toBe('NOT_POSSIBLE');
  expect(await members(maya, made, 'is_active')).toEqual([]);
  expect(await move(maya, maya, made, 'is_active')).toBe(403);
  expect(await move(owner, maya, made, 'is_active')).toBe(200);
  expect([await inGroup(), (await members(maya, made, 'is_active')).length]).toEqual([2, 2]);
  expect(await told(maya, made)).toEqual(['You have a place at Team dinner']);

  const appoint = async (who: Visitor) =>
    outcome(
      await who.ask('PATCH', `eventregistrations/${(await ownOf(maya, made))._id}?action=coordinator`, {
        isCoordinator: 'YES',
      }),
    );
  expect(await invite(maya, made, 'Arjun')).toBe('NOT_POSSIBLE');
  expect([await appoint(maya), await appoint(admin), await appoint(owner)]).toEqual([403, 403, 200]);
  await invite(maya, made, 'Arjun', 'Arjun', 'Maya');
  expect(await move(owner, arjun, made, 'is_active')).toBe(403);
  for (const status of ['is_rejected', 'is_invited', 'is_active'])
    expect(await move(arjun, arjun, made, status)).toBe(200);

  // Undoing the owner's answer would be a way around it.
  await request(fan, made);
  await move(owner, fan, made, 'REJECTED');
  expect(await move(fan, fan, made, 'is_invited')).toBe('NOT_POSSIBLE');

  expect(await move(admin, owner, made, 'BLOCKED')).toBe(403);
  expect(await move(admin, maya, made, 'BLOCKED')).toBe(200);
  expect(await read(owner, made)).toMatchObject({
    coordinators: [],
    count_active_registrations: 2,
    count_rejected_registrations: 1,
    count_invited_registrations: 0,
  });
  expect([
    await inGroup(),
    (await members(owner, made, 'is_active')).length,
    (await members(arjun, made, 'is_active')).length,
  ]).toEqual([2, 3, 2]);
});

it('keeps out who is blocked, whichever enterprise they ask from', async () => {
  await server.admit('ridge.fan', 3);
  const elsewhere = await server.signIn('ridge.fan', 3);
  const [made, other] = [await make(), await make()];
  await request(fan, made);
  await move(owner, fan, made, 'is_active');
  expect(await move(owner, fan, made, 'BLOCKED')).toBe(200);
  expect([await request(elsewhere, made), await request(elsewhere, other)]).toEqual(['NOT_POSSIBLE', 200]);

  const running = await make({
    start_datetime: inHours(-1),
    registration_close_datetime: inHours(-1),
    invitesObj: [person('Felix')],
  });
  await move(fan, fan, running, 'is_active');
  expect(await act(fan, running, 'checkin')).toBe(200);
  await move(owner, fan, running, 'BLOCKED');
  expect(await act(elsewhere, running, 'checkout')).toBe('NOT_POSSIBLE');
});

it('shows a private event to its own people, each in the right tab', async () => {
  const made = await make({ privacy_type: code('PRIVATE'), invitesObj: [person('Maya')] });
  const open = await make();
  await request(maya, open);
  const tab = async (who: Visitor, query: string) =>
    (await who.list<Event>(`events?type=list&status=${query}`)).rows
      .map(({ _id }) => _id)
      .filter((id) => id >= made._id);
  expect([await tab(maya, 'ACTIVE&own=true'), await tab(maya, 'REQUESTED'), await tab(maya, 'OTHERS')]).toEqual([
    [made._id],
    [open._id],
    [],
  ]);
  expect([await tab(arjun, 'OTHERS'), await request(arjun, made)]).toEqual([[open._id], 404]);
  await maya.ask('PATCH', `eventregistrations/${open._id}?action=withdraw`, {});
  expect((await ownOf(maya, open)).registration_status).toMatchObject({ is_canceled: true, lookup_name: 'CANCELLED' });
  expect(outcome(await arjun.ask('PATCH', `events/${open._id}`, { is_enabled: false }))).toBe('NOT_POSSIBLE');
  await owner.ask('PATCH', `events/${open._id}`, { is_enabled: false });
  expect(await tab(arjun, 'OTHERS')).toEqual([]);
});

it('tells participants when an event is switched off and on again, coordinators among them once', async () => {
  const made = await make({ coordinators: [person('Maya')], invitesObj: [person('Maya'), person('Arjun')] });
  const before = (await told(maya, made)).length;
  const turn = async (is_enabled: boolean) => {
    expect((await owner.ask('PATCH', `events/${made._id}`, { is_enabled })).status).toBe(200);
    return [(await told(maya, made)).length - before, (await told(arjun, made))[0]];
  };
  expect(await turn(false)).toEqual([1, 'Team dinner has been switched off and does not take place for now']);
  expect(await turn(true)).toEqual([1, 'Team dinner takes place after all']);

  // Its people can't open it meanwhile.
  await owner.put(`events/${made._id}`, { is_enabled: false, start_datetime: inHours(30), duration: 90 });
  await owner.put(`events/${made._id}`, { start_datetime: inHours(26), duration: 90 });
  expect((await told(arjun, made))[0]).toContain('has been switched off');
  await turn(true);
  const latest = (await told(arjun, made)).slice(0, 2).sort();
  expect(latest).toEqual(['Team dinner has a new time or place', 'Team dinner takes place after all']);
});

it('invites to an event that is off once it is on, and takes back what can’t be opened meanwhile', async () => {
  const made = await make({ invitesObj: [person('Arjun')] });
  const turn = async (one: Event, is_enabled: boolean) => {
    await owner.ask('PATCH', `events/${one._id}`, { is_enabled });
    return Promise.all([arjun, maya].map((who) => told(who, one)));
  };
  const [invited, off, on] = [
    'Clara Bennett invited you to Team dinner',
    'Team dinner has been switched off and does not take place for now',
    'Team dinner takes place after all',
  ];
  expect(await turn(made, false)).toEqual([[off], []]);
  expect([await invite(owner, made, 'Maya'), await told(maya, made)]).toEqual([200, []]);
  expect(await turn(made, true)).toEqual([[on, invited], [invited]]);

  const unborn = await make({ is_enabled: false, invitesObj: [person('Arjun')] });
  expect(await told(arjun, unborn)).toEqual([]);
  expect(await turn(unborn, true)).toEqual([[invited], []]);
});

it('takes the notice of a request or an invitation back once it has been answered or withdrawn', async () => {
  const made = await make({ coordinators: [person('Maya')] });
  const asks = async (who: Visitor) => (await told(who, made)).filter((text) => text.includes('asks to join'));
  await request(arjun, made);
  expect([await asks(owner), await asks(maya)]).toMatchObject([{ length: 1 }, { length: 1 }]);
  await move(owner, arjun, made, 'is_active');
  await request(fan, made);
  await fan.ask('PATCH', `eventregistrations/${made._id}?action=withdraw`, {});
  expect([await asks(owner), await asks(maya)]).toEqual([[], []]);
  await invite(owner, made, 'Rita');
  await move(owner, admin, made, 'is_canceled');
  expect(await told(admin, made)).toEqual(['Your invitation to Team dinner was withdrawn']);
  await invite(owner, made, 'Leo', 'Dana');
  const dana = await server.signIn('demo.admin', 1);
  expect(await told(dana, made)).toHaveLength(1);
  await move(dana, dana, made, 'is_active');
  expect(await told(dana, made)).toEqual([]);
  const appointed = async () => (await told(maya, made)).filter((text) => text.includes('coordinator')).length;
  expect(await appointed()).toBe(1);
  await owner.put(`events/${made._id}`, { coordinators: [] });
  expect(await appointed()).toBe(0);
});

it('names the day that an event of a series has in each reader’s own time zone', async () => {
  const { TIME_ZONES = [] } = await admin.get<Record<string, (LookupRef & { description: string })[]>>(
    '/assets/enterprises/1/lookup_codes/list/en.json',
  );
  const live = async (who: Visitor, offset: string) => {
    const [profile] = (await who.list('userprofiles')).rows;
    const default_timezone = TIME_ZONES.find(({ description }) => description.includes(`UTC${offset}`))!;
    await who.put(`userprofiles/${profile!._id}`, { preferences: { default_timezone } });
  };
  await Promise.all([live(maya, '+12'), live(arjun, '-08')]);
  const start_datetime = `${inHours(24 * 60).slice(0, 10)}T14:00:00.000Z`;
  const day = (days: number) => {
    const date = new Date(Date.parse(start_datetime) + days * 86_400_000);
    return date.toLocaleDateString('en-GB', { day: '2-digit', month: 'short', year: 'numeric', timeZone: 'UTC' });
  };
  const made = await make({
    event_name: 'Night watch',
    start_datetime,
    registration_close_datetime: start_datetime,
    period: code('WEEKLY'),
    repeat_until: inHours(24 * 75),
    invitesObj: [person('Maya'), person('Arjun')],
  });
  await act(owner, made, 'cancel', { reason_cancel: code('OTHER') });
  const heard = async (who: Visitor) => (await told(who, made))[0]!.replaceAll('-', ' ');
  expect(await heard(maya)).toContain(`(${day(1).replace('Sept', 'Sep')})`);
  expect(await heard(arjun)).toContain(`(${day(0).replace('Sept', 'Sep')})`);
});

it('makes a series with its invitations, and refuses what does not fit', async () => {
  const gym = (await owner.list<Facility>('facilities?type=list&search=Gymnasium')).rows[0]!;
  const inGym = {
    event_location_type: code('INTERNAL'),
    facility: { facility_id: gym._id },
    start_datetime: inHours(2400),
  };
  const weekly = {
    event_name: 'Morning drills',
    period: code('WEEKLY'),
    repeat_until: inHours(2400 + 24 * 15),
    invite_all: true,
    group: groupOf('Basketball'),
  };
  const first = await make({ ...inGym, ...weekly });
  const series = (await maya.list<Event>('events?type=list&status=INVITED&search=Morning drills')).rows;
  expect(series.map((one) => [one.start_datetime, one.series_id, one.address?.venue])).toEqual(
    [0, 168, 336].map((hours) => [
      new Date(Date.parse(first.start_datetime) + hours * 3_600_000).toISOString(),
      first._id,
      'Gymnasium',
    ]),
  );
  await act(owner, series[2]!, 'cancel', { reason_cancel: code('OTHER') });
  expect(await told(maya, series[2]!)).toEqual([
    expect.stringMatching(/^Morning drills \(\d\d-\w{3}-\d{4}\) has been cancelled$/),
  ]);

  const refused: [object, string | number][] = [
    [{ ...inGym, start_datetime: inHours(2400 + 169) }, '2014'],
    [{ ...inGym, start_datetime: inHours(24 * 400) }, '2023'],
    [{ ...inGym, duration: 49 * 60 }, '2024'],
    [{ coordinators: ['Maya', 'Arjun', 'Rita', 'Leo', 'Aisha', 'Ben'].map(person) }, '2025'],
    [{ create_group: true, event_group_name: 'basketball' }, '2030'],
    [{ invite_all: true, seat_limit: 3 }, '2031'],
    [{ period: code('DAILY'), repeat_until: inHours(24 * 100) }, '2032'],
    [{ registration_close_datetime: inHours(26) }, 400],
    [{ registration_fee: '-5' }, 400],
    [{ address: { ...address, city: '' } }, 400],
    [{ organizer: person('Maya') }, 403],
  ];
  for (const [more, wanted] of refused)
    expect(outcome(await owner.ask('POST', 'events', body(more))), JSON.stringify(more)).toBe(wanted);
});

it('takes an event from its start through an extension to its cancellation', async () => {
  const made = await make({
    start_datetime: inHours(-1),
    registration_close_datetime: inHours(-1),
    address: { ...address, city: 'Mysuru' },
    invitesObj: [person('Maya')],
  });
  expect([await request(arjun, made), await act(maya, made, 'checkin')]).toEqual(['NOT_POSSIBLE', 'NOT_POSSIBLE']);
  await move(maya, maya, made, 'is_active');
  const marks = [];
  for (const action of ['checkout', 'checkin', 'checkin', 'checkout']) marks.push(await act(maya, made, action));
  expect(marks).toEqual(['NOT_POSSIBLE', 200, 'NOT_POSSIBLE', 200]);

  const picture = maya.form(['eventsData', {}], ['eventImage', 'a.png', 'x']);
  expect(outcome(await maya.ask('PUT', `events/${made._id}`, picture))).toBe('NOT_POSSIBLE');
  const edited = await owner.put<Event>(`events/${made._id}`, {
    address: { ...address, city: 'Pune' },
    organizer: person('Maya'),
    is_canceled: true,
    registration_fee: '1,250.00',
    currency: code('INR'),
  });
  expect(edited).toMatchObject({
    address: { city: 'Mysuru' },
    organizer: { f_name: 'Clara' },
    registration_fee: '1250',
    end_datetime: made.end_datetime,
  });

  const extension = (hours: number) => ({ days: 0, hours, minutes: 30, reason_extend: code('OTHER') });
  expect([await act(owner, made, 'extend', extension(1)), await act(admin, made, 'extend', extension(3))]).toEqual([
    400,
    'NOT_POSSIBLE',
  ]);
  const madeUp = { ...extension(3), reason_extend: { lookup_id: 0, lookup_name: 'MADE_UP' } };
  expect(await act(owner, made, 'extend', madeUp)).toBe(400);
  await act(owner, made, 'extend', extension(3));
  const end = new Date(Date.parse(made.start_datetime) + 210 * 60_000).toISOString();
  expect(await read(owner, made)).toMatchObject({
    end_datetime: end,
    extend_time: end,
    registration_close_datetime: end,
  });

  await act(admin, made, 'cancel', { reason_cancel: code('OTHER') });
  expect((await read(maya, made)).status?.lookup_name).toBe('CANCELLED');
  expect(await told(maya, made)).toContain('Team dinner has been cancelled');
  expect(await move(maya, maya, made, 'is_canceled')).toBe(403);
});

it("keeps people's addresses and phone numbers from those who may not read their profiles", async () => {
  const made = await make({
    event_location_type: code('ONLINE'),
    event_url: 'https://meet.example.org/dinner',
    address: { address_line1: '4 Home Street' },
    invitesObj: [person('Maya')],
  });
  expect(made.address).toBeUndefined();
  const seenBy = async (who: Visitor) => JSON.stringify(await members(who, made, 'is_invited'));
  expect(await seenBy(admin)).toContain('address_line1');
  expect(await seenBy(owner)).not.toContain('address_line1');
  const seesNumbers = async (who: Visitor, { _id }: Event) =>
    (await who.list<InviteCandidate>(`events/${_id}?type=candidates`)).rows.some((one) => one.mobile_number);
  const admins = await make({ coordinators: [person('Rita')] });
  expect([await seesNumbers(owner, admins), await seesNumbers(admin, admins)]).toEqual([false, true]);
});

it('leads fans from the people of an event to the profiles that open for them, and to no others', async () => {
  const { coordinators = [] } = await read(fan, await make({ coordinators: ['Maya', 'Arjun', 'Rita'].map(person) }));
  const cards = coordinators.map((one) => one.user_profile_id as PersonCard);
  const led = cards.map((card) => !!profilePageOf(card, { me: 0, role: 'ENTERPRISE_EXTERNAL_USER' }));
  const opened = await Promise.all(cards.map(({ _id }) => fan.ask('GET', `userprofiles/${_id}`)));
  expect(led).toEqual(opened.map(({ status }) => status === 200));
  expect(new Set(led)).toEqual(new Set([true, false]));
});

it("opens the check-in as early as the event's window says", async () => {
  const lab = (await owner.list<Facility>('facilities?type=list&search=Science')).rows[0]!;
  const made = await make({
    event_location_type: code('INTERNAL'),
    facility: { facility_id: lab._id },
    start_datetime: inHours(0.5),
    registration_close_datetime: inHours(0),
    settings: { early_checkin_window_in_mins: 15 },
  });
  expect(await act(owner, made, 'checkin')).toBe('NOT_POSSIBLE');
  await owner.put(`events/${made._id}`, { settings: { early_checkin_window_in_mins: 45 } });
  expect(await act(owner, made, 'checkin')).toBe(200);
});

it('admits to an event with a fee only once the money is there', async () => {
  const group = { create_group: true, event_group_name: 'Paying guests' };
  const made = await make({ registration_fee: '350', currency: code('INR'), invitesObj: [person('Maya')], ...group });
  const pay = (who: Visitor, method: string, type: string, agreed: object = {}) =>
    who.ask(method, 'eventregistrations?Transaction=true', {
      ...to(made),
      status: 'ACTIVE',
      payment: { transaction_type: code(type), amount: 350, currency: code('INR'), status: 'PAID', ...agreed },
    });
  expect([await request(arjun, made), await move(maya, maya, made, 'is_active')]).toEqual(['2041', '2041']);

  // Nobody owes a fee that they haven't seen.
  for (const seen of [{ amount: 1 }, { currency: code('USD') }])
    expect(outcome(await pay(maya, 'PUT', 'CASH', seen))).toBe('CHANGED_MEANWHILE');
  expect(outcome(await pay(maya, 'PUT', 'CHECK'))).toBe(400);
  const codes = await maya.get<Record<string, LookupRef[]>>('/assets/enterprises/1/lookup_codes/list/en.json');
  const { lookup_id } = codes['TRANSACTION_TYPES']!.find(({ lookup_name }) => lookup_name === 'CHECK')!;
  const disguised = { transaction_type: { lookup_id, lookup_name: 'CASH' } };
  expect(outcome(await pay(maya, 'PUT', 'CASH', disguised))).toBe(400);
  await pay(maya, 'PUT', 'CASH');
  expect(await ownOf(maya, made)).toMatchObject({
    registration_status_field: 'is_requested',
    payment: { amount: 350, status: 'PENDING' },
  });
  // Whoever waits to be accepted pays no more than the others.
  await owner.put(`events/${made._id}`, { registration_fee: '300' });
  await move(owner, maya, made, 'is_active');
  expect((await ownOf(maya, made)).payment).toMatchObject({ amount: 300, status: 'PAID' });
  await owner.put(`events/${made._id}`, { registration_fee: '350' });

  const send = (address: string, sent: Record<string, string>) =>
    fetch(new URL(address, server.address), { method: 'POST', body: new URLSearchParams(sent), redirect: 'manual' });
  /** The gateway's answers to paying and to failing. */
  async function openGateway(who = arjun) {
    const { orderId } = (await pay(who, 'POST', 'PAYMENT')).body as GatewayOrder;
    const { url, fields } = await who.post<GatewayForm>('paymentorders?action=start', { orderId });
    const forms = (await (await send(url, fields)).text()).split('<form').slice(1);
    return forms.map((form) =>
      Object.fromEntries([...form.matchAll(/name="(\w+)" value="(.*?)"/g)].map(([, name, value]) => [name!, value!])),
    );
  }
  const callback = 'api/v1/payments';
  const [late, failure] = await openGateway();
  expect(await move(owner, arjun, made, 'is_active')).toBe('2041');
  await send(callback, failure!);
  const answer = (await openGateway())[0]!;
  expect(answer['TXNAMOUNT']).toBe('350.00');
  await send(callback, { ...answer, TXNID: 'forged' });
  expect((await ownOf(arjun, made)).registration_status_field).toBe('is_requested');
  await Promise.all([send(callback, answer), send(callback, answer)]);
  expect(await read(arjun, made)).toMatchObject({
    count_active_registrations: 3,
    eventRegistrationData: { payment: { status: 'PAID' } },
  });
  expect((await members(maya, made, 'is_active')).filter(({ payment }) => payment)).toHaveLength(1);

  const refunds = async (who: Visitor) => (await who.list('notifications?type=list&search=twice')).rows.length;
  expect(await refunds(owner)).toBe(0);
  await send(callback, late!);
  expect([await refunds(owner), await refunds(arjun)]).toEqual([1, 1]);

  // The gateway's page still takes the money of whoever has chosen cash since, when the fee had another currency.
  const [left] = await openGateway(fan);
  const currency = code('USD');
  await owner.put(`events/${made._id}`, { currency });
  expect(outcome(await pay(fan, 'PUT', 'CASH', { currency }))).toBe(200);
  await send(callback, left!);
  expect(await ownOf(fan, made)).toMatchObject({
    registration_status_field: 'is_active',
    payment: { transaction_type: { lookup_name: 'PAYMENT' }, amount: 350, currency: { lookup_name: 'INR' } },
  });
  expect(await groupOfEvent(made)).toEqual([['Arjun', 'Clara', 'Maya'], ['Felix']]);
  expect(await told(owner, { _id: made.event_group!.group_id })).toEqual(['Felix Moreau asked to join Paying guests']);
});

it('shows fans nobody else who is invited, and lets them into the group of an event only by those who run it', async () => {
  const invited = async (event_group_name: string, more: object) => {
    const made = await make({ create_group: true, event_group_name, seat_limit: 100, ...more });
    for (const who of [maya, fan]) expect(await move(who, who, made, 'is_active')).toBe(200);
    expect(await members(fan, made, 'is_active')).toMatchObject([{ user_profile: { f_name: 'Felix' } }]);
    expect(await members(fan, made, 'is_invited')).toEqual([]);
    return groupOfEvent(made);
  };
  const invitesObj = [person('Maya'), person('Felix')];
  expect(await invited('Chosen guests', { invitesObj })).toEqual([['Clara', 'Felix', 'Maya'], []]);
  expect(await invited('All guests', { invite_all: true })).toEqual([['Clara', 'Maya'], ['Felix']]);
});

it('takes a member who is made a fan out of the groups of events, until those who run them take the fan in', async () => {
  const weekly = { period: code('WEEKLY'), repeat_until: inHours(24 * 9) };
  const [trip, drills] = [
    await make({ create_group: true, event_group_name: 'Trip' }),
    await make({ create_group: true, event_group_name: 'Drills', ...weekly }),
  ];
  for (const made of [trip, drills]) {
    await request(arjun, made);
    await move(owner, arjun, made, 'is_active');
  }
  // Of the series, there is only a day left at which he has no seat.
  await act(owner, drills, 'cancel', { reason_cancel: code('OTHER') });
  const profile = `userprofiles/${person('Arjun').user_profile_id}`;
  const turnInto = (lookup_name: string) => admin.put(profile, { user_role: { lookup_id: -1, lookup_name } });
  await turnInto('ENTERPRISE_EXTERNAL_USER');
  expect([await groupOfEvent(trip), await groupOfEvent(drills)]).toEqual([
    [['Clara'], ['Arjun']],
    [['Clara'], []],
  ]);
  expect((await ownOf(arjun, trip)).registration_status_field).toBe('is_active');
  const ofTrip = { _id: trip.event_group!.group_id };
  expect(await told(owner, ofTrip)).toEqual(['Arjun Nair asked to join Trip']);
  const accepted = { currentStatus: 'is_active', user_profile: person('Arjun') };
  await owner.ask('PATCH', `groups/${ofTrip._id}?action=membership`, accepted);
  await turnInto('ENTERPRISE_END_USER');
  expect(await groupOfEvent(trip)).toEqual([['Arjun', 'Clara'], []]);
});

it('gives the address of a paid online event only to those who run it or have a place', async () => {
  const online = {
    event_location_type: code('ONLINE'),
    event_url: 'https://meet.example.org/masterclass',
    coordinators: [person('Arjun')],
    invitesObj: [person('Maya')],
  };
  const [paid, free] = [await make({ ...online, registration_fee: '350', currency: code('INR') }), await make(online)];
  const knowing = async (made: Event) => {
    const people = [owner, arjun, maya, fan, admin];
    const shown = await Promise.all(people.map((who) => who.list<Event>(`events?type=list&_id=${made._id}`)));
    const read = await Promise.all(people.map((who) => who.get<Event>(`events/${made._id}`)));
    expect(shown.map(({ rows }) => rows[0]!.event_url)).toEqual(read.map(({ event_url }) => event_url));
    return read.map(({ event_url }) => !!event_url);
  };
  expect(await knowing(free)).toEqual([true, true, true, true, true]);
  expect(await knowing(paid)).toEqual([true, true, false, false, false]);
  expect(outcome(await maya.ask('GET', 'events?type=list&sort=event_url$1'))).toBe(400);
  const payment = { transaction_type: code('CASH'), amount: 350, currency: code('INR') };
  await maya.ask('PUT', 'eventregistrations?Transaction=true', { ...to(paid), payment });
  expect(await knowing(paid)).toEqual([true, true, false, false, false]);
  await move(owner, maya, paid, 'is_active');
  expect(await knowing(paid)).toEqual([true, true, true, false, false]);

  // A coordinator doesn't say of themself that they have paid.
  await arjun.ask('POST', 'eventregistrations?Transaction=true', { ...to(paid), payment });
  expect([await move(arjun, arjun, paid, 'is_active'), await move(owner, arjun, paid, 'is_active')]).toEqual([
    403, 200,
  ]);
});

it('places a person in the building while they are checked in there, for their own enterprise only', async () => {
  const [room] = (await admin.list<Facility>('facilities?type=list&facility_code=F06')).rows;
  const start = inHours(0.1);
  const made = await make({
    event_location_type: code('INTERNAL'),
    facility: { facility_id: room!._id },
    start_datetime: start,
    registration_close_datetime: start,
    settings: { early_checkin_window_in_mins: 15 },
    invitesObj: [person('Arjun')],
  });
  const where = (who: Visitor) => who.get(`facilities/${person('Arjun').user_profile_id}?type=personbuilding`);
  await move(arjun, arjun, made, 'is_active');
  expect(await act(arjun, made, 'checkin')).toBe(200);
  expect(await where(owner)).toMatchObject({
    buildingCode: 'MAIN',
    currentFloor: 'First floor',
    facilityId: room!._id,
    person: { f_name: 'Arjun' },
  });
  expect(await where(await server.signIn('harbour.admin'))).toEqual({ buildingCode: '' });
  await act(arjun, made, 'checkout');
  expect(await where(owner)).not.toMatchObject({ facilityId: room!._id });
});

it('has its requests answered by administrators once its organizer has left', async () => {
  const made = await maya.post<Event>('events', body({ organizer: person('Maya') }));
  const waits = async (who: Visitor) => (await told(who, made)).filter((text) => text.includes('asks to join')).length;
  await request(arjun, made);
  expect([await waits(maya), await waits(admin)]).toEqual([1, 0]);
  const status = code('INACTIVE');
  await maya.ask('PATCH', `userprofiles/${person('Maya').user_profile_id}`, { status, unSubscribe: true });
  expect(await waits(admin)).toBe(1);
  await request(fan, made);
  expect(await waits(admin)).toBe(2);
});
