/*
 * Changes people's records through their forms and checks each place where the new values have to
 * show. The first test is about a member's own profile, the second about a star whom an
 * administrator creates, edits and inactivates. Both use one running app and end by expecting no
 * errors in the page.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = await startApp();
const submit = (page: Page) => page.getByRole('button', { name: 'Submit' }).click();

test('a member changes their own profile, and the header follows', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'desktop');
  await page.getByRole('button', { name: 'Account of Fernandes, Maya' }).click();
  await page.getByRole('dialog').getByText('My profile').click();
  await page.getByRole('link', { name: 'Edit profile' }).click();
  await page.getByLabel('Last name').fill('Ferro');
  await page.getByLabel('House').fill('Shivalik');
  // One key press moves the slider by one step, after which the goal has to read 8,250.
  await page.getByRole('slider', { name: 'Steps' }).press('ArrowRight');
  await submit(page);

  await page.getByRole('heading', { name: 'Maya Ferro' }).waitFor();
  await page.getByRole('button', { name: 'Account of Ferro, Maya' }).waitFor();
  // The test never touched the sports, so submitting the form must have left them as they were.
  await page.getByRole('list', { name: 'Sports' }).getByText('Soccer').waitFor();
  await page.getByRole('button', { name: 'User activity goals' }).click();
  await page.getByText('8,250').waitFor();
  await page.getByRole('link', { name: 'Edit profile' }).click();
  // The field can be there before its value is, hence the polling.
  await expect.poll(() => page.getByLabel('House').inputValue()).toBe('Shivalik');
  expect(errors).toEqual([]);
});

test('an administrator adds a star, edits it, and inactivates it with a reason', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'selvano/stars/list');
  // Tara doesn't exist yet. A locator is looked up only when used, so it can be set up ahead and
  // serves for each later step.
  const row = page.locator('app-datatable tbody tr').filter({ hasText: 'Tara Shah' });
  await page.getByRole('button', { name: 'Create' }).click();
  await page.getByLabel('Phone number').fill('1234');
  // Four digits are refused and the form stays open; `fill` below replaces them.
  await submit(page);
  await page.getByText('Enter a valid phone number').waitFor();
  const typed = {
    'Phone number': '1234567890',
    'First name': 'Tara',
    'Last name': 'Shah',
    'Known as': 'Flash',
    'Known for': 'Sprint',
  };
  for (const [label, text] of Object.entries(typed)) await page.getByLabel(label).fill(text);
  // The preferences are complete once their lists have come.
  await expect.poll(() => page.getByLabel('Time zone').first().inputValue()).toContain('UTC');
  await submit(page);

  await row.getByRole('button', { name: 'Edit' }).click();
  await page.getByLabel('Known for').fill('Hurdles');
  await submit(page);
  await row.getByRole('button', { name: 'Inactivate' }).click();
  // The edited value on the status page shows that the change was saved before the star is
  // inactivated.
  await page.locator('app-attribute-values dd', { hasText: 'Hurdles' }).waitFor();
  await page.locator('app-status-change').getByRole('button', { name: 'Inactivate' }).click();
  await row.getByText('Inactive').waitFor();
  expect(errors).toEqual([]);
});
