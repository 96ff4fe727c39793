/*
 * Tests bookmarks, display settings with their published file, and public events at a facility, on
 * one shared server. An admin and a member of the same enterprise sign in, along with an admin of
 * another one as the stranger. Bookmarks are written as web forms through send and read back
 * through listed, and the steps within a test build on each other's records.
 */
import { expect, it } from 'vitest';
import type { PublicEvent } from '../../domain/events/public/public-event.ts';
import {
  DISPLAY_SETTINGS_FILE,
  fieldOfColumn,
  popupColumnsOf,
  type DisplayToMapSetting,
} from '../../domain/maps/display-to-map-setting.ts';
import { formPairs, type MapBookmark } from '../../domain/maps/map-bookmark.ts';
import { startTestServer } from '../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, member, stranger] = [
  await server.signIn('ridge.admin'),
  await server.signIn('ridge.member'),
  await server.signIn('harbour.admin'),
];
type Caller = typeof admin;

/**
 * Claims a different owner and gives the enterprise id as text, both of which the server replaces
 * when it saves.
 */
const bookmark = {
  is_editable: true,
  is_removable: true,
  geo_coordinates: [52.1, 4.3],
  zoom: 19.25,
  bookmark_name: 'Tea & <b>cake</b>',
  id: 'a19b4',
  floor_name: 'Attic',
  enterprise: { enterprise_id: '1', enterprise_name: 'Ridge', short_name: 'Ridge' },
  user_profile: { user_profile_id: '1', f_name: 'Somebody', l_name: 'Else' },
  device_id: '',
  is_deleted: false,
};
/**
 * The changes are laid over the whole bookmark, so each POST or PUT sends all its fields. With
 * URLSearchParams as the body, fetch sets the content type of a web form itself.
 */
const send = ({ token }: Caller, method: string, changes: object, id = '') =>
  fetch(`${server.address}/api/v1/tavrinbookmarks${id}`, {
    method,
    headers: { token: token! },
    body: method === 'DELETE' ? undefined : new URLSearchParams(formPairs({ ...bookmark, ...changes })),
  });
/**
 * The default profile id is the text 'null'. The answer doesn't depend on it.
 */
const listed = (caller: Caller, floor: string, profileId: unknown = 'null') =>
  caller.get<MapBookmark[]>(
    `tavrinbookmarks?enterprise.enterprise_id=1&floor_name=${floor}&user_profile.user_profile_id=${String(profileId)}&device_id=`,
  );

it('keeps a bookmark from a web form, for its owner alone', async () => {
  const saved = (await (await send(member, 'POST', {})).json()) as MapBookmark;
  // These two are left out of the comparison because they aren't stored as they were sent.
  const { enterprise: _enterprise, user_profile: _claimed, ...kept } = bookmark;
  expect(saved).toMatchObject(kept);
  expect(saved.user_profile.l_name).not.toBe('Else');
  expect(await listed(member, 'Cellar')).toEqual([]);
  // The admin names the member's profile in the query and still gets only their own bookmarks, of
  // which there are none.
  expect(await listed(admin, 'Attic', saved.user_profile.user_profile_id)).toEqual([]);
  // Somebody else's bookmark is answered as not found, even for an admin of the same enterprise.
  for (const method of ['PUT', 'DELETE']) expect((await send(admin, method, {}, `/${saved._id}`)).status).toBe(404);
  expect((await send(stranger, 'POST', {})).status).toBe(403);
  // The empty text becomes NaN, which is refused as a coordinate.
  expect((await send(member, 'POST', { geo_coordinates: ['', 4] })).status).toBe(400);

  // The floor is sent too, but a change takes only the name and the view, so the bookmark is still
  // found in the Attic.
  await send(member, 'PUT', { bookmark_name: 'Tea', floor_name: 'Cellar', zoom: 20 }, `/${saved._id}`);
  expect(await listed(member, 'Attic')).toMatchObject([{ _id: saved._id, bookmark_name: 'Tea', zoom: 20 }]);
  expect(await (await send(member, 'DELETE', {}, `/${saved._id}`)).json()).toBeTruthy();
  expect(await listed(member, 'Attic')).toEqual([]);

  // A bookmark without a floor is listed under the empty floor name.
  await send(member, 'POST', { floor_name: null });
  expect(await listed(member, '')).toHaveLength(1);
});

it('publishes the selected fields in their order, and takes only a table of the page', async () => {
  const { rows } = await admin.list<DisplayToMapSetting>('displaytomapsettings?type=list&enterprise.enterprise_id=1');
  const { _id } = rows.find(({ base_table }) => base_table === 'facilityreservations')!;
  const change = (body: object) => admin.ask('PUT', `displaytomapsettings/${_id}`, body);
  const selected = (column: string) => ({ ...fieldOfColumn(column), is_selected: true });

  // Sends an unselected field and a second 'notes'. The published columns must leave out both and
  // keep the order of the rest, with 'address.city' shortened to 'city'.
  await change({ settings: [selected('notes'), fieldOfColumn('days'), selected('address.city'), selected('notes')] });
  const file = await fetch(`${server.address}/assets/enterprises/1/${DISPLAY_SETTINGS_FILE}`);
  // The popup finds the settings by 'facility_reservations', although the record names its table
  // 'facilityreservations'.
  expect(popupColumnsOf((await file.json()) as DisplayToMapSetting[], 'facility_reservations')).toEqual({
    columns: ['notes', 'city'],
    labels: ['Notes', 'City'],
  });
  // The table has to belong to the page, and a field has to name its column; a label alone isn't
  // enough.
  expect((await change({ base_table: 'users' })).status).toBe(400);
  expect((await change({ settings: [{ label_to_show_in_d2m_settings: 'Notes' }] })).status).toBe(400);
});

it('answers with the public event at a facility, within its own enterprise and the dates', async () => {
  const published = await member.get<PublicEvent[]>('publicevents?type=published');
  // Takes the last event that has a facility and isn't cancelled.
  const next = published.findLast((one) => one.fleetId && !one.is_canceled)!;
  const day = next.start_datetime.slice(0, 10);
  const status = async (caller: Caller, path: string) => (await caller.ask('GET', `publicevents/${path}`)).status;

  // The same day as start and end covers that whole day.
  expect(await member.get(`publicevents/${day}/${day}/${next.fleetId}`)).toMatchObject({ fleetId: next.fleetId });
  expect(await member.get(`publicevents/${next.fleetId}?maplocate=true`)).toHaveProperty('multiReservations');
  // A valid range without an event is not found, while words in place of dates are a bad request.
  expect(await status(member, `2001-01-01/2001-01-02/${next.fleetId}`)).toBe(404);
  expect(await status(member, `soon/later/${next.fleetId}`)).toBe(400);
  expect(await status(stranger, `${next.fleetId}?maplocate=true`)).toBe(404);
});
