import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { CrmOpportunity } from '../domain/crm/sales/deals.ts';
import { startApp, type WindowKind } from './app.ts';
import { press } from './controls.ts';

const app = await startApp();
const admin = await app.server.signIn('harbour.admin');
const LIST = 'crmopportunities/crmopportunities';
const name = (page: Page) => page.getByLabel('Opportunity name');

const stored = async () => {
  const { rows } = await admin.list<CrmOpportunity>('crmopportunities?type=list&search=jetty');
  return admin.get<CrmOpportunity>(`crmopportunities/${rows[0]!._id}`);
};

async function edit(kind: WindowKind): Promise<Page> {
  const { page } = await app.openAs('harbour.admin', kind, `${LIST}/${(await stored())._id}/edit`);
  await name(page).waitFor();
  return page;
}

async function addProduct(page: Page, product: string): Promise<void> {
  await press(
    page
      .locator('app-line-table')
      .filter({ hasText: /products?/i })
      .last(),
    'Add',
  );
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Product or service').fill(product);
  await dialog.getByLabel('Description').fill('As agreed');
  await press(dialog, 'Add');
  await dialog.waitFor({ state: 'detached' });
}

test('two people who edit one record keep what the other has changed, and are told where both changed the same', async () => {
  const [one, other] = await Promise.all([edit('desktop'), edit('phone')]);
  await name(one).fill('Jetty for guests');
  await addProduct(one, 'Railing');
  await other.getByLabel('Description', { exact: true }).fill('Before the season starts.');
  await addProduct(other, 'Lamps');
  await press(one, 'Submit');
  await one.getByRole('link', { name: 'Jetty for guests' }).waitFor();
  await press(other, 'Submit');
  await name(other).waitFor({ state: 'detached' });
  const both = await stored();
  expect(both).toMatchObject({ opportunity_name: 'Jetty for guests', description: 'Before the season starts.' });
  expect(both.opportunity_lines.map((line) => line.product_service).slice(-2)).toEqual(['Lamps', 'Railing']);

  const [first, second] = await Promise.all([edit('desktop'), edit('phone')]);
  await name(first).fill('Jetty, short');
  await press(first, 'Submit');
  await name(first).waitFor({ state: 'detached' });
  await name(second).fill('Jetty, long');
  await press(second, 'Submit');
  await second.getByText('Somebody else has changed this to “Jetty, short”').waitFor();
  expect(await name(second).inputValue()).toBe('Jetty, long');
  await press(second, 'Submit');
  await name(second).waitFor({ state: 'detached' });
  expect((await stored()).opportunity_name).toBe('Jetty, long');
});
