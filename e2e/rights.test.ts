import { setTimeout } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = await startApp();
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const rowOf = (page: Page, text: string) => page.locator('tbody tr').filter({ hasText: text });
const sectionOf = (page: Page, name: string) =>
  page
    .locator('app-flag-matrix-field section')
    .filter({ has: page.locator('header').getByLabel(name, { exact: true }) });
async function choose(page: Page, label: string, option: string) {
  await page.getByRole('combobox', { name: label, exact: true }).click();
  await page.getByRole('option', { name: option, exact: true }).click();
}

test("a new user type's rights are copied from its role, and stay as ticked while models are searched", async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'admin/usertypes/create');
  await choose(page, 'User role', 'Member');
  await page.getByLabel('Display name').fill('Librarians');
  await page.getByLabel('Description').fill('They run the library');
  await button(page, 'Submit').click();
  await rowOf(page, 'LIBRARIANS').waitFor();

  await page.goto(new URL('admin/rolerights/create', app.server.address).href);
  await choose(page, 'Role', 'External user');
  await choose(page, 'User type', 'Fans');
  await choose(page, 'Role', 'Member');
  await choose(page, 'User type', 'Librarians');
  await page.getByLabel('Find', { exact: true }).fill('lookup types');
  // What is ticked at once doesn't take the place of a copy that comes late.
  await page.route(/\/rolerights\/\d+/, (route) => setTimeout(1000).then(() => route.continue()));
  await choose(page, 'Copy from role', 'Member');
  const line = page.getByRole('group', { name: 'Lookup types' });
  await line.getByLabel('Lookup types').check();
  await expect.poll(() => line.getByLabel('View').isChecked()).toBe(true);
  await page.getByRole('combobox', { name: 'Copy from user type' }).fill('Par');
  await page.keyboard.press('Escape');
  await button(page, 'Submit').click();
  await rowOf(page, 'Librarians').getByText('Rita Vance').waitFor();

  await page.goto(new URL('admin/rolerightsbypage', app.server.address).href);
  await rowOf(page, 'Librarians').getByRole('button', { name: 'View Record' }).click();
  for (const name of ['Lookup types', 'Posts'])
    await expect.poll(() => sectionOf(page, name).getByLabel(name, { exact: true }).isChecked()).toBe(true);
  expect(errors).toEqual([]);
});

test('a page that is found and granted on a phone is in the menu of those who sign in next', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'phone', 'admin/rolerightsbypage');
  await page.getByText('External user').click();
  await page.getByRole('button', { name: /^Edit/ }).click();
  await button(page, 'Submit').waitFor();
  await page.getByLabel('Find', { exact: true }).fill('user types');
  await sectionOf(page, 'User types').getByLabel('View').check();
  await button(page, 'Submit').click();
  await button(page, 'Submit').waitFor({ state: 'detached' });
  expect(errors).toEqual([]);

  const { page: fan } = await app.openAs('ridge.fan', 'desktop');
  await fan.locator('app-menu-list').getByText('Administration').click();
  await rowOf(fan, 'COACHES').waitFor();
  expect(await button(fan, 'Create').count()).toBe(0);
});

test('the profile view settings decide which sections a profile has, and their order', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'configoptions/profileviewsettings');
  const dialog = page.getByRole('dialog');
  const place = async (value: string) => {
    await dialog.getByLabel('Place in the order').fill(value);
    await dialog.locator('button[type=submit]').click();
  };
  await button(page, 'Edit').click();
  await rowOf(page, 'Events').getByRole('button', { name: 'Delete' }).click();
  await dialog.locator('button[type=submit]').click();
  await rowOf(page, 'Groups').getByText('Groups').click();
  await dialog.getByLabel('Enabled').uncheck();
  await place('0');
  await dialog.getByText("can't be zero").waitFor();
  await place('3');
  await button(page, 'Add').click();
  await choose(page, 'Application', 'Events');
  await choose(page, 'Page', 'Events');
  await place('1');
  await dialog.getByText('already exists').waitFor();
  await place('0');
  await dialog.waitFor({ state: 'detached' });
  await button(page, 'Submit').click();
  await button(page, 'Submit').waitFor({ state: 'detached' });
  await rowOf(page, 'Groups').getByText('No', { exact: true }).waitFor();

  await page.getByRole('button', { name: 'Account of Vance, Rita' }).click();
  await dialog.getByText('My profile').click();
  const titles = () => page.locator('app-profile-section .heading b').allTextContents();
  await expect.poll(titles).toEqual(expect.arrayContaining(['Events', 'Posts']));
  expect((await titles())[0]).toBe('Events');
  expect(await titles()).not.toContain('Groups');
  expect(errors).toEqual([]);
});

test('rights that can’t be copied from a role are no silent success', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop', 'admin/rolerights/create');
  await page.route(/\/rolerights\/\d+/, (route) => route.abort());
  await choose(page, 'Copy from role', 'Member');
  await page.getByText('There is no connection').first().waitFor();
});
