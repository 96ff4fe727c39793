import { afterAll, expect, test } from 'vitest';
import { startServer } from '../start-server.ts';
import { boat } from '../testing/boat.ts';
import { newSettings } from '../testing/first-data.ts';
import type { Work } from '../work.ts';
import type { Condition } from './conditions.ts';
import { ReadCache } from './read-cache.ts';

test('a result is kept until one of its records is written, also while it is read', async () => {
  const cache = new ReadCache();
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

test('reads follow each write, and a transaction sees its own', async () => {
  const { server } = running;
  const look = async ({ records }: Work) => ({
    total: (await records.count(boat, { all: [] })).total,
    names: (await records.find(boat)).map(({ name }) => name),
    first: (await records.get(boat, 1))?.name,
    trips: (await records.findValues<[number]>(boat, { path: '_id', is: 1 }, ['trips']))[0]?.[0],
  });
  const outside = () => server.read(server.itself, look);
  const write = (run: (work: Work) => Promise<unknown>) => server.write(server.itself, run);
  const reads = [{ names: [] }, { total: 2, names: ['Gig', 'Skiff'], first: 'Gig', trips: 1 }];
  expect(await outside()).toMatchObject(reads[0]!);
  const fleet = ['Gig', 'Skiff'].map((name, i) => ({ _id: i + 1, name, trips: 1 }));
  await write(async (work) => {
    await work.records.insertAll(boat, fleet);
    expect(await look(work)).toMatchObject(reads[1]!);
    // A read beside the transaction, such as that of a cache, joins it and may not be kept.
    expect(await outside()).toMatchObject(reads[1]!);
  });
  expect(await outside()).toMatchObject(reads[1]!);
  await write(({ records }) => records.updateQuietly(boat, 1, { trips: 2 }));
  expect(await outside()).toMatchObject({ trips: 2 });
  await write(({ records }) => records.update(boat, 1, { name: 'Yawl' }));
  expect(await outside()).toMatchObject({ names: ['Yawl', 'Skiff'], first: 'Yawl' });
  await write(async ({ records, tx }) => {
    await tx.query('savepoint part');
    await records.update(boat, 1, { name: 'Ketch' });
    expect((await records.get(boat, 1))?.name).toBe('Ketch');
    await tx.query('rollback to savepoint part');
    expect((await records.hold(boat, 1))?.name).toBe('Yawl');
  });
  const undone = write(async (work) => {
    await work.records.remove(boat, 1);
    await outside();
    throw new Error('Undone');
  });
  await expect(undone).rejects.toThrow('Undone');
  expect(await outside()).toMatchObject({ total: 2, first: 'Yawl' });
});

test('a list that is read in pieces has each record once, without what stops belonging to it meanwhile', async () => {
  const { server } = running;
  const fleet = Array.from({ length: 30 }, (_, i) => ({ _id: 1000 + i, name: 'Open', places: i }));
  await server.write(server.itself, ({ records }) => records.insertAll(boat, fleet));
  const open: Condition = { path: 'name', is: 'open' };
  const page = { sort: 'places$1', limit: 40 };
  const change = (run: (records: Work['records']) => Promise<unknown>) =>
    server.write(server.itself, ({ records }) => run(records));
  const shown = await server.read(server.itself, async (work) => {
    const rows = await work.records.find(boat, open, { ...page, limit: 10 });
    await change((records) => records.insert(boat, { name: 'Open', places: -1 }));
    const places: unknown[] = [];
    for await (const found of work.records.pieces(boat, open, page, { rows, isLast: false })) {
      if (found === rows) await change((records) => records.update(boat, 1020, { name: 'Private' }));
      places.push(...found.map((one) => one.places));
    }
    return places;
  });
  const all = fleet.map(({ places }) => places);
  expect(shown).toEqual([...all.slice(0, 10), -1, ...all.slice(10, 20), ...all.slice(21)]);
});
