import { setTimeout } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { LookupCode } from '../domain/admin/config/lookup-code.ts';
import { startApp } from './app.ts';
import { press } from './controls.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');
const LIST = 'admin/lookupcodes';
const QUESTION = 'What you have typed is not saved. Leave anyway?';

const rowOf = (page: Page, text: string) => page.locator('app-datatable tbody tr').filter({ hasText: text });
const searchBox = (page: Page) => page.getByRole('textbox', { name: 'Search' });

const [type] = await admin.get<{ ID: number }[]>('lookuptypes?type=drop&search=Label groups');
const make = (lookup_display_name: string) =>
  admin.post<LookupCode>('lookupcodes', { lookupType: { lookup_type_id: type!.ID }, lookup_display_name });

/** Takes the browser's Back, which the page asks about. Whoever stays is led forward again first. */
async function goBack(page: Page, answer: 'Yes' | 'No'): Promise<void> {
  const here = page.url();
  await page.evaluate('history.back()');
  await page.getByText(QUESTION).waitFor();
  await press(page, answer);
  if (answer === 'No') await page.waitForURL(({ href }) => href === here);
}

async function search(page: Page, text: string): Promise<void> {
  await searchBox(page).fill(text);
  await page.keyboard.press('Enter');
}

test('a form leads back to the list as it was, with the change in it, and asks before it drops what was typed', async () => {
  await make('Harvest games');
  const { page } = await app.openAs('ridge.admin', 'desktop', LIST);
  await search(page, 'harvest');
  await rowOf(page, 'Harvest games').getByRole('button', { name: 'Edit' }).click();
  const name = page.getByLabel('Display name').first();
  await name.fill('Harvest feast');

  await page.locator('app-pageheader').getByRole('button', { name: 'Back' }).click();
  await page.getByRole('dialog').getByText(QUESTION).waitFor();
  await press(page, 'No');
  await expect.poll(() => name.inputValue()).toBe('Harvest feast');
  await press(page, 'Cancel');
  await press(page, 'Yes');
  await rowOf(page, 'Harvest games').waitFor();
  await expect.poll(() => searchBox(page).inputValue()).toBe('harvest');

  await rowOf(page, 'Harvest games').getByRole('button', { name: 'Edit' }).click();
  await name.fill('Harvest feast');
  await press(page, 'Submit');
  await rowOf(page, 'Harvest feast').waitFor();
  await expect.poll(() => searchBox(page).inputValue()).toBe('harvest');
  await expect.poll(() => rowOf(page, '').count()).toBe(1);

  // What others add meanwhile is there on the way back, too.
  await rowOf(page, 'Harvest feast').getByRole('button', { name: 'Edit' }).click();
  await name.waitFor();
  await make('Harvest walk');
  await press(page, 'Cancel');
  await rowOf(page, 'Harvest walk').waitFor();

  // So it is when somebody turns to the window again.
  await make('Harvest dance');
  await page.evaluate(() => dispatchEvent(new Event('focus')));
  await rowOf(page, 'Harvest dance').waitFor();
});

test.each([300, 2000])("one's own change is in the list at once, though that takes %i ms to be read", async (delay) => {
  await make(`Swim ${delay}: lake`);
  const { page } = await app.openAs('ridge.admin', 'desktop', LIST);
  await search(page, `Swim ${delay}`);
  await rowOf(page, 'lake').getByRole('button', { name: 'Edit' }).click();
  await page.getByLabel('Display name').first().fill(`Swim ${delay}: harbour`);
  await page.route('**/lookupcodes?type=list*', async (route) => {
    await setTimeout(delay);
    await route.continue();
  });
  await press(page, 'Submit');
  await page.waitForURL(({ pathname }) => pathname === `/${LIST}`);
  await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(resolve)));
  expect(await rowOf(page, `Swim ${delay}: lake`).count()).toBe(0);
  await rowOf(page, 'harbour').waitFor();
});

test('neither signing out, another language nor closing the tab drops unsaved input unasked', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop', 'admin/lookupcodes/create');
  await page.getByLabel('Display name').first().fill('Half a name');
  await page.getByRole('button', { name: /^Account of/ }).click();
  await page.getByRole('button', { name: 'Log out' }).click();
  await page.getByRole('dialog').getByText(QUESTION).waitFor();
  await press(page, 'No');
  await press(page, 'Display settings');
  await page.getByText('Language', { exact: true }).last().click();
  await press(page, 'Español');
  await page.getByRole('dialog').getByText(QUESTION).waitFor();
  await press(page, 'No');
  const asked = page.waitForEvent('dialog');
  await page.close({ runBeforeUnload: true });
  expect((await asked).type()).toBe('beforeunload');
  await (await asked).accept();
});

test('after staying on a form, the browser’s Back still leads to its list', async () => {
  const { page } = await app.openAs('ridge.admin', 'phone', LIST);
  await press(page, 'Create');
  const name = page.getByLabel('Display name').first();
  await name.fill('Half a name');
  await goBack(page, 'No');
  await name.waitFor();
  await goBack(page, 'Yes');
  await name.waitFor({ state: 'detached' });
  expect(new URL(page.url()).pathname).toBe(`/${LIST}`);
});

test('a number and a date that can’t be read yet are asked about, too', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop');
  for (const [label, text] of [
    ['Discount', '1.2.3'],
    ['End date', '31-31'],
  ] as const) {
    await page.goto(`${app.server.address}/coupons/coupons/create`);
    await page.getByLabel(label, { exact: true }).fill(text);
    await press(page, 'Cancel');
    await page.getByText(QUESTION).waitFor();
    await press(page, 'Yes');
  }
});

test('the browser’s Back asks about what was entered in a dialog, before it closes', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop', 'tournaments/tournaments/list');
  await page.getByRole('button', { name: 'Tournament participants' }).first().click();
  await press(page, 'Invite schools');
  await press(page, 'Others');
  const school = page.getByRole('dialog').getByRole('textbox').first();
  await school.fill('Łódź Grammar');
  await goBack(page, 'No');
  await expect.poll(() => school.inputValue()).toBe('Łódź Grammar');
  await goBack(page, 'Yes');
  await school.waitFor({ state: 'detached' });
  expect(new URL(page.url()).pathname).toBe('/tournaments/tournaments/list');
});

test('Cancel on a page of settings, and leaving a post with half a comment, ask first', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop', 'splashscreensettings/SplashComponent');
  const ask = (answer: string) =>
    page
      .getByText(QUESTION)
      .waitFor()
      .then(() => press(page, answer));
  await press(page, 'Edit');
  const text = page.getByLabel('Display text').first();
  await text.fill('Half a greeting');
  await press(page, 'Cancel');
  await ask('No');
  await expect.poll(() => text.inputValue()).toBe('Half a greeting');
  await press(page, 'Cancel');
  await ask('Yes');
  await text.waitFor({ state: 'detached' });

  const [post] = (await admin.list('posts?type=list&search=small gym')).rows;
  await page.goto(new URL(`posts/${post!._id}/view`, app.server.address).href);
  const comment = page.getByRole('textbox', { name: 'Write a comment' });
  await comment.fill('Half a thought');
  await page.locator('app-pageheader').getByRole('button', { name: 'Back' }).click();
  await ask('No');
  await expect.poll(() => comment.inputValue()).toBe('Half a thought');
});

test('Escape in a dialog asks before it drops what was entered', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop', 'configoptions/confighighlights');
  const dialog = page.locator('app-form-dialog');
  const open = async () => {
    await page.getByRole('button', { name: /^Add/ }).click();
    await dialog.getByRole('combobox').first().click();
  };
  await page.getByRole('button', { name: /^Edit/ }).click();
  await open();
  // The first closes the options.
  await page.keyboard.press('Escape');
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'detached' });
  await open();
  await page.getByRole('option').last().click();
  await page.getByRole('listbox').waitFor({ state: 'hidden' });
  await page.keyboard.press('Escape');
  await page.getByText(QUESTION).waitFor();
  await press(page, 'No');
  await dialog.waitFor();
});

test('a press counts for its button, although the field that is left moves the page', async () => {
  const { page } = await app.open('desktop', 'registration/3');
  // It comes late, and moves all that is below it.
  await page.getByLabel('Fan').waitFor();
  await page.getByLabel('Date of birth').fill('soon');
  const { x, y } = (await page.getByRole('button', { name: 'Next' }).boundingBox())!;
  await page.mouse.move(x + 100, y + 2);
  await page.mouse.down();
  await page.getByText('Enter a date like').waitFor();
  await page.mouse.up();
  await page.getByText('This must not be blank').first().waitFor();
});
