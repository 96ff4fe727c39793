import type { FrameLocator } from 'playwright-core';
import { expect, it } from 'vitest';
import type { DefaultUiSettings } from '../domain/admin/tenants/default-ui-settings.ts';
import type { FacilityReservation } from '../domain/facilities/reservations/reservation.ts';
import type { Facility } from '../domain/facilities/sites/facility.ts';
import type { DisplayToMapSetting } from '../domain/maps/display-to-map-setting.ts';
import { startApp } from './app.ts';
import { openMapAs } from './map-window.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');
const { rows: held } = await admin.list<FacilityReservation>('facilityreservations?type=list&limit=100');
const { reserved_by: maya } = held.find(({ reservation_status }) => reservation_status.lookup_name === 'CHECKED_IN')!;
const [classroom] = (await admin.list<Facility>('facilities?type=list&facility_code=F04')).rows;

const at = (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString();
const book = () =>
  admin.post<FacilityReservation>('facilityreservations', {
    facility: { facility_id: classroom!._id },
    reserved_by: maya,
    start_datetime: at(2),
    end_datetime: at(60),
    notes: '<b>Rehearsal</b>',
  });
const statusOf = async ({ _id }: FacilityReservation) =>
  (await admin.get<FacilityReservation>(`facilityreservations/${_id}`)).reservation_status.lookup_name;

async function find(map: FrameLocator, name: string): Promise<void> {
  await map.locator('.fa-icon:visible').first().waitFor();
  await map.locator('.search input').fill(name);
  await map.getByRole('option').first().click();
}

it('checks in, checks out and cancels from the popup, and opens the forms that reserve and extend', async () => {
  const first = await book();
  const { page, map, marker, errors } = await openMapAs(app, 'ridge.member', 'phone');
  const name = classroom!.facility_name;
  /** The popup closes when the map has heard of a change. */
  const reopen = async () => {
    await map.locator('.info-popup').waitFor({ state: 'detached' });
    await marker(name).click();
  };

  await find(map, name);
  await map.getByRole('cell', { name: '<b>Rehearsal</b>' }).waitFor();
  await map.locator('#checkin').click();
  await reopen();
  await expect.poll(() => statusOf(first)).toBe('CHECKED_IN');
  await map.locator('#extend').click();
  await page.waitForURL(`**/${first._id}/extend`);
  await page.goBack();
  await find(map, name);
  await map.locator('#checkout').click();
  await reopen();
  await expect.poll(() => statusOf(first)).toBe('CLOSED');
  await map.locator('#reservefleet').click();
  await page.waitForURL(new RegExp(`${classroom!._id}.*create|create.*${classroom!._id}`));

  const second = await book();
  await page.goBack();
  await find(map, name);
  await map.locator('#cancel').click();
  await page.getByRole('dialog').getByRole('combobox').click();
  await page.getByRole('option').first().click();
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel reservation' }).click();
  await expect.poll(() => statusOf(second)).toBe('CANCELLED');
  expect(errors).toEqual([]);
});

it('shows the fields that an administrator chose, and writes to the person who was located', async () => {
  const { rows } = await admin.list<DisplayToMapSetting>('displaytomapsettings?type=list&enterprise.enterprise_id=1');
  const { _id } = rows.find(({ base_table }) => base_table === 'facilityreservations')!;
  const address = (path: string) => new URL(path, app.server.address).href;
  const { page, map, marker } = await openMapAs(
    app,
    'ridge.admin',
    'desktop',
    `configoptions/displaytomapsettings/${_id}/edit`,
  );
  await page.getByRole('button', { name: 'Remove all' }).click();
  for (const name of ['Check In Date Time', 'Notes']) await page.getByRole('checkbox', { name }).check();
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await page.getByRole('button', { name: 'Move Notes up' }).click();
  await page.getByRole('button', { name: 'Submit' }).click();
  await page.waitForURL(({ pathname }) => !pathname.endsWith('edit'));

  await page.goto(address(`users/users/${maya.user_profile_id}/view`));
  await page.getByRole('button', { name: 'Locate' }).click();
  await marker(`${maya.f_name} ${maya.l_name}`).click();
  await expect.poll(() => map.getByRole('rowheader').allInnerTexts()).toEqual(['Notes', 'Check In Date Time']);
  await map.locator('#message').click();
  await page.waitForURL(`**/messages/list/${maya.user_profile_id}`);
});

it('keeps bookmarks on the server, and leads from the bottom sheet to the turn list', async () => {
  const [settings] = (await admin.list<DefaultUiSettings>('defaultuisettings?type=list')).rows;
  const map_settings = { is_reservations_enabled_on_map: false, is_directions_enabled: true };
  await admin.put(`defaultuisettings/${settings!._id}`, { map_settings });
  const { page, map, marker } = await openMapAs(app, 'ridge.admin', 'desktop');
  const stored = async () => (await admin.list('tavrinbookmarks?type=list&sort=_id$1')).rows;
  const press = (name: string) => map.getByRole('button', { name }).click();
  const submit = async (name: string) => {
    await map.getByPlaceholder('Bookmark name').fill(name);
    await page.keyboard.press('Enter');
  };

  await marker('Library').waitFor();
  await map.locator('#mapid').click({ position: { x: 600, y: 20 } });
  await press('Bookmarks');
  await press('Add bookmark');
  await submit(' visitors’ TOUR  starts here');
  await map.getByText('Bookmark name already exist').waitFor();
  await submit('Tea');
  await press('Bookmark options');
  await press('Edit');
  await submit('<i>Cake</i>');
  await map.getByRole('heading', { name: '<i>Cake</i>' }).waitFor();
  await expect.poll(() => stored()).toMatchObject([{}, { bookmark_name: '<i>Cake</i>', floor_name: 'Ground floor' }]);
  await press('Bookmarks');
  await press('Remove: <i>Cake</i>');
  await map.locator('.bookmark-popup').waitFor({ state: 'detached' });
  await expect.poll(() => stored()).toHaveLength(1);

  // Nothing that was removed stands in the way, although the list can't be read now.
  await page.context().setOffline(true);
  await press('Add bookmark');
  await submit('Milk');
  await map.getByRole('heading', { name: 'Milk' }).waitFor();
  await page.context().setOffline(false);
  await expect.poll(stored).toMatchObject([{}, { bookmark_name: 'Milk' }]);
  await map.locator('.leaflet-popup-close-button').click();

  await marker('Library').click();
  await map.locator('#navButton button').click();
  await map.locator('.indoor-route .turns').waitFor();
  await map.locator('#stepsMoreBtn').click();
  await map.locator('.indoor-route .turns').waitFor({ state: 'hidden' });
  await map.locator('#direction-icon').click();
  await map.locator('.indoor-route .turns').waitFor();
  await map.locator('#direction-icon').waitFor({ state: 'hidden' });
});
