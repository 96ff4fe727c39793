import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { WellnessTransaction } from '../domain/health/wellness-transaction.ts';
import { eventOf, type Dashboard } from '../domain/reports/dashboards/dashboard.ts';
import { startApp } from './app.ts';

const app = await startApp();

const press = (within: Page | Locator, name: string) =>
  within.getByRole('button', { name, exact: true }).last().click();

async function choose(page: Page, label: string, option: string) {
  await page.getByRole('combobox', { name: label }).last().click();
  await page.getByRole('option', { name: option, exact: true }).click();
}

it('an administrator defines a widget, places it and arranges it, and a failing one leaves it standing', async () => {
  const admin = await app.server.signIn('ridge.admin');
  const { page } = await app.openAs('ridge.admin', 'desktop', 'admin/widgetdefinitions/list');
  await press(page, 'Create');
  await page.getByLabel('Widget name').fill('All teams');
  await page.getByLabel('Description').fill('How many teams there are');
  await page.getByLabel('Query').fill('{ "tablename": "teams", "columns": { "teams": { "count": true } } }');
  await choose(page, 'Built-in widget', 'Table');
  await page.getByRole('radio', { name: 'Web' }).click();
  await page.locator('.ql-editor:visible').fill('We have {{teams}} teams');
  await press(page, 'Submit');
  await page.getByRole('cell', { name: 'All teams' }).waitFor();

  await page.goto(new URL('/dashboard/dashboard/create', page.url()).href);
  await page.getByLabel('Dashboard name').fill('Gym');
  await page.getByLabel('Description').fill('Above the door');
  await choose(page, 'Device type', 'Web');
  await page.keyboard.press('Escape');
  for (const name of ['All teams', 'Posts']) {
    await press(page, 'Add');
    await choose(page, 'Widget', name);
    await press(page.getByRole('dialog'), 'Add');
    await page.getByRole('dialog').waitFor({ state: 'detached' });
  }
  await press(page, 'Submit');
  await page.getByRole('cell', { name: 'Above the door' }).waitFor();
  const stored = async () => (await admin.list<Dashboard>('dashboards?type=list&search=Gym')).rows[0]!;
  const posts = (await stored()).widgets[0]!.widgets[1]!;
  await admin.ask('PATCH', `widgetdefinitions/${posts.widget_id}`, { is_enabled: false });
  await page.getByRole('row', { name: 'Gym' }).getByRole('button', { name: 'Arrange' }).click();
  await page.getByText('This widget is switched off.').waitFor();
  await page.getByText(/We have \d+ teams/).waitFor();

  await press(page, 'Edit');
  const handle = page.getByRole('button', { name: 'Move All teams' });
  // The other widget is in the way, and is not pushed.
  await handle.press('ArrowDown');
  const { x, y } = (await handle.boundingBox())!;
  await page.mouse.move(x + 40, y + 10);
  await page.mouse.down();
  // The way is measured from where the drag is recognised.
  await page.mouse.move(x + 50, y + 10, { steps: 3 });
  await page.mouse.move(x + 500, y + 10, { steps: 10 });
  await page.mouse.up();
  await handle.press('Shift+ArrowDown');
  await handle.press('ArrowDown');
  await press(page, 'Submit');
  await handle.waitFor({ state: 'hidden' });
  expect((await stored()).widgets[0]!.widgets).toMatchObject([
    { x: 4, y: 1, cols: 3, rows: 3 },
    { x: 0, y: 2, cols: 3, rows: 2 },
  ]);
});

it('cheers on a dashboard reach the screen in the hall, and earn whistles that the server keeps', async () => {
  const member = await app.server.signIn('ridge.member');
  const { _id, ...board } = (await member.list<Dashboard>('dashboards?type=list&search=Match day')).rows[0]!;
  const event = eventOf({ _id, ...board });
  const hall = await app.openAs(
    'ridge.admin',
    'desktop',
    `selvano/tournamentevents/${event}/webdashboard/ioteventswebdashboard-list`,
  );
  const total = hall.page.getByRole('region', { name: 'Cheers', exact: true }).locator('strong').nth(1);
  await total.getByText(/\d/).waitFor();
  const before = Number(await total.innerText());

  const { page, errors } = await app.openAs('ridge.member', 'phone', 'dashboard/dashboard/list');
  await page.getByRole('button', { name: /^Match day/ }).click();
  await page.waitForURL(`**/${_id}/preview`);
  await page.reload();
  const cheer = page.getByRole('button', { name: 'Cheer for' }).first();
  await cheer.waitFor();
  // The hall would take a second report of them for a rise to celebrate.
  await cheer.evaluate((button: HTMLElement) => {
    for (let given = 0; given < 25; given++) button.click();
  });
  await page.getByRole('button', { name: /^Cheer for .*\(25 so far\)/ }).waitFor();
  await press(page, 'Whistle');
  await expect.poll(async () => Number(await total.innerText())).toBe(before + 25);
  // Nobody cheered in the minute before.
  expect(await hall.page.locator('#fireworks.pyro').count()).toBe(0);
  const whistles = () =>
    member.list<WellnessTransaction>('wellnesstrx?type=list&wellness_element.wellness_element_name=WHISTLES');
  await expect.poll(async () => (await whistles()).rows).toMatchObject([{ value: 1, secondary_value: 1 }]);
  // Nobody waits for the next report before leaving.
  await cheer.dispatchEvent('click');
  await page.reload();
  await page.getByRole('button', { name: /^Cheer for .*\(26 so far\)/ }).waitFor();
  await page.getByText('Cheers until the next: 24').waitFor();
  expect([...errors, ...hall.errors]).toEqual([]);
});
