import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { OrganizedGroup } from '../domain/admin/users/group-hand-over.ts';
import type { ManagedProfile } from '../domain/admin/users/user-profile.ts';
import type { SportsManager } from '../domain/sports/teams/sports-manager.ts';
import { startApp } from './app.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

test('an organizer is edited, and inactivated once each of her groups has a successor', async () => {
  const { _id } = (await admin.list('userprofiles?mobileStatus=true&search=ridge.coach')).rows[0]!;
  const read = () => admin.get<ManagedProfile>(`userprofiles/${_id}`);
  const organized = () => admin.get<OrganizedGroup[]>(`organizedgroups?user_profile_id=${_id}`);
  const [before, groups] = [await read(), await organized()];
  expect(groups.length).toBeGreaterThan(0);
  const { user_role, user_types, sports = [], status } = before;
  const { rows: settings } = await admin.list<SportsManager>('sportsmanager?limit=50');
  const played = settings.find(({ sport_id }) => sport_id === sports[0]!.sport_id)!;
  await admin.ask('PATCH', `sportsmanager/${played._id}`, { is_enabled: false });
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', `users/users/${_id}/edit`);
  const dialog = page.locator('#userGroupOrganizerModal');

  // Calling the hand-over off restores the status, so the save changes only what was typed.
  await page.getByLabel('Nickname').fill('Coach B');
  await page.getByRole('combobox', { name: 'Sports' }).click();
  await page.getByRole('option', { name: 'Golf' }).click();
  await page.keyboard.press('Escape');
  await page.getByRole('combobox', { name: 'Status' }).click();
  await page.getByRole('option', { name: 'Inactive' }).click();
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await dialog.waitFor({ state: 'detached' });
  await press(page, 'Submit');
  await page.waitForURL('**/users/users/list*');
  // A sport that is switched off is no longer offered, and stays.
  const asBefore = { user_role, user_types, status, sports: [...sports, { sport_name: 'GOLF' }] };
  await expect.poll(() => read()).toMatchObject({ ...asBefore, user_id: { nick_name: 'Coach B' } });

  await page.goto(new URL(`users/users/${_id}/view`, app.server.address).href);
  await press(page, 'Inactivate');
  await press(page, 'Yes');
  for (let step = 1; step <= groups.length; step++) {
    await dialog.getByText(`Group ${step} of ${groups.length}`).waitFor();
    await dialog.getByLabel('New organizer').click();
    await page.getByRole('option').first().click();
    await dialog.locator('button[type=submit]').click();
  }
  await page.waitForURL('**/users/users/list*');
  await expect.poll(() => read()).toMatchObject({ is_enabled: false });
  await expect.poll(() => organized()).toEqual([]);
  expect(errors).toEqual([]);
});

test('a plain administrator gets no form for who stands above, but one for a member', async () => {
  const formOf = async (account: string) =>
    `users/users/${(await admin.list(`userprofiles?mobileStatus=true&search=${account}`)).rows[0]!._id}/edit`;
  const { page } = await app.openAs('ridge.office', 'phone', await formOf('ridge.admin'));
  await page.getByText("You can't change this record.").waitFor();
  expect(await page.getByRole('button', { name: 'Submit' }).count()).toBe(0);
  await page.goto(new URL(await formOf('ridge.member'), app.server.address).href);
  await page.getByRole('button', { name: 'Submit' }).waitFor();
});
