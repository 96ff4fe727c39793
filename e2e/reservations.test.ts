import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { encodeQR } from 'qr';
import { afterAll, expect, it } from 'vitest';
import type { DefaultUiSettings } from '../domain/admin/tenants/default-ui-settings.ts';
import type { FacilityReservation } from '../domain/facilities/reservations/reservation.ts';
import type { BeaconMessage } from '../domain/facilities/visitors/beacon-messages.ts';
import type { VisitorHistory } from '../domain/facilities/visitors/visitor-history.ts';
import { startApp } from './app.ts';

/** A film of one frame that shows the code, as Chromium's fake camera plays it. */
function filmOf(text: string, side = 480): Buffer {
  const modules = encodeQR(text, 'raw', { border: 4 });
  const at = (pixel: number) => Math.floor((pixel * modules.length) / side);
  const brightness = Uint8Array.from({ length: side * side }, (_, i) =>
    modules[at(Math.floor(i / side))]![at(i % side)] ? 16 : 235,
  );
  const head = Buffer.from(`YUV4MPEG2 W${side} H${side} F10:1 Ip A1:1 C420jpeg\nFRAME\n`);
  return Buffer.concat([head, brightness, Buffer.alloc((side * side) / 2, 128)]);
}

const folder = await mkdtemp(join(tmpdir(), 'camera-'));
afterAll(() => rm(folder, { recursive: true }));
await writeFile(join(folder, 'code.y4m'), filmOf('F07\nMeeting room, first floor'));
const app = await startApp({}, [
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
  `--use-file-for-fake-video-capture=${join(folder, 'code.y4m')}`,
]);
const admin = await app.server.signIn('ridge.admin');

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last();
const press = (page: Page, name: string) => button(page, name).click();
async function choose(page: Page, name: string, option: string) {
  const control = page.getByRole('combobox', { name, exact: true });
  await control.focus();
  await control.press('Alt+ArrowDown');
  await page.getByRole('option', { name: option }).first().click();
}

it('a member reserves a room, extends it, checks in, changes it, checks out, copies it and cancels the copy', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'desktop', 'facilityreservations/reservations/list');
  const booked = async () =>
    (await admin.list<FacilityReservation>('facilityreservations?search=Classroom 2&sort=_id$-1')).rows;
  const open = async (tab: RegExp) => {
    await page.getByRole('tab', { name: tab }).click();
    await page.getByRole('link', { name: 'Classroom 2' }).click();
    // The list has some of the page's buttons, too.
    await page.waitForURL('**/view/VIEW');
  };
  const submit = async () => {
    await press(page, 'Submit');
    await button(page, 'Submit').waitFor({ state: 'detached' });
  };

  await press(page, 'Create');
  await choose(page, 'Facility type', 'Room');
  await choose(page, 'Facility', 'Library');
  await choose(page, 'Hours', '01');
  await press(page, 'Submit');
  await page.getByText('Library is already booked at that time.').waitFor();
  // Left by a click elsewhere, a picker goes back from a text that names nothing, and takes what a text names.
  const facility = page.getByRole('combobox', { name: 'Facility', exact: true });
  for (const [typed, chosen] of [
    ['Nowhere', 'Library'],
    ['classroom 2', 'Classroom 2'],
  ] as const) {
    await facility.fill(typed);
    await page.getByRole('listbox').waitFor();
    await page.getByRole('heading', { level: 1 }).click();
    await expect.poll(() => facility.inputValue()).toBe(chosen);
  }
  await choose(page, 'Matches', ' v ');
  await choose(page, 'Events', 'Open evening');
  await page.getByText('Open evening - Details').waitFor();
  await submit();
  await expect.poll(() => booked()).toMatchObject([{ duration_in_mins: 60, event: { event_name: 'Open evening' } }]);
  expect((await booked())[0]!.iot_event ?? null).toBeNull();

  await open(/^Reserved/);
  await press(page, 'Extend');
  await choose(page, 'Reason for extending', 'Late start');
  await press(page, 'Submit');
  await page.getByText('Choose an end that is later').waitFor();
  await choose(page, 'Hours', '02');
  await submit();
  await press(page, 'Check in');

  await open(/^Checked in/);
  await press(page, 'Edit');
  await choose(page, 'Minutes', '30');
  await submit();
  await press(page, 'Check out');

  await open(/^Closed/);
  await press(page, 'Copy');
  await submit();
  await page.goto(`${app.server.address}/facilityreservations/reservations/${(await booked())[0]!._id}/view/VIEW`);
  await press(page, 'Cancel reservation');
  await choose(page, 'Reason for cancelling', 'Plans changed');
  await page.getByRole('dialog').getByRole('button', { name: 'Cancel reservation' }).click();
  await page.getByRole('tab', { name: /^Closed/ }).waitFor();
  await expect
    .poll(() => booked())
    .toMatchObject([
      { is_canceled: true, duration_in_mins: 5, usage_in_mins: 0, event: { event_name: 'Open evening' } },
      { is_closed: true, duration_in_mins: 150, extend_time: 60 },
    ]);
  expect(errors.filter((error) => !/409|commonError|createRecord/.test(error))).toEqual([]);
});

it("a room's QR code lists its reservations and offers a new one, and a refused camera says so", async () => {
  const { page, errors } = await app.openAs('ridge.coach', 'phone', 'qrscanner/list');
  await press(page, 'Click to scan a Qr code');
  await page.getByRole('heading', { name: 'Meeting room' }).waitFor();
  await page.getByText('Clara Bennett').waitFor();
  await press(page, 'Create');
  await page.waitForURL(/facilityreservation-create/);
  await expect
    .poll(() => page.getByRole('combobox', { name: 'Facility', exact: true }).inputValue())
    .toBe('Meeting room');
  await press(page, 'Cancel');
  await page.evaluate(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('Refused', 'NotAllowedError'));
  });
  await press(page, 'Click to scan a Qr code');
  await page.getByText('The app may not use the camera').waitFor();
  expect(await button(page, 'Create').count()).toBe(0);
  expect(errors).toEqual([]);
});

it('a trip is put together on a phone and outlasts a restart', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'phone', 'facilitiesui/facilitiesui/Hall?type=L30-Hall');
  const names = () =>
    page
      .locator('app-facility-tiles .line')
      .allInnerTexts()
      .then((all) => all.map((one) => one.split('\n')[0]));
  await expect.poll(names).toEqual(['Main hall', 'Gymnasium']);
  await press(page, 'Select all');
  await page.goto(`${app.server.address}/tripplanner/list`);
  const place = (name: string) => page.getByRole('checkbox', { name });
  for (const name of ['Art studio', 'Cafeteria', 'Library']) await place(name).check();
  await place('Reception').click({ force: true });
  await page.getByText('Your trip is full. Places at most: 5').waitFor();
  for (const name of ['Gymnasium', 'Cafeteria', 'Library']) await place(name).uncheck();
  await page.reload();
  await page.getByRole('link', { name: 'Facilities in your trip: 2' }).click();
  await expect.poll(names).toEqual(['Main hall', 'Art studio']);
  await press(page, 'Clear all');
  await page.getByText('Add the places that you want to visit.', { exact: true }).waitFor();
  expect(await page.evaluate(() => localStorage.getItem('selectedAssets'))).toBeNull();
  expect(errors).toEqual([]);
});

it('a phone asks for Bluetooth, and then logs one visit to each beacon that it meets', async () => {
  const [settings] = (await admin.list<DefaultUiSettings>('defaultuisettings?type=list')).rows;
  await admin.put(`defaultuisettings/${settings!._id}`, { screens: { bluetooth_screen: { is_screen_enabled: true } } });
  const beacons = await admin.get<BeaconMessage[]>('bluetoothscreen/1');
  const met = beacons.slice(0, 2);
  const { page, errors } = await app.openAs('ridge.member', 'phone');
  await page.addInitScript(
    (addresses) => {
      const radio = Object.assign(new EventTarget(), {
        getAvailability: async () => !!sessionStorage.getItem('radio'),
        async requestLEScan() {
          for (const id of [...addresses, 'AA:BB:CC:00:00:00', ...addresses])
            radio.dispatchEvent(Object.assign(new Event('advertisementreceived'), { device: { id } }));
          return { active: true, stop() {} };
        },
      });
      Object.defineProperties(navigator, { bluetooth: { value: radio }, userAgent: { value: 'Android Mobile' } });
    },
    met.map(({ beacon_address }) => beacon_address),
  );
  await page.reload();
  await press(page, 'Enable Bluetooth');
  await page.getByText('Bluetooth is still off').waitFor();
  await page.evaluate(() => sessionStorage.setItem('radio', 'on'));
  await press(page, 'Enable Bluetooth');
  await page.getByRole('button', { name: 'New books on the first shelf' }).locator('img').waitFor();
  const visited = async () =>
    (await admin.list<VisitorHistory>('visitorshistory?search=Maya')).rows
      .flatMap(({ visitor_activities }) => visitor_activities.map(({ beacon }) => beacon.beacon_name))
      .toSorted();
  await expect.poll(visited).toEqual(met.map(({ beacon_name }) => beacon_name).toSorted());
  expect(errors).toEqual([]);

  const office = await app.openAs('ridge.admin', 'desktop', 'visitorhistory/visitorhistory/list');
  await office.page.getByRole('row', { name: 'Fernandes, Maya' }).getByRole('button', { name: 'View' }).click();
  for (const { beacon_name } of met) await office.page.getByRole('cell', { name: beacon_name }).first().waitFor();
  await press(office.page, 'Beacon messages');
  await office.page.getByRole('menu').waitFor();
});
