import { expect, it } from 'vitest';
import { startApp } from './app.ts';

const app = await startApp();

it('a member votes once on a phone, and finds the vote in the charts and their figures', async () => {
  const { page, errors } = await app.openAs('ridge.member', 'phone', 'polls/polls/list');
  const vote = page.getByRole('button', { name: 'Vote', exact: true });
  const figures = page.getByRole('table', { name: 'Pie chart' }).getByRole('row', { name: 'Pygmalion' });
  const votes = async () => Number(await figures.getByRole('cell').first().innerText());

  await page.getByText('Spring play').click();
  const before = await votes();
  await vote.click();
  await page.getByRole('radio', { name: 'Pygmalion' }).check();
  await vote.click();

  await expect.poll(votes).toBe(before + 1);
  await page.locator('app-chart-card svg').getByText('13%').waitFor();
  expect([await vote.count(), errors]).toEqual([0, []]);
});
