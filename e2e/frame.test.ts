import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { eventually } from '../server/engine/testing/eventually.ts';
import { startApp, type WindowKind } from './app.ts';
import { signIn } from './sign-in.ts';

const app = await startApp();
/** The walks take longer with every page that the app gets. */
const WALK_MS = 600_000;
const FISCAL_YEARS = '/configoptions/financesettings/fiscalyearsettings';
/** The sidebar is hidden while this page is open. */
const CAMERA = '/facilityspotlight/facilityspotlight/list';

/** The app's own errors, without failed requests, which pages report themselves. */
const faults = (errors: readonly string[]) => errors.filter((error) => !error.startsWith('Failed to load resource'));

/** The links of the sidebar, which slides in on phones. */
async function openMenu(page: Page, kind: WindowKind) {
  if (kind === 'phone') await page.getByRole('button', { name: 'Menu', exact: true }).click();
  const list = page.locator('app-menu-list');
  await list.waitFor({ state: 'attached' });
  await list
    .locator('button[aria-expanded=false]')
    .evaluateAll((folds) => folds.forEach((fold) => (fold as HTMLElement).click()));
  return list.locator('a');
}

async function expectPage(page: Page, address: string, kind: WindowKind): Promise<void> {
  // The two-pane chat needs a wide window, and the fitness board a connected device.
  const expected = address
    .replace(/^\/liveboards\/vantro.*/, '/devicesettings/list')
    .replace('/messages/messages/list', kind === 'phone' ? '/messages/chatsummary' : '$&');
  const current = () => {
    const { pathname, search } = new URL(page.url());
    // The play board adds its event and team.
    return pathname + search.replaceAll(/&(eventId|teamId)=\d+/g, '');
  };
  await expect.poll(current).toBe(expected);
  await page.locator('main :is(h1, h2, form, table)').first().waitFor();
  expect(await page.getByText('There is no page here').count(), address).toBe(0);
}

async function walkMenus(page: Page, kind: WindowKind): Promise<string[]> {
  await eventually(async () => expect(await page.evaluate(() => localStorage.getItem('menu_data'))).toBeTruthy());
  const links = await openMenu(page, kind);
  const addresses = await links.evaluateAll((all) => all.map((link) => link.getAttribute('href')!));
  if (kind === 'phone') await page.keyboard.press('Escape');
  // The camera's page says so at a moment of its own, over whatever the walk does then.
  await page.addLocatorHandler(page.getByText('No camera was found'), () =>
    page.locator('mat-dialog-actions button').click(),
  );
  for (const address of addresses) {
    await (await openMenu(page, kind)).and(page.locator(`[href="${address}"]`)).click();
    await expectPage(page, address, kind);
    if (kind === 'desktop' && address.startsWith(CAMERA)) await page.goBack();
  }
  for (const tab of await page.locator('app-footer nav button').all()) {
    await tab.click();
    await page.locator('main :is(h1, h2, form, table)').first().waitFor();
  }
  return addresses;
}

test.for([
  ['ridge.admin', 'desktop'],
  ['ridge.admin', 'phone'],
  ['ridge.member', 'desktop'],
  ['ridge.member', 'phone'],
] as const)('every entry that %s finds on a %s leads to its page', { timeout: WALK_MS }, async ([account, kind]) => {
  const { page, errors } = await app.openAs(account, kind);
  const foreign: string[] = [];
  page.on(
    'request',
    (request) =>
      /^(https?|wss?):/.test(request.url()) &&
      !request.url().includes(new URL(app.server.address).host) &&
      foreign.push(request.url()),
  );
  const addresses = await walkMenus(page, kind);
  if (account === 'ridge.admin') expect(addresses.length).toBeGreaterThan(0);

  // The profile menu has pages too, and the sign-out.
  const person = page.getByRole('button', { name: /^Account of/ });
  await person.click();
  await page.getByRole('dialog').getByRole('button', { name: 'Log out' }).waitFor();
  const entries = await page.getByRole('dialog').getByRole('button').allInnerTexts();
  await page.keyboard.press('Escape');
  expect(entries.map((text) => text.trim())).toEqual(expect.arrayContaining(['Deactivate account', 'Log out']));
  for (const name of entries.map((text) => text.trim()).filter((text) => /^(Change|Subscribe) /.test(text))) {
    const before = page.url();
    await person.click();
    await page.getByRole('dialog').getByRole('button', { name }).click();
    await page.waitForURL(({ href, pathname }) => href !== before && /^\/(change|enterprises\/schools)/.test(pathname));
    await page.locator('main :is(h1, h2, form)').first().waitFor();
    expect(await page.getByText('There is no page here').count(), name).toBe(0);
  }
  await person.click();
  await page.getByRole('button', { name: 'Log out' }).click();
  await page.waitForURL('**/login');
  expect(await page.evaluate(() => localStorage.getItem('token'))).toBeNull();
  expect(foreign).toEqual([]);
  expect(faults(errors)).toEqual([]);
});

test.for(['phone', 'desktop'] as const)(
  'guests walk on a %s through what is open to them',
  { timeout: WALK_MS },
  async (kind) => {
    const { page, errors } = await app.open(kind, 'demoenterprises/1');
    await page.locator('app-main-layout').waitFor();
    await walkMenus(page, kind);
    await page.getByRole('link', { name: 'Log in' }).waitFor();
    expect(await page.getByRole('button', { name: /^Account of/ }).count()).toBe(0);
    await openMenu(page, kind);
    await page.getByRole('button', { name: 'Back to demo enterprises' }).click();
    await page.waitForURL('**/demoenterprises/demoenterprises/list');
    expect(await page.evaluate(() => localStorage.getItem('token'))).toBeNull();
    expect(faults(errors)).toEqual([]);
  },
);

test('the frame follows the window, and the keyboard reaches everything in it', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop', FISCAL_YEARS);
  await page.locator('main table').waitFor();
  await page.evaluate(() => Object.assign(window, { same: true }));
  await page.setViewportSize({ width: 1025, height: 800 });
  await page.locator('app-header-web').waitFor();
  await page.setViewportSize({ width: 1024, height: 800 });
  await page.locator('app-header-mob').waitFor();
  expect(await page.locator('app-header-web, app-sidebar-menu-web').count()).toBe(0);
  await expect.poll(() => page.evaluate(() => 'same' in window)).toBe(true);

  const menu = page.getByRole('button', { name: 'Menu', exact: true });
  await menu.focus();
  await page.keyboard.press('Enter');
  const drawer = page.getByRole('dialog', { name: 'Menu' });
  await drawer.waitFor();
  await expect.poll(() => drawer.evaluate((element) => element.contains(document.activeElement))).toBe(true);
  await page.keyboard.press('Escape');
  await drawer.waitFor({ state: 'detached' });
  await expect.poll(() => menu.evaluate((element) => element === document.activeElement)).toBe(true);

  await page.reload();
  await page.locator('main app-datatable :is(table, li)').first().waitFor();
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await expect.poll(() => page.evaluate(() => document.activeElement?.id)).toBe('content');
  expect(new URL(page.url()).pathname).toBe(FISCAL_YEARS);
});

test('a notice covers no tabs of a phone', async () => {
  const { page } = await app.openAs('ridge.member', 'phone');
  // Without a reload, so that the frame stands when the notice comes; it is measured at once, since it goes by itself.
  const notice = page.locator('body:has(app-footer) mat-snack-bar-container').evaluate((element) => {
    const footer = document.querySelector('app-footer')!;
    const { top, bottom, width } = footer.getBoundingClientRect();
    const pressed = document.elementFromPoint(width / 2, (top + bottom) / 2);
    return { end: element.getBoundingClientRect().bottom, tabs: top, canBePressed: footer.contains(pressed) };
  });
  await page.evaluate(() => {
    history.pushState(null, '', '/iotcore/wellnesstrx/list');
    dispatchEvent(new PopStateEvent('popstate'));
  });
  const { end, tabs, canBePressed } = await notice;
  expect(end).toBeLessThanOrEqual(tabs);
  expect(canBePressed).toBe(true);
});

test.for(['ridge.member', 'ridge.athlete'])(
  'a guest who follows a link into another enterprise can go on there, and sign in as %s',
  async (account) => {
    const { page } = await app.open('phone', 'demoenterprises/3');
    await page.locator('app-main-layout').waitFor();
    await page.goto(new URL('/groups/groups/list?enterprise=1', page.url()).href);
    await page.locator('app-login header', { hasText: 'Ridge School' }).waitFor();
    await page.getByRole('button', { name: 'Go on as a guest' }).waitFor();
    await signIn(page, account);
    await page.waitForURL('**/groups/groups/list');
  },
);

test('a guest who turns back from such a link registers where they are', async () => {
  const { page } = await app.open('desktop', 'demoenterprises/3');
  await page.locator('app-main-layout').waitFor();
  await page.goto(new URL('/groups/groups/list?enterprise=1', page.url()).href);
  await page.locator('app-login header', { hasText: 'Ridge School' }).waitFor();
  await page.goBack();
  await page.locator('app-header-web').getByText('Harbour').waitFor();
  await page.goto(new URL('/login', page.url()).href);
  await page.locator('app-login header', { hasText: 'Harbour Works' }).waitFor();
  expect(await page.getByRole('link', { name: 'Register' }).getAttribute('href')).toBe('/registration/3');
});

test('a visitor who turns back from such a link to the start page chooses anew', async () => {
  const { page } = await app.open('phone', 'groups/groups/list?enterprise=1');
  await page.locator('app-login header', { hasText: 'Ridge School' }).waitFor();
  await page.goto(new URL('/', page.url()).href);
  await page.getByRole('link', { name: 'Log in' }).click();
  const registration = page.getByRole('link', { name: 'Register', exact: true });
  expect(await registration.getAttribute('href')).toBe('/registration/0');
});

test('people go on in another enterprise and as another account', async () => {
  const { page } = await app.open('desktop', 'login');
  await signIn(page, 'ridge.member');
  const bar = () =>
    page
      .locator('app-header-web')
      .evaluate((element) => getComputedStyle(element).getPropertyValue('--header-bg-color'));
  const ridge = await bar();
  const reloaded = page.waitForEvent('load');
  await page.getByRole('button', { name: 'Enterprise: Ridge' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Harbour' }).click();
  await reloaded;
  await page.getByRole('button', { name: 'Enterprise: Harbour' }).waitFor();
  await expect.poll(bar).not.toBe(ridge);

  const accounts = async () => {
    await page.getByRole('button', { name: /^Account of/ }).click();
    await page.getByRole('button', { name: /Switch or add accounts/ }).click();
    return page.getByRole('dialog', { name: /Accounts/ });
  };
  await (await accounts()).getByRole('button', { name: 'Add an account' }).click();
  await signIn(page, 'ridge.admin');
  await page.getByRole('button', { name: 'Account of Vance, Rita' }).waitFor();

  const back = page.waitForEvent('load');
  await (
    await accounts()
  )
    .getByRole('button', { name: /ridge\.member.*Harbour/s })
    .first()
    .click();
  await back;
  await page.getByRole('button', { name: 'Account of Fernandes, Maya' }).waitFor();
  await page.getByRole('button', { name: 'Enterprise: Harbour' }).waitFor();
});

test('a session that has ended leads to the sign-in, and from there back to the page', async () => {
  const { page } = await app.open('desktop', FISCAL_YEARS);
  await page.waitForURL('**/login');
  await signIn(page, 'ridge.admin');
  expect(new URL(page.url()).pathname).toBe(FISCAL_YEARS);
  await page.locator('main table').waitFor();

  await page.evaluate(async () => {
    const headers = { token: localStorage.getItem('token')!, 'content-type': 'application/json' };
    await fetch('/api/v1/users/0?action=Logout', { method: 'PATCH', headers, body: '{}' });
  });
  await page.reload();
  await page.waitForURL('**/login');
  await expect.poll(() => page.getByLabel('User name').inputValue()).toBe('ridge.admin');
  await signIn(page, 'ridge.admin');
  expect(new URL(page.url()).pathname).toBe(FISCAL_YEARS);

  // Signing out applies to all tabs.
  const other = await page.context().newPage();
  await other.goto(page.url());
  await other.getByRole('button', { name: /^Account of/ }).click();
  await other.getByRole('button', { name: 'Log out' }).click();
  await page.waitForURL('**/login');
});
