import { expect, test } from 'vitest';
import { startApp } from './app.ts';
import { press } from './controls.ts';

const app = await startApp();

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
  const toggle = page.locator('app-datatable').getByRole('switch').first();
  await toggle.waitFor();
  const before = await toggle.isChecked();
  await toggle.click();
  await page.getByText("The server couldn't do this.").waitFor();
  await expect.poll(() => toggle.isChecked()).toBe(before);
  await toggle.click();
  await page.getByText('The shop is closed.').waitFor();
  await toggle.click();
  await expect.poll(() => toggle.isChecked()).toBe(!before);
});

test('a name that is taken is told at its field', async () => {
  const { page } = await app.openAs('ridge.member', 'phone', 'groups/groups/1/create');
  await page.getByLabel('Group name').fill('Choir');
  await press(page, 'Submit');
  await page.locator('app-form-field', { hasText: 'Group name' }).getByText('This already exists.').waitFor();
});
