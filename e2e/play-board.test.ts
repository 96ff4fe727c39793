/*
 * Plays the live board of a match as fans do: cheering, spending rewards, throwing cards away and
 * leaving early. What the page shows is compared with what the browser stores and what the server
 * answers. All tests share one server, so what one changes there, such as the end of the match,
 * stays changed for those after it. Faked clocks and held replies bring about moments that would
 * otherwise take hours or depend on luck.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import type { ListReply } from '../domain/records/list-reply.ts';
import { startApp } from './app.ts';

const app = await startApp();

/**
 * Labels start with the count, as in "2 Whistles. ". The name goes into the pattern unescaped, so
 * it must hold no special characters.
 */
const reward = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^\\d+ ${name}\\. `) });
const countOf = async (page: Page, name: string) =>
  Number(/^\d+/.exec((await reward(page, name).getAttribute('aria-label'))!)![0]);
/**
 * Returns an unfinished assertion, to which the caller adds the expected pair, whistles first.
 * Both counts are read afresh on each attempt.
 */
const rewardsOf = (page: Page) =>
  expect.poll(async () => [await countOf(page, 'Whistles'), await countOf(page, 'Claps')]);

async function cheer(page: Page, times: number): Promise<void> {
  const top = page.getByRole('button', { name: /^Cheer for .* You have cheered/ }).first();
  // Dispatching the event skips Playwright's checks that the button is visible and still, so a
  // moving card doesn't hold up a long run of cheers.
  for (let given = 0; given < times; given++) await top.dispatchEvent('click');
}

it("a fan's whistles outlast a reload, and can't be forged", async () => {
  const { page, errors } = await app.openAs('ridge.fan', 'phone', 'liveboards/lumora');
  await cheer(page, 50);
  // Fifty cheers bring 2 whistles and 5 claps; using one of each leaves 1 and 4.
  await rewardsOf(page).toEqual([2, 5]);
  await reward(page, 'Whistles').click();
  await reward(page, 'Claps').click();
  await rewardsOf(page).toEqual([1, 4]);

  const key = await page.evaluate(() => {
    // The entry is found by its content, not by its key. The key is handed back so that the entry
    // can be removed later.
    const [found] = Object.entries(localStorage).find(([, text]) => String(text).includes('"whistles":1'))!;
    localStorage.setItem(found, String(localStorage.getItem(found)).replace('"whistles":1', '"whistles":900'));
    return found;
  });
  await page.reload();
  await expect.poll(() => countOf(page, 'Whistles')).toBe(1);
  const fan = await app.server.signIn('ridge.fan');
  const { rows } = await fan.get<ListReply<{ value: number; secondary_value: number }>>(
    'wellnesstrx?type=list&wellness_element.wellness_element_name=WHISTLES',
  );
  // Matching against an array of one also demands that there is just one row. Two whistles were
  // earned and one was used, so the count still stands at 2 here.
  expect(rows).toMatchObject([{ value: 2, secondary_value: 1 }]);

  // With the altered entry gone, the count of 1 has to come from elsewhere than that entry.
  await page.evaluate((name) => localStorage.removeItem(name), key);
  await page.reload();
  await expect.poll(() => countOf(page, 'Whistles')).toBe(1);
  expect(errors).toEqual([]);
});

it('cards are thrown away or spring back, and cheers reach the other fans', async () => {
  const fan = await app.openAs('ridge.fan', 'phone', 'liveboards/lumora');
  const other = await app.openAs('ridge.member', 'phone', 'liveboards/lumora');
  const top = fan.page.locator('.card.top');
  const nameOf = (page: Page) => page.locator('.card.top strong').innerText();
  const first = await nameOf(fan.page);
  const drag = async (way: number) => {
    await top.hover({ position: { x: 150, y: 100 } });
    const { x, y } = (await top.boundingBox())!;
    await fan.page.mouse.down();
    let down = 100;
    // A card that is still springing back doesn't follow yet.
    await expect
      .poll(async () => {
        // `down++` shifts the target by a pixel on each attempt, so every retry is a real movement
        // even if the mouse is already there.
        await fan.page.mouse.move(x + 150 + way, y + down++, { steps: 6 });
        return top.getAttribute('class');
      })
      .toContain('moving');
    expect(await nameOf(fan.page)).toBe(first);
    await fan.page.mouse.up();
  };
  // Seventy pixels to the left are too few and 110 are enough. The second drag expects the first
  // name on top again, which shows that the card came back.
  await drag(-70);
  await drag(-110);
  await expect.poll(() => nameOf(fan.page)).not.toBe(first);

  const cheered = await nameOf(fan.page);
  const total = other.page.locator('.card', { hasText: cheered }).locator('b').nth(1);
  const before = Number(await total.innerText());
  await cheer(fan.page, 3);
  await expect.poll(async () => Number(await total.innerText())).toBe(before + 3);
});

it('fans are told when the match ends, be that later than planned, and cheer no longer', async () => {
  const { page, errors } = await app.openAs('ridge.fan', 'phone');
  // The clock is replaced before the board loads, so that the board's timers run on it.
  await page.clock.install();
  await page.goto(new URL('/liveboards/lumora', page.url()).href);
  const cheers = page.getByRole('button', { name: /^Cheer for / });
  await cheers.first().waitFor();
  const known = () => page.evaluate(() => JSON.parse(localStorage.getItem('event_info')!));
  const match = await known();
  // The planned end and the moment one hour (3,600,000 ms) after it.
  const [planned, later] = [0, 3_600_000].map((delay) => Date.parse(match.end_datetime) + delay);
  const admin = await app.server.signIn('ridge.admin');
  await admin.put(`tournamentevents/${match._id}`, { end_datetime: new Date(later!).toISOString() });
  // Goes to one second past the planned end. `Date.now()` runs in the test, not in the page, and
  // so still gives the real time from which the page's clock started.
  await page.clock.fastForward(planned! - Date.now() + 1000);
  // Wearables count for the match until it ends.
  await expect.poll(async () => Date.parse((await known()).end_datetime)).toBe(later);
  expect(await page.getByText('The event has ended.').count()).toBe(0);
  await page.clock.fastForward(later! - planned!);
  await page.getByText('The event has ended.').waitFor();
  await cheers.first().waitFor({ state: 'hidden' });
  expect(errors).toEqual([]);
});

it('a person who leaves the board before its teams arrive is not called back', async () => {
  const { page } = await app.openAs('ridge.fan', 'phone');
  const teams = Promise.withResolvers<void>();
  let isAsked = false;
  await page.route(/\/api\/v1\/eventparticipants\?/, async (route) => {
    isAsked = true;
    await teams.promise;
    await route.continue();
  });
  const open = (address: string) =>
    page.evaluate((path) => {
      // `pushState` fires no event, so one is dispatched by hand for the app to notice the new
      // address. A full page load would drop the request that is being held.
      history.pushState(undefined, '', path);
      dispatchEvent(new PopStateEvent('popstate'));
    }, address);
  await open('/liveboards/lumora');
  await expect.poll(() => isAsked).toBe(true);
  await open('/polls/polls/list');
  await page.waitForURL('**/polls/polls/list');
  // The wait begins before the reply is let go, or the response could pass unnoticed.
  const replied = page.waitForResponse(/eventparticipants\?/);
  teams.resolve();
  await replied;
  // A page that doesn't change gives nothing to wait for, so a wrong call back gets half a second
  // to show itself.
  await page.waitForTimeout(500);
  expect(new URL(page.url()).pathname).toBe('/polls/polls/list');
});
