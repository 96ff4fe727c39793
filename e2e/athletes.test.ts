/*
 * Plays an administrator, a fan and a member in a browser against one started app, with an
 * administrator's API client beside it. The browser does what a user would do, while the client
 * finds the ids that go into page addresses and checks what the server keeps. The tests share the
 * app's data, so what one leaves behind is there for the next.
 */
import { expect, test } from 'vitest';
import type { OrganizedGroup } from '../domain/admin/users/group-hand-over.ts';
import { writeWorkbook } from '../server/engine/reports/workbooks.ts';
import { startApp } from './app.ts';
import { pick, press } from './controls.ts';

const app = await startApp();
const api = await app.server.signIn('ridge.admin');
/**
 * Takes the first match, so the search has to find at least one record; with none, reading `_id`
 * throws.
 */
const idOf = async (path: string) => (await api.list(path)).rows[0]!._id;

test('athletes are imported from a workbook, and a coach hands her groups over', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop', 'athletes/athletes/list');
  const header = ['user_account', 'f_name', 'l_name', 'email', 'sport'];
  // The sports go in as "soccer, Golf" and are awaited below as "Golf, Soccer", which checks both
  // letter case and order.
  const rows = [
    ['ada.rowe', 'Ada', 'Rowe', 'ada.rowe@example.org', 'soccer, Golf'],
    ['abel.lund', 'Abel', 'Lund', 'abel.lund@example.org', 'Curling'],
  ];
  await press(page, 'Import');
  await page.locator('input[type=file]').setInputFiles({
    name: 'athletes.xlsx',
    mimeType: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
    buffer: Buffer.from(await writeWorkbook('Users', { header, rows })),
  });
  // The wait starts before the press, as a quick download could otherwise begin unheard.
  await Promise.all([page.waitForEvent('download'), press(page, 'Submit')]);
  await page.getByRole('row', { name: 'Ada Rowe ada.rowe Golf, Soccer' }).waitFor();
  expect((await api.list('userprofiles?mobileStatus=true&search=abel.lund')).rows).toEqual([]);
  await pick(page, 'Sport', 'Golf');
  // Ada's row is there with or without the filter; Arjun's leaving is the sign that it has been
  // applied.
  await page.getByRole('row', { name: 'Arjun' }).waitFor({ state: 'detached' });
  await page.getByRole('row', { name: 'Ada Rowe' }).getByRole('button', { name: 'View' }).click();
  await page.waitForURL(/playerview\/view\/\d+\/SOCCER/);

  const clara = await idOf('coaches?search=Clara');
  const organized = () => api.get<OrganizedGroup[]>(`organizedgroups?user_profile_id=${clara}`);
  // Read before the hand-over, because the dialog asks once for each group.
  const { length } = await organized();
  await page.goto(new URL('coaches/coaches/list', app.server.address).href);
  const row = page.getByRole('row', { name: 'Clara' });
  await row.getByRole('button', { name: 'Inactivate' }).click();
  await press(page, 'Yes');
  const dialog = page.locator('#userGroupOrganizerModal');
  for (let step = 1; step <= length; step++) {
    // Waiting for the step's own number keeps the next choice from landing in the form of the
    // group before.
    await dialog.getByText(`Group ${step} of ${length}`).waitFor();
    await dialog.getByLabel('New organizer').click();
    await page.getByRole('option').first().click();
    await dialog.locator('button[type=submit]').click();
  }
  // Anchored, since the plain name "Activate" would also match "Inactivate", which is there from
  // the start.
  await row.getByRole('button', { name: /^Activate/ }).waitFor();
  await expect.poll(() => organized()).toEqual([]);
  expect(errors).toEqual([]);
});

test('a fan writes, changes and deletes a compliment, and only their own', async () => {
  const path = `playerview/view/${await idOf('athletes?search=Aisha')}/SOCCER`;
  const { page, errors } = await app.openAs('ridge.fan', 'phone', path);
  const [items, dialog] = [page.locator('app-user-compliments li'), page.locator('mat-dialog-container')];
  const write = async (text: string) => {
    await dialog.getByRole('textbox').fill(text);
    await press(dialog, 'Submit');
    await dialog.waitFor({ state: 'detached' });
  };
  await press(page, 'Write a compliment');
  // 65 times two letters and a mark make 131 characters, and the closing "Go!" is looked for after
  // "Read more".
  await write(`${'Go'.repeat(65)}!`);
  await press(items.first(), 'Read more');
  await items.first().getByText('Go!').waitFor();
  expect(await items.last().getByRole('button').count()).toBe(0);

  await press(items.first(), 'Edit');
  // The old text has to be in the box first, or it could arrive after the new words and replace
  // them.
  await expect.poll(() => dialog.getByRole('textbox').inputValue()).toHaveLength(131);
  await write('What a goal');
  await press(items.filter({ hasText: 'What a goal' }), 'Delete');
  await press(dialog, 'Delete');
  await expect.poll(() => items.allTextContents()).toEqual([expect.stringContaining('never gave up')]);
  expect(errors).toEqual([]);
});

test("a member calls an athlete from the list of a group's athletes", async () => {
  const path = `athletes/athletes/list/${await idOf('groups?type=list&search=Basketball')}`;
  const { page } = await app.openAs('ridge.member', 'desktop', path);
  await page.getByRole('heading', { name: 'Athletes of the group' }).waitFor();
  const row = page.getByRole('row', { name: 'Arjun' });
  await row.waitFor();
  // Counted after Arjun's row has come, as a list still empty would pass too.
  expect(await page.getByRole('row', { name: 'Ishita' }).count()).toBe(0);
  await press(row, 'Call');
  await page.waitForURL('**/call');
});
