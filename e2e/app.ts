import { chromium, type BrowserContextOptions, type Page } from 'playwright-core';
import { afterAll } from 'vitest';
import { findChromium } from '../scripts/find-chromium.ts';
import { startTestServer, type TestServer } from '../server/engine/testing/test-server.ts';
import { signIn } from './sign-in.ts';

const WINDOWS = {
  phone: { viewport: { width: 390, height: 844 }, isMobile: true, hasTouch: true, deviceScaleFactor: 2 },
  desktop: { viewport: { width: 1440, height: 900 } },
} satisfies Record<string, BrowserContextOptions>;

/** Generous, so that only hangs fail on a busy machine. */
const PATIENCE = 120_000;

/** A flow that passes the map asks no outside service, unless it has set this key and answers for them itself. */
export const MAP_SERVICES = 'withMapServices';
const WITHOUT_MAP_SERVICES = `if (location.pathname.includes('/assets/map/') && !localStorage.${MAP_SERVICES})
  window.__env = { set map(_) {} };`;

export type WindowKind = keyof typeof WINDOWS;

export interface AppWindow {
  readonly page: Page;
  /** Errors that the page logged or threw since it was opened. */
  readonly errors: readonly string[];
}

export interface App {
  readonly server: TestServer;
  /** Opens the app for a new visitor: nothing is remembered from other windows. */
  open(kind: WindowKind, path?: string): Promise<AppWindow>;
  /** Opens the app for someone who signs in first. */
  openAs(account: string, kind: WindowKind, path?: string): Promise<AppWindow>;
}

/** Starts a server and a browser for a test file: `const app = await startApp()` at its top. */
export async function startApp(
  env: Readonly<Record<string, string>> = {},
  browserArgs: readonly string[] = [],
): Promise<App> {
  const executablePath = findChromium();
  if (!executablePath) throw new Error('The browser flows need Chromium: install it, or name it in CHROMIUM_PATH');
  const args = ['--disable-background-networking', ...browserArgs];
  const launch = chromium.launch({ executablePath, args, timeout: PATIENCE });
  afterAll(async () => (await launch).close());
  const [running, server] = await Promise.all([launch, startTestServer(env)]);
  const app: App = {
    server,
    async open(kind, path = '') {
      const context = await running.newContext({
        ...WINDOWS[kind],
        locale: 'en-US',
        timezoneId: 'UTC',
        reducedMotion: 'reduce',
      });
      await context.addInitScript(WITHOUT_MAP_SERVICES);
      const page = await context.newPage();
      page.setDefaultTimeout(PATIENCE);
      const errors: string[] = [];
      page.on(
        'console',
        (message) => message.type() === 'error' && errors.push(`${message.text()} ${message.location().url}`),
      );
      page.on('pageerror', (error) => errors.push(error.message));
      await page.goto(new URL(path, server.address).href);
      return { page, errors };
    },
    async openAs(account, kind, path) {
      const opened = await app.open(kind, 'login');
      await signIn(opened.page, account);
      if (path) await opened.page.goto(new URL(path, server.address).href);
      return opened;
    },
  };
  return app;
}
