import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';
import { pick, press } from './controls.ts';

const app = await startApp();
const api = await app.server.signIn('ridge.admin');

const TEAMS = { Kestrels: ['Arjun Nair', 'Leo Martins'], Harriers: ['Ben Okafor', 'Rohan Iyer'] };
const POINTS = { Arjun: '23', Leo: '9', Ben: '17' };
const MATCH = 'Kestrels v Harriers';

const open = (page: Page, path: string) => page.goto(new URL(path, app.server.address).href);
const idOf = async (path: string) => (await api.list(path)).rows[0]!._id;

/** Adds a line to the form's last table. */
async function addLine(page: Page, choices: Record<string, string | RegExp>): Promise<void> {
  await press(page, 'Add');
  for (const [label, option] of Object.entries(choices)) await pick(page, label, option);
  await confirmLine(page);
}

async function confirmLine(page: Page): Promise<void> {
  const dialog = page.locator('mat-dialog-container');
  await press(dialog, 'Add');
  await dialog.waitFor({ state: 'detached' });
}

async function submit(page: Page): Promise<void> {
  const form = page.url();
  await press(page, 'Submit');
  await page.waitForURL((url) => url.href !== form);
}

async function openMatch(page: Page): Promise<void> {
  await open(page, 'tournamentevents/tournamentevents/list');
  await page.getByRole('link', { name: MATCH }).or(page.locator('app-phone-list').getByText(MATCH)).click();
  await page.getByRole('heading', { name: MATCH }).waitFor();
}

async function takeUpSport(): Promise<readonly string[]> {
  const sport = await idOf('sports?search=basketball');
  const setting = `sportsmanager?enterprise.enterprise_id=1&sport_id=${sport}`;
  await api.ask('PATCH', `sportsmanager/${await idOf(setting)}`, { is_enabled: false });
  const { page, errors } = await app.openAs('super.admin', 'desktop', `sports/sports/${sport}/edit`);
  await page.getByRole('row', { name: 'Ridge School' }).getByRole('switch').click();
  await expect.poll(async () => (await api.list(setting)).rows).toMatchObject([{ is_enabled: true }]);
  await page.close();
  return errors;
}

async function organize(): Promise<readonly string[]> {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop');
  for (const [name, players] of Object.entries(TEAMS)) {
    await open(page, 'teams/teams/create');
    await pick(page, 'Sport', 'Basketball');
    await page.getByRole('textbox', { name: 'Team' }).fill(`Ridge ${name}`);
    await page.getByLabel('Short name').fill(name);
    for (const Star of players) await addLine(page, { 'User type': 'Athletes', Star });
    await submit(page);
  }

  await open(page, 'tournaments/tournaments/create');
  await page.getByRole('textbox', { name: 'Tournament' }).fill('House Cup');
  await page.getByRole('textbox', { name: 'Organizer' }).fill('Sports office');
  await page.getByRole('textbox', { name: 'End date' }).fill('31-Dec-2090');
  await press(page.locator('app-contact-lines'), 'Add');
  const contact = { 'First name': 'Clara', 'Last name': 'Bennett', 'E-mail': 'clara@example.org' };
  for (const [label, text] of Object.entries(contact)) await page.getByLabel(label).fill(text);
  await confirmLine(page);
  for (const name of Object.keys(TEAMS)) await addLine(page, { Team: `Ridge ${name}` });
  await submit(page);

  // A new match starts at once.
  await open(page, 'tournamentevents/tournamentevents/create');
  await pick(page, 'Tournament', 'House Cup');
  await page.getByRole('textbox', { name: 'Event' }).fill(MATCH);
  await pick(page, 'Sport', 'Basketball');
  await submit(page);

  await openMatch(page);
  await page.locator('app-pageheader').getByRole('link', { name: 'Match participants' }).click();
  for (const [name, players] of Object.entries(TEAMS)) {
    await press(page, 'Create');
    await pick(page, 'Team', name);
    for (const player of players) await addLine(page, { 'User type': 'Athletes', Star: RegExp(player.split(' ')[0]!) });
    await submit(page);
    await page.getByRole('row', { name: `Ridge ${name}` }).waitFor();
  }
  await page.close();
  return errors;
}

async function enterStatistics(): Promise<readonly string[]> {
  const { page, errors } = await app.openAs('ridge.coach', 'desktop');
  await openMatch(page);
  await page.getByRole('link', { name: 'Enter statistics' }).click();
  for (const [player, points] of Object.entries(POINTS))
    await page.getByLabel(RegExp(`${player}.*: Points$`)).fill(points);
  await submit(page);
  await page.close();
  return errors;
}

const pointsOf = (page: Page, player: string) =>
  page.locator('app-edit-grid li').filter({ hasText: player }).locator('.lead').first().textContent();

async function follow(): Promise<readonly string[]> {
  const { page, errors } = await app.openAs('ridge.fan', 'phone');
  await openMatch(page);
  await expect.poll(() => pointsOf(page, 'Arjun')).toContain(POINTS.Arjun);
  await expect.poll(() => pointsOf(page, 'Leo')).toContain(POINTS.Leo);
  await page.locator('app-event-stats-view').getByText('Ridge Harriers').click();
  await expect.poll(() => pointsOf(page, 'Ben')).toContain(POINTS.Ben);

  await page.getByRole('button', { name: 'Kestrels Ridge Kestrels' }).click();
  await page.waitForURL(RegExp(`/${await idOf('teams?search=Kestrels')}/`));
  const findAndFollow = async (name: string) => {
    await page.getByRole('heading', { name, level: 2 }).waitFor();
    await page.getByRole('tab', { name: 'Statistics' }).dispatchEvent('click');
    await page.locator('app-event-stats-view').getByText(MATCH).waitFor();
    const row = page.locator('app-edit-grid li').filter({ hasText: 'Arjun' });
    await row
      .getByText(RegExp(`\\b${POINTS.Arjun}\\b`))
      .first()
      .waitFor();
    await press(page, 'Follow');
    await page.getByRole('button', { name: 'Unfollow' }).waitFor();
  };
  await findAndFollow('Ridge Kestrels');
  await page.getByRole('tab', { name: 'Players' }).dispatchEvent('click');
  await page.locator('app-picture-cards').getByText('Arjun Nair').click();
  // The sample fan follows him from the start.
  await page.getByRole('heading', { name: 'Arjun Nair', level: 2 }).waitFor();
  await press(page, 'Unfollow');
  await findAndFollow('Arjun Nair');

  await open(page, `fans/fans/fan-view/${await idOf('userprofiles?mobileStatus=true&search=ridge.fan')}`);
  for (const name of [/Kestrels/, /Arjun/]) await page.locator('app-followed-tile').getByText(name).first().waitFor();
  return errors;
}

test('a season leads from a sport to the figures that a fan finds', async () => {
  for (const step of [takeUpSport, organize, enterStatistics, follow]) expect(await step(), step.name).toEqual([]);
});
