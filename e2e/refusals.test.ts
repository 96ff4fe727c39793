import { expect, test } from 'vitest';
import type { StoredRecord } from '../domain/records/references.ts';
import type { GroupMember } from '../domain/social/groups/group-member.ts';
import { startApp } from './app.ts';
import { press } from './controls.ts';

const app = await startApp();

test('a change that fails says so, with the reason that the server gives', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop', 'coupons/coupons/list');
  const replies = [
    { statusCode: 500, message: 'The server could not do this' },
    { statusCode: 400, message: 'The shop is closed' },
  ];
  await page.route('**/api/v1/coupons/*', (route) => {
    const reply = route.request().method() === 'PATCH' ? replies.shift() : undefined;
    return reply ? route.fulfill({ status: reply.statusCode, json: reply }) : route.continue();
  });
  const toggle = page.locator('app-datatable').getByRole('switch').first();
  await toggle.waitFor();
  const before = await toggle.isChecked();
  await toggle.click();
  await page.getByText("The server couldn't do this.").waitFor();
  await expect.poll(() => toggle.isChecked()).toBe(before);
  await toggle.click();
  await page.getByText('The shop is closed.').waitFor();
  await toggle.click();
  await expect.poll(() => toggle.isChecked()).toBe(!before);
});

test('a name that is taken is told at its field', async () => {
  const { page } = await app.openAs('ridge.member', 'phone', 'groups/groups/1/create');
  await page.getByLabel('Group name').fill('Choir');
  await press(page, 'Submit');
  await page.locator('app-form-field', { hasText: 'Group name' }).getByText('This already exists.').waitFor();
});

test('who was removed from a group meanwhile is told so on leaving it, and sees it go', async () => {
  const { page } = await app.openAs('ridge.member', 'desktop', 'groups/groups/list');
  const row = page.getByRole('row', { name: 'Basketball' });
  await press(row, 'Actions');
  const leave = page.getByRole('button', { name: 'Leave', exact: true });
  await leave.waitFor();
  const coach = await app.server.signIn('ridge.coach');
  const { rows } = await coach.list<GroupMember>('groupmembers?type=list&limit=200&search=Fernandes');
  const { _id } = rows.find(
    ({ group, user_profile }) => group.group_name === 'Basketball' && user_profile.f_name === 'Maya',
  )!;
  await coach.ask('PATCH', `groupmembers/${_id}?action=REMOVE`);
  await leave.click();
  await page.getByText('the membership has changed in the meantime').waitFor();
  await row.waitFor({ state: 'detached' });
});

test('changes that are sent in one go stay entered when they fail, and can be sent again', async () => {
  const admin = await app.server.signIn('ridge.admin');
  const kept = async () => (await admin.list('statsettings?type=list')).rows.length;
  const before = await kept();
  const { page } = await app.openAs('ridge.admin', 'desktop', 'configoptions/statsettings');
  const replies = [500];
  await page.route('**/api/v1/statsettings**', (route) =>
    route.request().method() !== 'GET' && replies.pop() ? route.fulfill({ status: 500, json: {} }) : route.continue(),
  );
  await press(page, 'Edit');
  const table = page.locator('app-line-table');
  const removals = table.getByRole('button', { name: 'Delete' });
  await removals.last().click();
  await press(page.getByRole('dialog'), 'Delete');
  await press(page, 'Submit');
  await page.getByText("The server couldn't do this.").waitFor();
  expect([await removals.count(), await kept()]).toEqual([before - 1, before]);
  await press(page, 'Submit');
  await table.waitFor({ state: 'detached' });
  await expect.poll(() => kept()).toBe(before - 1);
});

test('a refused invitation says so, and can be sent again', async () => {
  const admin = await app.server.signIn('ridge.admin');
  const [next] = (await admin.list<StoredRecord>('tournaments?type=list&search=Spring')).rows;
  const path = `tournaments/${next!._id}/tournamentparticipants/selvanotournamentparticipants-list`;
  const { page } = await app.openAs('ridge.admin', 'desktop', path);
  const replies = [500];
  await page.route('**/api/v1/tournaments/*', (route) =>
    route.request().method() !== 'GET' && replies.pop() ? route.fulfill({ status: 500, json: {} }) : route.continue(),
  );
  await press(page, 'Invite schools');
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('checkbox').first().check();
  await press(dialog, 'Invite');
  await page.getByText("The server couldn't do this.").waitFor();
  await press(dialog, 'Invite');
  await dialog.waitFor({ state: 'detached' });
});
