import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';
import { pick, press } from './controls.ts';

const app = await startApp();

const rowOf = (page: Page, text: string) => page.getByRole('row').filter({ hasText: text });
const tableOf = (page: Page, title: string) => page.locator('app-line-table').filter({ hasText: title });
const choice = (page: Page, label: string) => page.getByRole('combobox', { name: label }).last();

async function fill(page: Page, texts: Readonly<Record<string, string>>): Promise<void> {
  for (const [label, text] of Object.entries(texts)) await page.getByLabel(label).last().fill(text);
}
async function confirm(page: Page, button: string): Promise<void> {
  await press(page.getByRole('dialog'), button);
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}
async function refused(page: Page): Promise<void> {
  await press(page.getByRole('dialog'), 'Add');
  await page.getByRole('alert').filter({ hasText: 'already exists' }).waitFor();
}

test("a client's project changes its leader and gets a task with people on it", async () => {
  const { page, errors } = await app.openAs('harbour.admin', 'desktop', 'workclients/clients');
  await rowOf(page, 'Elbe Ferries').getByRole('button', { name: 'View' }).click();
  await page.locator('main').getByText('Client projects').last().click();
  await rowOf(page, 'Elbe fleet').waitFor();
  await press(page, 'Create');
  await fill(page, {
    'Project name': 'Electric drive',
    'Project short name': 'E-drive',
    'Project number': 'P-105',
    Description: 'Batteries for Greta',
  });
  await pick(page, 'Currency', 'EUR - Euro');
  for (const leader of ['Stefan Vogel', 'Nadia Brandt']) {
    await press(page, 'Add');
    await pick(page, 'Employee', leader);
    await confirm(page, 'Add');
  }
  await expect.poll(() => rowOf(page, 'Stefan Vogel').innerText()).toMatch(/(\d\d-\w{3}-\d{4}\s+){2}/);
  await press(page, 'Submit');
  await expect.poll(() => rowOf(page, 'E-drive').innerText()).toMatch(/Time and materials\s+Medium\s+On track\s+New/);

  await page.getByRole('link', { name: 'E-drive' }).click();
  await rowOf(page, 'Nadia Brandt').waitFor();
  await page.locator('main').getByText('Project tasks').last().click();
  await press(page, 'Create');
  await fill(page, {
    'Task name': 'Battery room',
    'Task short name': 'Batteries',
    'Task number': 'T-1051',
    Description: 'Racks and cooling',
  });
  await press(page, 'Add');
  await pick(page, 'Employee', 'Emil Torres');
  await expect.poll(() => choice(page, 'Payment').innerText()).toBe('Salary');
  await fill(page, { Contribution: '60' });
  await confirm(page, 'Add');
  await press(page, 'Add');
  await pick(page, 'Employee', 'Emil Torres');
  await refused(page);
  await pick(page, 'Employee', 'Kofi Mensah');
  await confirm(page, 'Add');
  await rowOf(page, 'Emil Torres').getByRole('button', { name: 'Edit' }).click();
  await fill(page, { Contribution: '' });
  await confirm(page, 'Update');
  await expect.poll(() => rowOf(page, 'Emil Torres').innerText()).toMatch(/Owner\s+60\s/);
  await press(page, 'Submit');

  await expect.poll(() => rowOf(page, 'T-1051').innerText()).toMatch(/Batteries\s+E-drive\s+Elbe Ferries\s+New/);
  await page.getByRole('link', { name: 'Batteries' }).click();
  await rowOf(page, 'Emil Torres').getByText('Owner').click();
  await expect.poll(() => page.getByRole('dialog').innerText()).toMatch(/Employee.*Salary.*Hanna Keller/s);
  expect(errors).toEqual([]);
});

test("a task and an allowance made from an employee's lists are theirs", async () => {
  const { page, errors } = await app.openAs('harbour.admin', 'desktop', 'workresources/workresources');
  const openList = async (title: string) => {
    await rowOf(page, 'Anand').getByRole('button', { name: 'View' }).click();
    await page.locator('app-page-dependency-menu').getByText(title).click();
    await press(page, 'Create');
  };
  await openList('Employee tasks');
  await rowOf(page, 'Dev Anand').getByText('Owner').waitFor();
  await fill(page, {
    'Task name': 'Check the winch',
    'Task short name': 'Winch',
    'Task number': 'T-1025',
    Description: 'Once a year',
  });
  await pick(page, 'Project', 'Fleet maintenance');
  await pick(page, 'Currency', 'EUR - Euro');
  await press(page, 'Submit');
  await rowOf(page, 'T-1025').waitFor();

  await page.getByRole('link', { name: 'Employees', exact: true }).first().click();
  await openList('Absence allowances');
  await page.waitForURL(/create/);
  await page.getByText('Dev Anand', { exact: true }).waitFor();
  await pick(page, 'Absence type', 'Parental leave');
  const stored = page.waitForResponse(
    (reply) => reply.request().method() === 'POST' && reply.url().endsWith('settings'),
  );
  await press(page, 'Submit');
  expect((await (await stored).json()).work_resource.work_resource_name).toBe('Dev Anand');
  expect(errors).toEqual([]);
});

test('a device takes one new status per save, which closes the last one', async () => {
  const { page, errors } = await app.openAs('harbour.admin', 'desktop', 'admin/workinfraelements/list');
  await rowOf(page, 'HW-0030').getByRole('button', { name: 'Edit' }).click();
  const history = tableOf(page, 'Status history');
  await press(history, 'Add');
  await pick(page, 'Status', 'In stock');
  await refused(page);
  await pick(page, 'Status', 'In use');
  await fill(page, { 'End date': '01-Jan-2020' });
  await page.getByLabel('Notes').click();
  await page.getByText("The end can't be before the start.").first().waitFor();
  await page.getByRole('textbox', { name: 'End date' }).and(page.locator('[aria-invalid=true]')).waitFor();
  await fill(page, { 'End date': '' });
  await confirm(page, 'Add');
  await expect.poll(() => rowOf(page, 'In stock').innerText()).toMatch(/(\d\d-\w{3}-\d{4}\s+){2}/);
  expect(await history.getByRole('button', { name: 'Add' }).count()).toBe(0);

  await press(tableOf(page, 'Assignments'), 'Add');
  await pick(page, 'Employee', 'Kofi Mensah');
  await confirm(page, 'Add');
  await press(page, 'Submit');
  await rowOf(page, 'HW-0030').getByRole('cell', { name: 'In use' }).waitFor();
  expect(errors).toEqual([]);
});
