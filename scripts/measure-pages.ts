/*
 * Measures in a real browser how soon a list shows its next page and how much work a key press
 * causes. Both leave out time that is not the page's own: a turn is counted from the end of the
 * server's reply, and a key press by the browser's count of busy time instead of the clock. The
 * key press measurement is exported and takes any page and field.
 */
import { chromium, type Locator, type Page } from 'playwright-core';
import { storageKeysEnum } from '../domain/constants/storage-keys.ts';
import { signIn } from '../e2e/sign-in.ts';
import { findChromium } from './find-chromium.ts';

/**
 * Twelve turns after the first page need 13 full pages, thus 650 records, because a turn waits
 * until this many rows are shown.
 */
const ROWS = 50;
const TURNS = 12;
const TYPED = 'a quick brown fox jumps over lazy dogs';

/** Turns the page of a list: the time between the end of its reply and the frame that shows all its rows. */
async function turn(page: Page): Promise<number> {
  // This is started before the click and not yet awaited, so that the old first row is read while
  // it is still there.
  const shown = page.evaluate((rows) => {
    const texts = () => [...document.querySelectorAll('tbody tr')].map((row) => row.textContent);
    const before = texts()[0];
    return new Promise<number>((resolve) => {
      const look = () => {
        const now = texts();
        // The page counts as turned once its first row reads differently, so two neighbouring
        // pages must not begin with the same text.
        if (now.length < rows || now[0] === before) return requestAnimationFrame(look);
        // Replies of earlier turns are listed too, hence the last match.
        const reply = performance
          .getEntriesByType('resource')
          .findLast(({ name }) => name.includes('type=list')) as PerformanceResourceTiming;
        return resolve(performance.now() - reply.responseEnd);
      };
      requestAnimationFrame(look);
    });
  }, ROWS);
  await page.getByRole('button', { name: 'Next page' }).click();
  return shown;
}

/** What the app does with a key press, apart from waiting for the next frame. */
export async function keyPress(page: Page, field: Locator, text: string): Promise<number> {
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable');
  // TaskDuration is a running total in seconds, so two readings are subtracted.
  const busy = async () =>
    (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  // The first typing is a warm-up that is not counted.
  await field.pressSequentially(text);
  const before = await busy();
  await field.pressSequentially(text);
  // For the 38 characters of TYPED, 76 ms of work would give 2 ms a key.
  return ((await busy()) - before) / text.length;
}

/** How fast pages answer, as medians in milliseconds. */
export async function measurePages(address: string): Promise<{ list: number; key: number }> {
  const browser = await chromium.launch({ executablePath: findChromium(), args: ['--disable-background-networking'] });
  try {
    const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
    await page.goto(new URL('login', address).href);
    await signIn(page, 'super.admin');
    // The list page is opened after this, so that it can start with the stored number of rows.
    await page.evaluate(([key, rows]) => localStorage.setItem(key, rows), [
      storageKeysEnum.DEFAULT_ROWS_PER_PAGE,
      String(ROWS),
    ] as const);
    await page.goto(new URL('admin/lookupcodes', address).href);
    await page
      .locator('tbody tr')
      .nth(ROWS - 1)
      .waitFor();
    const turns: number[] = [];
    for (let i = 0; i < TURNS; i++) turns.push(await turn(page));
    await page.goto(new URL('enterprises/enterprises/create', address).href);
    await page.getByLabel('Theme').waitFor();
    return {
      list: turns.sort((a, b) => a - b)[TURNS / 2]!,
      key: await keyPress(page, page.locator('form textarea').first(), TYPED),
    };
  } finally {
    await browser.close();
  }
}
