import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Enterprise } from '../domain/admin/tenants/enterprise.ts';
import { storageKeysEnum } from '../domain/constants/storage-keys.ts';
import type { LookupRef } from '../domain/records/references.ts';
import { eventually } from '../server/engine/testing/eventually.ts';
import { startApp } from './app.ts';
import { signIn } from './sign-in.ts';

const app = await startApp();
const LIST = '/configoptions/financesettings/fiscalyearsettings';

/** As when it has expired, or was ended elsewhere: the browser doesn't know. */
const endSession = (page: Page) =>
  page.evaluate(async () => {
    const headers = { token: localStorage.getItem('token')!, 'content-type': 'application/json' };
    await fetch('/api/v1/users/0?action=Logout', { method: 'PATCH', headers, body: '{}' });
  });

test('a session: it brings its rights and settings, remembers what was read, outlasts a reload and leaves nothing behind', async () => {
  const { page, errors } = await app.open('desktop', 'login');
  await signIn(page, 'ridge.admin');
  const stored = () => page.evaluate(() => ({ ...localStorage }) as Record<string, string>);
  const session = await stored();
  expect(JSON.parse(session[storageKeysEnum.ROLE_BY_PAGE_JSON]!)).toHaveProperty(
    'FINANCE_FISCAL_YEAR_SETTINGS.enabled',
    true,
  );
  expect(JSON.parse(session[storageKeysEnum.MENU_DATA]!).length).toBeGreaterThan(0);
  expect(session[storageKeysEnum.SELECTED_ENTERPRISE]).toBe('1');

  const reads: string[] = [];
  page.on('request', (request) => /financefiscalyears\?type=list/.test(request.url()) && reads.push(request.url()));
  await page.goto(new URL(LIST, app.server.address).href);
  for (let visit = 0; visit < 2; visit++) {
    await page.getByRole('row').nth(1).getByRole('button', { name: /view/i }).click();
    await page.locator('article dl').first().waitFor();
    await page.goBack();
    await page.getByRole('row').nth(1).waitFor();
  }
  expect(reads).toHaveLength(1);

  await page.reload();
  await page.getByRole('row').nth(1).waitFor();
  expect((await stored())[storageKeysEnum.TOKEN]).toBe(session[storageKeysEnum.TOKEN]);

  await page.getByRole('button', { name: /^Account of/ }).click();
  await page.getByRole('button', { name: 'Log out' }).click();
  await page.waitForURL('**/login');
  const left = await stored();
  expect([left[storageKeysEnum.TOKEN], left[storageKeysEnum.USER], left[storageKeysEnum.ROLE_BY_PAGE_JSON]]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
  await page.goto(new URL(LIST, app.server.address).href);
  await page.waitForURL('**/login');
  expect(errors).toEqual([]);

  const other = await page.context().newPage();
  await other.goto(new URL('/login', app.server.address).href);
  await signIn(other, 'ridge.admin');
  await page.waitForURL(`**${LIST}`);
});

test('the tabs of a slow device stay together when the enterprise changes, the session ends or a tab was cut off', async () => {
  const { page } = await app.open('desktop', 'login');
  await signIn(page, 'ridge.member');
  page.setDefaultTimeout(0);
  const context = page.context();
  const refused: string[] = [];
  context.on('response', (reply) => [401, 403].includes(reply.status()) && refused.push(reply.url()));
  await context.route('**/{menu_manager,role_rights_by_page}/**', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 1000));
    await route.continue();
  });
  const open = async (path: string) => {
    const tab = await context.newPage();
    tab.setDefaultTimeout(0);
    await tab.goto(new URL(path, app.server.address).href);
    return tab;
  };
  const paths = ['/posts/posts/list', '/events/events/list'];
  const tabs = await Promise.all(paths.map(open));
  const inEnterprise = (name: string, all = [page, ...tabs]) =>
    Promise.all(all.map((tab) => tab.getByRole('button', { name: `Enterprise: ${name}` }).waitFor()));
  await inEnterprise('Ridge');

  const replied = page.waitForResponse(/SwitchEnterprise/);
  await page.getByRole('button', { name: 'Enterprise: Ridge' }).click();
  await page.getByRole('button', { name: 'Harbour' }).click();
  await replied;
  // What another tab asks for meanwhile is refused, but sends nobody to the sign-in.
  await tabs[1]!.getByRole('tab').nth(1).click();
  await inEnterprise('Harbour');
  expect(refused.filter((url) => !/\/files\/|(events|sponsorcampaigns)\?type=list/.test(url))).toEqual([]);

  // As a tab leaves it that was closed while it stored the session.
  await page.evaluate((key) => localStorage.removeItem(key), storageKeysEnum.SELECTED_ENTERPRISE);
  const late = await open(paths[0]!);
  await inEnterprise('Harbour', [late]);
  expect(await late.evaluate((key) => localStorage.getItem(key), storageKeysEnum.SELECTED_ENTERPRISE)).toBe('3');

  await endSession(page);
  await page.reload();
  await Promise.all([page, ...tabs].map((tab) => tab.waitForURL('**/login')));
  await signIn(page, 'ridge.member');
  await eventually(async () => expect(tabs.map((tab) => new URL(tab.url()).pathname)).toEqual(paths));
  await inEnterprise('Harbour');
});

test('what was typed when a session ends is there again for the same person, and for nobody else', async () => {
  const { page } = await app.openAs('ridge.admin', 'desktop', `${LIST.slice(1)}/create`);
  const year = page.getByRole('textbox', { name: 'Fiscal year' });
  await year.fill('2031, typed in part');
  await endSession(page);
  await page.getByRole('button', { name: 'Submit' }).click();
  await page.waitForURL('**/login');
  await signIn(page, 'ridge.admin');
  await expect.poll(() => year.inputValue()).toBe('2031, typed in part');

  page.on('dialog', (dialog) => void dialog.accept());
  await page.goto(new URL('/configoptions/dashboardsettings', app.server.address).href);
  await page.getByRole('button', { name: 'Edit' }).click();
  await page.locator('app-form input').first().fill('7531');
  const isKept = () => page.evaluate(() => JSON.stringify(sessionStorage).includes('7531'));
  const other = await page.context().newPage();
  await other.goto(new URL('/posts/posts/list', app.server.address).href);
  await other.getByRole('button', { name: /^Account of/ }).click();
  await other.getByRole('button', { name: 'Log out' }).click();
  await page.waitForURL('**/login');
  await other.close();
  await expect.poll(isKept).toBe(true);
  await signIn(page, 'ridge.coach');
  await page.waitForURL('**/posts/posts/list');
  await expect.poll(isKept).toBe(false);
});

test('a half-written reply is found again below its comment', async () => {
  const member = await app.server.signIn('ridge.member');
  const [post] = (await member.list('posts?type=list&search=telescope')).rows;
  const { page } = await app.openAs('ridge.member', 'phone', `posts/${post!._id}/view`);
  await page.getByRole('button', { name: 'Reply' }).first().click();
  const reply = page.getByRole('textbox', { name: /^Reply to/ });
  await reply.fill('He can have my');
  await endSession(page);
  await page.getByRole('button', { name: 'Like' }).first().click();
  await page.waitForURL('**/login');
  await signIn(page, 'ridge.member');
  await expect.poll(() => reply.inputValue()).toBe('He can have my');
});

test('whoever stays signed in sees the new times after their enterprise has gone to summer time', async () => {
  const { address, visitor } = app.server;
  const platform = await app.server.signIn('super.admin');
  const codes = await visitor.get<Record<string, LookupRef[]>>('/assets/enterprises/3/lookup_codes/list/en.json');
  const default_timezone = codes['TIME_ZONES']!.find(({ lookup_name }) => lookup_name === 'CEST')!;
  const { page } = await app.openAs('harbour.employee', 'phone', 'events/events/list');
  const time = (zone: string) => page.getByText(new RegExp(`\\d\\d:\\d\\d ${zone}`)).first();
  await time('CET').waitFor();
  const { preferences } = await platform.get<Enterprise>('enterprises/3');
  await platform.put('enterprises/3', { preferences: { ...preferences, default_timezone } });
  await page.goto(new URL('events/events/list', address).href);
  await time('CEST').waitFor();
});

test('a start goes on by itself after a break of the connection, and a sign-out without one leaves nothing in sight', async () => {
  const { page } = await app.openAs('ridge.member', 'phone', 'aboutus');
  const lost: string[] = [];
  await page.context().route(/\/(main-[^/]*\.js|i18n\/en\.json)$/, async (route) => {
    const { pathname } = new URL(route.request().url());
    if (lost.includes(pathname)) return route.continue();
    lost.push(pathname);
    return route.abort('internetdisconnected');
  });
  await page.goto(new URL('groups/groups/list', app.server.address).href);
  await page.getByRole('heading', { name: 'Groups' }).first().waitFor();
  expect(lost).toHaveLength(2);

  await page.getByRole('button', { name: /^Account of/ }).click();
  const out = page.getByRole('button', { name: 'Log out' });
  await out.waitFor();
  await page.context().setOffline(true);
  await out.click();
  await expect.poll(() => page.url()).toContain('chrome-error');
});
