import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { LookupRef } from '../domain/records/references.ts';
import { codeIn, mailsTo } from '../server/engine/testing/outbox.ts';
import { startApp, type WindowKind } from './app.ts';
import { signIn } from './sign-in.ts';

const app = await startApp({ DEMO_CONTENT: 'off', ADMIN_EMAIL: 'owner@example.org', ADMIN_PASSWORD: 'secret' });
const { server } = app;

/** Messages that come early may be gone by the time that all of the page is there. */
const open = (page: Page, path: string) => page.goto(new URL(path, server.address).href, { waitUntil: 'commit' });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click();
async function choose(page: Page, label: string, option: string) {
  await page.getByRole('combobox', { name: label }).click();
  await page.getByRole('option', { name: option, exact: true }).click();
}

async function invite(page: Page, first: string, last: string, role?: string) {
  const account = first.toLowerCase();
  const fields = { 'First name': first, 'Last name': last, 'User name': account, 'E-mail': `${account}@example.org` };
  for (const [label, text] of Object.entries(fields)) await page.getByRole('textbox', { name: label }).fill(text);
  if (role) await choose(page, 'User role', role);
  await page.getByText('DD-MMM-YYYY').waitFor();
  await press(page, 'Submit');
  await page.getByRole('row').filter({ hasText: last }).waitFor();
}

async function accept(account: string, kind: WindowKind) {
  const opened = await app.open(kind, 'forgotpassword/otpconfirm');
  const { page } = opened;
  await page.getByRole('textbox').fill(codeIn((await mailsTo(server.dataFolder, `${account}@example.org`))[0]));
  await press(page, 'Submit');
  await page.waitForURL('**/resetpassword/*');
  for (const place of [0, 1]) await page.locator('input').nth(place).fill('secret');
  await press(page, 'Submit');
  await page.waitForURL('**/login');
  await signIn(page, account);
  return opened;
}

test('an empty installation gets its first enterprise, administrator and member', async () => {
  const codes = await server.visitor.get<Record<string, LookupRef[]>>(
    '/assets/enterprises/0/lookup_codes/list/en.json',
  );
  const phone = { phone_country_code: codes['COUNTRY_CODES']![0], phone: '9876543210' };
  const lena = { fname: 'Lena', lname: 'Brandt', email: 'office@example.org', ...phone };
  await server.visitor.post('enterpriseregistrations?action=Apply', {
    enterprise_name: 'Alder Grove School',
    short_name: 'Alder',
    website_URL: 'https://alder.example.org',
    description: 'A day school by the river',
    apk_types: [codes['APK_TYPES']![0]],
    address: {
      address_line1: '1 Mill Lane',
      city: 'Pune',
      ZIP: '411001',
      country: codes['COUNTRIES']![0],
      email: lena.email,
      ...phone,
    },
    registrant: { ...lena, relationship: codes['RELATIONSHIP_TYPES']![0] },
    contact_details: lena,
  });

  const owner = await app.openAs('admin', 'desktop', 'enterprises/registrations');
  await owner.page.getByRole('row').filter({ hasText: 'Alder' }).getByRole('button', { name: 'Approve' }).click();
  await owner.page.waitForURL(/approve/);
  await press(owner.page, 'Approve');
  await press(owner.page, 'Create Enterprise');
  await owner.page.getByText('DD-MMM-YYYY').waitFor();
  await press(owner.page, 'Submit');
  await owner.page.waitForURL(/approve/);
  await owner.page.getByRole('button', { name: 'Add first administrator' }).waitFor();
  expect(await owner.page.getByRole('button', { name: 'Create Enterprise' }).count()).toBe(0);
  await open(owner.page, 'users');
  await press(owner.page, 'Create');
  await choose(owner.page, 'Enterprise', 'Alder');
  await press(owner.page, 'Submit');
  await invite(owner.page, 'Lena', 'Brandt', 'Enterprise administrator');

  const admin = await accept('lena', 'desktop');
  await admin.page.getByText('Administration', { exact: true }).click();
  await admin.page.getByText('Users', { exact: true }).click();
  await press(admin.page, 'Create');
  await invite(admin.page, 'Tomas', 'Reyes');

  const member = await accept('tomas', 'phone');
  await member.page.getByRole('main').getByText('No posts yet').waitFor();
  await press(member.page, 'Menu');
  await member.page.getByText('Community', { exact: true }).first().waitFor();
  for (const menu of ['Administration', 'Settings'])
    expect(await member.page.getByText(menu, { exact: true }).count()).toBe(0);

  const office = await server.signIn('lena');
  const code = (type: string, name: string) => codes[type]!.find(({ lookup_name }) => lookup_name === name);
  const [group] = (await office.list('groups?type=list')).rows;
  const { _id } = await office.post('events', {
    event_name: 'Open day',
    organizer: { user_profile_id: (await office.list('userprofiles?search=lena')).rows[0]!._id },
    group: [{ group_id: group!._id }],
    privacy_type: code('EVENT_TYPES', 'PUBLIC'),
    event_location_type: code('EVENT_LOCATIONS', 'ONLINE'),
    event_url: 'https://meet.example.org/open-day',
    start_datetime: '2050-03-01T09:00:00.000Z',
    registration_close_datetime: '2050-03-01T09:00:00.000Z',
    duration: 180,
    seat_limit: 20,
  });
  await open(member.page, 'home/homescreen');
  await member.page.getByText('Open day').waitFor();
  // Nobody has given it a picture.
  expect(await member.page.getByRole('main').locator('img').count()).toBe(0);
  await open(admin.page, `events/${_id}/facilityreservations/eventreservation-create`);
  const start = admin.page.getByRole('textbox', { name: 'Start date' });
  await expect.poll(() => start.inputValue()).toBe('01-Mar-2050');

  await open(member.page, 'people/list');
  await member.page.getByText('Brandt').waitFor();
  expect([...owner.errors, ...admin.errors, ...member.errors]).toEqual([]);
  await open(member.page, 'users');
  await member.page.getByText('You have no access to this page.').waitFor();
});
