import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = await startApp();

test('a supervisor explains a top rating, saves the block and confirms it', async () => {
  const { page, errors } = await app.openAs('harbour.supervisor', 'phone', 'workresourcetransactions/workappraisals');
  const row = page.locator('app-phone-list li').filter({ hasText: 'Marco Bianchi' });
  const own = page.locator('#block-SUPERVISOR');
  await row.getByText('With the supervisor').click();
  await own.getByRole('button', { name: 'Rate', exact: true }).click();

  await own.getByLabel('Rating').first().selectOption({ label: 'Met' });
  await own.getByRole('alert').waitFor();
  await own.getByRole('button', { name: 'Submit' }).click();
  expect(await page.locator('#block-SELF textarea').first().isDisabled()).toBe(true);
  expect(await page.locator('#block-BU_HEAD').count()).toBe(0);
  await own.locator('textarea:focus').fill('All three goals were reached.');
  await own.getByRole('button', { name: 'Submit' }).click();

  await own.locator('.response').getByText('All three goals were reached.').waitFor();
  await own.getByRole('button', { name: 'Confirm', exact: true }).click();
  await row.getByText('With the department head').waitFor();
  expect(errors).toEqual([]);
});
