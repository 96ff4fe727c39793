import { expect, test } from 'vitest';
import type { ConfigOption } from '../domain/admin/config/config-option.ts';
import type { LookupCode } from '../domain/admin/config/lookup-code.ts';
import { storageKeysEnum } from '../domain/constants/storage-keys.ts';
import { startApp } from './app.ts';

const app = await startApp();

/** What the browser's version of the device's file store holds, by path. */
const deviceFiles = () =>
  new Promise<Record<string, string>>((resolve, reject) => {
    const opening = indexedDB.open('Disc');
    opening.onerror = () => reject(opening.error);
    opening.onsuccess = () => {
      const reading = opening.result.transaction('FileStorage').objectStore('FileStorage').getAll();
      reading.onsuccess = () =>
        resolve(
          Object.fromEntries(
            (reading.result as { path: string; content: string }[]).map(({ path, content }) => [path, content]),
          ),
        );
    };
  });

test('a device of an enterprise with offline sync keeps a copy of the published folders', async () => {
  const admin = await app.server.signIn('ridge.admin', 1);
  const { rows } = await admin.list<ConfigOption>('configoptions?type=list&configoption_name=generalSettings');
  const settings = rows[0]!.configoption_json as { generalConfigOptions: object };
  const configoption_json = {
    ...settings,
    generalConfigOptions: { ...settings.generalConfigOptions, is_offline_sync_enabled: true },
  };
  await admin.put(`configoptions/${rows[0]!._id}`, { configoption_json });

  const { page } = await app.open('phone');
  await page.clock.install();
  await page.addInitScript('window.CapacitorCustomPlatform = { name: "android", plugins: {} }');
  await page.evaluate((values) => Object.entries(values).forEach(([key, value]) => localStorage.setItem(key, value)), {
    [storageKeysEnum.TOKEN]: admin.token!,
    [storageKeysEnum.LOG_IN_USER_ID]: '1',
    [storageKeysEnum.SELECTED_ENTERPRISE]: '1',
    [storageKeysEnum.S3_URL]: app.server.address,
    [storageKeysEnum.GENERAL_SETTINGS]: JSON.stringify({ rows: [{ configoption_json }] }),
  });
  const path = 'assets/enterprises/1/lookup_codes/list/en.json';
  const published = async () => (await app.server.visitor.ask('GET', `/${path}`)).body;
  const copied = async () => {
    const files = await page.evaluate(deviceFiles);
    expect(Object.keys(files).filter((one) => one.startsWith('/EXTERNAL/enterprises/1/'))).toEqual([]);
    return JSON.parse(files[`/EXTERNAL/${path}`] ?? 'null') as unknown;
  };
  const startAgain = async () => {
    await page.evaluate((key) => localStorage.removeItem(key), storageKeysEnum.SYNC_COMPLETED);
    await page.reload();
    await page.getByRole('heading').first().waitFor();
    await page.clock.fastForward(10_000);
    // Reading the whole file store again and again would hold up the sync's own writes.
    const completed = () => page.evaluate((key) => localStorage.getItem(key), storageKeysEnum.SYNC_COMPLETED);
    await expect.poll(completed, { interval: 250 }).toBe('true');
  };

  await startAgain();
  const first = await published();
  expect(await copied()).toEqual(first);

  const code = (await admin.list<LookupCode>('lookupcodes?type=list&limit=1')).rows[0]!;
  await admin.put(`lookupcodes/${code._id}`, { enterprise: { enterprise_id: 1 }, lookup_display_name: 'Renamed' });
  expect(await published()).not.toEqual(first);
  await startAgain();
  await expect.poll(() => copied()).toEqual(await published());
});
