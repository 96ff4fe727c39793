import { afterAll, expect, test } from 'vitest';
import { startServer } from '../start-server.ts';
import { boat } from '../testing/boat.ts';
import { newSettings } from '../testing/first-data.ts';
import type { Work } from '../work.ts';
import { CountCache } from './count-cache.ts';

test('a large count is kept until one of its records is written, also while it is counted', async () => {
  const cache = new CountCache();
  let total = 5000;
  const count = async (owners?: number[], meanwhile?: () => void) => {
    const counting = async () => {
      await Promise.resolve();
      meanwhile?.();
      return { total: total++ };
    };
    return (await cache.get('boats', owners, `of ${owners}`, counting))['total'];
  };
  const write = (owner: number) => cache.forget('boats', new Set([owner]));
  expect([await count(), await count(), await count([0, 3]), await count([4])]).toEqual([5000, 5000, 5001, 5002]);
  write(3);
  expect([await count([4]), await count([0, 3]), await count()]).toEqual([5002, 5003, 5004]);
  write(4);
  expect([await count([4], () => write(4)), await count([4]), await count([4])]).toEqual([5005, 5006, 5006]);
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
