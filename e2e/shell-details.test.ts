import { expect, test } from 'vitest';
import type { MenuItem } from '../domain/admin/config/menu.ts';
import { startApp } from './app.ts';
import { signIn } from './sign-in.ts';

const app = await startApp();
const address = (path: string) => new URL(path, app.server.address).href;

test('a page waits for its texts, and shows no keys meanwhile', async () => {
  const { page } = await app.open('phone', 'login');
  const texts = Promise.withResolvers<void>();
  await page.route('**/assets/i18n/**', (route) => texts.promise.then(() => route.continue()));
  await page.reload({ waitUntil: 'commit' });
  await page.getByRole('progressbar', { name: 'Loading' }).waitFor();
  expect(await page.locator('app-root').innerText()).toBe('');
  texts.resolve();
  await page.getByLabel('User name').waitFor();
});

test('a new page names the window and takes the focus, and a list gets it back on the row that was opened', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop');
  await page.getByRole('button', { name: 'Settings', exact: true }).click();
  await page.getByRole('link', { name: 'Lookup types' }).click();
  await expect.poll(() => page.title()).toMatch(/Lookup types · Tavrin$/);
  await page.locator('main h1:focus').waitFor();

  await page.goto(address('groups/groups/list'));
  const view = page.getByRole('row').nth(2).getByRole('button', { name: /^View/ });
  await view.click();
  await page.locator('main h1:focus').waitFor();
  await page.goBack();
  await view.and(page.locator(':focus')).waitFor();

  await page.setViewportSize({ width: 1440, height: 300 });
  await page.goto(address('configoptions/cachesettings'));
  const current = page.locator('app-menu-list [aria-current]');
  await expect.poll(async () => (await current.boundingBox())!.y).toBeLessThan(280);
});

test('a password that is too long or too short is refused, not cut', async () => {
  const { page } = await app.openAs('ridge.coach', 'phone', 'changepassword');
  const inputs = page.locator('app-change-password input');
  await inputs.first().fill('secret');
  for (const password of ['sixteen-letters!', 'four']) {
    for (const input of [inputs.nth(1), inputs.last()]) await input.fill(password);
    await page.getByRole('button', { name: 'Submit' }).click();
    await page.getByRole('alert').filter({ hasText: /5.*15/ }).waitFor();
  }
  await page.getByRole('button', { name: 'Show password' }).last().click();
  await page.locator('app-change-password input[type=text]').nth(1).waitFor();
});

test("the landing page's sign-in takes members of any enterprise, and the way back leads to it", async () => {
  const { page } = await app.open('desktop', 'demoenterprises/1');
  await page.locator('app-main-layout').waitFor();
  await page.goto(address(''));
  await page.getByRole('link', { name: 'Log in' }).click();
  await signIn(page, 'harbour.employee');
  await page.goto(address('login'));
  await page.getByRole('button', { name: 'Back to demo enterprises' }).click();
  await page.locator('app-landing-page').waitFor();
});

test('a member who asks to be an athlete pastes the code and gives height and weight', async () => {
  const { page } = await app.openAs('ridge.coach', 'desktop');
  await page.getByRole('button', { name: /^Account of/ }).click();
  await page.getByRole('button', { name: 'Register as Athletes' }).click();
  await page.getByLabel('Referral code').focus();
  await page.keyboard.insertText(' RIDGE-ATH ');
  await page.getByRole('button', { name: 'Validate' }).click();
  await page.getByLabel('Height').fill('181');
  await page.getByLabel('Weight').fill('77.5');
  await page.getByRole('button', { name: 'Submit' }).click();
  await page.getByText('Your request is on its way').waitFor();
  const { rows } = await (await app.server.signIn('ridge.admin')).list('userrolesandtypeshistory?type=list');
  expect(rows).toContainEqual(expect.objectContaining({ referral_code: 'RIDGE-ATH', height: 181, weight: 77.5 }));
});

test('the top menu opens pages, and leads back to the demo enterprises at any width', async () => {
  const { page } = await app.open('desktop', 'demoenterprises/4');
  const bar = page.locator('app-top-menu-web');
  await bar.getByRole('button', { name: 'Home' }).click();
  await page.getByRole('dialog').getByRole('link', { name: 'Search' }).click();
  await page.waitForURL('**/globalsearch?*');
  await page.getByRole('searchbox').and(page.locator(':focus')).waitFor();
  await page.keyboard.type('a');
  await page.keyboard.press('Enter');
  await page.locator('app-global-search li').getByText('Events', { exact: true }).first().waitFor();
  const back = page.getByRole('button', { name: 'Back to demo enterprises' });
  await back.or(bar.getByRole('button', { name: 'More' })).waitFor();
  if (!(await back.isVisible())) await bar.getByRole('button', { name: 'More' }).click();
  await back.click();
  await page.locator('app-landing-page').waitFor();
});

test('configured entries: the heart-rate tab opens its list, and a menu counts what is unread', async () => {
  const { page } = await app.openAs('ridge.member', 'phone');
  const menus = await app.server.visitor.get<MenuItem[]>('/assets/enterprises/1/menu_manager/en.json');
  const lastOf = (name: string) => menus.find((menu) => menu.menu_name === name)!.submenu.at(-1)!;
  Object.assign(lastOf('FOOTER'), { submenu_display_name: 'Pulse', navigation_path: '/iot/publish' });
  lastOf('HOME').submenu_page.page_name = 'NOTIFICATIONS';
  const me = await page.evaluate(() => JSON.parse(localStorage.getItem('user')!).user_profile_id);
  await page.route(/menu_manager/, (route) => route.fulfill({ json: menus }));
  await page.route(/UnreadCounts/, (route) => route.fulfill({ json: { [me]: 3 } }));
  await page.reload();

  await page.getByRole('button', { name: 'Pulse' }).click();
  await page.locator('app-heart-rate-list').waitFor();
  await page.getByRole('button', { name: 'Menu', exact: true }).click();
  await page.getByRole('img', { name: '3 unread' }).waitFor();
});

test('an entry that leads out of the app opens a window of its own, whichever menu has it', async () => {
  const menus = await app.server.visitor.get<MenuItem[]>('/assets/enterprises/1/menu_manager/en.json');
  for (const name of ['FOOTER', 'PROFILE_MENU', 'COMMUNITY']) {
    const { submenu } = menus.find(({ menu_name }) => menu_name === name)!;
    const outside = submenu.find(({ submenu_page }) => ['EVENTS', 'MY_PROFILE'].includes(submenu_page.page_name))!;
    Object.assign(outside, { submenu_display_name: `Out of ${name}`, navigation_path: 'www.example.org/news' });
  }
  for (const size of ['phone', 'desktop'] as const) {
    const { page } = await app.openAs('ridge.member', size, 'groups/groups/list');
    const context = page.context();
    await context.route('https://www.example.org/**', (route) => route.fulfill({ body: 'News' }));
    await page.route(/menu_manager/, (route) => route.fulfill({ json: menus }));
    await page.reload();
    const leavesFrom = async (name: string) => {
      const [opened] = await Promise.all([
        context.waitForEvent('page'),
        page.getByText(`Out of ${name}`).locator('visible=true').last().click(),
      ]);
      await opened.waitForURL('https://www.example.org/news');
      expect(new URL(page.url()).pathname).toBe('/groups/groups/list');
    };
    if (size === 'phone') {
      await leavesFrom('FOOTER');
      await page.getByRole('button', { name: 'Community', exact: true }).click();
    }
    await leavesFrom('COMMUNITY');
    await page.getByRole('button', { name: /^Account of/ }).click();
    await leavesFrom('PROFILE_MENU');
  }
});
