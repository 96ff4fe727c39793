import type { Page } from 'playwright-core';

/** Signs in on the login page, and agrees to the terms where the device doesn't know the person. */
export async function signIn(page: Page, account: string, password = 'secret'): Promise<void> {
  // Every sign-in ends with a reload.
  const reloaded = page.waitForEvent('load');
  await page.getByLabel('User name').fill(account);
  await page.locator('input[type=password]').fill(password);
  await page.getByRole('button', { name: 'Log in', exact: true }).click();
  // The first page may offer to accept something else.
  const terms = page.getByRole('dialog').getByRole('button', { name: 'Accept' });
  const frame = page.locator('app-main-layout');
  await terms.or(frame).first().waitFor();
  if (await terms.isVisible()) await terms.click();
  await reloaded;
  await frame.waitFor();
}
