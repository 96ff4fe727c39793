import { setTimeout } from 'node:timers/promises';
import { chromium, type BrowserContextOptions, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeEach, expect } from 'vitest';
import { storageKeysEnum } from '../domain/constants/storage-keys.ts';
import type { DefaultUiSettings } from '../domain/admin/tenants/default-ui-settings.ts';
import type { LoginReplyBody } from '../domain/admin/users/login.ts';
import { CHROMIUM_ARGS, findChromium } from '../scripts/find-chromium.ts';
import { eventually } from '../server/engine/testing/eventually.ts';
import { startTestServer, type TestServer } from '../server/engine/testing/test-server.ts';

const WINDOWS = {
  phone: { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true, deviceScaleFactor: 2 },
  desktop: { viewport: { width: 1440, height: 900 } },
} satisfies Record<string, BrowserContextOptions>;

/** Generous, so that only hangs fail on a busy machine. */
const PATIENCE = 120_000;

/** In milliseconds: replies come late and out of order, so that a flow which depends on their speed fails. */
const SLOWEST_REPLY = Number(process.env['SLOWEST_REPLY'] ?? 0);
/** In milliseconds: each step comes late, so that a flow fails which depends on the page having less than it will. */
const SLOW_STEPS = Number(process.env['SLOW_STEPS'] ?? 0);

/** A flow that passes the map asks no outside service, unless it has set this key and answers for them itself. */
export const MAP_SERVICES = 'withMapServices';
const WITHOUT_MAP_SERVICES = `if (location.pathname.includes('/assets/map/') && !localStorage.${MAP_SERVICES})
  window.__env = { set map(_) {} };`;

export type WindowKind = keyof typeof WINDOWS;
type Stored = BrowserContextOptions['storageState'];

export interface AppWindow {
  readonly page: Page;
  /** Resolves once the page's socket is open. Rings and toasts that are sent before that don't reach it. */
  isReachable(): Promise<void>;
  /** Errors that the page logged or threw since it was opened. */
  readonly errors: readonly string[];
}

export interface App {
  readonly server: TestServer;
  /** Opens the app for a new visitor: nothing is remembered from other windows. */
  open(kind: WindowKind, path?: string): Promise<AppWindow>;
  /** Opens a page for someone who has signed in on this device; without a path, their first one. */
  openAs(account: string, kind: WindowKind, path?: string): Promise<AppWindow>;
}

/**
 * What a device holds whose window was closed in the middle of a sign-in: the app completes it with the next page. By the
 * form, a flow would load the app twice more, which takes longer than most of what it tries.
 */
async function storedSignIn({ address, visitor }: TestServer, account: string): Promise<Stored> {
  const request = { user_account: account, password: 'secret' };
  const { headers, body } = await visitor.ask('POST', 'users?action=Login', request);
  const token = headers.get('token')!;
  const { user, s3Url, s3BucketUrl } = body as LoginReplyBody;
  const look = `/assets/enterprises/${user.enterprise.enterprise_id}/default_ui_settings/defaultUI.json`;
  const { homeScreen } = await visitor.get<DefaultUiSettings>(look);
  const values = {
    TOKEN: token,
    USER: JSON.stringify({ ...user, token }),
    S3_URL: s3Url,
    S3BUCKETURL: s3BucketUrl,
    LANDING_PAGE_URL: homeScreen?.shortcutFilter?.home_screen_path ?? '',
    ONBOARDING_STATUS: 'onboarding',
  } satisfies Partial<Record<keyof typeof storageKeysEnum, string>>;
  const localStorage = Object.entries(values).map(([key, value]) => ({
    name: storageKeysEnum[key as keyof typeof values],
    value,
  }));
  return { cookies: [], origins: [{ origin: new URL(address).origin, localStorage }] };
}

/** What a window shows, for the report of a failed flow. */
async function describe({ page, errors }: AppWindow): Promise<string> {
  if (page.isClosed()) return 'A closed window';
  const shown = await page
    .locator('body')
    .ariaSnapshot({ timeout: 10_000 })
    .catch((error: unknown) => `nothing that can be read: ${error}`);
  return [page.url(), ...errors, shown].join('\n');
}

/** Starts a server and a browser for a test file: `const app = await startApp()` at its top. */
export async function startApp(
  env: Readonly<Record<string, string>> = {},
  browserArgs: readonly string[] = [],
): Promise<App> {
  const executablePath = findChromium();
  if (!executablePath) throw new Error('The browser flows need Chromium: install it, or name it in CHROMIUM_PATH');
  const args = [...CHROMIUM_ARGS, ...browserArgs];
  const launch = chromium.launch({ executablePath, args, timeout: PATIENCE, slowMo: SLOW_STEPS });
  afterAll(async () => (await launch).close());
  const [running, server] = await Promise.all([
    launch,
    startTestServer({ CLIENT_DIR: process.env['CLIENT_DIR']!, ...env }),
  ]);
  const windows: AppWindow[] = [];
  /** Opened before the first flow, for all of the file. */
  const shared: AppWindow[] = [];
  beforeEach(() => void shared.push(...windows.splice(0)));
  afterEach(async ({ task }) => {
    const opened = windows.splice(0);
    const all = [...shared, ...opened];
    const report: string[] = [];
    if (task.result?.state === 'fail') {
      for (const window of all) report.push(await describe(window));
      // Below the list of accounts, with which it starts.
      const log = server.log().split(/^ +account .*\n/m);
      report.push(`The server has logged: ${log.at(-1)}`);
    }
    // An open page goes on working and asking the server, which the next flow would have to wait for.
    for (const { page } of opened) await page.context().close();
    // What the pages' own policy refuses often shows only as a missing piece.
    const refused = all.flatMap(({ errors }) => errors).filter((error) => error.includes('Content Security Policy'));
    if (refused.length) throw new Error(refused.join('\n'));
    // What is only printed gets lost where the failures alone are read.
    if (report.length) throw new Error(report.join('\n\n'));
  });
  const open = async (kind: WindowKind, path: string, storageState?: Stored) => {
    const context = await running.newContext({
      ...WINDOWS[kind],
      storageState,
      locale: 'en-US',
      timezoneId: 'UTC',
      reducedMotion: 'reduce',
    });
    await context.addInitScript(WITHOUT_MAP_SERVICES);
    if (SLOWEST_REPLY)
      await context.route('**/*', async (route) => {
        await setTimeout(Math.random() ** 2 * SLOWEST_REPLY);
        await route.continue().catch(() => {});
      });
    context.setDefaultTimeout(PATIENCE);
    const page = await context.newPage();
    const errors: string[] = [];
    page.on(
      'console',
      (message) => message.type() === 'error' && errors.push(`${message.text()} ${message.location().url}`),
    );
    page.on('pageerror', (error) => errors.push(error.message));
    let isConnected = false;
    // Most pages have something to send as soon as they can, and all answer the server's pings.
    const notePacket = (packet: unknown) => (isConnected ||= /42\[|^3$/.test(String(packet)));
    page.on('request', (request) => {
      if (request.url().includes('/socket.io/')) notePacket(request.postData());
      else if (request.isNavigationRequest() && request.frame() === page.mainFrame()) isConnected = false;
    });
    page.on('websocket', (socket) => socket.on('framesent', ({ payload }) => notePacket(payload)));
    const isReachable = () => eventually(async () => expect(isConnected, 'The page has a socket').toBe(true));
    const opened = { page, errors, isReachable };
    windows.push(opened);
    await page.goto(new URL(path, server.address).href, { waitUntil: storageState ? 'commit' : 'load' });
    return opened;
  };
  return {
    server,
    open: (kind, path = '') => open(kind, path),
    async openAs(account, kind, path = '') {
      const opened = await open(kind, path, await storedSignIn(server, account));
      // Completing the session ends with a reload; the frame shows after it.
      await opened.page.locator('app-main-layout').waitFor();
      await opened.page.waitForLoadState();
      return opened;
    },
  };
}
