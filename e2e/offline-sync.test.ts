import { expect, test } from 'vitest';
import type { ConfigOption } from '../domain/admin/config/config-option.ts';
import type { ModuleSettings } from '../domain/admin/config/module-settings.ts';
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

test('a device of an enterprise with offline sync keeps a copy of the published folders, and shows its pictures offline', async () => {
  const admin = await app.server.signIn('ridge.admin', 1);
  const { rows } = await admin.list<ConfigOption>('configoptions?type=list&configoption_name=generalSettings');
  const settings = rows[0]!.configoption_json as { generalConfigOptions: object };
  const configoption_json = {
    ...settings,
    generalConfigOptions: { ...settings.generalConfigOptions, is_offline_sync_enabled: true },
  };
  await admin.put(`configoptions/${rows[0]!._id}`, { configoption_json });

  // Besides the pages that take part from the start.
  const named = 'modulesettings?type=list&module.page_name=ONBOARD_SCREENS';
  const [slides] = (await admin.list<ModuleSettings>(named)).rows;
  await admin.put(`modulesettings/${slides!._id}`, {
    enterprise: { enterprise_id: 1 },
    sync_settings: slides!.sync_settings.map((one) => ({ ...one, is_enabled: true })),
  });

  const { page } = await app.openAs('ridge.member', 'phone');
  await page.clock.install();
  await page.addInitScript('window.CapacitorCustomPlatform = { name: "android", plugins: {} }');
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

  // The web view answers for the device's files. Of the server only the published data is left, which the app brings along.
  const files = await page.evaluate(deviceFiles);
  await page.context().route(/enterprises\/\d+\/media\//, (request) => {
    const content = files[new URL(request.request().url()).pathname];
    return content === undefined
      ? request.abort('internetdisconnected')
      : request.fulfill({ contentType: 'image/svg+xml', body: Buffer.from(content, 'base64') });
  });
  const pictures = async (path: string, places: string) => {
    await page.goto(`${app.server.address}${path}`);
    await page.locator(places).first().waitFor();
    return page.locator(places).evaluateAll((all) =>
      Promise.all(
        all.map((one) =>
          (one as HTMLImageElement).decode().then(
            () => true,
            () => false,
          ),
        ),
      ),
    );
  };
  expect(await pictures('home/home', 'app-home-content img')).toEqual([true, true, true]);
  expect(await pictures('onboardingui/list', 'app-slides img')).toContain(true);
});
