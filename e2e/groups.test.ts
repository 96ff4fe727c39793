import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = await startApp();
const LIST = 'groups/groups/list';
const rowOf = (page: Page, text: string) => page.locator('app-datatable tbody tr').filter({ hasText: text });
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

test('one member founds a group and invites; another accepts on a phone, is made coordinator and leaves', async () => {
  const [desk, phone] = await Promise.all([
    app.openAs('ridge.member', 'desktop', LIST),
    app.openAs('ridge.coach', 'phone'),
  ]);
  const { page } = desk;
  await press(page, 'Create');
  await page.getByLabel('Group name').fill('Film Club');
  await press(page, 'Submit');
  await rowOf(page, 'Film Club').getByRole('link').click();
  // A group in the list can be invited into, too.
  await page.getByRole('heading', { name: 'Film Club', exact: true }).waitFor();
  await press(page, 'Invite members');
  await press(page, 'Invite');
  await page.getByRole('alert').getByText('Choose at least one member.').waitFor();
  await rowOf(page, 'Clara Bennett').getByRole('checkbox').check();
  await press(page, 'Invite');
  await tab(page, 'Invited (1)').waitFor();

  await phone.page.goto(new URL(LIST, app.server.address).href);
  await tab(phone.page, 'Requested Groups (1)').click();
  await phone.page
    .locator('li', { hasText: 'You are invited' })
    .getByRole('button', { name: /Actions/ })
    .click();
  await press(phone.page, 'Accept');
  await phone.page.getByRole('tab', { name: 'Groups (5)', selected: true }).waitFor();
  await phone.page.getByText('Film Club').click();
  await phone.page.getByRole('tab', { name: 'Blocked (0)', disabled: true }).waitFor();

  // Nobody is told of it, but the organizer's open page shows it.
  await tab(page, 'Active (2)').click();
  await rowOf(page, 'Clara Bennett').getByRole('button', { name: 'Make coordinator' }).click();
  await press(page, 'Yes');
  await page.locator('dl').getByText('Bennett, Clara').waitFor();
  await rowOf(page, 'Clara Bennett').getByRole('button', { name: 'Remove coordinator' }).waitFor();
  await rowOf(page, 'Clara Bennett').getByRole('button', { name: 'Block' }).click();
  await press(page, 'Yes');
  await page.getByText("A coordinator can't be blocked.").waitFor();

  await phone.page.locator('app-pageheader').getByRole('button', { name: 'Actions' }).click();
  await press(phone.page, 'Leave');
  await press(phone.page, 'Yes');
  await press(phone.page, 'Send request');
  await phone.page.getByText('You have asked to join').waitFor();

  // The request arrives on the organizer's open page.
  await tab(page, 'Requested (1)').click();
  await rowOf(page, 'Clara Bennett').getByRole('button', { name: 'Accept' }).click();
  await press(page, 'Yes');
  await tab(page, 'Active (2)').waitFor();
  await page.getByText('2 members').waitFor();

  // An open page of a deleted group is told that there is none.
  await phone.page.goto(new URL(LIST, app.server.address).href);
  await phone.page.getByText('Film Club').waitFor();
  await press(page, 'Delete');
  await press(page, 'Yes');
  await rowOf(page, 'Science Club').waitFor();
  await rowOf(page, 'Film Club').waitFor({ state: 'detached' });
  expect([...desk.errors, ...phone.errors]).toEqual([]);
});

test('the directory loads people as it is scrolled, and narrows them by group and by name', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'phone', 'people/list');
  const names = page.locator('app-people-list .name');
  const scrolledTo = async (name: string) => {
    await names.last().scrollIntoViewIfNeeded();
    return names.filter({ hasText: name }).count();
  };
  await expect.poll(() => scrolledTo('Wes Carter')).toBe(1);

  await page.getByRole('link', { name: 'Filter' }).click();
  await page.getByRole('radio', { name: 'Science Club' }).check();
  await page.getByRole('button', { name: 'OK' }).last().click();
  await page.getByRole('link', { name: 'Filter: Science Club' }).waitFor();
  await expect.poll(() => names.count()).toBe(5);

  await page.locator('app-people-list').getByRole('button', { name: 'Search' }).click();
  await page.getByRole('textbox', { name: 'Search' }).fill('sato');
  await page.keyboard.press('Enter');
  await expect.poll(() => names.allInnerTexts()).toEqual(['Hana Sato']);
  await press(page, 'Actions: Hana Sato');
  await page.getByRole('dialog').getByRole('button', { name: 'Report' }).waitFor();
  // Members don't learn each other's street.
  expect(await page.getByRole('button', { name: 'Locate' }).count()).toBe(0);
  expect(errors).toEqual([]);
});
