import { expect, test } from 'vitest';
import { eventually } from '../server/engine/testing/eventually.ts';
import { startApp } from './app.ts';

const app = await startApp();
const PAGE = 'admin/lookupcodes';

test('a list is searched, by one text or by chosen fields', async () => {
  const { page } = await app.openAs('harbour.admin', 'desktop', PAGE);
  const codes = page.locator('tbody tr td:nth-child(3)');
  const shows = (expected: string[]) => eventually(async () => expect(await codes.allInnerTexts()).toEqual(expected));
  await page.getByRole('textbox', { name: 'Search' }).fill('montse');
  await page.keyboard.press('Enter');
  await shows(['MONTSERRAT', '+1664-MONTSERRAT']);
  await page.getByRole('button', { name: 'End the search' }).click();
  await codes.nth(9).waitFor();

  await page.getByRole('button', { name: 'Filters' }).click();
  await page.getByRole('menuitemcheckbox', { name: 'Advanced search' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('button', { name: 'Search' }).click();
  await dialog.getByRole('alert').waitFor();
  await dialog.getByLabel('Lookup code').fill('montene');
  await page.keyboard.press('Enter');
  await dialog.waitFor({ state: 'hidden' });
  await page.getByRole('button', { name: 'Filters' }).and(page.locator(':focus')).waitFor();
  await shows(['MONTENEGRO', '+382-MONTENEGRO']);
});

test('on a phone the search opens over the title', async () => {
  const { page } = await app.openAs('harbour.admin', 'phone', PAGE);
  const field = page.getByRole('textbox', { name: 'Search' });
  await expect.poll(() => field.isVisible()).toBe(false);
  await page.locator('main').getByRole('button', { name: 'Search' }).click();
  await field.and(page.locator(':focus')).waitFor();
  await page.getByRole('button', { name: 'End the search' }).click();
  await field.waitFor({ state: 'hidden' });
});

test('a press counts, although the rows are read again meanwhile', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop', PAGE);
  const search = async (text: string) => {
    await page.getByRole('textbox', { name: 'Search' }).fill(text);
    await page.keyboard.press('Enter');
  };
  await search('montse');
  const edit = page.getByRole('row').filter({ hasText: '+1664' }).getByRole('button', { name: 'Edit' });
  await edit.waitFor();
  const { promise: isPressed, resolve: goOn } = Promise.withResolvers<void>();
  await page.route(/\/lookupcodes\?/, (route) => isPressed.then(() => route.continue()));
  await search('montserr');
  await page.locator('app-table-view [aria-busy=true]').waitFor();
  await edit.hover();
  await page.mouse.down();
  goOn();
  await page.locator('app-table-view [aria-busy=false]').waitFor();
  await page.mouse.up();
  await page.waitForURL('**/edit');
});
