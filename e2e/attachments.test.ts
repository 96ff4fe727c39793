/*
 * Follows files attached to a fiscal year from being chosen to being saved, downloaded and
 * deleted, and then looks at the same year with fewer rights. An administrator's API client
 * supplies the year's id for the addresses and later the id of the file that is left. The steps
 * build on each other: the second half needs budget.txt to have been saved and Budget.txt to be
 * gone.
 */
import { readFile } from 'node:fs/promises';
import { expect, test } from 'vitest';
import { storageKeysEnum } from '../domain/constants/storage-keys.ts';
import type { Attachment } from '../domain/media/attachment.ts';
import type { StoredRecord } from '../domain/records/references.ts';
import type { RoleRightsByPageJson } from '../domain/admin/users/page-rights.ts';
import { startApp } from './app.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');
const [year] = (await admin.list<StoredRecord>('financefiscalyears')).rows as [StoredRecord];
const pageOf = (mode: string) => `configoptions/financesettings/${year._id}/fiscalyearsettings/${mode}`;

test('files hang on a fiscal year for those who may edit it, and can be read by those who may see it', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', pageOf('edit'));
  const block = page.locator('app-attachments');
  // The exact name matters: budget.txt and Budget.txt differ in one capital, and a loose match
  // would find both.
  const file = (name: string) =>
    block.getByRole('row').filter({ has: page.getByRole('button', { name, exact: true }) });
  const pending = block.getByText('Not submitted yet');
  const choose = async (name: string) => {
    // The chooser is awaited together with the click that opens it, so its event can't be missed.
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      block.getByRole('button', { name: 'Upload' }).click(),
    ]);
    await chooser.setFiles({ name, mimeType: 'text/plain', buffer: Buffer.from(`All of ${name}`) });
  };
  await choose('budget.txt');
  await pending.waitFor();
  await page.locator('app-pageheader').getByRole('button', { name: 'Back' }).click();
  await page.getByText('What you have typed is not saved.').waitFor();
  await page.getByRole('button', { name: 'No', exact: true }).click();
  // A second file of the same name raises an alert, while Budget.txt below is taken as a file of
  // its own.
  await choose('budget.txt');
  await block.getByRole('alert').waitFor();
  await expect.poll(() => block.getByRole('row').count()).toBe(2);
  await choose('Budget.txt');
  await block.getByRole('button', { name: 'Save files' }).click();
  // Nothing may be pending any more, or the reload could cut an upload short.
  await expect.poll(() => pending.count()).toBe(0);

  await page.reload();
  await file('Budget.txt').waitFor();
  await expect.poll(() => file('budget.txt').innerText()).toContain('Vance, Rita');
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    file('budget.txt').getByRole('button', { name: 'budget.txt', exact: true }).click(),
  ]);
  expect(download.suggestedFilename()).toBe('budget.txt');
  // The content was made from the name, so a mix-up with Budget.txt would show here.
  expect(await readFile(await download.path(), 'utf8')).toBe('All of budget.txt');

  await block.getByRole('button', { name: 'Delete Budget.txt', exact: true }).click();
  await page.getByRole('button', { name: 'Yes', exact: true }).click();
  await file('Budget.txt').waitFor({ state: 'detached' });
  expect(errors).toEqual([]);

  // A role that may look at the books, but not edit them.
  const phone = await app.openAs('ridge.admin', 'phone');
  // Changes the rights kept in this browser and leaves those on the server alone. The app was
  // opened beforehand so that the entry exists, and the page load that follows makes it read the
  // changed one.
  await phone.page.evaluate((key) => {
    const rights = JSON.parse(localStorage.getItem(key)!) as RoleRightsByPageJson;
    rights['FINANCE_FISCAL_YEAR_SETTINGS']!.page_settings!['actions']!.setting_fields!['edit'] = false;
    localStorage.setItem(key, JSON.stringify(rights));
  }, storageKeysEnum.ROLE_BY_PAGE_JSON);
  await phone.page.goto(new URL(pageOf('view'), app.server.address).href);
  const seen = phone.page.locator('app-attachments');
  await seen.getByRole('button', { name: 'budget.txt' }).waitFor();
  // The whole list of buttons is compared, so one for uploading or deleting would fail the test.
  await expect.poll(() => seen.getByRole('button').allInnerTexts()).toEqual(['Attachments', 'budget.txt']);

  const { rows } = await admin.list<Attachment>(
    `attachments?type=list&object_type=FINANCE_FISCAL_YEAR_SETTINGS&object_id=${year._id}`,
  );
  // Asks the server directly, without a page that could hide the button: the refusal has to come
  // from there.
  const member = await app.server.signIn('ridge.member');
  expect((await member.ask('DELETE', `attachments/${rows[0]!._id}`)).status).toBe(403);
});
