import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { eventually } from '../server/engine/testing/eventually.ts';
import type { SponsorCampaign } from '../domain/commerce/sponsor-campaign.ts';
import { startApp } from './app.ts';

const app = await startApp();
const LIST = 'admin/lookupcodes';

/** The requests of the list since it was opened, each as what it asked for. */
function requestsOf(page: Page, ...keys: string[]): string[] {
  const asked: string[] = [];
  page.on('request', (request) => {
    const url = new URL(request.url());
    if (url.pathname.endsWith('/lookupcodes') && url.searchParams.get('type') === 'list')
      asked.push(keys.map((key) => url.searchParams.get(key) ?? '').join(' '));
  });
  return asked;
}

test('a table turns pages, sorts both ways and asks once for each', async () => {
  const { page, errors } = await app.openAs('super.admin', 'desktop');
  const asked = requestsOf(page, 'skip', 'sort');
  await page.goto(new URL(LIST, app.server.address).href);
  const codes = page.locator('tbody tr.row td:nth-child(3)');
  const first = await codes.first().innerText();
  await page.getByRole('button', { name: 'Next page' }).click();
  await eventually(async () => expect(await codes.first().innerText()).not.toBe(first));

  const title = page.getByRole('button', { name: 'Lookup code', exact: true });
  const column = page.getByRole('columnheader', { name: 'Lookup code', exact: true });
  const shown = async () => (await codes.allInnerTexts()).join();
  const isSorted = async (order: 1 | -1) => {
    const texts = await codes.allInnerTexts();
    expect(texts.join()).toBe([...texts].sort((a, b) => order * (a.toLowerCase() < b.toLowerCase() ? -1 : 1)).join());
  };
  let before = await shown();
  await title.click();
  await eventually(async () => expect(await shown()).not.toBe(before));
  await eventually(() => isSorted(1));
  await expect.poll(() => column.getAttribute('aria-sort')).toBe('ascending');
  await expect.poll(() => page.getByRole('button', { name: 'Previous page' }).isDisabled()).toBe(true);
  before = await shown();
  await title.click();
  await eventually(async () => expect(await shown()).not.toBe(before));
  await eventually(() => isSorted(-1));
  expect(asked).toEqual(['1 ', '2 ', '1 lookup_name$1', '1 lookup_name$-1']);

  before = await shown();
  await page.getByRole('button', { name: 'Next page' }).click();
  await eventually(async () => expect(await shown()).not.toBe(before));
  const left = await shown();
  await page.getByRole('button', { name: 'View Record' }).last().click();
  await page.waitForURL('**/view**');
  await page.locator('main').getByRole('button', { name: 'Back', exact: true }).click();
  await codes.first().waitFor();
  await expect.poll(() => shown()).toBe(left);
  expect(errors).toEqual([]);
});

test('somebody without a picture has the same colour beside the name in every list', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'desktop');
  const colours = [];
  for (const path of ['users/users/list', 'people/list']) {
    await page.goto(new URL(path, app.server.address).href);
    const disc = page.locator('tr, li').filter({ hasText: 'Dubois' }).locator('app-avatar span');
    await disc.waitFor();
    colours.push(await disc.evaluate((element) => getComputedStyle(element).backgroundColor));
  }
  expect(colours[0]).toBe(colours[1]);
  expect(errors).toEqual([]);
});

test('a switch stays as it was when the server refuses the change', async () => {
  const { page } = await app.openAs('super.admin', 'desktop', LIST);
  const control = page.locator('tbody').getByRole('switch').first();
  await control.waitFor();
  const isOn = (expected: string) =>
    eventually(async () => expect(await control.getAttribute('aria-checked')).toBe(expected));
  let refuse = () => {};
  const refused = new Promise<void>((resolve) => (refuse = resolve));
  await page.route(
    '**/api/v1/lookupcodes/*',
    async (route) => {
      await refused;
      await route.fulfill({ status: 500, json: { statusCode: 500, message: 'No' } });
    },
    { times: 1 },
  );
  await control.click();
  await isOn('false');
  refuse();
  await isOn('true');
  const name = await page.locator('tbody tr td:nth-child(3)').first().innerText();

  await control.click();
  const own = page.getByRole('row').filter({ hasText: name });
  await own.getByRole('cell', { name: 'No', exact: true }).waitFor();
  await own.getByRole('switch', { name: 'Enabled', checked: false }).waitFor();
  await own.getByRole('switch').click();
  await own.getByRole('cell', { name: 'Yes', exact: true }).waitFor();
});

test('an action stands in the same place in all rows, also after one was pressed', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'desktop', 'events/events/list');
  const answer = page.getByRole('row', { name: 'Open evening' }).getByRole('button', { name: 'Accept' });
  await answer.waitFor();
  /** Where each action stands, by its name. */
  const places = async () => {
    const buttons = await page.locator('app-row-actions button').all();
    const found = new Map<string, Set<number>>();
    for (const button of buttons) {
      const name = (await button.getAttribute('aria-label'))!;
      found.set(name, (found.get(name) ?? new Set()).add(Math.round((await button.boundingBox())!.x)));
    }
    return found;
  };
  const before = await places();
  expect([...before].filter(([, all]) => all.size > 1)).toEqual([]);
  await answer.click();
  await answer.waitFor({ state: 'detached' });
  for (const [name, all] of await places())
    if (before.has(name)) expect([name, ...all]).toEqual([name, ...before.get(name)!]);
  expect(errors).toEqual([]);
});

test('tabs show their counts and drop the search; a list without rows says why', async () => {
  const { page } = await app.openAs('super.admin', 'desktop', 'enterprises/registrations');
  await page.getByRole('tab', { name: /^Pending\s*\([1-9]\d*\)$/ }).waitFor();
  const search = page.getByRole('textbox', { name: 'Search' });
  await search.fill('no such name');
  await search.press('Enter');
  await page.getByRole('main').getByText('No records found').waitFor();

  await page.route('**/enterpriseregistrations?*', (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  const approved = page.getByRole('tab', { name: 'Approved' });
  await approved.click();
  await page.getByRole('alert').filter({ hasText: 'This could not be loaded.' }).waitFor();
  await expect.poll(() => page.locator('app-list-notice').count()).toBe(1);
  await expect.poll(() => search.inputValue()).toBe('');
  await page.getByRole('button', { name: 'Try again' }).click();
  // Until the reply, the tab has the count of the search before.
  await eventually(async () => {
    const count = Number(/\d+/.exec(await approved.innerText())![0]);
    expect(count).toBeGreaterThan(0);
    expect(await page.locator('tbody tr:not(.skeleton)').count()).toBe(count);
  });

  // So does a month view that waits for a choice.
  const absences = await app.openAs('harbour.admin', 'desktop', 'workresourcetransactions/workabsences/list');
  await absences.page.getByRole('button', { name: 'Show as a calendar' }).click();
  await absences.page.getByRole('main').getByText('Choose what to show').waitFor();
});

interface PublishedPage {
  readonly module: { readonly page_id: number; readonly page_name: string };
  readonly page_configurations: { display_advertisements?: boolean };
}

/** Places the campaigns that are there on the list, and lets the app find its page open to advertising. */
async function placeBanners(page: Page): Promise<void> {
  const admin = await app.server.signIn('ridge.admin');
  const { rows } = await admin.list<SponsorCampaign>('sponsorcampaigns?type=list');
  const campaigns = rows.map((campaign) => ({ campaign_id: campaign._id }));
  const published = (await app.server.visitor.ask('GET', '/assets/enterprises/1/module_manager/list/en.json')).body;
  const pages = published as Record<string, PublishedPage[]>;
  const listed = Object.values(pages)
    .flat()
    .find(({ module }) => module.page_name === 'LOOKUP_CODES')!;
  listed.page_configurations.display_advertisements = true;
  await page.route('**/module_manager/list/en.json', (route) => route.fulfill({ json: pages }));
  await admin.post('sponsorCampaignConfigurations', {
    page: listed.module,
    positions: [{ position: 'LIST', campaigns }],
  });
}

test('a phone list grows as it is read, with a banner behind each page, and starts anew when it is pulled down', async () => {
  const { page, errors } = await app.openAs('ridge.admin', 'phone');
  await placeBanners(page);
  const asked = requestsOf(page, 'skip', 'mobileview');
  await page.goto(new URL(LIST, app.server.address).href);
  const rows = page.locator('app-phone-list li:has(.record)');
  await rows.nth(9).waitFor();
  // The second page may come by itself, before or after the first scroll.
  for (const last of [9, 19]) await rows.nth(last).scrollIntoViewIfNeeded();
  await rows.nth(20).waitFor();
  const banner = page.getByRole('link', { name: 'Sponsored' }).first();
  await banner.scrollIntoViewIfNeeded();
  await expect.poll(() => banner.getAttribute('href')).toBe('https://sponsors.example.org/');
  await expect
    .poll(() =>
      banner.locator('img').evaluate((image: HTMLImageElement) => image.decode().then(() => image.naturalWidth)),
    )
    .toBeGreaterThan(0);

  await rows.first().scrollIntoViewIfNeeded();
  await page.evaluate(() => scrollTo(0, 0));
  const { x, y } = (await rows.first().boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', down = 0) =>
    finger.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: type === 'touchEnd' ? [] : [{ x: x + 40, y: y + 20 + down }],
    });
  const count = asked.length;
  await touch('touchStart');
  for (const down of [40, 90, 140, 190]) await touch('touchMove', down);
  await touch('touchEnd');
  await eventually(() => expect(asked.slice(count)).toContain('1 true'));

  await rows.nth(1).getByRole('button', { name: 'Actions', exact: true }).click();
  await page.getByRole('button', { name: 'View', exact: true }).click();
  await page.waitForURL('**/view**');
  expect(errors).toEqual([]);
});

test('a tablet shows a table that fits, and otherwise rows below each other, which it reads once', async () => {
  const { page } = await app.openAs('ridge.admin', 'phone');
  await page.setViewportSize({ width: 820, height: 1180 });
  const reads: string[] = [];
  page.on('request', (request) => request.url().includes('coupons?type=list') && reads.push(request.url()));
  await page.goto(new URL('workresources/workresources', app.server.address).href);
  await page.locator('app-table-view').getByText('Miriam').waitFor();
  await page.goto(new URL('coupons/coupons/list', app.server.address).href);
  await page.locator('app-phone-list').getByText('15% off running shoes').waitFor();
  expect(reads).toHaveLength(1);
  for (const [width, list] of [
    [1000, 'app-table-view'],
    [820, 'app-phone-list'],
  ] as const) {
    await page.setViewportSize({ width, height: 800 });
    await page.locator(list).getByText('15% off running shoes').waitFor();
  }
  // "Inter-school" would break at its hyphen.
  await page.setViewportSize({ width: 820, height: 1180 });
  // Until the rows are there, nothing says that they would come as a table.
  const held = Promise.withResolvers<void>();
  await page.route('**/tournaments?type=list*', (route) => held.promise.then(() => route.continue()));
  await page.goto(new URL('tournaments/tournaments/list', app.server.address).href);
  await page.locator('app-table-view .skeleton').first().waitFor({ state: 'attached' });
  expect(await page.getByRole('columnheader').count()).toBe(0);
  held.resolve();
  await page.locator('app-phone-list').getByText('Inter-school league').waitFor();
});
