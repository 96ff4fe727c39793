import { expect, test } from 'vitest';
import type { GlAccountGroup } from '../domain/finance/gl-account-group.ts';
import type { WorkAbsenceSetting } from '../domain/work/workforce/absences/absence-setting.ts';
import { startApp } from './app.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');

test('what people typed is shown as they typed it, also where another record names it', async () => {
  const name = 'Merch <net> <a href="https://example.org">sale</a> & more';
  const [model] = (await admin.list<GlAccountGroup>('financeglaccountgroups?type=list&limit=1')).rows;
  const { business_entity_name, gl_account_class } = model!;
  const common = { business_entity_name, gl_account_class };
  const parent = await admin.post<GlAccountGroup>('financeglaccountgroups', {
    ...common,
    gl_account_group_num: '1',
    gl_account_group_name: name,
  });
  await admin.post('financeglaccountgroups', {
    ...common,
    gl_account_group_num: '2',
    gl_account_group_name: 'Scarves',
    gl_account_parent_group_id: parent._id,
  });
  const { page } = await app.openAs('ridge.admin', 'desktop', 'configoptions/financesettings/glaccountgroupssettings');
  const row = page.getByRole('row').filter({ hasText: 'Scarves' });
  await row.getByText(name, { exact: true }).waitFor();
  expect(await row.getByRole('link', { name: 'sale' }).count()).toBe(0);
});

test('a visitor registers where the address says, with a number and a code as they are written', async () => {
  const { page } = await app.open('phone', 'registration/3');
  await page.getByLabel('Fan').check();
  await page.getByText('You are registering to').getByText('Harbour').waitFor();
  const phone = page.getByLabel('Phone number');
  await phone.fill('98765 43210 123');
  await expect.poll(() => phone.inputValue()).toBe('9876543210123');
  await phone.fill('+91 98765 43210');
  await phone.blur();
  await expect.poll(() => phone.inputValue()).toBe('9876543210');
  await expect.poll(() => page.getByLabel('Country code').inputValue()).toBe('+91 India');
});

test('a setting that can’t be read isn’t emptied', async () => {
  const { page } = await app.openAs('harbour.admin', 'desktop', 'configoptions/cachesettings');
  await page.getByRole('button', { name: 'Edit' }).first().click();
  const field = page.locator('app-inputnumber input').first();
  const before = await field.inputValue();
  await field.fill('abc');
  await page.getByRole('button', { name: 'Submit' }).first().click();
  await page.getByText('Enter a number.').waitFor();
  expect([await field.inputValue(), before]).toEqual(['abc', expect.stringMatching(/\d/)]);
});

test('a record’s picture opens on the whole screen', async () => {
  const { rows } = await admin.list<{ _id: number }>('customscreenstaticcontent?type=list&search=Help');
  const { page } = await app.openAs(
    'ridge.admin',
    'phone',
    `customscreenstaticcontent/customscreenstaticcontent/${rows[0]!._id}/view`,
  );
  await page.getByRole('main').getByRole('button', { name: 'Image' }).click();
  await page.getByRole('dialog').getByRole('img').waitFor();
});

test('a figure typed key by key is read in the person’s own number format', async () => {
  const harbour = await app.server.signIn('harbour.admin');
  const [setting] = (await harbour.list<WorkAbsenceSetting>('workabsencesettings?type=list&limit=1')).rows;
  const { page } = await app.openAs('harbour.admin', 'desktop', `admin/workabsencesettings/${setting!._id}/edit`);
  const basis = page.getByRole('textbox', { name: 'Calculation basis' });
  await basis.fill('');
  await basis.pressSequentially('1,250');
  const most = page.getByRole('textbox', { name: 'Maximum permitted' });
  await most.fill('');
  await most.pressSequentially('22,5');
  await page.getByRole('button', { name: 'Submit' }).click();
  await page.waitForURL((url) => !url.pathname.endsWith('edit'));
  await expect
    .poll(() => harbour.get(`workabsencesettings/${setting!._id}`))
    .toMatchObject({
      calculation_basis: 1250,
      maximum_permitted: 22.5,
    });
});

test('what a field can’t take stays as it was typed, and is told', async () => {
  const { page } = await app.openAs('ridge.admin', 'phone', 'events/events/create');
  const days = page.getByLabel('Days');
  await days.fill('2,5');
  const name = page.getByLabel('Event name');
  await name.fill('Regatta '.repeat(16));
  await page.getByText('Enter a whole number').waitFor();
  await page.getByText('Enter at most 120 characters').waitFor();
  expect([await days.inputValue(), (await name.inputValue()).length]).toEqual(['2,5', 128]);

  const fee = page.getByLabel('Registration fee');
  for (const [typed, told] of [
    ['-5', 'Enter 0 or more'],
    ['1e3', 'Enter a number.'],
    ['1.2345', 'Enter at most 3 decimals.'],
  ] as const) {
    await fee.fill('');
    await fee.pressSequentially(typed);
    await page.getByText(told).waitFor();
    expect(await fee.inputValue()).toBe(typed);
  }
  // A phone's decimal key may have the other mark.
  await fee.fill('');
  await fee.pressSequentially('1250,75');
  await fee.blur();
  await expect.poll(() => fee.inputValue()).toBe('1,250.75');
  await page.getByText('Enter at most 3 decimals.').waitFor({ state: 'hidden' });
});
