/*
 * Tests over HTTP what the map gets: floors, reservations, events, popups and published files. The
 * test server, the admin's session and the list of facilities are set up once, before the first
 * test, and the helpers build on them. Records made by one test stay on the server for the next,
 * so the bookings use F04 and the event uses F01.
 */
import { expect, it } from 'vitest';
import type { DefaultUiSettings } from '../../domain/admin/tenants/default-ui-settings.ts';
import { profileIdOf } from '../../domain/events/event-rules.ts';
import type { Event } from '../../domain/events/event.ts';
import type { FacilityReservation } from '../../domain/facilities/reservations/reservation.ts';
import type { Facility } from '../../domain/facilities/sites/facility.ts';
import type { HeatMapData } from '../../domain/maps/heat-map.ts';
import type { FacilitiesMapReply } from '../../domain/maps/map-features.ts';
import { floorRequestOf } from '../../domain/maps/map-url-params.ts';
import type { LookupRef } from '../../domain/records/references.ts';
import { startTestServer } from '../engine/testing/test-server.ts';
import { Visitor } from '../engine/testing/visitor.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
/**
 * The helpers know only the facilities in this reply, at most 100 of them.
 */
const { rows: places } = await admin.list<Facility>('facilities?type=list&limit=100');
/**
 * Throws for a code that isn't in the list, so a misspelt code fails at once.
 */
const idOf = (code: string) => places.find((one) => one.facility_code === code)!._id;
/**
 * Builds the request with the domain's own floorRequestOf, then takes off the prefix, since the
 * paths given to the visitors here go without it.
 */
const pathOf = (code: string, dates = {}, floorId?: number) =>
  floorRequestOf({ cfleetid: String(idOf(code)), ...dates }, floorId).replace('api/v1/', '');
const published = (path: string) => fetch(`${server.address}/assets/enterprises/1/${path}`);

/**
 * Times are relative to the real clock, because which reservation is due depends on the present
 * moment.
 */
const at = (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString();
/**
 * An existing reservation lends its holder to the bookings made below.
 */
const sample = (await admin.list<FacilityReservation>('facilityreservations?type=list')).rows[0]!;
const { reserved_by } = sample;
const book = (from: number, to: number) =>
  admin.post<FacilityReservation>('facilityreservations', {
    facility: { facility_id: idOf('F04') },
    reserved_by,
    start_datetime: at(from),
    end_datetime: at(to),
  });
/**
 * Looks at F04 alone, so reservations of other facilities on the floor don't disturb the exact
 * comparisons.
 */
const heldIn = async (path: string, who = admin) =>
  (await who.get<FacilitiesMapReply>(path)).reservationsData.filter((one) => one.facility!.facility_id === idOf('F04'));

it('gives the whole floor of a facility, to its own enterprise only', async () => {
  const reply = await admin.get<FacilitiesMapReply>(pathOf('F01'));
  const codes = reply.facilitiesData.map((one) => one.facility_code);
  // F01 brings the floor's own record, FIRST, and its neighbour F09, but not G01, which lies on
  // another floor.
  expect(codes).toEqual(expect.arrayContaining(['FIRST', 'F01', 'F09']));
  expect(codes).not.toContain('G01');
  // The floor id decides: asking for G01 with the id of FIRST gives the same reply as asking for
  // F01.
  expect(await admin.get(pathOf('G01', {}, idOf('FIRST')))).toEqual(reply);
  // A facility such as TRACK comes alone.
  expect((await admin.get<FacilitiesMapReply>(pathOf('TRACK'))).facilitiesData).toHaveLength(1);
  expect((await (await server.signIn('harbour.admin')).ask('GET', pathOf('F01'))).status).toBeGreaterThan(400);
  // The text 'undefined' in place of an id is refused instead of giving an empty list.
  expect((await admin.ask('GET', 'facilities?type=list&facility_id=undefined&map_locate=true')).status).toBe(400);
});

it('shows the reservation that is due, or those of a range, and hides from guests whose they are', async () => {
  // 43,200 minutes are 30 days, far too late to be due, so F04 shows nothing at first.
  const later = await book(43_200, 43_260);
  expect(await heldIn(pathOf('F04'))).toEqual([]);
  // The two bookings are made one after the other, 5 to 10 and 11 to 14 minutes from now. Only the
  // nearer one is expected.
  const [next] = [await book(5, 10), await book(11, 14)];
  // The comparison below is exact, so even the admin gets no more of the holder than the id.
  const holder = { user_profile_id: reserved_by.user_profile_id };
  const due = { _id: next._id, facility: { facility_id: idOf('F04') } };
  expect(await heldIn(pathOf('F04'))).toEqual([{ ...due, reserved_by: holder }]);

  // The guest's token comes in a response header. With it, the same reservation arrives without
  // reserved_by.
  const { headers } = await server.visitor.ask('POST', 'users?action=GuestLogin', { enterprise: { enterprise_id: 1 } });
  expect(await heldIn(pathOf('F04'), new Visitor(server.address, headers.get('token')!))).toEqual([due]);

  // The first ten characters of the ISO time are its day in UTC.
  const day = later.start_datetime.slice(0, 10);
  // A range works the same with and without a floor id. It replaces the search for what is due, so
  // the bookings of the next minutes are absent.
  for (const floorId of [undefined, idOf('FIRST')])
    expect(await heldIn(pathOf('F04', { cstdate: day, ceddate: day }, floorId))).toMatchObject([{ _id: later._id }]);
  expect((await admin.ask('GET', pathOf('F04', { cstdate: 'x', ceddate: day }))).status).toBe(400);
});

it("shows an event as its organizer's hold on the room, by name only to those who may read it", async () => {
  // A listed event serves as the model, so the new one needs only the values that matter here.
  const [model] = (await admin.list<Event>('events?type=list&search=Book week')).rows as [Event];
  const types = await admin.get<(LookupRef & { _id: number })[]>(
    'lookupcodes?type=drop&lookupType.lookup_type_name=EVENT_TYPES',
  );
  // The event starts in one minute, so its hold on F01 is the kind that the map shows without a
  // range.
  const made = await admin.post<Event>('events', {
    ...model,
    event_image_name: undefined,
    event_image_path: undefined,
    coordinators: [],
    facility: { facility_id: idOf('F01') },
    privacy_type: { lookup_id: types.find((one) => one.lookup_name === 'PRIVATE')!._id, lookup_name: 'PRIVATE' },
    organizer: { ...model.organizer, user_profile_id: profileIdOf(model.organizer) },
    start_datetime: at(1),
    duration: 30,
    registration_close_datetime: at(1),
  });
  // The hold carries the event's own id, so the popup asks for a reservation by that id.
  const popup = `facilityreservations/${made._id}?maplocate=true`;
  const holdFor = async (who: Visitor) =>
    (await who.get<FacilitiesMapReply>(pathOf('F01'))).reservationsData.find(({ _id }) => _id === made._id);
  expect(await holdFor(admin)).toHaveProperty('reserved_by.user_profile_id', profileIdOf(model.organizer));
  expect(await admin.get(popup)).toMatchObject({
    reservation_status: { lookup_name: 'RESERVED' },
    event: { event_id: made._id },
    eventsData: { privacy_type: { lookup_name: 'PRIVATE' } },
  });
  const member = await server.signIn('ridge.athlete');
  // The exact comparison proves that the member sees the room as held but not by whom.
  expect(await holdFor(member)).toEqual({ _id: made._id, facility: { facility_id: idOf('F01') } });
  const booked = `facilityreservations/${sample._id}?maplocate=true`;
  const stranger = await server.signIn('harbour.admin');
  // The member may not open the private event, and the other enterprise's admin may open neither
  // the event nor an ordinary booking. Either status will do.
  for (const [who, path] of [
    [member, popup],
    [stranger, popup],
    [stranger, booked],
  ] as const)
    expect([403, 404]).toContain((await who.ask('GET', path)).status);
});

it("gives a popup the facility's visuals by address", async () => {
  const { visuals, ...rest } = await admin.get<{ visuals: { visualFilePath: string }[] }>(
    `facilities/${idOf('F01')}?maplocate=true`,
  );
  expect(rest).toMatchObject({ facility_code: 'F01', floor_plan_facility_Obj: idOf('FIRST') });
  // HEAD is enough to show that the address leads to a file, without loading it.
  expect((await fetch(`${server.address}/${visuals[0]!.visualFilePath}`, { method: 'HEAD' })).status).toBe(200);
});

it('publishes the visits as heat, the busiest place last', async () => {
  const { facilities } = (await (await published('heatmap/heatmap.json')).json()) as HeatMapData;
  // The heat is a facility's visits divided by those of the busiest: with 3 and 6 visits, the
  // values are 0.5 and 1. The last point must therefore be exactly 1.
  expect(facilities.at(-1)).toEqual({ lat: expect.any(Number), lang: expect.any(Number), heatvalue: 1 });
  // This needs at least two places with different numbers of visits.
  expect(facilities[0]!.heatvalue).toBeLessThan(1);
});

it("publishes the floor files for the enterprise's own kiosk angle", async () => {
  const [settings] = (await admin.list<DefaultUiSettings>('defaultuisettings?type=list')).rows;
  // The angle becomes part of the file's name, and the file must be there as soon as the change
  // has been answered.
  await admin.put(`defaultuisettings/${settings!._id}`, { map_settings: { rotation_angle: 30 } });
  expect((await published(`facilities/${idOf('FIRST')}/nav_path_30.json`)).status).toBe(200);
});
