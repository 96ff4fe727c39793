import { afterAll, expect, test } from 'vitest';
import { attempt } from './attempt.ts';
import { startServer } from './start-server.ts';
import { boat } from './testing/boat.ts';
import { newSettings } from './testing/first-data.ts';
import type { Work } from './work.ts';

const running = await startServer(await newSettings());
afterAll(() => running.close());

test.each([
  ['changes', (work: Work, part: (work: Work) => Promise<unknown>) => part(work)],
  ['parts of changes', attempt],
])('two %s that wait for the record that the other has locked are both stored', async (_name, within) => {
  const { server } = running;
  const [first, second] = await server.write(server.itself, async ({ records }) => [
    (await records.insert(boat, { name: 'Castor', tags: [] }))._id,
    (await records.insert(boat, { name: 'Pollux', tags: [] }))._id,
  ]);
  // On the embedded database the second one begins when the first has ended.
  let begun = 0;
  const both = Promise.withResolvers<void>();
  const change = (name: string, ids: readonly number[]) =>
    server.write(server.itself, (work) =>
      within(work, async ({ records }) => {
        for (const id of ids) {
          const { tags = [] } = (await records.hold(boat, id))!;
          await records.update(boat, id, { tags: [...tags, name] });
          if (++begun === 2) both.resolve();
          if (server.database.mostTransactions > 1) await both.promise;
        }
      }),
    );
  await Promise.all([change('a', [first!, second!]), change('b', [second!, first!])]);
  const stored = await server.read(server.itself, ({ records }) =>
    records.find(boat, { path: '_id', is: [first!, second!] }),
  );
  expect(stored.map(({ tags }) => tags!.toSorted())).toEqual([
    ['a', 'b'],
    ['a', 'b'],
  ]);
});
