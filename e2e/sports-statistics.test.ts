import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { EventStats } from '../domain/sports/statistics/event-stats.ts';
import type { GoalSetting } from '../domain/sports/statistics/goal-setting.ts';
import { starIdOf } from '../domain/sports/teams/squad-member.ts';
import type { EventParticipant } from '../domain/sports/tournaments/event-participant.ts';
import { startApp } from './app.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');
const entries = (await admin.list<EventParticipant>('eventparticipants?type=list')).rows;
const sideIn = (match: string) => entries.find(({ iot_event }) => iot_event.iot_event_name === match)!;

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click();
const cell = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });
const storedRows = async (query: string) => (await admin.list<EventStats>(query)).rows[0]!.tournament_event_stats;

test('a coach types into two categories; a late reply, a cancelled row and a colleague’s save lose nothing', async () => {
  const side = sideIn('Rovers v Westfield');
  const id = side.iot_event.iot_event_id;
  const { page, errors } = await app.openAs('ridge.coach', 'desktop', `sports/soccerstat?eventId=${id}`);
  const tab = (name: string) => page.getByRole('tab', { name }).click();
  await cell(page, 'Mirza, Zoya: Matches').click();
  for (const key of ['1', 'Tab', '9', '0', 'Enter', '7', 'Escape', 'ArrowDown', '4', '5'])
    await page.keyboard.press(key);
  // A keystroke and its cancelling within one frame.
  await cell(page, 'Hegde, Ananya: Minutes').focus();
  await page.evaluate(`{
    const input = document.activeElement;
    input.value = '8';
    input.dispatchEvent(new Event('input'));
    input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
  }`);
  await expect.poll(() => cell(page, 'Hegde, Ananya: Minutes').inputValue()).toBe('0');

  const late = Promise.withResolvers<void>();
  await page.route(/event_stat_type=OFFENSIVE/, async (route) => late.promise.then(() => route.continue()));
  await tab('Offensive');
  await tab('Defensive');
  await page.getByRole('columnheader', { name: 'Tackles' }).waitFor();
  late.resolve();
  await cell(page, 'Hegde, Ananya: Dribbles').fill('3');
  await tab('Summary');
  await expect.poll(() => cell(page, 'Collins, Freya: Minutes').inputValue()).toBe('45');

  await press(page, 'Cancel');
  await press(page, 'No');
  const colleague = {
    tournament_event_team_id: side._id,
    user_profile_id: starIdOf(side.stars[9]!),
    stats: { goals: '2' },
  };
  await admin.post('soccer_event_stats', {
    tournament_event_id: id,
    event_stat_type: 'SUMMARY',
    tournament_event_stats: [colleague],
  });
  await press(page, 'Submit');
  await page.waitForURL((url) => !url.pathname.endsWith('soccerstat'));

  const stored = (category: string) =>
    storedRows(`soccer_event_stats?tournament_event_id=${id}&event_stat_type=${category}`);
  await expect
    .poll(() => stored('SUMMARY'))
    .toMatchObject([
      { stats: { goals: '2' } },
      { user_profile_id: { f_name: 'Zoya' }, stats: { apps: '1', mins: '90' } },
      { user_profile_id: { f_name: 'Freya' }, stats: { apps: '0', mins: '45' } },
    ]);
  await expect
    .poll(() => stored('DEFENSIVE'))
    .toMatchObject([{ user_profile_id: { f_name: 'Ananya' }, stats: { drb: '3' } }]);
  expect(errors).toEqual([]);
});

test('on a phone, a refused figure opens its card, Enter leads through it into the next, and a failed save keeps the figures', async () => {
  const id = sideIn('Ridge v Lakeside').iot_event.iot_event_id;
  const { page } = await app.openAs('ridge.coach', 'phone', `sports/basketballstat?eventId=${id}`);
  await page.getByRole('button', { name: 'Nair, Arjun' }).click();
  await cell(page, 'Nair, Arjun: Fouls').fill('2x');
  await page.getByRole('button', { name: 'Martins, Leo' }).click();
  await press(page, 'Submit');
  await cell(page, 'Nair, Arjun: Fouls').and(page.locator(':focus')).fill('2');
  await page.keyboard.press('Enter');
  await cell(page, 'Martins, Leo: Points').and(page.locator(':focus')).waitFor();
  await page.keyboard.type('17');
  await page.route('**/basketball_event_stats', (route) => route.abort(), { times: 1 });
  await press(page, 'Submit');
  await page.locator('app-form .fault').waitFor();
  await page.route('**/basketball_event_stats', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await press(page, 'Submit');
  await page.getByText('The figures could not be saved').waitFor();
  await press(page, 'Submit');
  await page.waitForURL((url) => !url.pathname.endsWith('basketballstat'));
  const rows = await storedRows(`basketball_event_stats?tournament_event_id=${id}`);
  expect(rows.slice(0, 3)).toMatchObject([
    { stats: { ppg: '0', pf: '2' } },
    { stats: { ppg: '17' } },
    { stats: { ppg: '0' } },
  ]);
});

test('a match’s page offers to enter statistics only for one that is played', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop');
  const links = { 'Comets v Westfield': 1, 'Comets v Northgate': 0, 'Westfield v Comets': 0 };
  for (const [match, count] of Object.entries(links)) {
    const path = `sports/sporttournamenteventview/view/${sideIn(match).iot_event.iot_event_id}`;
    await page.goto(new URL(path, app.server.address).href);
    await page.locator('app-event-stats-view summary').first().waitFor();
    expect(await page.getByRole('link', { name: 'Enter statistics' }).count(), match).toBe(count);
  }
});

test('an unknown match or athlete is no reason to try again', async () => {
  const { page } = await app.openAs('ridge.coach', 'desktop');
  for (const path of ['sports/soccerstat?eventId=99999999', 'goalsettings/goalsettings/coach/99999999']) {
    await page.goto(new URL(path, app.server.address).href);
    await page.getByText('This record does not exist').waitFor();
  }
});

test('goals are created once, and changed from then on', async () => {
  const leo = starIdOf(sideIn('Falcons v Herons').stars[2]!);
  const { page, errors } = await app.openAs('ridge.coach', 'desktop', `goalsettings/goalsettings/coach/${leo}`);
  await press(page, 'Create');
  await press(page, 'Submit');
  await page.getByText('No statistics are selected').waitFor();
  await page.getByRole('combobox', { name: 'Statistics' }).click();
  await page.getByRole('option', { name: 'Free throw' }).click();
  await page.keyboard.press('Escape');
  await cell(page, 'FT %').fill('75');
  await press(page, 'Submit');
  await press(page, 'Edit');
  await cell(page, 'FT %').fill('80');
  await press(page, 'Submit');
  await page.getByRole('button', { name: 'Edit', exact: true }).waitFor();
  const coach = await app.server.signIn('ridge.coach');
  const { rows } = await coach.list<GoalSetting>(`goalsettings?athlete_id=${leo}`);
  expect(rows).toMatchObject([{ coach_name: 'Clara Bennett', stats_values: [{ ft_percentage: '80' }] }]);
  expect(errors).toEqual([]);
});

test('platform staff record an athlete’s first career figures and goals', async () => {
  const { page, errors } = await app.openAs('super.admin', 'desktop', 'athletes/athletes/list');
  const row = page.getByRole('row', { name: 'Brooke' });
  await row.getByRole('button', { name: 'Statistics' }).click();
  await cell(page, 'PPG').fill('12');
  await press(page, 'Submit');
  await page.locator('mat-dialog-container').waitFor({ state: 'detached' });
  await row.getByRole('button', { name: 'Actions' }).click();
  await press(page, 'Goal settings');
  await page.waitForURL('**/coach/*');
  await press(page, 'Create');
  await page.getByRole('combobox', { name: 'Statistics' }).click();
  await page.getByRole('option', { name: 'Free throw' }).click();
  await page.keyboard.press('Escape');
  await cell(page, 'FT %').fill('75');
  await press(page, 'Submit');
  await page.getByRole('button', { name: 'Edit', exact: true }).waitFor();
  expect(errors).toEqual([]);
});
