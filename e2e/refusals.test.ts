import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Group } from '../domain/social/groups/group.ts';
import { startApp } from './app.ts';
import { press } from './controls.ts';

const app = await startApp();
const rowOf = (page: Page, text: string) => page.locator('app-datatable tbody tr').filter({ hasText: text });

test('a change that fails says so, with the reason that the server gives', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop', 'coupons/coupons/list');
  const replies = [
    { statusCode: 500, message: 'The server could not do this' },
    { statusCode: 400, message: 'The shop is closed' },
  ];
  await page.route('**/api/v1/coupons/*', (route) => {
    const reply = route.request().method() === 'PATCH' ? replies.shift() : undefined;
    return reply ? route.fulfill({ status: reply.statusCode, json: reply }) : route.continue();
  });
  const toggle = page.getByRole('switch').first();
  const before = await toggle.isChecked();
  await toggle.click();
  await page.getByText("The server couldn't do this.").waitFor();
  expect(await toggle.isChecked()).toBe(before);
  await toggle.click();
  await page.getByText('The shop is closed.').waitFor();
  await toggle.click();
  await page.getByText(before ? 'Inactivated' : 'Activated').waitFor();
});

test('a name that is taken is told at its field', async () => {
  const { page } = await app.openAs('ridge.member', 'phone', 'groups/groups/create');
  await page.getByLabel('Group name').fill('Choir');
  await press(page, 'Submit');
  await page.locator('app-form-field', { hasText: 'Group name' }).getByText('This already exists.').waitFor();
});

test('who was removed from a group in the meantime learns it on leaving, and sees the list as it is', async () => {
  const admin = await app.server.signIn('ridge.admin');
  const { page } = await app.openAs('ridge.member', 'desktop', 'groups/groups/list');
  const leave = rowOf(page, 'Basketball').getByRole('button', { name: 'Leave' });
  await leave.waitFor();
  const [basketball] = (await admin.list<Group>('groups?search=Basketball')).rows;
  const people = await admin.get<{ result: { result: { rows: { _id: number }[] } } }>('people?search=Maya');
  await admin.ask('PATCH', `groups/${basketball!._id}?action=membership`, {
    currentStatus: 'REMOVE',
    user_profile: { user_profile_id: people.result.result.rows[0]!._id },
  });
  await leave.click();
  await page.locator('.notice-warning').waitFor();
  await rowOf(page, 'Basketball').waitFor({ state: 'detached' });
});
