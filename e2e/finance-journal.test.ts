import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = await startApp();

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const says = (page: Page, text: string) => page.getByRole('alert').filter({ hasText: text }).waitFor();
const rowOf = (page: Page, text: string) => page.getByRole('row').filter({ hasText: text });

async function fillLine(page: Page, search: string, amounts: Readonly<Record<string, string>>): Promise<void> {
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('combobox').fill(search);
  await page
    .getByRole('option')
    .filter({ hasText: /Cash|Ticket sales|Donations/ })
    .filter({ hasText: search })
    .click();
  for (const [side, amount] of Object.entries(amounts)) await dialog.getByLabel(side).fill(amount);
  await dialog.getByRole('button', { name: 'Add' }).click();
}

async function addLine(page: Page, search: string, amounts: Readonly<Record<string, string>>): Promise<void> {
  await press(page, 'Add');
  await fillLine(page, search, amounts);
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

test('a journal entry is saved once it balances, and again when a stored line is removed', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'finance');
  await press(page, 'Create');
  await page.getByLabel('Reference number').fill('RAFFLE-1');
  await page.getByRole('combobox', { name: 'Currency' }).fill('EUR');
  await page.getByRole('option', { name: 'EUR - Euro' }).click();
  await page.getByLabel('Memo').fill('Raffle');
  await press(page, 'Submit');
  await says(page, 'Add at least one Gl Account Trx');

  await addLine(page, 'Donations', {});
  await press(page, 'Submit');
  await says(page, 'Add at least two account transactions.');

  await addLine(page, '1110', { Debit: '1234.5' });
  await expect
    .poll(() => rowOf(page, '1110').innerText())
    .toMatch(/Assets\s+Cash and bank\s+1110\s+Cash\s+1,234\.50\s+0\.00\s+Raffle/);
  await press(page, 'Add');
  await page.getByRole('dialog').getByRole('combobox').fill('1110');
  await page.getByRole('option', { name: 'Nothing found' }).waitFor();
  await fillLine(page, 'Ticket', { Credit: '1234.4' });
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await press(page, 'Submit');
  await says(page, 'Debit and credit must be equal.');

  await rowOf(page, '4120').getByRole('button', { name: 'Edit' }).click();
  await page.getByRole('dialog').getByLabel('Credit').fill('1234.5');
  await expect.poll(() => page.getByRole('dialog').getByLabel('Debit').isDisabled()).toBe(true);
  await press(page, 'Update');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await press(page, 'Submit');

  await rowOf(page, 'RAFFLE-1').getByRole('button', { name: /^Edit/ }).click();
  await rowOf(page, '4220').getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();

  await rowOf(page, 'RAFFLE-1').getByRole('button', { name: /^View/ }).click();
  await rowOf(page, 'Ticket sales').waitFor();
  await expect.poll(() => rowOf(page, 'GL-').count()).toBe(2);
  expect(errors).toEqual([]);
});
