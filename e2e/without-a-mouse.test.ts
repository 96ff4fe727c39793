import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = await startApp();
const focused = (page: Page) =>
  page.evaluate(() => {
    const { activeElement: control } = document;
    const row = control?.closest('tr, app-comment-row')?.textContent;
    return { name: control?.getAttribute('aria-label') ?? control?.textContent.trim(), row };
  });
const said = (page: Page) => page.locator('.cdk-live-announcer-element').textContent();

test('the focus stays where a pressed control disappears, and what only eyes would notice is said', async () => {
  const api = await app.server.signIn('ridge.member');
  const post = (await api.list('posts?type=list&search=small gym')).rows[0]!._id;
  const { page, errors } = await app.openAs('ridge.member', 'desktop', `/posts/${post}/view`);
  const box = page.getByRole('textbox', { name: 'Write a comment' });
  for (const text of ['Keep me', 'Drop me']) {
    await box.fill(text);
    await box.press('Enter');
    await page.locator('app-comment-row').filter({ hasText: text }).getByRole('button', { name: 'Like' }).waitFor();
  }
  // As Safari reports the key that accepts an offered word.
  await box.fill('Half a sen');
  await box.evaluate((field) => {
    const options = { key: 'Enter', keyCode: 229, bubbles: true, cancelable: true };
    if (!field.dispatchEvent(new KeyboardEvent('keydown', options))) throw new Error('The app has used the key');
  });
  expect(await box.inputValue()).toBe('Half a sen');
  await box.fill('');

  const dropped = page.locator('app-comment-row').filter({ hasText: 'Drop me' });
  await dropped.getByRole('button', { name: 'Options of this comment' }).focus();
  await page.keyboard.press('Enter');
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).focus();
  await page.keyboard.press('Enter');
  await dropped.waitFor({ state: 'detached' });
  await expect
    .poll(() => focused(page))
    .toMatchObject({
      name: 'Options of this comment',
      row: expect.stringContaining('Keep me') as string,
    });
  await expect.poll(() => said(page)).toBe('Comment deleted');
  const picture = { name: 'shelf.png', mimeType: 'image/png', buffer: await page.screenshot() };
  await page.locator('app-comments input[type=file]').first().setInputFiles(picture);
  await expect.poll(() => said(page)).toBe('Chosen: shelf.png');
  expect(errors).toEqual([]);
});

test("a row's switch keeps its name and the focus, and a search says how many it has found", async () => {
  const { page, errors } = await app.openAs('super.admin', 'desktop', 'admin/lookupcodes');
  const search = page
    .getByRole('searchbox')
    .or(page.getByRole('textbox', { name: 'Search' }))
    .first();
  await search.fill('SEND_QUOTE');
  await search.press('Enter');
  await page
    .getByRole('status')
    .filter({ hasText: /^\s*1 record found\s*$/ })
    .waitFor();
  const control = page.locator('tbody').getByRole('switch', { name: 'Enabled' });
  await control.focus();
  for (const checked of [false, true]) {
    await page.keyboard.press('Enter');
    await page.locator('tbody').getByRole('switch', { name: 'Enabled', checked }).waitFor();
    await page
      .locator('tbody')
      .getByRole('cell', { name: checked ? 'Yes' : 'No', exact: true })
      .waitFor();
    await expect.poll(() => focused(page)).toMatchObject({ name: 'Enabled' });
  }
  expect(errors).toEqual([]);
});

test('each page is entered at its heading, and a search that names nothing is left for the next field', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'groups/groups/list');
  await page.getByRole('button', { name: 'Create', exact: true }).focus();
  await page.keyboard.press('Enter');
  const heading = page.getByRole('heading', { level: 1, name: 'Groups - Create' });
  await expect.poll(() => heading.evaluate((element) => element === document.activeElement)).toBe(true);
  await page.getByRole('button', { name: 'Clear' }).waitFor();
  expect(await page.locator('main [aria-invalid=true]').count()).toBe(0);
  const organizer = page.getByRole('combobox', { name: 'Organizer' });
  await organizer.fill('nobody of this name');
  await organizer.press('Tab');
  const next = page.getByRole('combobox', { name: 'Coordinators' });
  expect(await next.evaluate((element) => element === document.activeElement)).toBe(true);
  expect(errors).toEqual([]);
});

test('a search tells how many people it has found, or that there are none', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'phone', 'people/list');
  await page.getByRole('link', { name: 'Aisha Khan' }).waitFor();
  const opener = page.getByRole('main').getByRole('button', { name: 'Search', exact: true });
  await opener.click();
  const box = page.getByRole('textbox', { name: 'Search' });
  await box.fill('aisha');
  await box.press('Enter');
  await page.getByRole('status').getByText('1 record found').waitFor({ state: 'attached' });
  await box.fill('nobody of this name');
  await box.press('Enter');
  await expect.poll(() => said(page)).toContain('No records found');
  await box.press('Escape');
  await expect.poll(() => focused(page)).toMatchObject({ name: 'Search' });
  expect(await opener.evaluate((button) => button === document.activeElement)).toBe(true);
  expect(errors).toEqual([]);
});

test('a browser that is too old reads why the app does not start', async () => {
  const { page } = await app.open('phone');
  await page.addInitScript(() => delete (Map as { groupBy?: unknown }).groupBy);
  await page.reload();
  await page.getByRole('alert').getByText('This browser is too old').waitFor();
  expect(await page.locator('app-root').count()).toBe(0);
});
