import { expect, it } from 'vitest';
import { buttonStates, popupActions, type BarCase } from './action-bar.ts';
import { bookmarkAt, bookmarkToFeature, fromGeoJSON, isDuplicate, type MapBookmark } from './map-bookmark.ts';
import { popupFields, popupLines } from './popup-lines.ts';
import { adaptedRecord, kindOf, recordRequestOf, type PopupRecord } from './popup-record.ts';

const [ME, OTHER] = [{ user_profile_id: 7 }, { user_profile_id: 8 }];
/** As replies about events name a person. */
const EXPANDED = { user_profile_id: { _id: 7 } } as never;
const ADMIN = { role: 'ENTERPRISE_ADMIN' };
const held = (lookup_name: string, reserved_by = OTHER): PopupRecord => ({
  _id: 5,
  is_transactable: true,
  reservation_status: { lookup_name },
  reserved_by,
});
const forEvent = (status: string, lookup_name: string, organizer = OTHER, registered = OTHER): PopupRecord => ({
  ...held(status),
  event: { event_id: 9 },
  eventsData: { organizer, privacy_type: { lookup_name } },
  eventRegistrationsData: [{ user_profile: registered }],
});

const COLUMNS = ['updatereservation', 'checkin', 'checkout', 'extend', 'cancel', 'reservefleet', 'sendreq', 'invite'];

// Enabled, disabled, blocked or hidden (-), by COLUMNS, then message and call.
it.each<[string, PopupRecord, Partial<BarCase>?]>([
  ['EEddEddd --', forEvent('RESERVED', 'PUBLIC', ME)],
  ['EEddEddE --', forEvent('RESERVED', 'PRIVATE'), ADMIN],
  ['ddddddEd --', forEvent('RESERVED', 'PUBLIC')],
  ['dddddddd --', forEvent('RESERVED', 'PUBLIC', OTHER, ME)],
  ['dddddddd --', forEvent('RESERVED', 'PRIVATE')],
  ['EEddEd-- --', held('RESERVED', ME)],
  ['EEddEd-- --', held('RESERVED'), ADMIN],
  ['dddddd-- --', held('RESERVED')],
  ['dddddd-- --', held(''), { parentchild: true }],
  ['dddddE-- --', held('')],
  ['ddEEd-dd --', forEvent('CHECKED_IN', 'PUBLIC', EXPANDED)],
  ['ddEEd-dE --', forEvent('CHECKED_IN', 'PRIVATE', ME)],
  ['ddbdd-Ed --', forEvent('CHECKED_IN', 'PUBLIC'), ADMIN],
  ['ddbdd-dd --', forEvent('CHECKED_IN', 'PUBLIC', OTHER, ME)],
  ['ddbdd-dd --', forEvent('CHECKED_IN', 'PRIVATE')],
  ['ddEEdd-- --', held('CHECKED_IN', ME)],
  ['dddddd-- --', held('CHECKED_IN')],
  ['dddddddd --', held('CLOSED', ME)],
  ['ddddd-dd --', held(''), { hasSeveral: true }],
  ['-------- --', { is_transactable: false }],
  ['-------- --', held('RESERVED', ME), { pn: 'home' }],
  ['-------- EE', held('CHECKED_IN'), { pn: 'users' }],
  ['-----E-- --', held(''), { pn: 'callhistory' }],
  ['-------- EE', { reserved_by: ME }, { pn: 'users', fp: 'false', ...ADMIN }],
  ['-------- --', { reserved_by: ME }, { pn: 'users', fp: 'false' }],
])('the action bar is %s in case %#', (expected, record, more) => {
  const usual = { pn: 'facilities', fp: 'true', hasSeveral: false, parentchild: false, me: 7 };
  const states: Record<string, string> = buttonStates({ ...usual, record, ...more });
  const signs = (ids: string[]) => ids.map((id) => states[id]?.[0]?.replace('e', 'E') ?? '-').join('');
  expect(`${signs(COLUMNS)} ${signs(['message', 'call'])}`).toBe(expected);
});

it.each<[keyof typeof popupActions, PopupRecord, object]>([
  ['checkedin', held('RESERVED'), { facilityreservationid: 5, page_name: 'facilityreservationcheckin' }],
  ['checkedin', forEvent('RESERVED', 'PUBLIC'), { eventreservationid: 9, page_name: 'eventscheckin' }],
  ['checkedout', held('RESERVED'), { page_name: 'eventcheckout' }],
  ['extendevent', held('CHECKED_IN'), { fleetreservationid: 5, page_name: 'facilityreservationextend' }],
  ['updateReservation', forEvent('RESERVED', 'PUBLIC'), { page_name: 'eventupdate', facilityreservationid: 5 }],
  ['reserveFleet', { settings: { is_events_enabled: false } }, { page_name: 'facilityreservationcreate' }],
  ['reserveFleet', {}, { page_name: 'eventcreate' }],
  ['call', held('RESERVED'), { page_name: 'call', userInfo: OTHER }],
])('%s writes its request, case %#', (action, record, written) =>
  expect(popupActions[action](record)).toMatchObject(written),
);

it.each([
  [{ fleetReservationId: 3 }, {}, 'facilityreservations/3?maplocate=true'],
  [{ fleetReservationId: 3, multiReservationCount: 2 }, {}, 'facilities/1?maplocate=true'],
  [{ is_transactable: true }, { pn: 'publicevents' }, 'publicevents/2?maplocate=true'],
  [{ is_transactable: true }, { pn: 'publicevents', cstdate: 'a', ceddate: 'b' }, 'publicevents/a/b/2'],
])('a marker with %o on %o reads %s', (more, params, path) => {
  const feature = { facilityId: 1, fleetId: 2, ...more };
  expect(recordRequestOf(kindOf(feature, params), feature, params)).toBe(`api/v1/${path}`);
});

const linesOf = (record: object, chosen: Record<string, string>) =>
  popupLines(
    popupFields(record, { columns: Object.keys(chosen), labels: Object.values(chosen) }),
    (at) => `<${at}>`,
  ).map((line) => line.join(': '));

it('shows a reservation by its own fields, not by those of its event or its last editor', () => {
  const record = adaptedRecord('facilityreservations', {
    updated_by: { f_name: 'Editor' },
    eventsData: { address: { city: 'Elsewhere' } },
    event: { event_id: 0, event_name: 'None' },
    start_datetime: 'nine',
    reserved_by: { f_name: 'Asha', l_name: 'Rao' },
    address: { address_line1: '1 Ridge Road', city: 'Pune' },
    facility_type: { facility_type_name: 'L40-Room' },
    facilityInfo: { settings: { is_transactable: true }, address: { geo_coordinates: [18, 73] } },
    days: 2,
  });
  expect(record).toMatchObject({ is_transactable: true, geometry: { coordinates: [73, 18] } });
  expect(
    linesOf(record, {
      start_datetime: 'Start Date Time',
      f_name: 'First Name',
      lname: 'Last Name',
      event_name: 'Event',
      address_line1: 'Address',
      city: 'Address',
      days: 'Days',
      facility_type_name: 'Type',
    }),
  ).toEqual(['Name: Asha Rao', 'Address: 1 Ridge Road, Pune', 'Type: Room', 'Start Datetime: <nine>']);
});

it.each([
  [{ facility_type_name: 'Room' }, 'Room'],
  [{ facility_type_name: 'L40-Room', facility_type_display_name: 'Classroom' }, 'Classroom'],
])('shows the type %o as "%s"', (facility_type, shown) => {
  expect(linesOf(adaptedRecord('facilities', { facility_type }), { facility_type_name: 'Type' })).toEqual([
    `Type: ${shown}`,
  ]);
});

it.each<[Record<string, unknown>, string[]]>([
  [{ 'First Name': 'Asha' }, []],
  [{ 'Last Name': 'Rao' }, ['Name: Rao']],
  [{ 'Work Number': 'null', 'Mobile Number': '98' }, ['Mobile#: 98']],
  [{ 'Mobile #': '98-%2B91', 'Work #': '%2B91 98' }, ['Mobile #: +91-98', 'Work #: +91 98']],
  [{ Tags: ['a', { b: 1 }], Open: true }, ['Tags: a', 'Tags: {"b":1}']],
])('the fields %o give the lines %o', (fields, lines) =>
  expect(popupLines(fields, String).map((line) => line.join(': '))).toEqual(lines),
);

const gate = { id: 'a1', bookmark_name: 'Main Gate', geo_coordinates: [52.1, 4.3] } as MapBookmark;

it.each([
  ['b2', ' main   GATE ', true],
  ['b2', 'Gate', false],
  ['a1', 'main gate', false],
])('bookmark %s named "%s" is a duplicate: %s', (id, bookmark_name, expected) =>
  expect(isDuplicate({ ...gate, id, bookmark_name }, [gate])).toBe(expected),
);

it('finds a bookmark to four decimals, and exports it without changing it', () => {
  expect([bookmarkAt([52.10004, 4.3], [gate]), bookmarkAt([52.10006, 4.3], [gate])]).toEqual([gate, undefined]);
  const feature = bookmarkToFeature(gate);
  expect(feature.geometry.coordinates).toEqual([4.3, 52.1]);
  expect(fromGeoJSON({ features: [feature] })).toEqual([gate]);
});
