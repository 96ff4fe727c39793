import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { DefaultUiSettings } from '../domain/admin/tenants/default-ui-settings.ts';
import { startApp } from './app.ts';

const app = await startApp();

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click();
const openTab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).click();
const closed = (page: Page) => page.getByRole('dialog').waitFor({ state: 'detached' });

test('the UI settings stay as they are when saved untouched, and changes show in the shell at once', async () => {
  const published = async () => {
    const path = '/assets/enterprises/1/default_ui_settings/defaultUI.json';
    return { ...(await app.server.visitor.get<DefaultUiSettings>(path)), updatedAt: '' };
  };
  const before = await published();
  const member = await app.openAs('ridge.member', 'desktop');
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'admin/defaultuisettings');
  await press(page, 'Edit');
  await press(page, 'Submit');
  await press(page, 'Edit');
  expect(await published()).toEqual(before);

  await page.getByRole('radio', { name: 'Both' }).check();
  await page.getByRole('textbox', { name: /^Top menu background/i }).fill('#402060');
  await openTab(page, 'Map');
  await page.getByLabel('Latitude').fill('-95');
  await openTab(page, 'Home');
  await page.getByRole('combobox', { name: 'First page' }).fill('Home');
  await page.getByRole('option', { name: 'Home', exact: true }).click();
  await page.getByLabel('Heading').fill('Good to see you');
  await press(page, 'Submit');
  // The tab with the fault opens by itself.
  await page.getByLabel('Latitude').clear();
  await page.getByLabel('Latitude').pressSequentially('-0.05');
  await press(page, 'Submit');

  const showsNewLook = (window: Page) => {
    const topMenu = window.locator('app-top-menu-web nav');
    return expect.poll(() => topMenu.evaluate((nav) => getComputedStyle(nav).backgroundColor)).toBe('rgb(64, 32, 96)');
  };
  await showsNewLook(page);
  // Those who are signed in have it when they next open the app.
  await member.page.reload();
  await showsNewLook(member.page);
  await page.locator('app-header-web .logo').click();
  await page.getByRole('heading', { name: 'Good to see you' }).waitFor();
  expect((await published()).map_settings).toEqual({ ...before.map_settings, latitude: -0.05 });
  expect(errors).toEqual([]);
});

test('a custom screen is written with blocks and translations, published, and taken back by a rollback', async () => {
  const names = async () => {
    const path = '/assets/enterprises/3/custom_screen_static_content/sp.json';
    return JSON.stringify(await app.server.visitor.get(path));
  };
  const { page, errors } = await app.openAs('harbour.admin', 'desktop', 'admin/data');
  const row = page.getByRole('row').filter({ hasText: 'Custom screens' });
  await row.getByRole('button', { name: 'Publish Record' }).click();
  await press(page, 'Yes');
  await row.getByRole('cell', { name: '1', exact: true }).waitFor();

  await page.goto(new URL('customscreenstaticcontent/customscreenstaticcontent/create', app.server.address).href);
  await page.getByLabel(/page name/i).fill('Canteen');
  const dialog = page.getByRole('dialog');
  const [blocks, translations] = [page.locator('app-lines-field').first(), page.locator('app-lines-field').last()];
  const addBlock = async (name: string) => {
    await blocks.getByRole('button', { name: 'Add' }).click();
    await dialog.getByLabel('Block name').fill(name);
    await press(page, 'Add');
    await dialog.getByText('Please enter a description').waitFor();
    await dialog.locator('.ql-editor').fill(`All about ${name}`);
    await press(page, 'Add');
    await closed(page);
  };
  const translate = async (name: string, block?: string) => {
    await translations.getByRole('button', { name: 'Add' }).click();
    await dialog.getByRole('combobox', { name: 'Language' }).click();
    await page.getByRole('option', { name: /Spanish|Español/ }).click();
    if (block) {
      await dialog.getByRole('combobox', { name: 'Block' }).click();
      await page.getByRole('option', { name: block }).click();
    }
    await dialog.getByLabel('Display name').fill(name);
    await press(page, 'Add');
    await closed(page);
  };
  await addBlock('Lunch');
  await translate('Comedor');
  await translate('Almuerzo', 'Lunch');
  await blocks.getByRole('button', { name: /Delete/ }).click();
  await dialog.getByRole('button', { name: 'Delete' }).click();
  await closed(page);
  await addBlock('Supper');
  await press(page, 'Submit');
  await expect.poll(names).toMatch(/Comedor.*Supper|Supper.*Comedor/);
  expect(await names()).not.toContain('Almuerzo');

  await page.goto(new URL('admin/data', app.server.address).href);
  await row.getByRole('button', { name: 'Roll back Record' }).click();
  await expect.poll(() => page.getByLabel('Version').innerText()).toMatch(/Version 1 .*current/);
  await page.locator('form button[type=submit]').click();
  await press(page, 'Yes');
  await row.waitFor();
  expect(await names()).not.toContain('Comedor');
  expect(errors).toEqual([]);
});

test('a build that is requested on a phone becomes a file to download', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'phone', 'admin/buildmanager/create');
  await page.getByRole('radio', { name: 'Release' }).check();
  await expect.poll(() => page.getByLabel(/App id/i).inputValue()).toBe('com.tavrintech.ridge');
  await page.getByRole('combobox', { name: 'Platform' }).selectOption({ label: 'Android' });
  await page.getByLabel('Git project').fill('ridge');
  await page
    .locator('input[type=file]')
    .setInputFiles({ name: 'ridge.jks', mimeType: '', buffer: Buffer.from('keys') });
  await press(page, 'Submit');
  await page.getByText('Ready', { exact: true }).click({ timeout: 500_000 });
  await page.getByText('Set', { exact: true }).waitFor();
  const download = page.waitForEvent('download');
  await press(page, 'Download');
  expect((await download).suggestedFilename()).toBe('ridge-android-1.0.2.zip');
  expect(errors).toEqual([]);
});
