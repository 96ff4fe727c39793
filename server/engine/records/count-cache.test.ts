import { afterAll, expect, test } from 'vitest';
import { startServer } from '../start-server.ts';
import { boat } from '../testing/boat.ts';
import { newSettings } from '../testing/first-data.ts';
import type { Work } from '../work.ts';
import { CountCache } from './count-cache.ts';

test('a large count is kept until a write, also one that comes while it is counted', async () => {
  const cache = new CountCache();
  let total = 5000;
  const count = async (meanwhile?: () => void) =>
    (await cache.get('boats', 'all', async () => (meanwhile?.(), { total: total++ })))['total'];
  expect([await count(), await count()]).toEqual([5000, 5000]);
  cache.forget('boats');
  expect([await count(() => cache.forget('boats')), await count(), await count()]).toEqual([5001, 5002, 5002]);
});

const running = await startServer(await newSettings());
afterAll(() => running.close());

test('a large count follows each write, and a transaction counts its own', async () => {
  const { server } = running;
  const total = async ({ records }: Work) => (await records.count(boat, { all: [] })).total;
  const fleet = Array.from({ length: 2000 }, (_, i) => ({ _id: i, name: 'Skiff' }));
  await server.write(server.itself, ({ records }) => records.insertAll(boat, fleet));
  expect(await server.read(server.itself, total)).toBe(2000);
  expect(await server.write(server.itself, (work) => work.records.insert(boat, {}).then(() => total(work)))).toBe(2001);
  expect(await server.read(server.itself, total)).toBe(2001);
});
