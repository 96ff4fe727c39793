/*
 * Takes clients, contracts and bills through their pages, on a desktop as an enterprise's
 * administrator and on a phone as the platform's. The helpers hide what differs between the two,
 * such as the kind of picker, so the same contract form is filled on both. The last test opens
 * addresses directly, to see what happens without the right or without the record. Within a test,
 * each step works on the record that the step before has saved.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = await startApp();

/** Messages that come early may be gone by the time that all of the page is there. */
const open = (page: Page, path: string) => page.goto(new URL(path, app.server.address).href, { waitUntil: 'commit' });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const rowOf = (page: Page, text: string) => page.locator('app-datatable tbody tr').filter({ hasText: text });
const titled = (page: Page, name: string) => page.getByRole('heading', { level: 1, name }).waitFor();

async function choose(page: Page, label: string, option: string): Promise<void> {
  // Looks at the element itself to tell the pickers apart: a native SELECT is set by its label,
  // another is opened with the space bar and has its option clicked.
  const field = page.getByRole('combobox', { name: label }).first();
  // Phones use their own picker.
  if (await field.evaluate((element) => element.tagName === 'SELECT'))
    return void (await field.selectOption({ label: option }));
  await field.press('Space');
  await page.getByRole('option', { name: option }).click();
  // An open list would cover the fields that are filled next.
  await page.getByRole('listbox').waitFor({ state: 'hidden' });
}

/**
 * Leaves out what differs between the two forms, the currency and the licensing mode, for the
 * callers to choose. The amount 1250.5 is later shown as 1,250.50.
 */
async function fillContract(page: Page, name: string): Promise<void> {
  await page.getByLabel('Contract name').fill(name);
  await choose(page, 'Type', 'Retainer');
  await choose(page, 'Payment terms', 'Monthly');
  await page.getByLabel('Amount per period').fill('1250.5');
  await page.getByLabel('Description').fill('Help on call.');
}

/**
 * Returns the entries and leaves the sheet open, since callers go on to press one of them. The
 * heading is awaited to be sure that the sheet belongs to this record.
 */
async function sheetOf(page: Page, text: string): Promise<string[]> {
  await page.locator('app-phone-list li').filter({ hasText: text }).getByRole('button', { name: 'Actions' }).click();
  await page.locator('app-action-sheet').getByRole('heading', { name: text }).waitFor();
  return (await page.locator('.actionsheet button').allInnerTexts()).map((entry) => entry.trim());
}

test('an administrator takes on a client, agrees a contract and inactivates the client', async () => {
  const { page, errors } = await app.openAs('harbour.admin', 'desktop', 'workclients/clients');
  await press(page, 'Create');
  await page.getByLabel('Client name').fill('Island Pilots');
  await page.getByLabel('Short name').fill('Pilots');
  // Nobody typed this address: the form fills it in by itself. Waiting for it keeps a late default
  // from overwriting what is typed next.
  await expect.poll(() => page.getByLabel('Address line 1').inputValue()).toBe('Am Kai 7');
  await page.getByLabel('First name').fill('Ida');
  await page.getByLabel('Last name').fill('Sommer');
  await page.getByLabel('E-mail').or(page.getByLabel('Email')).last().fill('ida@pilots.example.org');
  await page.getByLabel('Usual berth').fill('Pier 9');
  // The currency is filled in as well, and has to be there before the form is submitted.
  await page.getByRole('combobox', { name: 'Currency' }).filter({ hasText: 'EUR - Euro' }).waitFor();
  await press(page, 'Submit');

  await rowOf(page, 'Island Pilots').getByRole('button', { name: 'View Record' }).click();
  await press(page, 'Edit');
  // The contact's row shows that the record has been loaded; a city typed earlier could be lost.
  await page.getByRole('cell', { name: 'ida@pilots.example.org' }).waitFor();
  await page.getByLabel('City').fill('Cuxhaven');
  await page.keyboard.press('Enter');
  await page.getByText('Cuxhaven').waitFor();
  // The edit didn't touch the berth, so it must have survived the saving.
  await page.getByText('Pier 9').waitFor();
  await page.locator('app-pageheader').getByRole('link', { name: 'Client contracts' }).click();
  await titled(page, 'Island Pilots');
  await press(page, 'Create');
  await fillContract(page, 'Pilot boat service');
  await choose(page, 'Currency', 'EUR - Euro');
  await press(page, 'Submit');
  const contract = rowOf(page, 'Pilot boat service');
  await contract.getByRole('switch', { name: 'Enabled' }).click();
  await contract.getByRole('cell', { name: 'No', exact: true }).waitFor();
  // Switching the contract off changes its cell to "No" but keeps it in the list.
  await expect.poll(() => page.locator('app-datatable tbody tr').count()).toBe(1);
  await contract.getByRole('link').click();
  await page.getByText('1,250.50').waitFor();

  await open(page, 'workclients/clients');
  await rowOf(page, 'Island Pilots').getByRole('button', { name: 'Inactivate Record' }).click();
  await titled(page, 'Island Pilots - Inactivate');
  await choose(page, 'Reason', 'Own request');
  await press(page, 'Inactivate');
  // Exact, because a loose "Activate Record" is also found within "Inactivate Record" and would
  // match before anything has changed.
  await rowOf(page, 'Island Pilots').getByRole('button', { name: 'Activate Record', exact: true }).waitFor();
  expect(errors).toEqual([]);
});

test('the platform keeps an enterprise’s contracts and bills on a phone', async () => {
  const { page, errors } = await app.openAs('super.admin', 'phone', 'enterprises/3/contracts/create');
  await fillContract(page, 'Support line');
  await choose(page, 'Licensing mode', 'Unlimited');
  await press(page, 'Submit');
  expect(await sheetOf(page, 'Support line')).toEqual(['Edit', 'Inactivate', 'View', 'Cancel']);
  await press(page, 'Inactivate');
  // The step to `..` goes from the label to the element around it, where the number is looked for.
  await page.locator('app-stats').getByText('Closed').locator('..').getByText('1', { exact: true }).waitFor();
  // An inactive contract can be viewed and activated again, but no longer edited.
  expect(await sheetOf(page, 'Support line')).toEqual(['Activate', 'View', 'Cancel']);
  await press(page, 'View');
  // No currency was chosen in this test, so the form or the server must have supplied it.
  await page.getByText('EUR', { exact: true }).waitFor();

  await open(page, 'enterprises/billsandpayments/3');
  // What was paid stays in the books.
  expect(await sheetOf(page, 'INV-105-006')).toEqual(['Edit', 'Cancel']);
  await press(page, 'Edit');
  await page.getByLabel('Gateway name').fill('Harbour Bank');
  await page.keyboard.press('Enter');
  // Unlike the bill before, this one offers "Delete", and the dialog that follows asks for a
  // "Yes".
  expect(await sheetOf(page, 'INV-105-007')).toEqual(['Delete', 'Edit', 'Cancel']);
  await press(page, 'Delete');
  await press(page, 'Yes');
  await page.getByText('INV-105-007').waitFor({ state: 'detached' });
  expect(errors).toEqual([]);
});

test('addresses open no page without its right, and a missing record leads back to its list', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop');
  // The pages are opened by address, as no link would lead this administrator there; both modes
  // must be refused.
  for (const mode of ['edit', 'status']) {
    await open(page, `enterprises/enterprises/1/${mode}`);
    await page.getByText('You have no access to this page.').waitFor();
  }
  // Stands for a record that doesn't exist. The way back is proved by a client's row, not merely
  // by the address.
  await open(page, 'workclients/clients/999999/view');
  await press(page, 'Back to the list');
  await rowOf(page, 'Hillside Cricket Academy').waitFor();
});
