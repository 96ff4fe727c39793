import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { TournamentEvent } from '../domain/sports/tournaments/tournament-event.ts';
import type { TournamentParticipant } from '../domain/sports/tournaments/tournament-participant.ts';
import type { Tournament } from '../domain/sports/tournaments/tournament.ts';
import { startApp } from './app.ts';
import { lacks } from './controls.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');

const open = (page: Page, path: string) => page.goto(new URL(path, app.server.address).href);
const press = (within: Page | Locator, name: string) =>
  within.getByRole('button', { name, exact: true }).last().click();
const first = async <T>(path: string) => (await admin.list<T>(path)).rows[0]!;
const dialogOf = (page: Page) => page.locator('mat-dialog-container');
const participantsOf = (id: number) => `tournaments/${id}/tournamentparticipants`;

async function pick(page: Page, label: string, option: string): Promise<void> {
  const control = page.getByRole('combobox', { name: label }).last();
  // Phones get the device's own list.
  if (await control.evaluate((element) => element.tagName === 'SELECT')) {
    const value = await control.locator('option', { hasText: option }).first().getAttribute('value');
    return void (await control.selectOption(value));
  }
  await control.click();
  await page.getByRole('listbox').getByRole('option', { name: option }).first().click();
  await page.getByRole('listbox').waitFor({ state: 'hidden' });
}
async function confirm(page: Page, button: string): Promise<void> {
  await press(dialogOf(page), button);
  await dialogOf(page).waitFor({ state: 'detached' });
}

test('a tournament is made with teams of two schools, invites a third, and is cancelled', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'tournaments/tournaments/create');
  await page.getByRole('textbox', { name: 'Tournament' }).fill('Harvest Cup');
  await page.getByLabel('Organizer').fill('Sports office');
  await page.getByRole('textbox', { name: 'End date' }).fill('31-Dec-2090');
  await page.getByLabel('Trophy').fill('The silver sheaf');
  await press(page.locator('app-contact-lines'), 'Add');
  await page.getByLabel('First name').fill('Clara');
  await page.getByLabel('Last name').fill('Bennett');
  await page.getByLabel('E-mail').fill('clara@example.org');
  await confirm(page, 'Add');
  await press(page, 'Add');
  await pick(page, 'Team', 'Falcons');
  await confirm(page, 'Add');
  await press(page, 'Add');
  await lacks(page, 'Team', 'Falcons');
  await pick(page, 'Enterprise', 'Lakeside');
  await pick(page, 'Team', 'Herons');
  await confirm(page, 'Add');
  await press(page, 'Submit');
  await page.waitForURL(/list/);
  const { _id } = await first<Tournament>('tournaments?search=Harvest');

  await open(page, `tournaments/tournaments/${_id}/edit`);
  await expect.poll(() => page.getByLabel('Trophy').inputValue()).toBe('The silver sheaf');
  await page.getByLabel('Trophy').fill('The golden sheaf');
  await press(page.getByRole('row', { name: 'Falcons' }), 'Edit');
  await pick(page, 'Team', 'Rovers');
  await confirm(page, 'Update');
  await press(page, 'Submit');
  await page.waitForURL(/list/);

  await open(page, `${participantsOf(_id)}/selvanotournamentparticipants-list`);
  await page.getByRole('row', { name: 'Herons' }).getByRole('switch').click();
  await expect
    .poll(() => admin.get<Tournament>(`tournaments/${_id}`))
    .toMatchObject({
      attributes: [{ attribute_values: ['The golden sheaf'] }],
      participants: [
        { team: { team_short_name: 'Herons' }, is_enabled: false },
        { team: { team_short_name: 'Rovers' }, is_enabled: true },
      ],
    });
  await press(page, 'Invite schools');
  await dialogOf(page).getByRole('checkbox').first().check();
  await confirm(page, 'Invite');
  expect((await admin.get<Tournament>(`tournaments/${_id}`)).invited_enterprises).toHaveLength(1);

  await open(page, 'tournaments/tournaments/list');
  await page.locator('app-stats button').first().click();
  const row = page.getByRole('row', { name: 'Harvest Cup' });
  await row.getByRole('button', { name: 'Call off tournament' }).click();
  await confirm(page, 'Yes');
  await row.getByText('Cancelled').waitFor();
  expect(errors).toEqual([]);
});

test('on a phone a child school’s team is entered with a squad, which is changed afterwards', async () => {
  const { _id } = await first<Tournament>('tournaments?search=City Schools');
  const { page, errors } = await app.openAs(
    'ridge.admin',
    'phone',
    `${participantsOf(_id)}/tournamentparticipants-create`,
  );
  const lines = page.locator('app-line-table li');
  const add = async (place: number) => {
    await press(page, 'Add');
    await pick(page, 'User type', 'Athletes');
    await page.getByRole('combobox', { name: 'Star' }).click();
    await page.getByRole('listbox').getByRole('option').nth(place).click();
  };
  await pick(page, 'Enterprise', 'Lakeside');
  await pick(page, 'Team', 'Herons');
  for (const place of [0, 1]) {
    await add(place);
    await confirm(page, 'Add');
  }
  await lines.first().getByText('Type: Athletes; Enabled: Yes').waitFor();
  await press(page, 'Submit');

  await page
    .locator('app-phone-list li')
    .filter({ hasText: 'Herons' })
    .getByRole('button', { name: 'Actions' })
    .click();
  await press(page.locator('.actionsheet'), 'Edit');
  await page.getByLabel('Lost').check();
  await page.getByLabel('Won').check();
  await lines.first().click();
  await press(page.locator('.actionsheet'), 'Delete');
  await confirm(page, 'Delete');
  await press(page, 'Submit');
  await page.waitForURL(/-list/);
  const entered = `tournamentparticipants?tournament.tournament_id=${_id}&search=Herons`;
  await expect
    .poll(() => first<TournamentParticipant>(entered))
    .toMatchObject({
      is_won: true,
      is_lost: false,
      stars: [{ user_type_name: 'ATHLETES', is_active: true }],
    });
  expect(errors).toEqual([]);
});

test('a match is made from the live events, warns of a taken facility, and is inactivated and cancelled', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'events/liveevents/list');
  await press(page, 'Show as a calendar');
  await page.getByRole('button', { name: 'Next month' }).waitFor();
  await press(page, 'Create');
  await page.getByRole('textbox', { name: 'Event' }).fill('Staff v seniors');
  await pick(page, 'Sport', 'Soccer');
  await page.getByLabel('Referee').fill('Imran Shah');
  await page.getByLabel('Maximum tickets').fill('40');
  await page.getByRole('group', { name: 'Prior registration period' }).getByLabel('Days').fill('2');
  await press(page, 'Submit');
  await page.getByRole('row', { name: 'Staff v seniors' }).waitFor();
  const match = await first<TournamentEvent>('tournamentevents?search=Staff v seniors');
  expect(match).toMatchObject({
    tournament: { tournament_name: 'Friendly matches' },
    attributes: [{ attribute_values: ['Imran Shah'] }],
    time_zone: { lookup_name: 'IST', description: expect.stringContaining('+05:30') },
    ticket_configuration: { max_ticket_limit: 40, prior_registration_period: 2880 },
  });

  const derby = await first<TournamentEvent>('tournamentevents?tab=futureevents&search=Ridge v Lakeside');
  const { start_datetime, end_datetime } = derby;
  await admin.put(`tournamentevents/${match._id}`, { start_datetime, end_datetime });
  await open(page, `selvano/tournamentevents/${match._id}/edit`);
  await pick(page, 'Facility', derby.facility!.facility_name);
  await confirm(page, 'Yes');
  await page.getByText('is reserved at that time for Ridge v Lakeside').waitFor();
  await pick(page, 'Facility', 'Art studio');
  await confirm(page, 'No');
  const kept = page.getByRole('combobox', { name: 'Facility' });
  await expect.poll(() => kept.inputValue()).toBe(derby.facility!.facility_name);
  expect(errors).toEqual([]);
  await press(page, 'Submit');
  await page.getByText('is already booked').waitFor();

  const record = `tournamentevents/tournamentevents/${match._id}`;
  await open(page, `${record}/status`);
  await press(page, 'Inactivate');
  await page.waitForURL((url) => !url.pathname.endsWith('status'));
  await open(page, `${record}/view`);
  await press(page, 'Call off match');
  await confirm(page, 'Yes');
  await page.waitForURL((url) => !url.pathname.endsWith('view'));
  await expect
    .poll(() => admin.get(`tournamentevents/${match._id}`))
    .toMatchObject({ is_enabled: false, is_canceled: true });
});
