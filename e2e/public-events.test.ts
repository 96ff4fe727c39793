/*
 * Takes a guest from the calendar of public events through deals, a rating and a phone call, and a
 * member from an event on sale to its match. The guest's steps build on each other in one page,
 * while the member's test runs once for each screen size.
 */
import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = await startApp();

test('a guest finds a public event, rates it once and dials the office', async () => {
  const { page } = await app.open('phone', 'demoenterprises/1');
  // Names match in part and the last fitting button is pressed.
  const press = (name: string | RegExp) => page.getByRole('button', { name }).last().click();
  await page.locator('app-main-layout').waitFor();
  await page.goto(new URL('/events/publicevents/list', page.url()).href);
  const period = page.locator('main h2').first();
  /** The title changes at once; the events of the period before stay until the reply. */
  const turn = async (button: () => Promise<void>) => {
    const before = await period.innerText();
    await button();
    await expect.poll(() => period.innerText()).not.toBe(before);
    await page.locator('main [aria-busy=true]').waitFor({ state: 'detached' });
  };
  await turn(() => page.getByRole('radio', { name: 'Day' }).click());
  // The event is six days ahead, give or take the device's zone.
  const tile = page.getByRole('link', { name: /Open evening/ });
  // Goes forward day by day, at most eight times, until the event shows. `count()` doesn't wait,
  // so it can be relied on only because `turn` waits for the new day's reply.
  for (let day = 0; day < 8 && !(await tile.count()); day++) await turn(() => press('Next'));
  await tile.click();

  await press('Deals');
  await page.getByText('Family seats').waitFor();
  expect(await page.getByText('Drama season ticket').count()).toBe(0);
  await press('View more');
  await page.getByText('Drama season ticket').waitFor();

  await press('Rate now');
  await page.getByRole('radio', { name: '4 of 5 stars' }).check();
  await press('Submit');
  await page.getByText('Ratings: 1').waitFor();
  // After the reload the page must still know that this guest has rated.
  await page.reload();
  await page.getByText('You have rated this event.').waitFor();

  // Keeps the address that would be dialled instead of opening it. Returning null is what
  // `window.open` does when no window opens.
  await page.evaluate(() => (window.open = (url) => (sessionStorage.setItem('dialled', String(url)), null)));
  // Set up before the press, so that a quick response isn't missed.
  const recorded = page.waitForResponse('**/callrequests');
  await press(/Phone number\s*\+91/);
  expect((await recorded).status()).toBe(200);
  expect(await page.evaluate(() => sessionStorage.getItem('dialled'))).toMatch(/^tel:\+91-\d+$/);
});

test.for(['phone', 'desktop'] as const)('an event on sale leads to its match on a %s', async (size) => {
  const { page } = await app.openAs('ridge.member', size, 'events/buyliveevents/list');
  await page.getByText('Ridge v Lakeside').first().click();
  await page.waitForURL(/sporttournamenteventview/);
  await page.getByRole('heading', { name: 'Ridge v Lakeside' }).waitFor();
});
