import { readFile } from 'node:fs/promises';
import { expect, test } from 'vitest';
import { readWorkbook } from '../server/engine/reports/workbooks.ts';
import { startApp } from './app.ts';
import { pick, press } from './controls.ts';

const app = await startApp();

const script = (column: string) => `const dynamicParams = ['who'];
{ "tablename": "events", "match": { "organizer": "$who" }, "columns": { "Event": "${column}", "By": "organizer" } }`;

test('an administrator gives a report a list parameter, and a member runs it and gets the workbook', async () => {
  const admin = await app.server.signIn('ridge.admin');
  const { _id } = (await admin.list('reportdefinitions?search=Member')).rows[0]!;
  await admin.put(`reportdefinitions/${_id}`, { parameters: [] });

  const editor = await app.openAs('ridge.admin', 'desktop', `admin/reportdefinitions/${_id}/edit`);
  let { page } = editor;
  await page.getByLabel('Query').fill(script('event_name'));
  await press(page, 'Add');
  await pick(page, 'Parameter name', 'who');
  await page.getByLabel('Display name').fill('Organizer');
  await pick(page, 'Type', 'List');
  for (const [label, name] of Object.entries({
    'Source table': 'events',
    'Source column': 'organizer',
    'Display column': 'organizer',
  })) {
    await page.getByRole('combobox', { name: label }).fill(name);
    await page.getByRole('option', { name, exact: true }).click();
    await page.getByRole('listbox').waitFor({ state: 'hidden' });
  }
  await page.getByRole('checkbox', { name: 'Mandatory' }).uncheck();
  await press(page.getByRole('dialog'), 'Add');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await page.getByLabel('Query').fill(script('evnt_name'));
  await press(page, 'Submit');
  await page.getByText('columns.Event: events has no column "evnt_name"').first().waitFor();
  await page.getByLabel('Query').fill(script('event_name'));
  await press(page, 'Submit');
  await page.getByLabel('Query').waitFor({ state: 'detached' });

  const member = await app.openAs('ridge.member', 'desktop', 'reports/list');
  ({ page } = member);
  await page.getByText('Events and registrations').waitFor();
  await page.getByRole('tab', { name: 'Core features' }).click();
  await page.getByText('Events and registrations').waitFor({ state: 'detached' });
  await press(page, 'Generate');
  await pick(page, 'Organizer', 'Clara Bennett');
  await press(page, 'Submit');
  const saved = page.waitForEvent('download');
  await page.getByRole('row').filter({ hasText: 'Completed' }).getByRole('button', { name: 'Download' }).click();
  const { header, rows } = await readWorkbook(await readFile(await (await saved).path()));
  expect([header, [...new Set(rows.map(([, by]) => by))]]).toEqual([['Event', 'By'], ['Clara Bennett']]);
  expect(member.errors).toEqual([]);
});
