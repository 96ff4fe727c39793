import { setTimeout as pause } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { Queues } from './queues.ts';

test('two tasks of each name run at a time, in their order, and a failed one gives its place to the next', async () => {
  const queues = new Queues();
  const begun: string[] = [];
  const ends = new Map<string, () => void>();
  const start = (name: string, task: string) =>
    queues.run(name, 2, async () => {
      begun.push(task);
      await new Promise<void>((end) => ends.set(task, end));
      if (task === 'a1') throw new Error(task);
      return task;
    });
  const results = Promise.allSettled(['a1', 'a2', 'a3', 'a4', 'b1'].map((task) => start(task[0]!, task)));
  await pause(5);
  expect(begun).toEqual(['a1', 'a2', 'b1']);
  for (const [i, task] of ['a1', 'a2', 'a3', 'a4', 'b1'].entries()) {
    ends.get(task)!();
    await pause(5);
    expect(begun).toEqual(['a1', 'a2', 'b1', 'a3', 'a4'].slice(0, 4 + i));
  }
  expect((await results).map(({ status }) => status)).toEqual(['rejected', ...Array(4).fill('fulfilled')]);
});
