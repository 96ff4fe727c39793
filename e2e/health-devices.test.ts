import { mkdtempSync, openSync, rmSync, writeSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { afterAll, expect, test, vi } from 'vitest';
import type { WellnessTransaction } from '../domain/health/wellness-transaction.ts';
import { findWholeChromium } from '../scripts/find-chromium.ts';
import { startApp } from './app.ts';
import { press } from './controls.ts';

const folder = mkdtempSync(join(tmpdir(), 'finger-'));
afterAll(() => rmSync(folder, { recursive: true }));

/** A finger on the lens that beats 72 times a minute. The browser repeats the film, so it ends with a whole beat. */
function film(): string {
  const [width, height, rate] = [64, 48, 30];
  const file = openSync(join(folder, 'finger.y4m'), 'w');
  writeSync(file, `YUV4MPEG2 W${width} H${height} F${rate}:1 Ip A1:1 C420mpeg2\n`);
  /** Colours come in whole steps: some of the points take the next one, as with a camera's noise. */
  const plane = (level: number, points: number) =>
    Buffer.from(Array.from({ length: points }, (_, at) => Math.floor(level + ((at * 619) % points) / points)));
  for (let frame = 0; frame < 10 * rate; frame++) {
    const red = 190 + 5 * Math.sin((2 * Math.PI * 1.2 * frame) / rate);
    const [light, blueness, redness] = [28 + 0.257 * red, 123 - 0.148 * red, 119 + 0.439 * red];
    writeSync(file, 'FRAME\n');
    writeSync(file, plane(light, width * height));
    for (const level of [blueness, redness]) writeSync(file, plane(level, (width * height) / 4));
  }
  return join(folder, 'finger.y4m');
}

vi.stubEnv('CHROMIUM_PATH', findWholeChromium());
const app = await startApp({}, [
  '--enable-features=WebBluetooth',
  '--use-fake-device-for-media-stream',
  '--use-fake-ui-for-media-stream',
  `--use-file-for-fake-video-capture=${film()}`,
]);
const PAGE = 'devicesettings/list';

/** The demo content's readings name no device. */
async function readingsOf(account: string) {
  const person = await app.server.signIn(account);
  const { rows } = await person.list<WellnessTransaction>('wellnesstrx?type=list');
  const taken = rows.filter(({ source }) => source?.source_name);
  return taken.map(({ wellness_element, value, source, entry_mode }) => [
    wellness_element.wellness_element_name,
    Number(value),
    source?.source_name,
    entry_mode?.lookup_name,
  ]);
}

const uuid = (short: string) => `0000${short}-0000-1000-8000-00805f9b34fb`;
const ADDRESS = '09:12:5A:42:1E:62';

/** A heart-rate strap nearby, which the person chooses in the browser's picker. Resolves with what loses it. */
async function strapNear(page: Page): Promise<() => Promise<unknown>> {
  let beats = 74;
  const radio = await page.context().browser()!.newBrowserCDPSession();
  await radio.send('BluetoothEmulation.enable', { state: 'powered-on', leSupported: true });
  radio.on('BluetoothEmulation.gattOperationReceived', ({ address, type }) =>
    radio.send('BluetoothEmulation.simulateGATTOperationResponse', { address, type, code: 0 }),
  );
  radio.on('BluetoothEmulation.characteristicOperationReceived', ({ characteristicId, type }) =>
    radio.send('BluetoothEmulation.simulateCharacteristicOperationResponse', {
      characteristicId,
      type,
      code: 0,
      data: type === 'read' ? Buffer.from([0x06, beats++]).toString('base64') : undefined,
    }),
  );
  const strap = { address: ADDRESS, name: 'Strap', manufacturerData: [], knownServiceUuids: [uuid('180d')] };
  await radio.send('BluetoothEmulation.simulatePreconnectedPeripheral', strap);
  const service = { address: ADDRESS, serviceUuid: uuid('180d') };
  const { serviceId } = await radio.send('BluetoothEmulation.addService', service);
  const rate = { serviceId, characteristicUuid: uuid('2a37'), properties: { read: true, notify: true } };
  const { characteristicId } = await radio.send('BluetoothEmulation.addCharacteristic', rate);
  await radio.send('BluetoothEmulation.addDescriptor', { characteristicId, descriptorUuid: uuid('2902') });

  const picker = await page.context().newCDPSession(page);
  await picker.send('DeviceAccess.enable');
  picker.once('DeviceAccess.deviceRequestPrompted', async ({ id }) => {
    // It opens at once, takes no choice until it has been drawn, and is gone once it has taken one.
    const choose = () => picker.send('DeviceAccess.selectPrompt', { id, deviceId: ADDRESS }).then(() => '', String);
    while (!page.isClosed() && !(await choose()).includes('Cannot find request')) await pause(50);
  });
  return () => radio.send('BluetoothEmulation.simulateGATTDisconnection', { address: ADDRESS });
}

/** The emulated strap can't send by itself, but a read reaches the same listeners. */
const SENDING = `{
  const sensor = BluetoothRemoteGATTCharacteristic.prototype;
  const start = sensor.startNotifications;
  sensor.startNotifications = async function () {
    await start.call(this);
    setTimeout(() => this.readValue().catch(() => undefined), 200);
    return this;
  };
}`;

test('a strap’s heart rate is shown and recorded, a live board follows it, and a lost strap says so', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'desktop', PAGE);
  await page.evaluate(SENDING);
  await page.getByText('Demonstration device').waitFor();
  const lose = await strapNear(page);
  await press(page, 'Choose a device');
  await page.getByRole('button', { name: /^Heart rate --/ }).click();
  await page.getByRole('button', { name: /^Heart rate 74/ }).waitFor();
  await expect.poll(() => readingsOf('ridge.member')).toEqual([['Heart Rate', 74, 'Strap', 'AUTOMATED']]);

  await page.getByRole('link', { name: 'Play board' }).click();
  const pulse = page.getByRole('button', { name: 'My pulse' });
  await pulse.click();
  await press(page, 'Take it from my wearable');
  await expect.poll(async () => Number.parseInt(await pulse.innerText(), 10)).toBeGreaterThan(75);
  await page.goBack();
  await lose();
  await page.getByText('Strap is no longer connected.').waitFor();
  await page.getByRole('button', { name: /^Heart rate --/ }).waitFor();
  expect(errors).toEqual([]);
});

test('the phone app takes the pulse with the camera, and a browser says that it can’t', async () => {
  const { page } = await app.openAs('ridge.coach', 'phone', PAGE);
  const camera = page.getByRole('button', { name: /^Heart rate by camera/ });
  await camera.click();
  await page.getByText('The camera is available in the mobile app only.').waitFor();

  await page.addInitScript(`CapacitorCustomPlatform = { name: 'android', plugins: {} };
    Object.defineProperty(navigator, 'userAgent', { value: 'Android Mobile' });`);
  await page.reload();
  // Emulated phones have no health store.
  await press(page, 'Close');
  await camera.click();
  await page.getByRole('button', { name: /^Heart rate by camera 7[123]/ }).waitFor();
  const pulse = ['Heart Rate', expect.any(Number), 'Camera', 'AUTOMATED'];
  await expect.poll(() => readingsOf('ridge.coach')).toEqual([pulse]);
});
