import { expect, test } from 'vitest';
import { MEMBER_KEY } from '../domain/notifications/notification.ts';
import type { Email } from '../domain/messaging/email.ts';
import { mailsTo } from '../server/engine/testing/outbox.ts';
import { startApp } from './app.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');
const idOf = async (path: string, search: string) =>
  (await admin.get<{ ID: number }[]>(`${path}?type=drop&search=${search}`))[0]!.ID;

const draft = async (notification_message: string) =>
  admin.post('notifications', {
    object: { object_type: { page_name: 'GROUP' }, object_id: await idOf('groups', 'basketball') },
    notification_message,
    notification_members: [{ [MEMBER_KEY]: await idOf('userprofiles', 'maya') }],
  });
async function announce(notification_message: string) {
  const { _id } = await draft(notification_message);
  await admin.ask('PATCH', `notifications/${_id}?action=publish`, {});
}

test('a notification arrives as a toast, in the list and in the count, until its module is switched off', async () => {
  const { page, errors, isReachable } = await app.openAs('ridge.member', 'desktop', 'notifications');
  const row = (text: string) => page.getByRole('row').filter({ hasText: text });
  const bell = (count: number) => page.getByRole('button', { name: `Unread notifications: ${count}` });
  await row('The office closes').waitFor();
  const before = (await (await app.server.signIn('ridge.member')).list('notifications?type=list&tab=UNREAD'))
    .totalCount;
  await bell(before).waitFor();

  await isReachable();
  await announce('Training moves to six');
  await page.locator('app-proximitytoast').getByText('Training moves to six').waitFor();
  await bell(before + 1).waitFor();
  await row('Training moves to six').getByRole('button', { name: 'View' }).click();
  await bell(before).waitFor();

  await page.goto(new URL('configoptions/notificationsettings', app.server.address).href);
  await page.getByRole('button', { name: 'Edit' }).click();
  await page.getByRole('group', { name: 'Groups' }).getByLabel('Enabled').uncheck();
  await page.getByRole('button', { name: 'Submit' }).click();
  await page.getByRole('button', { name: 'Edit' }).waitFor();
  await announce('Training moves to seven');
  expect(
    (await (await app.server.signIn('ridge.member')).list('notifications?type=list&search=to seven')).rows,
  ).toEqual([]);
  expect(errors).toEqual([]);
});

test('a notification reads as it was typed, also after a change', async () => {
  const { _id } = await draft('Ask &lt;zoe@example.org&gt;');
  const { page, errors } = await app.openAs('ridge.admin', 'phone', `notifications/${_id}/edit`);
  const message = page.getByRole('textbox', { name: 'Message' });
  await expect.poll(() => message.inputValue()).toBe('Ask <zoe@example.org>');
  await message.fill('Ask <zoe@example.org> or see ?a=1&section=2');
  await page.getByRole('button', { name: 'Submit' }).click();
  await page.getByText('Ask <zoe@example.org> or see ?a=1&section=2').waitFor();
  expect(errors).toEqual([]);
});

test('an e-mail to a group is written on a phone, with the enterprise’s sender and signature', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'phone', 'emails/create');
  for (const [label, name] of [
    ['Object type', 'Groups'],
    ['Object name', 'Science Club'],
  ] as const) {
    await page.getByRole('combobox', { name: label }).fill(name);
    await page.getByRole('option', { name, exact: true }).click();
  }
  await page.getByLabel('Subject').fill('Telescope night');
  await page.getByRole('button', { name: 'Send' }).click();
  await page.getByText('Telescope night').waitFor();
  const [mail] = await mailsTo(app.server.dataFolder, 'ridge.member@example.org');
  expect(mail).toContain('The office is open on weekdays');
  expect((await admin.list<Email>('emails?type=list&search=telescope')).rows).toMatchObject([
    { from: 'office@ridge.example.org' },
  ]);
  expect(errors).toEqual([]);
});
