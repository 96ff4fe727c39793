import type { Locator, Page } from 'playwright-core';

/** Presses the button of exactly this name; of several, the last, which is the topmost dialog's. */
export const press = (within: Page | Locator, name: string) =>
  within.getByRole('button', { name, exact: true }).last().click();

export async function pick(page: Page, label: string, option: string | RegExp): Promise<void> {
  await page.getByRole('combobox', { name: label }).last().click();
  await page.getByRole('option', { name: option, exact: true }).click();
  await page.getByRole('listbox').waitFor({ state: 'hidden' });
}

/** What can be in a list only once isn't offered to it again. */
export async function lacks(page: Page, label: string, option: string | RegExp): Promise<void> {
  const control = page.getByRole('combobox', { name: label }).last();
  await control.click();
  const options = page.getByRole('listbox').getByRole('option');
  // A note stands in for them until they have been read.
  await options.and(page.locator(':not(.none, [aria-disabled=true])')).first().waitFor();
  if (await options.filter({ hasText: option }).count()) throw new Error(`${option} is offered again`);
  await control.press('Escape');
  await page.getByRole('listbox').waitFor({ state: 'hidden' });
}
