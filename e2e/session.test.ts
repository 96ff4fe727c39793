import { expect, test } from 'vitest';
import { storageKeysEnum } from '../domain/constants/storage-keys.ts';
import { startApp } from './app.ts';

const app = await startApp();
const LIST = '/configoptions/financesettings/fiscalyearsettings';

test('a session: it brings its rights and settings, remembers what was read, outlasts a reload and leaves nothing behind', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop');
  const stored = () => page.evaluate(() => ({ ...localStorage }) as Record<string, string>);
  const session = await stored();
  expect(JSON.parse(session[storageKeysEnum.ROLE_BY_PAGE_JSON]!)).toHaveProperty(
    'FINANCE_FISCAL_YEAR_SETTINGS.enabled',
    true,
  );
  expect(JSON.parse(session[storageKeysEnum.MENU_DATA]!).length).toBeGreaterThan(0);
  expect(session[storageKeysEnum.SELECTED_ENTERPRISE]).toBe('1');

  const reads: string[] = [];
  page.on('request', (request) => /financefiscalyears\/\d+/.test(request.url()) && reads.push(request.url()));
  await page.goto(new URL(LIST, app.server.address).href);
  for (let visit = 0; visit < 2; visit++) {
    await page.getByRole('row').nth(1).getByRole('button', { name: /view/i }).click();
    await page.locator('article dl').first().waitFor();
    await page.goBack();
    await page.getByRole('row').nth(1).waitFor();
  }
  expect(reads).toHaveLength(1);

  await page.reload();
  await page.getByRole('row').nth(1).waitFor();
  expect((await stored())[storageKeysEnum.TOKEN]).toBe(session[storageKeysEnum.TOKEN]);

  await page.getByRole('button', { name: /^Account of/ }).click();
  await page.getByRole('button', { name: 'Log out' }).click();
  await page.waitForURL('**/login');
  const left = await stored();
  expect([left[storageKeysEnum.TOKEN], left[storageKeysEnum.USER], left[storageKeysEnum.ROLE_BY_PAGE_JSON]]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
  await page.goto(new URL(LIST, app.server.address).href);
  await page.waitForURL('**/login');
  expect(errors).toEqual([]);
});
