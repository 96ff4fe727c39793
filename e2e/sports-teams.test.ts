import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Team } from '../domain/sports/teams/team.ts';
import { startApp } from './app.ts';
import { lacks } from './controls.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');

const open = (page: Page, path: string) => page.goto(new URL(path, app.server.address).href);
const press = (within: Page | Locator, name: string) =>
  within.getByRole('button', { name, exact: true }).last().click();
const idOf = async (path: string) => (await admin.list(path)).rows[0]!._id;

async function pick(page: Page, label: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: label }).last().click();
  await page.getByRole('option', { name: option, exact: true }).click();
  await page.getByRole('listbox').waitFor({ state: 'hidden' });
}

test('an administrator makes a team of those who play its sport, each once', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'teams/teams/create');
  const dialog = page.locator('#teamMembersCreateModal');
  const rows = page.locator('app-line-table tbody tr');
  const add = async (name: string) => {
    await press(page, 'Add');
    await pick(page, 'Star', name);
  };
  await pick(page, 'Sport', 'Soccer');
  await add('Zoya Mirza');
  await press(dialog, 'Add');
  await rows.waitFor();
  await pick(page, 'Sport', 'Basketball');
  await rows.waitFor({ state: 'detached' });

  await page.getByRole('textbox', { name: 'Team' }).fill('Ridge Kestrels');
  await page.getByLabel('Short name').fill('Kestrels');
  await add('Leo Martins');
  await press(dialog, 'Add');
  await rows.waitFor();
  await press(page, 'Add');
  await lacks(page, 'Star', 'Leo Martins');
  await pick(page, 'User type', 'Coaches');
  await pick(page, 'Star', 'Clara Bennett');
  await press(dialog, 'Upload');
  await page.locator('input[type=file]').last().setInputFiles('app/assets/img/image_placeholder.jpg');
  await page.locator('image-cropper .ngx-ic-cropper').waitFor();
  await press(page.locator('mat-dialog-container').last(), 'Submit');
  await page.locator('image-cropper').waitFor({ state: 'detached' });
  await press(dialog, 'Add');
  await dialog.waitFor({ state: 'detached' });
  await rows.first().getByRole('switch').click();
  await press(page, 'Submit');
  await page.locator('app-datatable').getByText('Ridge Kestrels').waitFor();

  expect((await admin.list<Team>('teams?search=Kestrels')).rows[0]!.team_members).toMatchObject([
    { f_name: 'Leo', is_active: false, member_image_name: '' },
    { f_name: 'Clara', is_active: true, user_type_name: 'COACHES', member_image_name: expect.stringContaining('.') },
  ]);
  expect(errors).toEqual([]);
});

test('a sport gets a top player and a feed that can’t reach the app, and is taken up for another school', async () => {
  const golf = await idOf('sports?search=golf');
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', `sports/sports/${golf}/managesports`);
  await page.getByRole('button', { name: 'Delete' }).last().click();
  await press(page.locator('#topPlayersModal'), 'Delete');
  await page.locator('#topPlayersModal').waitFor({ state: 'detached' });
  await press(page, 'Add');
  await pick(page, 'Top player', 'Freya Collins');
  await press(page.locator('#topPlayersModal'), 'Add');
  await page.getByRole('row', { name: 'Collins, Freya' }).locator('img').waitFor();
  await page.getByRole('tab', { name: 'Instagram' }).click();
  const script = `<script>try { localStorage.length; document.write('open') } catch { document.write('sealed') }</script>`;
  await page.getByRole('tabpanel', { name: 'Instagram' }).getByLabel('Script').fill(script);
  await press(page, 'Submit');
  await page.waitForURL(/list/);

  await open(page, `sports/sportsmanager/${golf}/view`);
  await page.getByRole('cell', { name: 'Collins, Freya' }).waitFor();
  await page.locator('iframe').scrollIntoViewIfNeeded();
  await page.frameLocator('iframe[title=Instagram]').getByText('sealed').waitFor();

  await open(page, `sports/sports/${golf}/managesports`);
  const players = page.waitForResponse(/user_type_name=ATHLETES/);
  await press(page, 'Add');
  await players;
  // Nobody else plays it.
  await page.getByRole('combobox', { name: 'Top player' }).click();
  await page.getByRole('option', { name: 'None left' }).waitFor();

  await open(page, `sports/sports/${golf}/edit`);
  await page.getByRole('row', { name: 'Lakeside School' }).getByRole('switch').click();
  const ofLakeside = `sportsmanager?enterprise.enterprise_id=2&sport_id=${golf}`;
  await expect.poll(async () => (await admin.list(ofLakeside)).rows).toMatchObject([{ is_enabled: true }]);
  expect(errors).toEqual([]);
});

test('on a phone a star is linked to a team and inactivated', async () => {
  const golf = await idOf('teams?search=golf');
  const { page, errors } = await app.openAs('ridge.admin', 'phone', `selvano/teams/${golf}/teammember-create`);
  await pick(page, 'Star', 'Arjun Nair');
  await press(page, 'Submit');
  const row = page.locator('app-phone-list li').filter({ hasText: 'Arjun Nair' });
  await row.getByRole('button', { name: 'Actions' }).click();
  await press(page.locator('.actionsheet'), 'Inactivate');
  await page.waitForURL(/teammember-status/);
  await press(page.locator('app-status-change'), 'Inactivate');
  await row.getByText('Inactive').waitFor();
  expect(errors).toEqual([]);
});
