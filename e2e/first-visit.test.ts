import { expect, test } from 'vitest';
import { startApp } from './app.ts';

const app = await startApp();

test.for(['phone', 'desktop'] as const)('a first visit on a %s leads to the login page', async (kind) => {
  const { page, errors } = await app.open(kind);
  await page.waitForURL('**/login');
  await page.getByRole('heading').first().waitFor();
  expect(errors).toEqual([]);
});
