import type { FrameLocator, Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { DefaultUiSettings } from '../domain/admin/tenants/default-ui-settings.ts';
import type { Facility } from '../domain/facilities/sites/facility.ts';
import type { FacilityReservation } from '../domain/facilities/reservations/reservation.ts';
import { fullName } from '../domain/records/person.ts';
import type { LookupRef } from '../domain/records/references.ts';
import { eventually } from '../server/engine/testing/eventually.ts';
import { startApp } from './app.ts';
import { openMapAs, TILES } from './map-window.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');
const coded = async (code: string) =>
  (await admin.list<Facility>(`facilities?type=list&facility_code=${code}`)).rows[0]!;
const [settings] = (await admin.list<DefaultUiSettings>('defaultuisettings?type=list')).rows;
const configure = (map_settings: object) => admin.put(`defaultuisettings/${settings!._id}`, { map_settings });
async function lookup(type: string, lookup_name: string) {
  const codes = await admin.get<(LookupRef & { _id: number })[]>(
    `lookupcodes?type=drop&lookupType.lookup_type_name=${type}`,
  );
  return { lookup_id: codes.find((one) => one.lookup_name === lookup_name)!._id, lookup_name };
}

const press = (within: Page | FrameLocator, name: string) =>
  within.getByRole('button', { name, exact: true }).last().click();
const centreOf = async (found: Locator) => {
  const { x, y, width, height } = (await found.boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
};

it('Locate shows a facility on its floor with live states, the heat map and the own position', async () => {
  const lab = await coded('F01');
  const { page, map, marker, shownFloor, errors } = await openMapAs(
    app,
    'ridge.admin',
    'desktop',
    `facilities/facilities/${lab._id}/view`,
  );
  const tileAsked = page.waitForRequest(TILES);
  await press(page, 'Locate');
  await map.locator('path.located').waitFor();
  await expect.poll(() => shownFloor()).toBe('First floor');
  // The map moves there.
  await eventually(async () => {
    const [ring, frame] = [await centreOf(map.locator('path.located')), await centreOf(page.locator('#iframeheight'))];
    expect(Math.hypot(ring.x - frame.x, ring.y - frame.y)).toBeLessThan(3);
  });
  await expect.poll(() => marker('West landing').isVisible()).toBe(false);
  expect((await tileAsked).headers()['token']).toBeUndefined();

  await map.getByText('Click on Locate button to view your location').waitFor({ state: 'attached' });
  const [latitude, longitude] = lab.address!.geo_coordinates as [number, number];
  await page.context().grantPermissions(['geolocation']);
  await page.context().setGeolocation({ latitude, longitude, accuracy: 4 });
  await press(map, 'Locate');
  await map.locator('#LocateBtn.fa-dot-circle').waitFor();
  await map.locator('path.own-position').waitFor();
  await press(map, 'Locate');
  await map.locator('path.own-position').waitFor({ state: 'detached' });

  await press(map, 'HeatMap');
  await map.locator('canvas.leaflet-heatmap-layer').waitFor();
  await press(map, 'Ground floor');
  await marker('Library').waitFor();
  await expect.poll(() => map.locator('canvas.leaflet-heatmap-layer, path.located').count()).toBe(0);
  await press(map, 'Refresh');
  await marker('Library').waitFor();

  await map.locator('#mapid').click({ position: { x: 600, y: 20 } });
  await press(map, '360° view');
  await page.locator('app-panorama-dialog .pnlm-container').waitFor();
  await press(page, 'Close');
  expect(errors).toEqual([]);
});

it('the bookmarks come, too, when the map was tapped before their reply', async () => {
  const { page, map, marker } = await openMapAs(app, 'ridge.member', 'desktop', 'home');
  const tapped = Promise.withResolvers<void>();
  await page.route('**/tavrinbookmarks?*', async (route) => tapped.promise.then(() => route.continue()), { times: 1 });
  await page.goto(`${app.server.address}/maps/maps/list`);
  await marker('Library').waitFor();
  await map.locator('#mapid').click({ position: { x: 600, y: 20 } });
  await map.getByRole('button', { name: '360° view' }).waitFor();
  tapped.resolve();
  await map.getByRole('button', { name: 'Bookmarks' }).waitFor();
});

it('a located person is named at their room, and a window closed on them leaves nothing for the next map', async () => {
  const { rows } = await admin.list<FacilityReservation>('facilityreservations?type=list');
  const { reserved_by: who } = rows.find((one) => one.reservation_status.lookup_name === 'CHECKED_IN')!;
  const profile = `users/users/${who.user_profile_id}/view`;
  const { page, map, marker, shownFloor, errors } = await openMapAs(app, 'ridge.admin', 'desktop', profile);
  await press(page, 'Locate');
  await map.locator('.name-tag').getByText('Meeting room · First floor').waitFor();
  await map.locator('.name-tag').getByText(fullName(who)).waitFor();
  // The way there takes the stairs, and the person stays in sight.
  await expect.poll(() => map.locator('.floor-label').allInnerTexts()).toContain('ARRIVE AT DESTINATION');
  await expect.poll(() => shownFloor()).toBe('First floor');

  await page.goto(`${app.server.address}/facilities/facilities/list`);
  await page.getByRole('link', { name: 'Map', exact: true }).first().click();
  await marker('Library').waitFor();
  expect(errors).toEqual([]);
});

it('a phone finds a room on another floor without a tile service, and its name stays a text', async () => {
  await configure({ is_reservations_enabled_on_map: false });
  const name = '<img src=x> Studio';
  await admin.put(`facilities/${(await coded('F05'))._id}`, { facility_name: name, facility_display_name: name });
  const { page, map, shownFloor } = await openMapAs(app, 'ridge.member', 'phone', 'home');
  await page.route(TILES, (route) => route.abort());
  await page.goto(`${app.server.address}/maps/maps/list`);
  await map.getByText('The background map can’t be reached.').waitFor({ state: 'attached' });
  await map.getByRole('combobox').fill('studi');
  await map.getByRole('option', { name }).click();
  await map.locator('#bottomSheet').getByText(name).waitFor();
  await expect.poll(() => shownFloor()).toBe('First floor');
  expect(await map.locator('img[src=x]').count()).toBe(0);
  expect(await map.getByRole('button', { name: 'HeatMap' }).count()).toBe(0);

  await map.locator('#assetDetails').click();
  await page.getByRole('heading', { name }).waitFor();
  expect(await page.evaluate(() => [localStorage['mapScreen'], localStorage['mapURL']])).toEqual([
    undefined,
    undefined,
  ]);

  await press(page, 'Directions');
  await page.locator('app-facilities-locate').getByRole('button', { name: 'Library' }).click();
  await expect.poll(shownFloor).toBe('Ground floor');
  await page.goBack();
  await page.getByText(`Where does your way to ${name} start?`).waitFor();
});

it("a trip shows its stops, also when one comes back to it, and the menu's map shows none", async () => {
  await configure({ is_reservations_enabled_on_map: false, show_facilities: false });
  const { page, marker, shownFloor, errors } = await openMapAs(app, 'ridge.member', 'desktop', 'tripplanner/list');
  for (const name of ['Science lab', 'Computer lab']) await page.getByRole('checkbox', { name }).check();
  await page.getByRole('link', { name: 'Facilities in your trip: 2' }).click();
  await press(page, 'Locate');
  const showsTrip = async () => {
    await marker('Computer lab').waitFor();
    await marker('Study lounge').waitFor({ state: 'hidden' });
    await expect.poll(() => shownFloor()).toBe('First floor');
  };
  await showsTrip();
  await page.getByRole('link', { name: 'Facilities', exact: true }).first().click();
  await page.locator('#iframeheight').waitFor({ state: 'detached' });
  await page.goBack();
  await showsTrip();
  await page.getByRole('link', { name: 'Facilities', exact: true }).first().click();
  await page.locator('#iframeheight').waitFor({ state: 'detached' });
  await page.getByRole('link', { name: 'Map', exact: true }).first().click();
  await marker('Library').waitFor();
  expect(errors).toEqual([]);
});

it('a kiosk shows the plan and its markers turned together', async () => {
  await configure({
    is_reservations_enabled_on_map: true,
    kiosk_map_orientation: true,
    rotation_angle: 90,
    current_location_sensors: await lookup('CURRENT_LOCATION_SENSORS', 'KIOSK'),
  });
  const { map, marker, errors } = await openMapAs(app, 'ridge.member', 'desktop');
  await marker('Library').waitFor();
  const image = map.locator('img.leaflet-image-layer');
  await image.waitFor();
  const [plan, library, hall] = [
    (await image.boundingBox())!,
    await centreOf(marker('Library')),
    await centreOf(marker('Main hall')),
  ];
  // The north side has become the east side.
  expect(plan.height).toBeGreaterThan(plan.width);
  expect(Math.abs(library.x - hall.x)).toBeLessThan(2);
  expect(library.y).toBeGreaterThan(hall.y);
  expect((library.x - plan.x) / plan.width).toBeCloseTo(1 - 15 / 58, 1);
  expect(await map.locator('.leaflet-tile').count()).toBe(0);
  expect(errors).toEqual([]);
});

it("a type on a kiosk's home screen leads through its nearest facilities, in the enterprise's unit", async () => {
  const halls = await admin.get<{ ID: number }[]>('facilitytypes?type=drop&search=Hall');
  await admin.put(`defaultuisettings/${settings!._id}`, {
    home_facility_types: halls.slice(0, 1),
    kiosk_screen: { menu_name: { page_name: 'FACILITY_TYPES' } },
    map_settings: {
      current_location_sensors: await lookup('CURRENT_LOCATION_SENSORS', 'KIOSK'),
      distance_unit: await lookup('DISTANCE_UNITS', 'FEET'),
    },
  });
  const { page, map, marker, errors } = await openMapAs(app, 'ridge.member', 'desktop', 'home/home');
  await page.getByRole('link', { name: 'Hall', exact: true }).click();
  await map.getByText(/^Distance: \d+ ft/).waitFor();
  await map.getByText('Arrive at Destination (2)').first().waitFor();
  await marker('Library').waitFor({ state: 'hidden' });
  expect(await map.getByRole('button', { name: 'Facilities' }).count()).toBe(0);
  expect(errors).toEqual([]);
});
