import { expect, it } from 'vitest';
import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import type { Event } from '../../../domain/events/event.ts';
import type { TournamentEvent as Match } from '../../../domain/sports/tournaments/tournament-event.ts';
import type { FacilityReservation } from '../../../domain/facilities/reservations/reservation.ts';
import type { Facility } from '../../../domain/facilities/sites/facility.ts';
import type { BuildingLocation } from '../../../domain/facilities/sites/locating.ts';
import type { Notification } from '../../../domain/notifications/notification.ts';
import type { ServerError } from '../../../domain/records/list-reply.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Answer, Visitor } from '../../engine/testing/visitor.ts';

const PATH = 'facilityreservations';
const server = await startTestServer();
const [admin, member, coach] = (await Promise.all(
  ['ridge.admin', 'ridge.member', 'ridge.coach'].map((account) => server.signIn(account)),
)) as [Visitor, Visitor, Visitor];

const { rows: samples } = await admin.list<FacilityReservation>(`${PATH}?type=list&limit=50`);
const sample = (notes: string) => samples.find((one) => one.notes?.startsWith(notes))!;
const [memberRef, coachRef] = [sample('Study group').reserved_by, sample('Going through').reserved_by];
const cancelReason = sample('Editing').reason_cancel;
const places = (await admin.list<Facility>('facilities?type=list&limit=100')).rows;
const room = (code: string) => ({ facility_id: places.find((one) => one.facility_code === code)!._id });
const codes = await admin.get<(LookupRef & { _id: number })[]>(
  'lookupcodes?type=drop&lookupType.lookup_type_name=REASONS_RESERVATION_EXTEND',
);
const reason_extend = { lookup_id: codes[0]!._id, lookup_name: codes[0]!.lookup_name };

const BEGUN = Math.floor(Date.now() / 60_000) * 60_000;
const at = (hours: number) => new Date(BEGUN + hours * 3_600_000).toISOString();
const booking = (code: string, from: number, to: number, more = {}) => ({
  facility: room(code),
  reserved_by: memberRef,
  start_datetime: at(from),
  end_datetime: at(to),
  ...more,
});
const book = (...asked: Parameters<typeof booking>) => member.post<FacilityReservation>(PATH, booking(...asked));
const outcome = ({ status, body }: Answer) => (status < 400 ? 'done' : ((body as ServerError).code ?? status));
const step = async (who: Visitor, { _id }: FacilityReservation, status: string, more = {}) =>
  outcome(await who.ask('PATCH', `${PATH}/${_id}`, { status, ...more }));
const extend = (who: Visitor, { _id }: FacilityReservation, to: number) =>
  who.ask('PATCH', `${PATH}/${_id}?action=extend`, { end_datetime: at(to), reason_extend });

it('gives one hour to one of twenty who race for it, and the next hour to the next', async () => {
  const answers = await Promise.all(
    Array.from({ length: 20 }, () => member.ask('POST', PATH, booking('F04', 900, 901))),
  );
  expect(answers.map(outcome).toSorted()).toEqual([...Array<string>(19).fill('2014'), 'done']);
  const won = answers.find(({ status }) => status < 400)!.body as FacilityReservation;
  const next = await book('F04', 901, 902);
  expect(outcome(await extend(member, won, 901.5))).toBe('2014');
  expect(await step(member, next, 'CANCELLED')).toBe(400);
  expect(await step(member, next, 'CANCELLED', { reason_cancel: cancelReason })).toBe('done');
  expect((await extend(member, won, 901.5)).body).toMatchObject({
    start_datetime: at(900),
    extended_end_datetime: at(901.5),
    duration_in_mins: 90,
    extend_time: 30,
  });
  expect(outcome(await extend(member, won, 901))).toBe('2038');
  await member.remove(`${PATH}/${won._id}`);
});

it.each([
  ['too far ahead', booking('F04', 366 * 24, 366 * 24 + 1), '2023'],
  ['too long', booking('F04', 1000, 1049), '2024'],
  ['over already', booking('F04', -2, -1), '2037'],
  ['no room to book', booking('G-WC', 1, 2), '2039'],
  ['reversed', booking('F04', 2, 1), 400],
])('refuses a booking that is %s', async (_, body, code) => {
  expect(outcome(await member.ask('POST', PATH, body))).toBe(code);
});

it('checks in and out by the holder, in order and not too early, and keeps the stamps', async () => {
  const one = await book('F08', 1, 2, { check_in_datetime: at(0), is_closed: true, event: {} });
  expect(one).toMatchObject({ is_closed: false, facility_type: { facility_type_name: 'L31-Room' } });
  expect(await step(member, one, 'CHECKED_IN')).toBe('2036');
  await member.put(`${PATH}/${one._id}`, { start_datetime: at(0), facility: room('F04') });
  expect(await step(member, one, 'CLOSED')).toBe('NOT_POSSIBLE');
  expect(await step(coach, one, 'CHECKED_IN')).toBe(403);
  expect(await step(member, one, 'CHECKED_IN')).toBe('done');
  expect(await member.put(`${PATH}/${one._id}`, { end_datetime: at(3), check_in_datetime: null })).toMatchObject({
    facility: room('F08'),
    check_in_datetime: expect.any(String),
    duration_in_mins: 180,
  });
  for (const method of ['PUT', 'DELETE'])
    expect((await coach.ask(method, `${PATH}/${one._id}`, { notes: 'Mine now' })).status).toBe(403);
  expect(outcome(await extend(coach, one, 4))).toBe('NOT_POSSIBLE');
  expect(await step(member, one, 'CANCELLED', { reason_cancel: cancelReason })).toBe('NOT_POSSIBLE');
  expect(await step(admin, one, 'CLOSED')).toBe('done');
  expect(outcome(await extend(member, one, 4))).toBe('NOT_POSSIBLE');
  await member.remove(`${PATH}/${(await book('F08', 0, 3))._id}`);
});

it('tells the holder of what somebody else does with their reservation', async () => {
  const notices = async () =>
    (await member.list<Notification>('notifications?type=list&search=Classroom 2')).rows.map(
      ({ notification_message }) => notification_message,
    );
  const own = await book('F04', 700, 701);
  await step(member, own, 'CANCELLED', { reason_cancel: cancelReason });
  expect(await notices()).toEqual([]);
  const given = await admin.post<FacilityReservation>(PATH, booking('F04', 700, 701));
  await member.put(`${PATH}/${given._id}`, { end_datetime: at(702) });
  await admin.put(`${PATH}/${given._id}`, { notes: 'Bring your own chairs' });
  await admin.put(`${PATH}/${given._id}`, { end_datetime: at(703) });
  await admin.remove(`${PATH}/${(await book('F04', 710, 711))._id}`);
  await step(admin, given, 'CANCELLED', { reason_cancel: cancelReason });
  expect((await notices()).toSorted()).toEqual([
    'Rita Vance has cancelled your reservation of Classroom 2',
    'Rita Vance has changed the time of your reservation of Classroom 2',
    'Rita Vance has deleted your reservation of Classroom 2',
    'Rita Vance has reserved Classroom 2 for you',
  ]);
});

it('shares a room between events and reservations only where the one serves the other', async () => {
  const { event: named } = sample('Cloakroom');
  const held = await admin.get<Event>(`events/${named!.event_id}`);
  const same = { ...booking('G01', 0, 0), start_datetime: held.start_datetime, end_datetime: held.end_datetime };
  expect(outcome(await member.ask('POST', PATH, same))).toBe('2014');
  const serving = await member.post<FacilityReservation>(PATH, { ...same, event: named });
  expect(await member.get(`${PATH}/${serving._id}?maplocate=true`)).toMatchObject({
    eventsData: { event_name: 'Open evening' },
    facilityInfo: { settings: { is_transactable: true } },
  });
  const move = (hours: number) =>
    admin.ask('PUT', `events/${held._id}`, { start_datetime: at(hours), registration_close_datetime: at(hours) });
  const rival = await book('G01', 800, 801);
  expect(outcome(await move(800))).toBe('2014');
  await member.remove(`${PATH}/${rival._id}`);
  expect(outcome(await move(800))).toBe('done');
  expect((await member.get<FacilityReservation>(`${PATH}/${serving._id}`)).start_datetime).toBe(at(800));
});

it("keeps an event's rooms to its extended end where they are free, and gives them back when it is canceled", async () => {
  const reason = async () => {
    const [code] = await admin.get<typeof codes>(
      'lookupcodes?type=drop&lookupType.lookup_type_name=REASONS_EVENT_CANCEL',
    );
    return { lookup_id: code!._id, lookup_name: code!.lookup_name };
  };
  const [{ _id, event_name }] = (await admin.list<Event>('events?type=list&search=Shooting clinic')).rows as [Event];
  await coach.put(`events/${_id}`, { start_datetime: at(700), duration: 60, registration_close_datetime: at(700) });
  const event = { event_id: _id, event_name };
  const rooms = [await book('F04', 700, 701, { event }), await book('F05', 700, 701, { event })];
  rooms.push(await book('F08', 699, 700, { event }));
  const rival = await book('F05', 701, 702);
  const read = () => Promise.all([...rooms, rival].map((one) => admin.get<FacilityReservation>(`${PATH}/${one._id}`)));

  await coach.ask('PATCH', `events/${_id}?action=extend`, { duration: 120, reason_extend: await reason() });
  expect((await read()).map((one) => one.extended_end_datetime)).toEqual([702, 701, 700, 702].map(at));
  await coach.ask('PATCH', `events/${_id}?action=cancel`, { reason_cancel: await reason() });
  expect((await read()).map((one) => one.is_canceled)).toEqual([true, true, true, false]);
  await member.remove(`${PATH}/${rival._id}`);
});

it("moves a match's rooms with it, and gives them back when it is canceled", async () => {
  const { rows } = await admin.list<Match>('tournamentevents?type=list&limit=50');
  const { _id, iot_event_name } = rows.find((one) => one.statusDisplay === 'YET_TO_START')!;
  const iot_event = { iot_event_id: _id, iot_event_name };
  const times = (hours: number) => ({ start_datetime: at(hours), end_datetime: at(hours + 1) });
  await admin.put(`tournamentevents/${_id}`, times(720));
  const room = await member.post<FacilityReservation>(PATH, { ...booking('F08', 719, 721), event: null, iot_event });
  await admin.put(`tournamentevents/${_id}`, times(730));
  const read = () => admin.get<FacilityReservation>(`${PATH}/${room._id}`);
  expect(await read()).toMatchObject({ start_datetime: at(729), end_datetime: at(731) });
  await admin.ask('PATCH', `tournamentevents/${_id}?action=cancel`, {});
  expect(await read()).toMatchObject({ is_canceled: true });
});

it.each(['F06', 'FIRST', 'MAIN'])('counts what is ahead in %s for those who may close it', async (code) => {
  const ahead = (who: Visitor) => who.ask('GET', `facilities/${room(code).facility_id}?type=ahead`);
  const { count } = (await ahead(admin)).body as { count: number };
  const one = await book('F06', 600, 601);
  expect((await ahead(admin)).body).toEqual({ count: count + 1 });
  await step(member, one, 'CANCELLED', { reason_cancel: cancelReason });
  expect((await ahead(admin)).body).toEqual({ count });
  expect((await ahead(member)).status).toBe(403);
});

it('takes no bookings in a room of a closed floor or building, until it is open again', async () => {
  const codesOf = (await admin.get<(LookupRef & { _id: number })[]>(
    'lookupcodes?type=drop&lookupType.lookup_type_name=FACILITY_STATUSES',
  )) as (LookupRef & { _id: number })[];
  const turn = (code: string, name: string) => {
    const status = codesOf.find(({ lookup_name }) => lookup_name === name)!;
    return admin.ask('PATCH', `facilities/${room(code).facility_id}`, {
      status: { lookup_id: status._id, lookup_name: name },
    });
  };
  const { facility_id } = room('F06');
  const isOffered = async () =>
    (await member.get<{ ID: number }[]>('facilities?type=drop')).some(({ ID }) => ID === facility_id);
  const isClosed = async () => {
    const [one, { rows }, place] = await Promise.all([
      member.get<Facility>(`facilities/${facility_id}`),
      member.list<Facility>(`facilities?type=list&_id=${facility_id}`),
      member.get<BuildingLocation>(`facilities/${facility_id}?type=building`),
    ]);
    expect([rows[0]!.is_closed, !!one.closed_with, place.is_closed ?? false, !place.buildingCode]).toEqual(
      Array(4).fill(one.is_closed),
    );
    return one.is_closed;
  };
  const held = await book('F06', 620, 622);
  const change = async (more: object) => outcome(await member.ask('PUT', `${PATH}/${held._id}`, more));
  for (const code of ['FIRST', 'MAIN']) {
    expect((await turn(code, 'INACTIVE')).status).toBe(200);
    expect([outcome(await member.ask('POST', PATH, booking('F06', 610, 611))), await isOffered()]).toEqual([
      '2039',
      false,
    ]);
    expect(await isClosed()).toBe(true);
    expect([await change({ notes: code }), await change({ end_datetime: at(623) })]).toEqual(['done', '2039']);
    expect((await turn(code, 'ACTIVE')).status).toBe(200);
    expect([await isOffered(), await isClosed()]).toEqual([true, false]);
  }
  for (const one of [held, await book('F06', 610, 611)]) await member.remove(`${PATH}/${one._id}`);
});

it('names a private event to those only who can open it, and is found by its name by nobody', async () => {
  const [{ _id, event_name }] = (await member.list<Event>('events?type=list&search=chemistry')).rows as [Event];
  const held = await book('F04', 650, 651, { event: { event_id: _id, event_name }, reserved_by: coachRef });
  const named = async (who: Visitor) => (await who.get<FacilityReservation>(`${PATH}/${held._id}`)).event?.event_name;
  const shown = async () => [await named(member), await named(admin), await named(coach)];
  expect([held.event?.event_name, ...(await shown())]).toEqual([event_name, event_name, event_name, undefined]);
  await member.put(`events/${_id}`, { event_name: 'Physics for two' });
  expect(await shown()).toEqual(['Physics for two', 'Physics for two', undefined]);
  for (const query of ['search=physics', 'event.event_name=Physics for two', 'advSearchString={"event":"physics"}'])
    expect((await coach.list(`${PATH}?type=list&${query}`)).rows).toEqual([]);
  // Their form has no event to send.
  await coach.put(`${PATH}/${held._id}`, { event: null, notes: 'Six chairs' });
  expect(await shown()).toEqual(['Physics for two', 'Physics for two', undefined]);
  expect((await member.list(`${PATH}?type=list&event.event_id=${_id}`)).rows).toHaveLength(1);
  await member.remove(`${PATH}/${held._id}`);
});

it('offers events to serve apart from matches', async () => {
  const names = async (query: string) => (await member.get<Event[]>(query)).map(({ event_name }) => event_name);
  const offered = await names('events?type=drop&withoutMatches=true');
  expect(offered).toContain('Open evening');
  expect(offered).not.toContain('Monsoon Cup final');
  expect(await names('events?type=drop')).toContain('Monsoon Cup final');
});

it("keeps to the enterprise's number of open reservations, also when they are asked for at once", async () => {
  const [option] = (await admin.list<ConfigOption>('configoptions?type=list&configoption_name=tavrinPluginSettings'))
    .rows;
  const most = Number((option!.configoption_json as Record<string, unknown>)['max_reservations']);
  const rooms = ['F01', 'F02', 'F03', 'F04', 'F05', 'F06', 'F07'];
  const answers = await Promise.all(
    rooms.map((code) => coach.ask('POST', PATH, booking(code, 2000, 2001, { reserved_by: coachRef }))),
  );
  // The coach holds one already.
  expect(answers.map(outcome).filter((one) => one === '2035')).toHaveLength(rooms.length - most + 1);
});
