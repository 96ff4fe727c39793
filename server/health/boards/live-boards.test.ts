/*
 * Tests the live boards from outside, with sockets and HTTP requests of several visitors to one
 * running test server. The tests share that server and its records and run in order, so what one
 * changes is there for the next: the match's times, the cheers, and the settings of enterprises 1
 * and 3. `next` and `join` turn board messages into promises, and `eventually` repeats a check
 * until the server has caught up.
 */
import { io, type Socket } from 'socket.io-client';
import { afterAll, expect, test } from 'vitest';
import type { PersonOption } from '../../../domain/events/event-people.ts';
import type { Event } from '../../../domain/events/event.ts';
import {
  boardEvents,
  fanRoomOf,
  hallRoomOf,
  type BoardSocketMessage,
  type LiveEventMessage,
} from '../../../domain/health/boards/board-messages.ts';
import type { DashboardSettings, LumoraSettingsEntry } from '../../../domain/health/board-settings.ts';
import type { WellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import type { WellnessElementSetting } from '../../../domain/health/wellness-element-setting.ts';
import type { Group } from '../../../domain/social/groups/group.ts';
import type { EventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { eventually } from '../../engine/testing/eventually.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
/**
 * Each socket opened by `connect` is listed here, so that all can be closed together, at the end
 * or in the midst of a test.
 */
const sockets: Socket[] = [];
afterAll(() => sockets.forEach((socket) => socket.close()));

/**
 * Without reconnection a refused socket rejects at once, where it would otherwise go on trying
 * until the test times out.
 */
async function connect({ token }: Visitor): Promise<Socket> {
  const socket = io(server.address, { query: { token }, transports: ['websocket'], reconnection: false });
  sockets.push(socket);
  await new Promise<void>((resolve, reject) => socket.on('connect', resolve).on('connect_error', reject));
  return socket;
}

/**
 * Messages arrive under the name of their room. The promise resolves with the first one after this
 * call and stays pending if none comes, so call it before the act that causes the message.
 */
const next = <T>(socket: Socket, room: string) => new Promise<T>((resolve) => socket.once(room, resolve));
/**
 * The listener is set before the request goes out, so the answer can't slip past it.
 */
function join<T>(socket: Socket, room: string): Promise<T> {
  const first = next<T>(socket, room);
  socket.emit(boardEvents.JOIN, room);
  return first;
}

const admin = await server.signIn('ridge.admin');
const [fan, member, stranger] = await Promise.all(
  ['ridge.fan', 'ridge.member', 'harbour.admin'].map((account) => server.signIn(account)),
);
const HOUR = 3_600_000;
const inHours = (hours: number) => new Date(Date.now() + hours * HOUR).toISOString();
/**
 * The two events that start last. `match` is moved into the present on the next line, while
 * `later` keeps its times and serves as the match that isn't running.
 */
const [match, later] = (await admin.list<Event>('liveevents?type=list&sort=start_datetime$-1')).rows;
// The match now runs from an hour ago until an hour from now, so reports for it count during the
// tests.
await admin.ask('PATCH', `tournamentevents/${match!._id}`, { start_datetime: inHours(-1), end_datetime: inHours(1) });
const place = { enterprise_id: 1, event_id: match!._id };
const [fanRoom, hallRoom] = [fanRoomOf(place), hallRoomOf(place)];
/**
 * Makes separate entries, one for each act. `more` comes last and can add a star or a value.
 */
const acts = (kind: string, count: number, more: object = {}) =>
  Array.from({ length: count }, () => ({ wellness_element: kind, date: new Date().toISOString(), ...more }));

test('what fans report moves the boards of all, is cut to what a person can do, and outlasts the board', async () => {
  const [phone, other, hall] = await Promise.all([fan!, member!, admin].map(connect));
  // All three join before anything is reported, so the first messages show an untouched board.
  const { cards } = await join<BoardSocketMessage>(phone!, fanRoom);
  await join(other!, fanRoom);
  const before = await join<LiveEventMessage>(hall!, hallRoom);
  const star_id = cards![0]!.id;
  expect(cards![0]).toMatchObject({ cheerCount: 0, totalCheerCount: 0 });
  expect(before.eventLeaderBoardList).toEqual([]);

  // Both promises are made before the report is sent, for the messages may come right after it.
  const moved = [next<BoardSocketMessage>(other!, fanRoom), next<LiveEventMessage>(hall!, hallRoom)] as const;
  // Only part of this should count: the 26 cheers for a star on the board, 2 of the 10 whistles
  // and the 2 claps. The cheers for star 1, the pulse of 500, the unknown kind and the null have
  // to be left out without spoiling the rest.
  const entries = [
    ...acts('WHISTLES', 1),
    ...acts('CHEERS', 26, { star_id }),
    ...acts('CHEERS', 5, { star_id: 1 }),
    ...acts('WHISTLES', 9),
    ...acts('CLAPS', 2),
    ...acts('HEART_RATE', 1, { value: 500 }),
    ...acts('MADE_UP', 1),
    null,
  ];
  phone!.emit(boardEvents.REPORT, { ...place, team_id: 7, entries, user_profile_id: 1 });
  // 34 points are 26 cheers at 1, 2 whistles at 2 and 2 claps at 2. One fan is active, so the
  // average is that fan's own sum.
  expect(await moved[0]).toEqual({ Cheers: { [star_id]: 26 }, Fanmetric: { fmAvg: 34 } });
  const shown = await moved[1];
  expect(shown).toMatchObject({
    CHEERS: { latest_count: 26, total_count: 26 },
    WHISTLES: { total_count: 2 },
    HEART_RATE: { total_count: 0 },
    TOP_CHEERS: { total_count: 26, user_profile: { f_name: expect.any(String) } },
    eventLeaderBoardList: [{ Cheers: 26, Whistles: 2, Claps: 2, Heart_Rate: 0, FANMETRIC_POINTS: 34 }],
  });

  // A message on joining gives whole totals, unlike the one above, which carried only the cheers
  // that were added.
  const again = await join<BoardSocketMessage>(phone!, fanRoom);
  expect(again.cards![0]).toMatchObject({ cheerCount: 26, totalCheerCount: 26 });
  const stored = () =>
    fan!.list<WellnessTransaction>(`wellnesstrx?type=list&object.iot_event.iot_event_id=${match!._id}`);
  // Only claps and cheers are stored by the board. The whistles are missing because `unstored`
  // leaves them to the fans' apps, which the post below imitates.
  await eventually(async () => expect((await stored()).rows.map(({ value }) => Number(value)).sort()).toEqual([2, 26]));

  // 99 is far more than the fan has earned, which shows whether the server trims the value or
  // takes it as it is.
  const reading = async (name: string) => ({
    object: { iot_event: { iot_event_id: match!._id } },
    wellness_element: {
      wellness_element_id: (await fan!.get<{ ID: number }[]>(`wellnesselements?type=drop&search=${name}`))[0]!.ID,
    },
    value: 99,
  });
  // Cheers can't be posted directly. Whistles can, but are cut to the 2 that were earned, and a
  // second post for the same match is a conflict.
  expect((await fan!.ask('POST', 'wellnesstrx', await reading('CHEERS'))).status).toBe(400);
  expect(await fan!.post('wellnesstrx', await reading('WHISTLES'))).toMatchObject({ value: 2 });
  expect((await fan!.ask('POST', 'wellnesstrx', await reading('WHISTLES'))).status).toBe(409);

  phone!.emit(boardEvents.REPORT, { ...place, team_id: 7, entries: acts('CHEERS', 1, { star_id }) });
  await eventually(async () => expect((await stored()).rows.map(({ value }) => Number(value)).sort()).toContain(27));
  // Still three rows for cheers, claps and whistles: the 27th cheer raised the existing record and
  // didn't add one.
  expect((await stored()).rows).toHaveLength(3);
});

test('a running match has figures of all kinds at the first start', async () => {
  // Finds events that have started by now and end from now on.
  const now = new Date().toISOString();
  const running = encodeURIComponent(
    JSON.stringify({ start_datetime: { end_date: now, is_time: true }, end_datetime: { start_date: now } }),
  );
  const [match] = (await admin.list<Event>(`liveevents?type=list&advSearchString=${running}`)).rows;
  const room = hallRoomOf({ enterprise_id: 1, event_id: match!._id });
  const hall = await connect(admin);
  // The first to name the board, and wrongly.
  hall.emit(boardEvents.REPORT, { enterprise_id: 1, event_id: String(match!._id), entries: [] });
  // The join follows the malformed report on the same socket, so full figures here show that the
  // report did the board no harm.
  const figures = await join<LiveEventMessage>(hall, room);
  // The seed of sample cheers takes seven fans, fewer than the ten that a leaderboard can hold.
  expect(figures.eventLeaderBoardList).toHaveLength(7);
  const { rows } = await admin.list<EventParticipant>(
    `eventparticipants?type=list&iot_event.iot_event_id=${match!._id}`,
  );
  // Each team's own room needs a pulse. The seeded ones start at 88, and the pairing of fans with
  // teams spreads them.
  for (const { team } of rows) {
    const { Heart_Rate } = await join<BoardSocketMessage>(
      hall,
      fanRoomOf({ enterprise_id: 1, event_id: match!._id, team_id: team.team_id }),
    );
    expect(Heart_Rate?.hrAvg, team.team_name).toBeGreaterThan(60);
  }
  // The leaderboard is a list and has no `total_count`, so an object with 1 takes its place and
  // the loop can treat all keys alike. The key is passed as the message, to tell which figure
  // failed.
  for (const [key, { total_count }] of Object.entries({ ...figures, eventLeaderBoardList: { total_count: 1 } }))
    expect(total_count, key).toBeGreaterThan(0);
});

test('one enterprise neither sees nor moves the boards of another', async () => {
  const [own, foreign] = await Promise.all([fan!, stranger!].map(connect));
  // `onAny` catches messages of all rooms, including ones that the test didn't expect.
  const heard: unknown[] = [];
  foreign!.onAny((event) => heard.push(event));
  foreign!.emit(boardEvents.JOIN, hallRoom);
  // Names the stranger's own enterprise with the event of another; this combination must stay
  // silent as well.
  foreign!.emit(boardEvents.JOIN, hallRoomOf({ ...place, enterprise_id: 3 }));
  foreign!.emit(boardEvents.REPORT, { ...place, entries: acts('CHEERS', 5) });
  // This permitted join is sent last, so the requests before it have gone out by the time its
  // answer arrives.
  await join(foreign!, hallRoomOf({ enterprise_id: 3 }));
  await join(own!, hallRoom);
  // Exactly one message: the answer to the join of the stranger's own room.
  expect(heard).toEqual([hallRoomOf({ enterprise_id: 3 })]);
});

test('a private event has its board and its readings for those who see it', async () => {
  const people = await admin.get<PersonOption[]>('events?type=coordinators');
  // The `!` fails the test at once if the test data has no coordinator of that first name.
  const person = (name: string) => ({ user_profile_id: people.find(({ f_name }) => f_name === name)!._id });
  const groups = (await admin.list<Group>('groups?type=list')).rows;
  const made = await admin.post<Event>('events', {
    event_name: 'Board meeting',
    organizer: person('Rita'),
    group: [{ group_id: groups.find(({ group_name }) => group_name === 'All')!._id }],
    privacy_type: { lookup_id: 1, lookup_name: 'PRIVATE' },
    event_location_type: { lookup_id: 1, lookup_name: 'EXTERNAL' },
    address: {
      venue: 'Library',
      address_line1: '2 Quay Street',
      city: 'Kochi',
      country: { lookup_id: 1, lookup_name: 'INDIA' },
    },
    start_datetime: inHours(24),
    registration_close_datetime: inHours(24),
    duration: 90,
    seat_limit: 20,
  });
  const rooms = [fanRoomOf, hallRoomOf].map((roomOf) => roomOf({ enterprise_id: 1, event_id: made._id }));
  const own = fanRoomOf({ enterprise_id: 1 });
  // Asks for both rooms of the event and then for the enterprise's own board, whose answer shows
  // that the socket works. The set is live: the listeners stay, so messages that come after the
  // return are still added.
  const heardBy = async (who: Visitor) => {
    const socket = await connect(who);
    const heard = new Set<string>();
    for (const room of [...rooms, own]) socket.on(room, () => heard.add(room));
    for (const room of rooms) socket.emit(boardEvents.JOIN, room);
    await join(socket, own);
    // Leaves again because a later test needs the enterprise's own board to be without viewers.
    socket.emit(boardEvents.LEAVE, own);
    return heard;
  };
  const [pulse] = await admin.get<{ ID: number }[]>('wellnesselements?type=drop&search=Heart Rate');
  const reading = {
    object: { iot_event: { iot_event_id: made._id } },
    wellness_element: { wellness_element_id: pulse!.ID },
    value: 99,
  };
  const write = async (who: Visitor) => (await who.ask('POST', 'wellnesstrx', reading)).status;
  // Seeing the boards and storing a reading must go together, so both are checked for the same
  // visitor.
  const isOpenTo = async (who: Visitor) => {
    const heard = await heardBy(who);
    await eventually(() => expect(heard).toEqual(new Set([...rooms, own])));
    expect(await write(who)).toBe(200);
  };

  await isOpenTo(admin);
  // Taken before the invitation, while neither the fan nor the member may see the event.
  const strangers = await Promise.all([fan!, member!].map(heardBy));
  // The reply is 404, as for an event that doesn't exist.
  expect([await write(fan!), await write(member!)]).toEqual([404, 404]);
  await admin.post('eventregistrations?action=invite', {
    event: { event_id: made._id },
    invitedMembers: [person('Maya')],
  });
  await isOpenTo(member!);
  // Checked last on purpose. The sets go on filling, so a message that reached these sockets late
  // would show up here too.
  expect(strangers).toEqual([new Set([own]), new Set([own])]);
});

test('nobody cheers at a match that is not running', async () => {
  const room = hallRoomOf({ ...place, event_id: later!._id });
  const [phone, hall] = await Promise.all([fan!, admin].map(connect));
  // The star comes from a board that is open, so a wrong star can't be the reason why the cheers
  // don't count.
  const { cards } = await join<BoardSocketMessage>(phone!, fanRoom);
  phone!.emit(boardEvents.REPORT, {
    ...place,
    event_id: later!._id,
    entries: acts('CHEERS', 5, { star_id: cards![0]!.id }),
  });
  // The phone joins on the same socket after its report, which gives the report time to be dealt
  // with before the hall looks.
  await join(phone!, room);
  expect((await join<LiveEventMessage>(hall!, room)).CHEERS).toMatchObject({ total_count: 0 });
});

// Each row gives the option's name, a value that is wrong in one place, and the path of the field
// that the reply must name. A list entry is named by its position, as in `entries.0.weightage`.
test.each([
  ['dashboardSettings', { scheduler_frequency_in_event_sec: 0 }, 'scheduler_frequency_in_event_sec'],
  ['dashboardSettings', { dashboard_lables: { user_hr: 'x'.repeat(41) } }, 'dashboard_lables.user_hr'],
  ['dashboardSettings', 'often', 'configoption_json'],
  ['lumoraSettings', [{ widget_element_obj: { ID: 1, NAME: 'CHEERS' }, weightage: -1 }], 'entries.0.weightage'],
])('%s that the form would refuse are refused: %j', async (name, configoption_json, field) => {
  const [option] = (await admin.list<{ _id: number }>(`configoptions?type=list&configoption_name=${name}`)).rows;
  const reply = await admin.ask('PATCH', `configoptions/${option!._id}`, { configoption_json });
  expect(reply).toMatchObject({ status: 400, body: { field } });
});

test('the points follow the weights, and the labels the names, that an enterprise gives', async () => {
  type Option = { _id: number; configoption_json: LumoraSettingsEntry[] };
  const [option] = (await admin.list<Option>('configoptions?type=list&configoption_name=lumoraSettings')).rows;
  const changes: Record<string, object> = { CHEERS: { weightage: 3 }, CLAPS: { enabled: false } };
  // Entries without a change spread undefined and stay as they are, so the whole list goes back
  // with just two of them altered.
  const configoption_json = option!.configoption_json.map((one) => ({ ...one, ...changes[one.widgetElementName] }));
  await admin.ask('PATCH', `configoptions/${option!._id}`, { configoption_json });
  type Board = { _id: number; configoption_json: DashboardSettings };
  const [board] = (await admin.list<Board>('configoptions?type=list&configoption_name=dashboardSettings')).rows;
  const dashboard_lables = { my_fan_metric: 'Roar' };
  await admin.ask('PATCH', `configoptions/${board!._id}`, {
    configoption_json: { ...board!.configoption_json, dashboard_lables },
  });
  // Nobody looks at the enterprise's own board, so it is read afresh.
  const phone = await connect(fan!);
  const own = { enterprise_id: 1 };
  const { cards, points, labels } = await join<BoardSocketMessage>(phone, fanRoomOf(own));
  // A disabled kind weighs 0. CHEERS has the new weight, and the other three keep theirs.
  expect(points).toEqual({ CHEERS: 3, CLAPS: 0, WAVES: 2, WHISTLES: 2, HEART_RATE: 4 });
  expect(labels).toMatchObject(dashboard_lables);
  const moved = next<BoardSocketMessage>(phone, fanRoomOf(own));
  // 12 cheers at 3 and one clap at 0 make the 36 points expected below.
  phone.emit(boardEvents.REPORT, {
    ...own,
    entries: [...acts('CHEERS', 12, { star_id: cards![0]!.id }), ...acts('CLAPS', 1)],
  });
  expect(await moved).toMatchObject({ Fanmetric: { fmAvg: 36 } });
});

test('boards say when cheers count, and have none where the enterprise has switched them off', async () => {
  const laterRoom = fanRoomOf({ ...place, event_id: later!._id });
  // The match isn't running, so the board is closed, yet it can still be joined. Enterprise 1 has
  // switched nothing off.
  expect(await join<BoardSocketMessage>(await connect(fan!), laterRoom)).toMatchObject({ isOpen: false, off: [] });

  const elements = await stranger!.get<{ ID: number; NAME: string }[]>('wellnesselements?type=drop');
  // Done for enterprise 3, so the boards of enterprise 1 that the other tests use keep all their
  // kinds.
  for (const name of ['CHEERS', 'Heart Rate'])
    await stranger!.post<WellnessElementSetting>('wellnesselementconfigurations', {
      wellness_element: { wellness_element_id: elements.find(({ NAME }) => NAME === name)!.ID },
      is_enabled: false,
    });
  // A board that nobody looks at any more is read afresh.
  sockets.splice(0).forEach((socket) => socket.close());
  const phone = await connect(stranger!);
  const room = fanRoomOf({ enterprise_id: 3 });
  // Each try leaves the room again. If a try still finds the old rules, the board is then without
  // viewers and the next one can meet a fresh reading.
  await eventually(async () => {
    const first = await join<BoardSocketMessage>(phone, room);
    phone.emit(boardEvents.LEAVE, room);
    // With cheers off `rulesOf` gives no stars, hence no cards. `isOpen` is true because a board
    // without a match has no closing time.
    expect(first).toMatchObject({ isOpen: true, off: ['CHEERS', 'HEART_RATE'], cards: [] });
  });
});
