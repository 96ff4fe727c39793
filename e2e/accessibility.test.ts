import { source, type AxeResults } from 'axe-core';
import { expect, test } from 'vitest';
import { startApp, type WindowKind } from './app.ts';

const app = await startApp();
const PAGES = [
  'posts/posts/list',
  'groups/groups/list',
  'events/events/create',
  'facilities/facilities/list',
  'notifications/notifications/list',
  'messages/chatsummary',
];

test.each<WindowKind>(['phone', 'desktop'])('axe finds nothing serious on the main pages of a %s', async (kind) => {
  const { page } = await app.openAs('ridge.admin', kind);
  const found: string[] = [];
  for (const path of PAGES) {
    await page.goto(new URL(path, app.server.address).href);
    await page.getByRole('heading', { level: 1 }).waitFor();
    await page.waitForLoadState('networkidle');
    await page.evaluate(source);
    const { violations } = await page.evaluate(() =>
      (globalThis as unknown as { axe: { run(): Promise<AxeResults> } }).axe.run(),
    );
    for (const { id, impact, nodes } of violations)
      if (impact === 'serious' || impact === 'critical') found.push(`${path}: ${id} at ${nodes[0]!.target.join(' ')}`);
  }
  expect(found).toEqual([]);
});
