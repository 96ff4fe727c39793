import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { LoginReplyBody } from '../domain/admin/users/login.ts';
import type { RoleRights } from '../domain/admin/users/role-rights.ts';
import type { UserProfile } from '../domain/admin/users/user-profile.ts';
import type { WorkClient } from '../domain/crm/clients/work-client.ts';
import type { CrmOpportunity } from '../domain/crm/sales/deals.ts';
import type { JournalEntry } from '../domain/finance/journal/journal-entry.ts';
import { sumOf } from '../domain/records/amounts.ts';
import type { WorkAbsence } from '../domain/work/workforce/absences/work-absence.ts';
import { startApp, type WindowKind } from './app.ts';
import { pick, press } from './controls.ts';

const app = await startApp();
const admin = await app.server.signIn('harbour.admin');
const LIST = 'crmopportunities/crmopportunities';
const name = (page: Page) => page.getByLabel('Opportunity name');

const stored = async () => {
  const { rows } = await admin.list<CrmOpportunity>('crmopportunities?type=list&search=jetty');
  return admin.get<CrmOpportunity>(`crmopportunities/${rows[0]!._id}`);
};

async function open(kind: WindowKind, path: string): Promise<Page> {
  const { page } = await app.openAs('harbour.admin', kind, path);
  await page.getByRole('button', { name: 'Submit', exact: true }).waitFor();
  return page;
}
const edit = async (kind: WindowKind) => open(kind, `${LIST}/${(await stored())._id}/edit`);

async function submit(page: Page): Promise<void> {
  await press(page, 'Submit');
  await page.waitForURL((address) => !address.pathname.includes('edit'));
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
  await dialog.getByLabel('Quantity').fill('2');
  await dialog.getByLabel('Price').fill('50');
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
  expect(both.opportunity_total).toBe(sumOf(both.opportunity_lines.map((line) => line.line_total)));

  const [first, second] = await Promise.all([edit('desktop'), edit('phone')]);
  await name(first).fill('Jetty, short');
  await press(first, 'Submit');
  await name(first).waitFor({ state: 'detached' });
  await name(second).fill('Jetty, long');
  await press(second, 'Submit');
  await second.getByText('Somebody else has changed this to “Jetty, short”').waitFor();
  await expect.poll(() => name(second).inputValue()).toBe('Jetty, long');
  await press(second, 'Submit');
  await name(second).waitFor({ state: 'detached' });
  expect((await stored()).opportunity_name).toBe('Jetty, long');
});

test('contacts that both have added stay, and so do rights that both have given', async () => {
  const [client] = (await admin.list<WorkClient>('clients?type=list')).rows;
  const add = async (page: Page, fname: string) => {
    await press(page.locator('app-contact-lines'), 'Add');
    const dialog = page.getByRole('dialog');
    await dialog.getByLabel('First name').fill(fname);
    await dialog.getByLabel('Last name').fill('Brandt');
    await dialog.getByLabel(/mail/i).fill(`${fname.toLowerCase()}@example.org`);
    await press(dialog, 'Add');
    await dialog.waitFor({ state: 'detached' });
  };
  const [one, other] = await Promise.all(
    (['phone', 'desktop'] as const).map((kind) => open(kind, `workclients/clients/${client!._id}/edit`)),
  );
  await add(one!, 'Alma');
  await add(other!, 'Bert');
  await submit(one!);
  await submit(other!);
  const { contacts } = await admin.get<WorkClient>(`clients/${client!._id}`);
  expect(contacts!.map(({ fname }) => fname)).toEqual(expect.arrayContaining(['Alma', 'Bert']));

  const page = await open('desktop', `workclients/clients/${client!._id}/edit`);
  await page.getByRole('row', { name: 'Alma' }).getByRole('cell').first().click();
  await page.getByRole('dialog').getByLabel(/mail/i).fill('alma@office.example.org');
  await press(page.getByRole('dialog'), 'Update');
  const elsewhere = contacts!.map((one) => (one.fname === 'Alma' ? { ...one, email: 'alma@home.example.org' } : one));
  await admin.put(`clients/${client!._id}`, { contacts: elsewhere });
  await press(page, 'Submit');
  await page.getByText('E-mail: somebody else has changed this to “alma@home.example.org”').waitFor();

  const { rows } = await admin.list<RoleRights>('rolerightsbypage?type=list');
  const { _id } = rows.find(({ user_role }) => user_role.lookup_name === 'ENTERPRISE_END_USER')!;
  const closed = async () => {
    const { role_rights } = await admin.get<RoleRights>(`rolerightsbypage/${_id}`);
    return role_rights.flatMap(({ displayname, is_enabled }) => (is_enabled ? [] : [displayname]));
  };
  const close = (page: Page, title: string) =>
    page.locator('app-flag-matrix-field').getByRole('checkbox', { name: title, exact: true }).uncheck();
  const before = await closed();
  const [first, second] = await Promise.all([1, 2].map(() => open('desktop', `admin/rolerightsbypage/${_id}/edit`)));
  await close(first!, 'Web dashboard');
  await close(second!, 'What’s on');
  await submit(first!);
  await submit(second!);
  expect((await closed()).filter((page) => !before.includes(page)).sort()).toEqual(['Web dashboard', 'What’s on']);
});

test('an approver looks again when the employee has changed the request, and the answer that was given still counts', async () => {
  const employee = await app.server.signIn('harbour.employee');
  const waiting = (await employee.list<WorkAbsence>('workabsences?type=list')).rows.find(
    ({ status }) => status.lookup_name === 'SUBMITTED',
  )!;
  const path = `workresourcetransactions/workabsences/${waiting._id}`;
  const [{ page: own }, { page: approver }] = await Promise.all([
    app.openAs('harbour.employee', 'phone', `${path}/edit`),
    app.openAs('harbour.supervisor', 'desktop', `${path}/workabsence-response/true`),
  ]);
  await press(approver, 'Approve or reject');
  await press(approver.getByRole('dialog'), 'OK');
  const reason = own.getByLabel('Reason');
  await reason.fill('The wedding takes two days.');
  const until = own.getByRole('textbox', { name: 'To', exact: true });
  const nextDay = new Date(Date.parse(waiting.to_date) + 86_400_000);
  const month = nextDay.toLocaleString('en-US', { month: 'short', timeZone: 'UTC' });
  await until.fill(`${nextDay.toISOString().slice(8, 10)}-${month}-${nextDay.getUTCFullYear()}`);
  await until.press('Tab');
  await press(own, 'Submit');
  await reason.waitFor({ state: 'detached' });
  await press(approver, 'Submit');
  await approver.getByText('Check what stands here now').waitFor();
  await approver.getByText('The wedding takes two days.').waitFor();
  await press(approver, 'Submit');
  await approver.waitForURL((address) => !address.pathname.includes('response'));
  const answered = await employee.get<WorkAbsence>(`workabsences/${waiting._id}`);
  expect(answered.status.lookup_name).toBe('APPROVED');
});

test('nobody answers an entry that has changed since it was listed, before they have seen the change', async () => {
  const { page } = await app.openAs('harbour.admin', 'desktop', 'finance/financejournalentries');
  const [entry] = (await admin.list<JournalEntry>('financejournalentries?type=list')).rows;
  await page.getByRole('row', { name: entry!.je_trx_num }).getByRole('button', { name: 'Respond' }).click();
  await admin.put(`financejournalentries/${entry!._id}`, { je_memo: 'Two invoices in one' });
  const dialog = page.getByRole('dialog');
  await press(dialog, 'Respond');
  await dialog.getByText('Memo: Two invoices in one').waitFor();
  const status = async () => (await admin.get<JournalEntry>(`financejournalentries/${entry!._id}`)).status;
  expect(await status()).toBe(entry!.status);
  await press(dialog, 'Respond');
  await dialog.waitFor({ state: 'detached' });
  expect(await status()).toBe('CONFIRMED');
});

test('preferences that were changed on another device stay', async () => {
  const { body } = await app.server.visitor.ask('POST', 'users?action=Login', {
    user_account: 'ridge.member',
    password: 'secret',
  });
  const id = (body as LoginReplyBody).user.user_profile_id;
  const [{ page: phone }, { page: desktop }] = await Promise.all(
    (['phone', 'desktop'] as const).map((kind) => app.openAs('ridge.member', kind, `myprofile/${id}/myprofile-edit`)),
  );
  const saved = (page: Page) => page.waitForURL((address) => address.pathname.endsWith('/view'));
  await pick(desktop!, 'Date format', 'YYYY-MM-DD');
  await phone!.getByLabel('Rows per page').selectOption('25');
  await press(desktop!, 'Submit');
  await saved(desktop!);
  await press(phone!, 'Submit');
  await saved(phone!);
  const { preferences } = await (await app.server.signIn('ridge.member')).get<UserProfile>(`userprofiles/${id}`);
  expect(preferences).toMatchObject({
    default_date_format: { lookup_name: 'YYYY-MM-DD' },
    default_rows_per_page: 25,
  });
});
