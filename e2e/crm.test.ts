import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = await startApp();

const press = (scope: Page | Locator, name: string) => scope.getByRole('button', { name, exact: true }).click();
const says = (page: Page, text: string) => page.getByRole('alert').filter({ hasText: text }).waitFor();
const related = (page: Page, name: string) => page.locator('app-record-header').getByRole('link', { name }).click();

async function choose(page: Page, scope: Page | Locator, label: string, option: string): Promise<void> {
  await scope.getByRole('combobox', { name: label }).click();
  await page.getByRole('option', { name: option }).first().click();
  await page.getByRole('listbox').waitFor({ state: 'detached' });
}

/** Adds a line to the form's table at that place. */
async function addLine(page: Page, table: number, fill: (dialog: Locator) => Promise<void>): Promise<void> {
  await page.getByRole('button', { name: /^Add/ }).nth(table).click();
  const dialog = page.getByRole('dialog');
  await dialog.locator(':focus').waitFor();
  await fill(dialog);
  await press(dialog, 'Add');
  await dialog.waitFor({ state: 'detached' });
}

async function writeMemo(page: Page, text: string, assignee: string): Promise<void> {
  await page.getByRole('textbox', { name: 'Memo' }).fill(text);
  await choose(page, page, 'Call type', 'Outgoing');
  await choose(page, page, 'Script', 'Closing');
  await choose(page, page, 'Assigned to', assignee);
  await press(page, 'Submit');
}

test('an opportunity is made below a sales representative, and takes an activity', async () => {
  const { page, errors } = await app.openAs('harbour.admin', 'desktop', 'crmsalesreps/crmsalesreps');
  await page.getByRole('link', { name: 'Ingrid Solberg' }).click();
  await related(page, 'opportunities');
  await page.getByRole('link', { name: 'Floating jetty for guests' }).waitFor();
  await press(page, 'Create');
  await choose(page, page, 'CRM account', 'Lighthouse Hotels');
  await page.getByLabel('Opportunity number').fill('OP-900');
  await page.getByLabel('Opportunity name').fill('Second jetty');
  await page.getByLabel('Description').fill('For the hotel in the old town.');
  await press(page, 'Submit');
  await says(page, 'contact');
  await addLine(page, 0, async (dialog) => {
    const typed = { 'First name': 'Selin', 'Last name': 'Aydin', 'E-mail': 's@example.org', 'Phone number': '40555' };
    for (const [label, text] of Object.entries(typed)) await dialog.getByLabel(label).fill(text);
    await choose(page, dialog, 'Country code', 'India');
  });
  await addLine(page, 2, async (dialog) => {
    await dialog.getByLabel('Product or service').fill('Pontoon');
    await dialog.getByLabel('Description').fill('Six metres');
  });

  // What the server refused is not sent again until something has changed.
  await page.route('**/api/v1/crmopportunities', (route) => route.fulfill({ status: 409, json: {} }), { times: 1 });
  await press(page, 'Submit');
  await page.locator('.bar .fault').waitFor();
  await expect.poll(() => page.getByRole('button', { name: 'Submit' }).isDisabled()).toBe(true);
  await page.getByLabel('Opportunity number').fill('OP-901');
  await press(page, 'Submit');

  await page.getByRole('link', { name: 'Second jetty' }).click();
  await page.getByText('+91-40555').waitFor();
  await expect.poll(() => page.locator('article').innerText()).toMatch(/Status\s+Open[^]*Ingrid Solberg/);
  await related(page, 'Activities');
  await page.getByRole('heading', { name: /Activities.*Second jetty/ }).waitFor();
  await press(page, 'Create');
  await writeMemo(page, 'Drawings sent by post.', 'Nadia');
  await page.getByRole('row').filter({ hasText: 'Drawings sent' }).filter({ hasText: 'Second jetty' }).waitFor();
  expect(errors.filter((error) => !error.includes('409'))).toEqual([]);
});

test("a facility's memos are read in one piece, and added to from there", async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'facilities/facilities/list');
  await page.getByRole('button', { name: 'View' }).last().click();
  await related(page, 'Activities');
  await press(page, 'Consolidated view');
  await page.waitForURL(/facility-activity-consolidated-view/);
  await page.getByRole('link', { name: 'Create' }).click();
  await page.waitForURL(/facilities\/\d+\/facilitie-memo-create/);
  await writeMemo(page, 'New keys ordered.', 'Aisha');
  await page.locator('dl').filter({ hasText: 'New keys ordered.;' }).filter({ hasText: 'Rita Vance;' }).waitFor();
  expect(errors).toEqual([]);
});

test('a sales representative serves an account without an end, unless one is given', async () => {
  const { page, errors } = await app.openAs('harbour.admin', 'phone', 'crmaccounts/crmaccounts');
  await page.getByText('Lighthouse Hotels').click();
  await press(page, 'Edit');
  const rows = page.locator('app-line-table').filter({ hasText: 'Sales representatives' });
  await press(rows, 'Add');
  const dialog = page.getByRole('dialog');
  await choose(page, dialog, 'Sales representative', 'Marco Bianchi');
  await press(dialog, 'Add');
  await dialog.waitFor({ state: 'detached' });
  await expect.poll(() => rows.innerText()).toMatch(/Marco Bianchi\s+From: \S+ \S+\s*$/);
  expect(errors).toEqual([]);
});
