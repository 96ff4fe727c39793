import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Event } from '../domain/events/event.ts';
import { startApp } from './app.ts';

const app = await startApp();
const admin = await app.server.signIn('ridge.admin');
const named = async (name: string) => (await admin.list<Event>(`events?type=list&search=${name}`)).rows;

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click();
async function choose(page: Page, label: string, option: string) {
  const field = page.getByRole('combobox', { name: label });
  const tag = await field.evaluate((one) => one.tagName);
  if (tag === 'SELECT') return void (await field.selectOption({ label: option }));
  await (tag === 'INPUT' ? field.fill(option) : field.click());
  await page.getByRole('option', { name: option }).first().click();
  await page.getByRole('heading', { level: 1 }).or(page.locator('[mat-dialog-title]')).last().click({ force: true });
}

test('a member makes an event in another time zone, edits it, invites, extends and cancels it', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'desktop', 'events/events/list');
  await press(page, 'Create');
  await page.getByLabel('Event name').fill('Quiz night');
  await choose(page, 'Type', 'Public');
  await choose(page, 'Groups', 'All');
  await choose(page, 'Time zone', 'CET');
  const year = new Date().getUTCFullYear() + 2;
  await page.getByLabel('Start date').first().fill(`10-Mar-${year}`);
  await page.getByPlaceholder('HH:mm').first().fill('19:30');
  await page.keyboard.press('Tab');
  await choose(page, 'Event location', 'Online');
  await page.getByLabel(/^Seats/).fill('2');
  // A fee that is typed anew keeps its currency.
  const fee = page.getByLabel('Registration fee');
  await fee.fill('3500');
  await choose(page, 'Currency', 'USD');
  await fee.fill('');
  await fee.fill('350');
  await press(page, 'Submit');
  await page.getByRole('link', { name: 'Quiz night' }).click();
  const times = { start_datetime: `${year}-03-10T18:30:00.000Z`, end_datetime: `${year}-03-10T20:30:00.000Z` };
  const stored = {
    ...times,
    description: 'Quiz night',
    registration_close_datetime: times.start_datetime,
    registration_fee: '350',
    currency: { lookup_name: 'USD' },
  };
  await expect
    .poll(() => named('Quiz night'))
    .toMatchObject([{ ...stored, invite_all: false, count_active_registrations: 1 }]);
  await page.getByText(`11-Mar-${year} 00:00 – 02:00 IST`).waitFor();

  // Opening the form and saving it moves nothing.
  await page.getByRole('button', { name: /^Edit/ }).click();
  await page.getByLabel('Purpose').fill('Fun');
  await press(page, 'Submit');
  await press(page, 'Invite members');
  await expect.poll(() => named('Quiz night')).toMatchObject([{ ...stored, purpose: 'Fun' }]);

  const tick = (name: string) => page.getByRole('row', { name }).getByRole('checkbox').click();
  await tick('Aisha Khan');
  await tick('Arjun Nair');
  await press(page, 'Invite');
  await page.getByRole('alert').getByText('Seats left: 1').waitFor();
  await tick('Aisha Khan');
  await press(page, 'Invite');
  await page.getByRole('tab', { name: 'Invited (1)' }).click();
  await page.getByRole('row', { name: 'Arjun Nair' }).getByRole('button').click();
  await press(page, 'Yes');
  await page.getByRole('tab', { name: 'Invited (0)' }).waitFor();

  const view = page.url();
  await press(page, 'Extend');
  await choose(page, 'Reason for extending', 'Other');
  await press(page, 'Extend');
  await page.getByRole('dialog').getByRole('alert').waitFor();
  await page.getByRole('dialog').getByLabel('Days').fill('1');
  await press(page, 'Extend');
  await page.waitForURL((url) => url.href !== view);
  await page.goto(view);
  await page.getByText('1 day 2 hours · Extended: Other').waitFor();

  // While the event is under way, its address stays, and all else can still be changed.
  const [[quiz], [trip]] = await Promise.all([named('Quiz night'), named('planetarium')]);
  const { event_location_type, address } = trip!;
  const start = new Date(Date.now() - 3_600_000).toISOString();
  const moved = { event_location_type, address, start_datetime: start, registration_close_datetime: start };
  await (await app.server.signIn('ridge.member')).put(`events/${quiz!._id}`, moved);
  await page.goto(view.replace(/view$/, 'edit'));
  await page.getByLabel('Venue').fill('Town hall');
  await press(page, 'Submit');
  await expect.poll(() => named('Quiz night')).toMatchObject([{ address: { ...address, venue: 'Town hall' } }]);
  await page.goto(view);
  await press(page, 'Cancel event');
  await choose(page, 'Reason', 'Postponed');
  await press(page, 'Cancel event');
  await expect.poll(() => named('Quiz night')).toMatchObject([{ is_canceled: true }]);
  expect(errors.filter((error) => !/409/.test(error))).toEqual([]);
});

test('on a phone a member pays at the gateway, gives the place up, checks in and out, and copies an event that is over', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'phone', 'events/events/list');
  await page.getByRole('tab', { name: /Other/ }).click();
  await page.getByText('Trip to the planetarium').click();
  await page.waitForURL('**/mobileview/OTHERS');
  await press(page, 'Register and pay');
  await choose(page, 'Way of paying', 'Online payment');
  await press(page, 'Pay');
  await page.getByRole('heading', { name: 'Test gateway' }).waitFor();
  await press(page, 'Pay');
  await page.getByText('You have a place', { exact: true }).waitFor();
  await page.getByText('Aisha Khan').waitFor();
  await press(page, 'Cancel participation');
  await page.getByRole('dialog').getByText('The fee has been paid and is not refunded automatically.').waitFor();
  await press(page, 'Yes');
  await page.getByText('Cancelled: only the organizer can invite you again', { exact: true }).waitFor();

  await page.goto(new URL('/events/events/list', page.url()).href);
  for (const [action, mark] of [
    ['Check in', 'Checked in'],
    ['Check out', 'Checked out'],
  ] as const) {
    await page.getByText('Book week').click();
    await press(page, action);
    await page.getByRole('button', { name: new RegExp(`^Book week .* In progress ${mark}$`) }).waitFor();
  }

  await page
    .getByRole('listitem')
    .filter({ hasText: 'Reading night' })
    .getByRole('button', { name: 'Actions' })
    .click();
  await page.getByText('Copy', { exact: true }).click();
  await choose(page, 'Event owner', 'Maya Fernandes');
  await choose(page, 'Groups', 'Class of 2027');
  await choose(page, 'Facility', 'Science lab');
  await press(page, 'Submit');
  await page.waitForURL('**/list*');
  await expect
    .poll(() => named('Reading night'))
    .toMatchObject([
      {
        organizer: { f_name: 'Maya' },
        duration: 720,
        status: { lookup_name: 'ACTIVE' },
        count_active_registrations: 1,
      },
      { status: { lookup_name: 'CLOSED' } },
    ]);
  expect(errors).toEqual([]);
});
