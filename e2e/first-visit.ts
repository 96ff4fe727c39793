import { chromium } from 'playwright-core';
import { CHROMIUM_ARGS, findChromium } from '../scripts/find-chromium.ts';
import { signIn } from './sign-in.ts';

// Signs in to a running app and looks at its first page: node e2e/first-visit.ts <address> <password>
const [address, password] = process.argv.slice(2);
const browser = await chromium.launch({ executablePath: findChromium(), args: CHROMIUM_ARGS });
try {
  const page = await browser.newPage();
  page.setDefaultTimeout(120_000);
  const errors: string[] = [];
  page.on('pageerror', ({ message }) => errors.push(message));
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()));
  await page.goto(new URL('login', address).href);
  await signIn(page, 'ridge.member', password);
  await page.getByRole('heading', { level: 1 }).waitFor();
  if (errors.length) throw new Error(errors.join('\n'));
  console.log(`Signed in, and saw "${await page.title()}".`);
} finally {
  await browser.close();
}
