import { readFile } from 'node:fs/promises';
import { expect, test } from 'vitest';
import type { PersonOption } from '../domain/events/event-people.ts';
import { startApp } from './app.ts';
import { lacks, pick, press } from './controls.ts';

const app = await startApp();

test('a member gives through the gateway and keeps the receipt, and is told when it has been switched off', async () => {
  const admin = await app.openAs('ridge.admin', 'desktop', 'configoptions/paygatesettings');
  const dialog = admin.page.locator('mat-dialog-container');
  await press(admin.page, 'Edit');
  await press(admin.page, 'Add');
  await lacks(admin.page, 'Payment method', 'Paytm');
  await pick(admin.page, 'Payment method', 'Wire transfer');
  await press(dialog, 'Add');
  await dialog.waitFor({ state: 'detached' });
  await admin.page.getByRole('cell', { name: 'Paytm' }).click();
  await dialog.getByLabel('Channel').fill('WAP');
  await press(dialog, 'Update');
  await dialog.waitFor({ state: 'detached' });
  await press(admin.page, 'Submit');
  await admin.page.getByRole('button', { name: 'Submit' }).waitFor({ state: 'detached' });

  const { page, errors } = await app.openAs('ridge.member', 'phone', 'donateprojects/donateprojects/projects-list');
  await page.getByRole('tab', { name: /Others/ }).click();
  await page.getByText('Costumes for the spring play').click();
  await press(page, 'Donate');
  await page.getByRole('textbox', { name: 'Amount' }).fill('45.00');
  await press(page, 'Donate');
  await page.getByText('Enter an amount without decimals.').waitFor();
  await page.getByRole('textbox', { name: 'Amount' }).fill('4500');
  expect(await page.getByRole('combobox', { name: 'Way of paying' }).count()).toBe(0);
  await press(page, 'Donate');
  await press(page, 'Pay');
  await page.getByText('(10%)').waitFor();

  await page.locator('app-list-block').last().getByText('Maya Fernandes').click();
  const download = page.waitForEvent('download');
  await page.getByText('Download receipt').click();
  expect(await readFile(await (await download).path(), 'utf8')).toMatch(/DN-\d+.*Maya Fernandes.*4,500.00 INR.*TEST/s);

  await press(admin.page, 'Edit');
  await admin.page.getByRole('cell', { name: 'Paytm' }).click();
  await pick(admin.page, 'Status', 'Inactive');
  await press(dialog, 'Update');
  await dialog.waitFor({ state: 'detached' });
  await press(admin.page, 'Submit');
  await admin.page.getByRole('button', { name: 'Submit' }).waitFor({ state: 'detached' });
  await page.reload();
  await press(page, 'Donate');
  await page.getByText('Online payment is not set up here').waitFor();
  expect([...admin.errors, ...errors]).toEqual([]);
});

test('a coupon that is gone leads to the list, whose coupons open without a connection', async () => {
  const { page } = await app.openAs('ridge.member', 'phone', 'couponsui/couponsui/0/view');
  await page.getByText('This record does not exist').waitFor();
  await press(page, 'Back to the list');
  await page.getByText('15% off').waitFor();
  await page.context().setOffline(true);
  await page.getByText('15% off').click();
  await page.getByText('Coupon Code:- TALLOAK15').waitFor();
});

test('another organizer takes nothing of the former one’s home address along, in projects and in events', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop', 'donateprojects/donateprojects/1/create');
  const people = await (await app.server.signIn('ridge.admin')).get<PersonOption[]>('events?type=organizers');
  const atHome = people.find(({ address }) => address?.[0]?.primary)!;
  const other = people.find(({ address }) => !address?.length)!;
  const street = page.getByLabel('Address line 1');
  const choose = async (label: string, option: string) => {
    await page.getByRole('combobox', { name: label }).fill(option);
    await page.getByRole('option', { name: option }).first().click();
    await page.keyboard.press('Escape');
  };
  await choose('Groups', 'All');
  await expect.poll(() => street.inputValue()).toBe('12 Ridge Road');
  for (const [name, expected] of [
    [atHome.NAME, atHome.address![0]!.address_line1],
    [other.NAME, '12 Ridge Road'],
  ] as const) {
    await choose('Organizer', name);
    await expect.poll(() => street.inputValue()).toBe(expected);
  }
  await page.getByText('Everybody who can open this project').waitFor();

  await page.goto(new URL('events/events/create', app.server.address).href);
  await choose('Groups', 'All');
  for (const [name, expected] of [
    [atHome.NAME, atHome.address![0]!.address_line1],
    [other.NAME, ''],
  ] as const) {
    await choose('Event owner', name);
    await expect.poll(() => street.inputValue()).toBe(expected);
  }
});
