/*
 * Keeps records the way administrators of an enterprise and of the platform do, and checks what a
 * member is refused. Pages make the changes; clients at the server find ids and confirm refusals.
 * The first test stops the app's server and starts another process on the same data and port, and
 * the tests after it run against that one. Their order therefore matters, and the new process is
 * stopped only when all are done.
 */
import type { Page } from 'playwright-core';
import { afterAll, expect, test } from 'vitest';
import { eventually } from '../server/engine/testing/eventually.ts';
import { startServerProcess, type ServerProcess } from '../server/engine/testing/server-process.ts';
import { startApp } from './app.ts';

const app = await startApp();
/**
 * Stays undefined if the first test fails before its restart, hence the `?.` below.
 */
let restarted: ServerProcess | undefined;
afterAll(() => restarted?.stop());

/** Messages that come early may be gone by the time that all of the page is there. */
const open = (page: Page, path: string) => page.goto(new URL(path, app.server.address).href, { waitUntil: 'commit' });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const rowOf = (page: Page, text: string) => page.locator('app-datatable tbody tr').filter({ hasText: text });
const titled = (page: Page, title: string) =>
  page.getByRole('heading', { level: 1, name: title, exact: true }).waitFor();

/**
 * The text has to fit exactly one record. Waiting for a single row also makes sure that the search
 * has taken effect before the caller goes on.
 */
async function find(page: Page, text: string): Promise<void> {
  await page.getByRole('textbox', { name: 'Search' }).fill(text);
  await page.keyboard.press('Enter');
  await eventually(async () => expect(await page.locator('app-datatable tbody tr').count()).toBe(1));
}

test('an administrator keeps the records of an enterprise, and they outlast a restart', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop');

  // A code with a text in another language.
  await page.getByRole('button', { name: 'Settings', exact: true }).click();
  await page.getByRole('link', { name: 'Lookup codes' }).first().click();
  await press(page, 'Create');
  // Submitting an empty form must not leave it: the same form is filled in next.
  await press(page, 'Submit');
  await titled(page, 'Lookup codes - Create');
  await page.getByRole('combobox', { name: 'Lookup type' }).fill('Label groups');
  await page.getByRole('option', { name: 'Label groups' }).click();
  await page.getByLabel('Display name').fill('Menu labels');
  await press(page, 'Add');
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('combobox', { name: 'Language' }).click();
  await page.getByRole('option', { name: 'Español' }).click();
  await dialog.getByLabel('Display name').fill('Etiquetas de menú');
  await dialog.getByRole('button', { name: 'Add' }).click();
  await press(page, 'Submit');

  await titled(page, 'All Lookup codes');
  await find(page, 'menu labels');
  // No code was typed. It was made from the display name, "Menu labels" becoming MENU_LABELS.
  const code = rowOf(page, 'MENU_LABELS');
  // Asking for the switch in its present state makes the click wait for that state. The cell then
  // has to change from Yes to No, and back again after the second click.
  await code.getByRole('switch', { name: 'Enabled', checked: true }).click();
  await code.getByRole('cell', { name: 'No', exact: true }).waitFor();
  await code.getByRole('switch', { name: 'Enabled', checked: false }).click();
  await code.getByRole('cell', { name: 'Yes', exact: true }).waitFor();
  await code.getByRole('button', { name: 'View Record' }).click();
  await titled(page, 'Lookup codes Label groups - View');
  await page.getByRole('cell', { name: 'Etiquetas de menú' }).waitFor();
  await press(page, 'Edit');
  await page.getByLabel('Display name').fill('Labels of menus');
  await press(page, 'Submit');
  await page.getByText('Labels of menus').waitFor();

  // What belongs to the platform is changed only as far as it lets enterprises.
  const { rows } = await (
    await app.server.signIn('ridge.admin')
  ).list('lookupcodes?type=list&lookupType.lookup_type_name=USER_STATUSES');
  await open(page, `admin/lookupcodes/${rows[0]!._id}/edit`);
  await page.getByRole('checkbox', { name: 'Enabled' }).waitFor();
  // `isDisabled()` answers at once, and the box may be drawn before the page knows whom the record
  // belongs to, so this is polled.
  await expect.poll(() => page.getByRole('checkbox', { name: 'Enabled' }).isDisabled()).toBe(true);

  // A fiscal year with a file.
  await open(page, 'configoptions/financesettings/fiscalyearsettings/create');
  await page.getByLabel('Fiscal year', { exact: false }).first().fill('Founding year');
  await press(page, 'Submit');
  await titled(page, 'All Fiscal years');
  await rowOf(page, 'Founding year').getByRole('button', { name: 'Edit Record' }).click();
  const files = page.locator('app-attachments');
  // The wait for the chooser and the click start together; awaiting the click first could miss the
  // event.
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    files.getByRole('button', { name: 'Upload' }).click(),
  ]);
  await chooser.setFiles({ name: 'budget.txt', mimeType: 'text/plain', buffer: Buffer.from('All of it') });
  await files.getByRole('button', { name: 'Save files' }).click();
  // Once the mark is gone the file is no longer waiting to be saved, which must be so before the
  // server stops.
  await files.getByText('Not submitted yet').waitFor({ state: 'detached' });
  // Errors are checked before the restart, as requests that fail while no server runs would
  // otherwise count.
  expect(errors).toEqual([]);

  await app.server.stop();
  // The old process is stopped first, which frees the port. Using the same port keeps the open
  // page's address valid, and the same data folder is what lets the file and the changed code be
  // found again.
  restarted = await startServerProcess(app.server.dataFolder, { PORT: new URL(app.server.address).port });
  await page.reload();
  await files.getByRole('button', { name: 'budget.txt', exact: true }).waitFor();
  await open(page, 'admin/lookupcodes');
  await find(page, 'labels of menus');
});

test('the platform changes a status for a reason, and makes an enterprise of a registration', async () => {
  const { page, errors } = await app.openAs('super.admin', 'desktop', 'enterprises/schools');
  await rowOf(page, 'Maple').getByRole('button', { name: 'Inactivate Record' }).click();
  // The first press comes without a reason and must not go through, since the form is still needed
  // to choose one.
  await press(page, 'Inactivate');
  await page.getByRole('combobox', { name: 'Reason for inactivating' }).press('Enter');
  await page.getByRole('option').first().click();
  await press(page, 'Inactivate');
  await titled(page, 'All Schools');
  await rowOf(page, 'Maple').getByRole('cell', { name: 'Inactive' }).waitFor();

  await open(page, 'enterprises/registrations');
  await rowOf(page, 'Riverside').getByRole('button', { name: 'Approve' }).click();
  await press(page, 'Approve');
  await press(page, 'Create Enterprise');
  // The short name comes from the registration. Submitting before it and the date format are there
  // could send a form that is still incomplete.
  await eventually(async () => expect(await page.getByLabel('Enterprise short name').inputValue()).toBe('Riverside'));
  await page.getByText('DD-MMM-YYYY').waitFor();
  await press(page, 'Submit');
  // All files of the new enterprise are published first.
  await page.waitForURL(/approve/);
  await open(page, 'enterprises/registrations');
  await page.getByRole('tab', { name: 'Approved' }).click();
  await rowOf(page, 'Riverside').waitFor();
  await open(page, 'enterprises/enterprises');
  // The registration is now listed as approved, and an enterprise of the same name has to exist
  // beside it.
  await rowOf(page, 'Riverside').waitFor();
  expect(errors).toEqual([]);
});

test('members find neither the way to records that are not theirs to see, nor the records', async () => {
  const { page } = await app.openAs('ridge.member', 'phone');
  await page.getByRole('button', { name: 'Menu', exact: true }).click();
  // Seeing a menu that members do have shows that the list is drawn. Without this, the counts of
  // zero below would also hold for an empty page.
  await page.getByText('Community', { exact: true }).first().waitFor();
  for (const menu of ['Administration', 'Settings', 'Business'])
    expect(await page.getByText(menu, { exact: true }).count()).toBe(0);
  await open(page, 'admin/lookupcodes');
  await page.getByText('You have no access to this page.').waitFor();
  expect(await page.locator('app-datatable').count()).toBe(0);
  const member = await app.server.signIn('ridge.member');
  // Asks the server directly, so hiding the menus and the page isn't enough: the records
  // themselves have to be refused.
  for (const path of ['financefiscalyears?type=list', 'enterpriseregistrations?type=list'])
    expect((await member.ask('GET', path)).status).toBe(403);
});
