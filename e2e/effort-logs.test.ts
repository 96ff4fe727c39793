import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = await startApp();
const LIST = 'workresourcetransactions/workeffortlogs/list';

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

test('a day is logged from the calendar, rejected with a comment, and shown so to its owner', async () => {
  const { page, errors } = await app.openAs('harbour.employee', 'desktop', LIST);
  await press(page, 'Show as a calendar');
  await page.getByRole('button', { name: 'Previous month' }).click();
  // The samples leave Sundays empty.
  await page.locator('[data-date]').nth(14).click();
  await page.locator('[data-cell="0:0"]').fill('x');
  await press(page, 'Submit');
  await page.getByRole('alert').filter({ hasText: 'Enter hours as a number' }).waitFor();
  await page.locator('[data-cell="0:0"]').fill('1.25');
  await page.locator('[data-cell="0:1"]').fill('0,5');
  await page.getByText('Hours on this day: 1.75').waitFor();
  await press(page, 'Submit');
  await page.getByText(/^1\.75 h · .* · Submitted$/).click();
  await page.waitForURL(/effortlogs\/edit/);

  const respond = new URL(page.url()).pathname.slice(1).replace(/edit$/, 'respond');
  // The supervisor's list opens as a calendar, which holds their own hours alone.
  const head = await app.server.signIn('harbour.admin');
  const { rows } = await head.list('userprofiles?mobileStatus=true&search=harbour.supervisor');
  await head.ask('PATCH', `userprofiles/${rows[0]!._id}`, { default_view: false });
  const supervisor = await app.openAs('harbour.supervisor', 'phone', LIST);
  await supervisor.page.locator('[data-date]').first().waitFor();
  await supervisor.page.getByRole('button', { name: 'Unread notifications' }).click();
  await supervisor.page.getByText('Hours of your employees await your answer').click();
  await supervisor.page
    .getByText(/^Emil Torres · /)
    .first()
    .waitFor();
  await supervisor.page.goto(new URL(respond, app.server.address).href);
  await press(supervisor.page, 'Submit');
  const dialog = supervisor.page.locator('#exampleModal');
  await dialog.getByLabel('Action').selectOption({ label: 'Rejected' });
  await press(supervisor.page, 'OK');
  await dialog.locator('mat-error').waitFor();
  await dialog.getByLabel('Notes').fill('The yard was closed.');
  await press(supervisor.page, 'OK');
  await supervisor.page.waitForURL((url) => !url.pathname.endsWith('respond'));

  await page.reload();
  await page.getByText('were rejected: The yard was closed.').waitFor();
  await expect.poll(() => page.locator('[data-cell="0:1"]').inputValue()).toBe('0.5');

  // Whoever logs no hours chooses whose to see.
  const admin = await app.openAs('harbour.admin', 'desktop', LIST);
  await press(admin.page, 'Show as a calendar');
  await admin.page.getByRole('combobox', { name: 'Employee' }).fill('Emil');
  await admin.page.getByRole('option', { name: 'Emil Torres' }).click();
  await press(admin.page, 'Previous month');
  await admin.page.getByText(/^1\.75 h · .* · Rejected$/).waitFor();
  expect([...errors, ...supervisor.errors, ...admin.errors]).toEqual([]);
});
