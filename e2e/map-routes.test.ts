import type { FrameLocator, Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { DefaultUiSettings } from '../domain/admin/tenants/default-ui-settings.ts';
import type { Facility } from '../domain/facilities/sites/facility.ts';
import { startApp } from './app.ts';
import { openMapAs } from './map-window.ts';

const app = await startApp();

const press = (within: Page | FrameLocator, name: string) =>
  within.getByRole('button', { name, exact: true }).last().click();

/** The menu has the indoor items first, and then the outdoor ones. */
async function choose(map: FrameLocator, on: Locator | 'outdoors', text: string): Promise<void> {
  const items = map.locator('.leaflet-contextmenu-item', { hasText: text });
  if (on === 'outdoors') await map.locator('#mapid').click({ button: 'right', position: { x: 250, y: 500 } });
  else await on.click({ button: 'right' });
  await (on === 'outdoors' ? items.last() : items.first()).click();
}
const labelsOf = (map: FrameLocator) => expect.poll(() => map.locator('.floor-label').allInnerTexts());
const waypointsOf = (map: FrameLocator) => expect.poll(() => map.locator('.waypoint').allInnerTexts());

it('a phone is led step by step over two floors', async () => {
  const { page, map, marker, errors } = await openMapAs(app, 'ridge.member', 'phone', 'home');
  // On Apple's devices, a long press is all that the page gets.
  await page.addInitScript(() => Object.defineProperty(navigator, 'vendor', { value: 'Apple Computer, Inc.' }));
  await page.goto(`${app.server.address}/maps/maps/list`);
  const touch = await page.context().newCDPSession(page);
  const { x, y } = (await marker('Library').boundingBox())!;
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + 10, y: y + 10 }] });
  await map.locator('.leaflet-contextmenu').waitFor();
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await map.locator('.leaflet-contextmenu-item', { hasText: 'Directions from here' }).first().tap();
  await waypointsOf(map).toEqual(['0']);
  await press(map, 'First floor');
  await choose(map, marker('Staff room'), 'Directions to here');
  await labelsOf(map).toEqual(['Start', 'Transfer to Floor First floor']);
  // Above its waypoint. The popup opens below the box with the steps.
  await marker('Library').click({ position: { x: 10, y: 2 } });
  await map.locator('.info-popup .leaflet-popup-close-button').click();

  const step = map.locator('#instruction strong');
  const turns = ['Continue on path 6 m', 'Turn Left 2 m', 'Continue on path 17 m', 'Turn Left 6 m'];
  for (const text of ['Start from (0)', ...turns, 'Take escalator and go to First floor', 'You reached First floor']) {
    await press(map, 'Next step');
    await expect.poll(() => step.innerText()).toBe(text);
  }
  await labelsOf(map).toEqual(['Transfer from Floor Ground floor', 'ARRIVE AT DESTINATION']);
  for (let presses = 0; presses < 5; presses++) await press(map, 'Next step');
  expect([await step.innerText(), await map.locator('.step-dot').count()]).toEqual(['Arrive at Destination (1)...', 0]);
  await press(map, 'Previous step');
  expect([await step.innerText(), await map.locator('.step-dot').count()]).toEqual(['Turn Left 6 m', 1]);

  await choose(map, map.locator('path.walkable'), 'Clear');
  await waypointsOf(map).toEqual([]);
  await expect.poll(() => map.locator('#instruction:visible, .floor-label, .step-dot').count()).toBe(0);
  expect(errors).toEqual([]);
});

it('directions to a room upstairs begin at the entrance and take the stairs', async () => {
  const admin = await app.server.signIn('ridge.admin');
  const [settings] = (await admin.list<DefaultUiSettings>('defaultuisettings?type=list')).rows;
  const map_settings = {
    ...settings!.map_settings,
    is_reservations_enabled_on_map: false,
    is_directions_enabled: true,
  };
  await admin.put(`defaultuisettings/${settings!._id}`, { map_settings });
  const [lab] = (await admin.list<Facility>('facilities?type=list&search=Science lab')).rows;
  const { page, map, marker, shownFloor, errors } = await openMapAs(app, 'ridge.member', 'desktop');
  await press(map, 'First floor');
  await marker('Staff room').click();
  await map.locator('#navButton button').click();
  await labelsOf(map).toEqual(['Start', 'Transfer to Floor First floor']);
  await expect.poll(() => shownFloor()).toBe('Ground floor');
  await map.getByText('Transfer to Floor').click();
  await labelsOf(map).toEqual(['Transfer from Floor Ground floor', 'ARRIVE AT DESTINATION']);

  // Whoever is checked in on a floor begins there, with the first route already.
  await page.route('**/facilities/*?type=personbuilding', (route) =>
    route.fulfill({ json: { buildingCode: '', currentFloor: 'First floor' } }),
  );
  await page.context().grantPermissions(['geolocation']);
  const [latitude, longitude] = lab!.address!.geo_coordinates as [number, number];
  await page.context().setGeolocation({ latitude, longitude, accuracy: 4 });
  await page.reload();
  await press(map, 'Locate');
  await map.locator('path.own-position').waitFor();
  await press(map, 'Ground floor');
  await marker('Library').click();
  await map.locator('#navButton button').click();
  await labelsOf(map).toEqual(['Start', 'Transfer to Floor Ground floor']);
  await admin.put(`defaultuisettings/${settings!._id}`, { map_settings: settings!.map_settings });
  expect(errors).toEqual([]);
});

it("a trip takes in each floor's stops, and ends at the last one", async () => {
  const { page, map, errors } = await openMapAs(app, 'ridge.member', 'desktop', 'tripplanner/list');
  for (const name of ['Library', 'Cafeteria', 'Science lab']) await page.getByRole('checkbox', { name }).check();
  await page.getByRole('link', { name: 'Facilities in your trip: 3' }).click();
  await press(page, 'Locate');
  await labelsOf(map).toEqual(['Start', 'Transfer to Floor First floor']);
  await waypointsOf(map).toEqual(['0', '1', '2', '3']);
  await press(map, 'First floor');
  await labelsOf(map).toEqual(['Transfer from Floor Ground floor', 'ARRIVE AT DESTINATION']);
  await map.getByText('Distance: 57 m').waitFor();
  expect(errors).toEqual([]);
});

it('an outdoor walk joins at the gate, and none is drawn while the service fails', async () => {
  const { page, map, marker } = await openMapAs(app, 'ridge.member', 'desktop', 'home');
  await page.route('**/env.js', async (route) => {
    const script = await (await route.fetch()).text();
    const body = `${script}; __env.map.routes = { url: 'https://walks.example/', key: 'KEY' };`;
    await route.fulfill({ contentType: 'text/javascript', body });
  });
  let status = 404;
  await page.route('https://walks.example/**', (route) => {
    const ends = new URL(route.request().url()).searchParams.getAll('point');
    const coordinates = ends.map((end) => end.split(',').map(Number).reverse());
    return route.fulfill({ status, json: { paths: [{ points: { coordinates } }] } });
  });
  await page.goto(`${app.server.address}/maps/maps/list`);
  await marker('Library').waitFor();

  await choose(map, 'outdoors', 'Directions to here');
  expect(await map.locator('.waypoint').count()).toBe(0);
  await choose(map, 'outdoors', 'Directions from here');
  await map.getByText('Could not load routing network :( HTTP 404').waitFor({ state: 'attached' });
  expect(await map.locator('path.outdoor-route').count()).toBe(0);

  status = 200;
  const end = (await map.locator('.waypoint', { hasText: '2' }).boundingBox())!;
  await page.mouse.move(end.x + 12, end.y + 12);
  await page.mouse.down();
  await page.mouse.move(end.x + 12, end.y - 200, { steps: 3 });
  await page.mouse.up();
  await map.getByRole('heading', { name: 'Outdoor directions' }).waitFor();
  await choose(map, 'outdoors', 'Clear');
  await waypointsOf(map).toEqual([]);

  await choose(map, 'outdoors', 'Directions from here');
  const asked = page.waitForRequest(/walks\.example/);
  await choose(map, marker('Library'), 'Directions to here');
  expect((await asked).url()).toMatch(/route\?point=.+&point=.+&points_encoded=false&type=json&key=KEY&vehicle=foot$/);
  expect((await asked).headers()['token']).toBeUndefined();
  // From the gate, 33 m to the corridor, 8 m along it and 6 m into the room.
  await map.getByText('Distance: 47 m').waitFor();
  await map.getByText('Waypoint (1) reached').waitFor();
});

it('a kiosk that shows the building turned routes over two floors, by the same way', async () => {
  const admin = await app.server.signIn('ridge.admin');
  const [settings] = (await admin.list<DefaultUiSettings>('defaultuisettings?type=list')).rows;
  const sensors = await admin.get<{ _id: number; lookup_name: string }[]>(
    'lookupcodes?type=drop&lookupType.lookup_type_name=CURRENT_LOCATION_SENSORS',
  );
  const kiosk = { lookup_id: sensors.find((one) => one.lookup_name === 'KIOSK')!._id, lookup_name: 'KIOSK' };
  await admin.put(`defaultuisettings/${settings!._id}`, {
    map_settings: {
      is_reservations_enabled_on_map: false,
      kiosk_map_orientation: true,
      rotation_angle: 90,
      current_location_sensors: kiosk,
    },
  });
  const { page, map, shownFloor, errors } = await openMapAs(app, 'ridge.member', 'desktop');
  await map.getByRole('combobox').fill('science');
  await map.getByRole('option').first().click();
  await map.locator('#assetDetails', { hasText: 'Science lab' }).click();
  await press(page, 'Directions');
  await page.locator('app-facilities-locate').getByRole('button', { name: 'Lobby kiosk' }).click();
  await labelsOf(map).toEqual(['Start', 'Transfer to Floor First floor']);
  await map.getByText('Distance: 51 m, Duration: 41 sec').waitFor();
  // The staircase in the west is now at the top.
  const [start, stairs] = await Promise.all([0, 1].map((i) => map.locator('.waypoint').nth(i).boundingBox()));
  expect([stairs!.x > start!.x, stairs!.y < start!.y]).toEqual([true, true]);
  await map.getByText('Transfer to Floor').click();
  await labelsOf(map).toContain('ARRIVE AT DESTINATION');
  await expect.poll(() => shownFloor()).toBe('First floor');
  expect(errors).toEqual([]);
});
