import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';

const BROWSERS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];
/** It needs far less processor time than a whole browser, but refuses all notifications. */
const SHELL = 'chromium-headless-shell';

/** On a busy machine without a sound card, a page with a recording sometimes stops for good when sound is on. */
export const CHROMIUM_ARGS = ['--disable-background-networking', '--disable-audio-output'];

function firstOnPath(names: readonly string[]): string | undefined {
  const folders = (process.env['PATH'] ?? '').split(delimiter).filter(Boolean);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find((file) => existsSync(file));
}

/** The browser that the flows run in: the one in `CHROMIUM_PATH`, else the lightest on the path. */
export function findChromium(): string | undefined {
  const named = process.env['CHROMIUM_PATH'];
  if (named) return existsSync(named) ? named : undefined;
  return firstOnPath([SHELL, ...BROWSERS]);
}

/** For the flows that the shell can't run. */
export function findWholeChromium(): string | undefined {
  const found = findChromium();
  return found?.includes('headless') ? firstOnPath(BROWSERS) : found;
}
