import { expect, test } from 'vitest';
import type { EventParticipant } from '../domain/sports/tournaments/event-participant.ts';
import type { OtherEnterpriseParticipant } from '../domain/sports/tournaments/invited-enterprise.ts';
import { startApp } from './app.ts';
import { lacks, pick, press } from './controls.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');

const matchCalled = async (name: string) => (await admin.list(`tournamentevents?search=${name}`)).rows[0]!._id;
const participantsOf = (match: number) =>
  `selvano/tournamentevents/${match}/ioteventparticipants/ioteventsioteventparticipants-list`;

test('on a phone the host enters a visiting school’s team with a photo, and a fan finds it on the match', async () => {
  const match = await matchCalled('Westfield v Ridge');
  const { page, errors } = await app.openAs('ridge.admin', 'phone', participantsOf(match));
  const dialog = page.locator('#teamMembersModal');
  const sheet = page.locator('.actionsheet');
  const row = page.locator('app-phone-list li').filter({ hasText: 'Westfield High School' });
  await page.getByRole('tab', { name: 'Invited' }).click();
  await press(row, 'Actions');
  await press(sheet, 'Enter team');
  await page.getByRole('textbox', { name: 'Team' }).fill('Westfield Hawks');
  await page.getByLabel('Short name').fill('Hawks');
  for (const nickname of ['', 'Al']) {
    await press(page, 'Add');
    if (!nickname) await dialog.getByLabel('User type').fill('Athlete');
    await dialog.getByLabel('First name').fill('Ann');
    await dialog.getByLabel('Last name').fill('Lee');
    await dialog.getByLabel('Nickname').fill(nickname);
    if (nickname) {
      await press(dialog, 'Image');
      await press(sheet, 'Upload');
      await page.locator('input[type=file]').last().setInputFiles('app/assets/img/image_placeholder.jpg');
      await page.locator('image-cropper .ngx-ic-cropper').waitFor();
      await press(page.locator('mat-dialog-container').last(), 'Submit');
      await page.locator('image-cropper').waitFor({ state: 'detached' });
    }
    await press(dialog, 'Add');
    await dialog.waitFor({ state: 'detached' });
  }
  await page.locator('app-line-picture img').waitFor();
  await press(page, 'Submit');
  await row.getByText('Westfield Hawks').waitFor();

  // The photo stays with its player when the one before is removed.
  await press(row, 'Actions');
  await press(sheet, 'Edit');
  await page.getByRole('button', { name: 'Lee Ann Athlete' }).click();
  await press(sheet, 'Delete');
  await press(dialog, 'Delete');
  await dialog.waitFor({ state: 'detached' });
  await press(page, 'Submit');
  await row.waitFor();
  const entries = await admin.list<OtherEnterpriseParticipant>(
    `eventparticipantentries?iot_event.iot_event_id=${match}`,
  );
  expect(entries.rows[0]!.players).toMatchObject([{ nick_name: 'Al', user_type: 'Athlete' }]);

  const fan = await app.openAs('ridge.fan', 'phone', `sports/sporttournamenteventview/view/${match}`);
  await fan.page.getByRole('button', { name: 'Westfield High School (Westfield Hawks)' }).first().click();
  const player = fan.page.locator('app-line-table li').filter({ hasText: 'Lee Ann(Al)' });
  await expect
    .poll(() => player.locator('img').evaluate((img: HTMLImageElement) => img.naturalWidth))
    .toBeGreaterThan(0);
  expect([...errors, ...fan.errors]).toEqual([]);
});

test('a friendly takes any team of its sport, each star once, and the entry is switched off', async () => {
  const match = await matchCalled('old boys');
  const entries = async () =>
    (await admin.list<EventParticipant>(`eventparticipants?iot_event.iot_event_id=${match}`)).rows;
  await admin.ask('DELETE', `eventparticipants/${(await entries())[0]!._id}`);
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', participantsOf(match));
  const dialog = page.locator('#teamMembersModal');
  await press(page, 'Create');
  await pick(page, 'Team', 'Ridge Falcons');
  await press(page, 'Add');
  await pick(page, 'User type', 'Athletes');
  await pick(page, 'Star', /Leo/);
  await dialog.getByLabel('Player role').fill('Captain');
  await press(dialog, 'Add');
  await dialog.waitFor({ state: 'detached' });
  await press(page, 'Add');
  await lacks(page, 'Star', /Leo/);
  await press(dialog, 'Cancel');
  await dialog.waitFor({ state: 'detached' });
  await press(page, 'Submit');

  await page.getByRole('row', { name: 'Ridge Falcons' }).getByRole('switch').click();
  await expect.poll(entries).toMatchObject([
    {
      is_enabled: false,
      organizer: { f_name: expect.any(String) },
      stars: [{ f_name: 'Leo', player_role: 'Captain' }],
    },
  ]);
  await press(page, 'Create');
  await page.getByText('All teams of this sport are in the match already.').waitFor();
  expect(errors).toEqual([]);
});

test('a child school’s team is entered from its invitation, and its line-up is read and changed', async () => {
  const match = await matchCalled('Ridge v Lakeside');
  const [, herons] = (await admin.list(`eventparticipants?iot_event.iot_event_id=${match}`)).rows;
  await admin.ask('DELETE', `eventparticipants/${herons!._id}`);
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', participantsOf(match));
  await press(page, 'Create');
  await press(page.locator('.actionsheet'), 'Lakeside School');
  await page.getByRole('combobox', { name: 'Enterprise' }).getByText('Lakeside').waitFor();
  await press(page, 'Cancel');

  const row = page.getByRole('row', { name: 'Lakeside School' });
  await page.getByRole('tab', { name: 'Invited' }).click();
  await press(row, 'Enter team');
  await pick(page, 'Team', 'Herons');
  await expect.poll(() => page.getByRole('combobox', { name: 'Organizer' }).inputValue()).toBe('');
  await press(page, 'Add');
  await pick(page, 'User type', 'Athletes');
  await pick(page, 'Star', /Callum/);
  await press(page.locator('#teamMembersModal'), 'Add');
  await page.locator('#teamMembersModal').waitFor({ state: 'detached' });
  await press(page, 'Submit');
  await press(row, 'Line-up');
  await page.getByRole('row', { name: 'Callum' }).getByRole('button', { name: 'View' }).click();
  await page.locator('#teamMembersModal').getByText('Shooting guard').waitFor();
  await press(page.locator('#teamMembersModal'), 'Close');
  await page.locator('#teamMembersModal').waitFor({ state: 'detached' });

  await press(page.locator('app-pageheader'), 'Edit');
  await page.getByRole('row', { name: 'Callum' }).getByRole('switch').click();
  await press(page, 'Submit');
  await page.getByRole('row', { name: 'Callum' }).getByRole('cell', { name: 'No', exact: true }).waitFor();
  await page.goto(new URL(participantsOf(match), app.server.address).href);
  await press(page, 'Create');
  await page.getByText('Add a team of this sport to the tournament’s participants first.').waitFor();
  expect(errors).toEqual([]);
});
