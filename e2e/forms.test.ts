import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { LookupCode } from '../domain/admin/config/lookup-code.ts';
import type { Attachment } from '../domain/media/attachment.ts';
import type { StoredRecord } from '../domain/records/references.ts';
import { startApp } from './app.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');
const FINANCE = 'configoptions/financesettings';

const open = (page: Page, path: string) => page.goto(new URL(path, app.server.address).href);
const submitButton = (page: Page) => page.locator('app-form button[type=submit]');
const titled = (page: Page, name: string) => page.getByRole('heading', { level: 1, name, exact: true }).waitFor();
const field = (page: Page, label: string) => page.locator('app-form-field').filter({ hasText: label });

async function choose(page: Page, label: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: label }).click();
  await page.getByRole('option', { name: option, exact: true }).click();
}
/** The body that the form sends when Enter is pressed in a field. */
async function sentByEnter(page: Page, label: string): Promise<Record<string, unknown>> {
  const [request] = await Promise.all([
    page.waitForRequest((one) => ['POST', 'PUT'].includes(one.method()) && one.url().includes('/finance')),
    page.getByRole('textbox', { name: label }).first().press('Enter'),
  ]);
  return request.postDataJSON() as Record<string, unknown>;
}

test('an administrator extends the chart of accounts by a group, a code and a setup entry', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', `${FINANCE}/glaccountgroupssettings/create`);
  await choose(page, 'Parent group', 'Operating costs');
  await choose(page, 'Account class', 'Expenses');
  await page.getByRole('textbox', { name: 'Account group number' }).fill('5300');
  await page.getByRole('textbox', { name: 'Account group' }).first().fill('Travel');
  expect(await sentByEnter(page, 'Account group number')).toMatchObject({
    gl_account_parent_group_id: expect.any(Number),
    gl_account_class: { gl_account_class_id: expect.any(Number), gl_account_class_num: '5000' },
  });
  await titled(page, 'All GL account groups');

  await open(page, `${FINANCE}/glaccountcodesettings/create`);
  await field(page, 'Class of the group').getByText('Assets').waitFor();
  await choose(page, 'Account group', 'Travel');
  await field(page, 'Class of the group').getByText('Expenses').waitFor();
  await field(page, 'Account class type').getByText('Assets').waitFor();
  await choose(page, 'Account class', 'Income');
  await field(page, 'Account class type').getByText('Income').waitFor();
  await page.getByLabel('Account name').fill('Coach hire');
  await page.getByLabel('Account code').fill('5310');
  expect(await sentByEnter(page, 'Account code')).toMatchObject({
    gl_account_group: { gl_account_group_name: 'Travel', gl_account_group_num: '5300' },
    gl_account_class: { gl_account_class_name: 'Income' },
  });
  await titled(page, 'All GL account codes');

  await open(page, `${FINANCE}/glaccountsetupsettings/create`);
  await page.getByRole('combobox', { name: 'Account code' }).fill('Coach');
  await page.getByRole('option', { name: '5310 - Coach hire' }).click();
  await choose(page, 'Setup account', 'Purchases');
  await submitButton(page).click();
  await page.getByRole('row').filter({ hasText: 'Purchases' }).getByText('Coach hire').waitFor();
  expect(errors).toEqual([]);
});

test('no form loses what was entered: a date that is none stops it, and picked files go along', async () => {
  const [type] = await admin.get<{ ID: number }[]>('lookuptypes?type=drop&search=Label groups');
  const end_date = '2030-01-31T00:00:00.000Z';
  const code = await admin.post<LookupCode>('lookupcodes', {
    lookupType: { lookup_type_id: type!.ID },
    lookup_display_name: 'Season labels',
    end_date,
  });
  const { page } = await app.openAs('ridge.admin', 'desktop', `admin/lookupcodes/${code._id}/edit`);
  await page.getByRole('textbox', { name: 'End date' }).fill('32-Jan-2027');
  await page.keyboard.press('Enter');
  await field(page, 'End date').locator('mat-error').waitFor();
  await expect.poll(() => admin.get(`lookupcodes/${code._id}`)).toMatchObject({ end_date });
  await page.getByRole('textbox', { name: 'End date' }).fill('30-Jan-2031');
  await page.keyboard.press('Enter');
  await expect.poll(() => admin.get(`lookupcodes/${code._id}`)).toMatchObject({ end_date: '2031-01-30T00:00:00.000Z' });

  const [year] = (await admin.list<StoredRecord>('financefiscalyears')).rows as [StoredRecord];
  await open(page, `${FINANCE}/${year._id}/fiscalyearsettings/edit`);
  await field(page, 'Start date').getByText('01-Apr-').waitFor();
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('button', { name: 'Upload' }).click(),
  ]);
  await chooser.setFiles({ name: 'audit.txt', mimeType: 'text/plain', buffer: Buffer.from('In order') });
  await submitButton(page).click();
  await titled(page, 'All Fiscal years');
  const files = await admin.list<Attachment>(
    `attachments?type=list&object_type=FINANCE_FISCAL_YEAR_SETTINGS&object_id=${year._id}`,
  );
  expect(files.rows.map(({ file_name }) => file_name)).toEqual(['audit.txt']);
});

test("the phone's tabs stay below a form's buttons: a long press still hits, though the page has scrolled", async () => {
  const form = 'workresourcetransactions/workabsences/create';
  const { page, errors } = await app.openAs('harbour.employee', 'phone', form);
  await page.getByText('Available before').waitFor();
  await submitButton(page).click({ delay: 500 });
  await page.waitForURL((url) => !url.pathname.endsWith('create'));
  expect(errors).toEqual([]);
});

test('a new match has the whole name of its time zone before its choices are there, so that nothing moves below it', async () => {
  const { page } = await app.openAs('ridge.admin', 'phone');
  const held = Promise.withResolvers<void>();
  await page.route('**/lookup_codes/list/**', (route) => held.promise.then(() => route.continue()));
  await open(page, 'tournamentevents/tournamentevents/create');
  const zone = page.getByLabel('Time zone');
  await expect.poll(() => zone.inputValue()).toContain('+05:30');
  const before = await zone.inputValue();
  held.resolve();
  await zone.click();
  await page.getByRole('option', { name: before, exact: true }).waitFor();
});

test('a choice that has been cleared is found again by typing', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop', 'events/events/create');
  const zone = page.getByRole('combobox', { name: 'Time zone' });
  await expect.poll(() => zone.inputValue()).toContain('Delhi');
  await field(page, 'Time zone').getByRole('button', { name: 'Clear' }).click();
  await zone.pressSequentially('delhi');
  await page.getByRole('option', { name: 'Delhi' }).click();
  await expect.poll(() => zone.inputValue()).toContain('Delhi');
});

test('a phone with letters of twice the size cuts no label or value, and its keyboard takes no field out of sight', async () => {
  const { page } = await app.openAs('ridge.admin', 'phone', 'events/events/create');
  const devices = await page.context().newCDPSession(page);
  await devices.send('Page.enable');
  await devices.send('Page.setFontSizes', { fontSizes: { standard: 32, fixed: 26 } });
  await page.reload();
  const zone = page.getByRole('combobox', { name: 'Time zone' });
  await expect.poll(() => zone.inputValue()).toContain('Delhi');
  const cut = await page
    .locator('main :is(label, textarea, .whole, input:not(.whole > *), .mat-mdc-button-base)')
    .evaluateAll((all) => all.filter((one) => one.scrollWidth > one.clientWidth + 1).map((one) => one.textContent));
  expect(cut).toEqual([]);
  // A long choice is drawn over its field, and follows it.
  await zone.click();
  await page.getByRole('option', { name: 'Kathmandu' }).click();
  const drawn = () => zone.evaluate((field) => getComputedStyle(field.parentElement!, '::after').content);
  await expect.poll(drawn).toContain('Kathmandu');

  // A form has the phone to itself.
  await page.locator('app-footer.tabs').waitFor({ state: 'hidden' });
  const city = page.getByRole('textbox', { name: 'City' });
  await city.focus();
  await page.setViewportSize({ width: 390, height: 500 });
  await expect.poll(async () => ((await city.boundingBox())?.y ?? 0) + 20).toBeLessThan(500);
});
