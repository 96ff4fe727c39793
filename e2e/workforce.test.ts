import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { LookupCode } from '../domain/admin/config/lookup-code.ts';
import { amountText } from '../domain/records/amounts.ts';
import type { WorkAbsenceSetting } from '../domain/work/workforce/absences/absence-setting.ts';
import type { WorkAbsence } from '../domain/work/workforce/absences/work-absence.ts';
import type { WorkResourceOption } from '../domain/work/workforce/work-resource.ts';
import { startApp } from './app.ts';
import { pick, press } from './controls.ts';

const app = await startApp();

const rowOf = (page: Page, text: string) => page.locator('tbody tr').filter({ hasText: text });
const dialogOf = (page: Page) => page.getByRole('dialog');
const addTo = (page: Page, title: string) => press(page.locator('app-line-table').filter({ hasText: title }), 'Add');

async function confirm(page: Page, button: string): Promise<void> {
  await press(dialogOf(page), button);
  await dialogOf(page).waitFor({ state: 'hidden' });
}

async function find(page: Page, label: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: label }).last().fill(option);
  await page.getByRole('option', { name: option }).first().click();
}

// Before anybody is hired: on a month's last weekend they have no net pay yet, and the approval asks about them.
test('finance enters amounts in the grid, and approves the payroll', async () => {
  const list = 'workresourcetransactions/workpayrolls/workpayrolls-list';
  // First HR closes the month's hours.
  const approvers = [];
  for (const name of ['hr.manager', 'hr.admin', 'admin']) approvers.push(await app.server.signIn(`harbour.${name}`));
  const [hours] = (await approvers[0]!.list('workattendances?type=list&sort=start_date$-1')).rows;
  for (const who of approvers) await who.ask('PATCH', `workattendances/${hours!._id}?action=approve`);
  const { page, errors } = await app.openAs('harbour.finance', 'desktop', list);
  await rowOf(page, 'Created').getByRole('button', { name: 'Edit Record' }).click();
  const [bonus, advance] = ['Incentive and bonus', 'Advances and loans'].map((name) =>
    page.getByLabel(`Anton Krause: ${name}`),
  );
  const netPay = rowOf(page, 'Anton Krause').locator('td').first();
  const before = Number((await netPay.innerText()).replace(',', ''));
  const raisedBy = (amount: number) => netPay.getByText(amountText(before + amount, 'en-US')).waitFor();
  await bonus!.fill('100.1');
  await raisedBy(100.1);
  await advance!.fill('much');
  await press(page, 'Submit');
  await page.getByText('Anton Krause: enter an amount').waitFor();
  await advance!.fill('0,52');
  await bonus!.fill('');
  await page.getByLabel('Anton Krause: Accounting action').selectOption({ label: 'Pay by cheque' });
  await page.getByLabel('Notes').fill('Bonus agreed in the review');
  await press(page, 'Submit');

  await rowOf(page, 'Created').getByRole('button', { name: 'Approve Record' }).click();
  // What was entered stays.
  await press(page, 'Refresh');
  await page.getByText('Up to date', { exact: true }).waitFor();
  await rowOf(page, 'Anton Krause').getByText('Pay by cheque').waitFor();
  // The emptied bonus has kept its figure.
  await raisedBy(99.58);
  await rowOf(page, 'Bonus agreed in the review').getByText('Finn Albers').waitFor();
  await press(page, 'Approve');
  await page.locator('app-datatable').getByText('Approved by finance executive').waitFor();

  // Another figure needs another approval, and whoever enters it is told so.
  await rowOf(page, 'Approved by finance executive').getByRole('button', { name: 'Edit Record' }).click();
  await page.getByRole('note').getByText('Figures by employee').waitFor();
  await bonus!.fill('5000');
  await press(page, 'Submit');
  await dialogOf(page).getByText('You have changed: Figures by employee').waitFor();
  await press(dialogOf(page), 'Yes');
  await rowOf(page, 'Created').getByRole('button', { name: 'Approve Record' }).click();
  await rowOf(page, 'Anton Krause (').getByText('Finn Albers').waitFor();
  expect(errors).toEqual([]);
});

test('HR hires somebody, hands them a device and gives them a pay profile', async () => {
  const { page, errors } = await app.openAs('harbour.hr', 'desktop', 'workresources/workresources');
  await press(page, 'Create');
  await find(page, 'User', 'Maya Fernandes');
  await page.getByLabel('Earlier experience, total').fill('120');
  await page.getByText('121', { exact: true }).waitFor();
  for (const number of ['H-200', 'H-201']) {
    await addTo(page, 'Employment profiles');
    await dialogOf(page).getByLabel('Resource number').fill(number);
    await find(page, 'Supervisor', 'Stefan Vogel');
    await confirm(page, 'Add');
  }
  await press(rowOf(page, 'H-200'), 'Activate');
  await pick(page, 'Reason for activating', 'Inactivated by mistake');
  await confirm(page, 'Activate');
  await rowOf(page, 'H-201').getByRole('button', { name: 'Activate', exact: true }).waitFor();
  await press(page, 'Submit');

  await rowOf(page, 'Fernandes').getByRole('button', { name: 'Edit Record' }).click();
  await addTo(page, 'Devices');
  await page.getByRole('combobox', { name: 'Device name' }).click();
  await page.getByRole('option').first().click();
  const handedOver = page.waitForResponse(
    (reply) => reply.request().method() === 'PATCH' && reply.url().includes('/workinfraelements/'),
  );
  await confirm(page, 'Add');
  expect((await (await handedOver).json()).infra_assignments.at(-1).assigned_to.work_resource_name).toBe(
    'Maya Fernandes',
  );
  await press(page, 'Submit');

  await rowOf(page, 'Fernandes').getByRole('button', { name: 'View Record' }).click();
  await page.locator('app-page-dependency-menu').getByText('Pay profiles').click();
  await press(page, 'Create');
  await pick(page, 'Pay type', 'Salary');
  await find(page, 'Currency', 'EUR');
  await page.getByLabel('Gross salary').fill('42000');
  await page.getByLabel('Total cost to company').fill('48000');
  await press(page, 'Calculate formulas');
  await rowOf(page, 'Base pay').getByText('3,200.00').waitFor();
  await page.getByLabel('Total cost to company').fill('50000');
  await press(page, 'Submit');
  await page.getByText('Please Calculate Formulas').waitFor();
  await press(page, 'Calculate formulas');
  await rowOf(page, 'Base pay').getByText('3,333.33').waitFor();
  await page.getByLabel('Bank account number').fill('5550555012345');
  await press(page, 'Submit');
  await rowOf(page, '50,000.00').waitFor();
  // A raise goes to the same account.
  await press(page, 'Create');
  await expect.poll(() => page.getByLabel('Bank account number').inputValue()).toBe('5550555012345');
  expect(errors).toEqual([]);
});

test('whoever answers an absence learns that others have used up the allowance since it was asked for', async () => {
  const employee = await app.server.signIn('harbour.employee');
  const supervisor = await app.server.signIn('harbour.supervisor');
  const [person] = await employee.get<WorkResourceOption[]>('workabsences?type=resources');
  const [study] = await employee.get<WorkAbsenceSetting[]>(
    `workabsences?type=availablesettings&work_resource_id=${person!.ID}&absence_type=STUDY_LEAVE`,
  );
  // Five days are granted.
  const ask = (month: string) =>
    employee.post<WorkAbsence>('workabsences', {
      work_resource: { work_resource_id: person!.ID },
      absence_type: study!.absence_type,
      from_date: `2031-${month}-03`,
      to_date: `2031-${month}-05`,
    });
  const [first, second] = [await ask('03'), await ask('04')];
  const { rows } = await supervisor.list<LookupCode>(
    'lookupcodes?type=list&lookupType.lookup_type_name=WORK_ABSENCE_ACTIONS',
  );
  const { _id: lookup_id, lookup_name } = rows.find((code) => code.lookup_name === 'YES')!;
  await supervisor.put(`workabsences/${first._id}?action=respond`, {
    absence_log_actions: [{ action_taken: { lookup_id, lookup_name } }],
  });
  const answer = `workresourcetransactions/workabsences/${second._id}/workabsence-response/true`;
  const { page } = await app.openAs('harbour.supervisor', 'desktop', answer);
  await page.getByText("more than is left of this year's allowance").waitFor();
});

test('an employee downloads their payslip on a phone, and the installed app keeps it', async () => {
  const { page, errors } = await app.openAs('harbour.employee', 'phone', 'workresourcetransactions/workpayslips');
  await page.getByRole('textbox', { name: 'Start date' }).fill('01-Jan-2020');
  await page.keyboard.press('Tab');
  const rows = page.locator('app-phone-list li');
  await rows.filter({ hasText: 'Emil Torres' }).getByRole('button', { name: 'Actions' }).click();
  expect(await rows.filter({ hasText: 'Stefan Vogel' }).count()).toBe(0);
  const saved = page.waitForEvent('download');
  await press(page, 'Download');
  expect((await saved).suggestedFilename()).toMatch(/^Emil Torres.*\.pdf$/);

  await page.addInitScript('window.CapacitorCustomPlatform = { name: "android", plugins: {} }');
  await page.reload();
  await rows.filter({ hasText: 'Emil Torres' }).getByRole('button', { name: 'Actions' }).click();
  await press(page, 'Download');
  await page.getByText(/Saved in "Documents": Emil Torres.*\.pdf/).waitFor();
  expect(errors).toEqual([]);
});
