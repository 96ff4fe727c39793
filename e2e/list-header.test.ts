import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { eventually } from '../server/engine/testing/eventually.ts';
import { startApp, type WindowKind } from './app.ts';

const app = await startApp();
const PAGE = '/admin/lookupcodes';

async function openAsAdministrator(kind: WindowKind): Promise<Page> {
  const { page } = await app.open(kind, 'login');
  await page.getByLabel('User name').fill('harbour.admin');
  await page.locator('input[type=password]').fill('secret');
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  await page.getByRole('button', { name: 'Accept' }).click();
  await page.locator('app-main-layout').waitFor();
  await page.goto(new URL(PAGE, app.server.address).href);
  await page.getByRole('heading', { level: 1 }).waitFor();
  return page;
}

test('a list is searched, by one text or by chosen fields', async () => {
  const page = await openAsAdministrator('desktop');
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
  const page = await openAsAdministrator('phone');
  const field = page.getByRole('textbox', { name: 'Search' });
  await expect.poll(() => field.isVisible()).toBe(false);
  await page.locator('main').getByRole('button', { name: 'Search' }).click();
  await field.and(page.locator(':focus')).waitFor();
  await page.getByRole('button', { name: 'End the search' }).click();
  await field.waitFor({ state: 'hidden' });
});
