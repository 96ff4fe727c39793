import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { ManagedProfile } from '../domain/admin/users/user-profile.ts';
import { startApp } from './app.ts';

const app = await startApp();
const LIST = 'usertyperegistrationapprovals/usertyperegistrationapprovals';
const rowOf = (page: Page, text: string) => page.locator('app-datatable tbody tr').filter({ hasText: text });
const openTab = (page: Page, name: string) => page.getByRole('tab', { name }).click();

test('an administrator decides requests in the table and on their own page, and deletes one', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', LIST);
  const noor = rowOf(page, 'Haddad');
  await noor.getByText('Basketball, Soccer').waitFor();
  expect(await noor.getByRole('button', { name: 'Approve coach' }).count()).toBe(0);
  await noor.getByRole('button', { name: 'Approve athlete' }).click();
  await noor.waitFor({ state: 'detached' });

  await rowOf(page, 'Lindgren').getByRole('button', { name: 'View Record' }).click();
  await page.getByRole('heading', { level: 1, name: 'Lindgren, Tomas' }).waitFor();
  await page.getByText('Cricket').waitFor();
  expect(await page.getByText('End date').count()).toBe(0);
  await page.getByRole('button', { name: 'Reject', exact: true }).click();
  await rowOf(page, 'Carter').waitFor();
  await rowOf(page, 'Lindgren').waitFor({ state: 'detached' });

  await openTab(page, 'Approved');
  await noor.waitFor();
  expect(await noor.getByRole('button', { name: /Approve|Reject/ }).count()).toBe(0);
  await openTab(page, 'Rejected');
  await rowOf(page, 'Lindgren').getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('button', { name: 'Yes', exact: true }).click();
  await rowOf(page, 'Lindgren').waitFor({ state: 'detached' });
  expect(errors).toEqual([]);
});

test('who has asked for a user type hears of the decision, which holds at once', async () => {
  const [coach, admin] = [await app.server.signIn('ridge.coach'), await app.server.signIn('ridge.admin')];
  const types = await admin.get<{ _id: number; user_type_name: string }[]>('usertypes?type=drop');
  const user_type_id = types.find((type) => type.user_type_name === 'ATHLETES')!._id;
  const request = await coach.post('userrolesandtypeshistory', { user_type_id, referral_code: 'RIDGE-ATH' });

  const { page } = await app.openAs('ridge.coach', 'desktop');
  // The feed has buttons with the same name, for the author of each post.
  await page.getByRole('banner').getByRole('button', { name: 'Bennett, Clara' }).click();
  const type = page.getByRole('button', { name: 'Athletes' });
  await type.getByText('In progress').waitFor();
  await admin.ask('PATCH', `userrolesandtypeshistory/${request._id}?action=approve`, {});
  await page.getByText('Your request was approved').first().waitFor();
  await type.getByRole('img', { name: 'Active' }).waitFor();
});

test('who is given another role has its menus once the app is loaded anew', async () => {
  const admin = await app.server.signIn('ridge.admin');
  const profileOf = async (account: string) =>
    (await admin.list<ManagedProfile>(`userprofiles?mobileStatus=true&search=${account}`)).rows[0]!;
  const { page } = await app.openAs('ridge.fan', 'phone');
  const groups = page.locator('app-footer').getByText('Groups', { exact: true });
  expect(await groups.count()).toBe(0);
  const { user_role } = await profileOf('ridge.member');
  await admin.put(`userprofiles/${(await profileOf('ridge.fan'))._id}`, { user_role });
  await page.reload();
  await groups.waitFor();
});
