import { setTimeout as pause } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { OneChange } from './one-change.ts';

test('who reads several times waits for the running change, and not for those that wait', async () => {
  const changes = new OneChange();
  const order: string[] = [];
  const change = (name: string) =>
    changes.change(async () => {
      order.push(`${name} begins`);
      await pause(50);
      order.push(`${name} ends`);
      if (name === 'first') throw new Error(name);
    });
  const all = Promise.allSettled(['first', 'second', 'third'].map(change));
  await pause(5);
  for (const read of ['one', 'two', 'three']) await changes.read(async () => void order.push(read));
  await all;
  const rest = ['second', 'third'].flatMap((name) => [`${name} begins`, `${name} ends`]);
  expect(order).toEqual(['first begins', 'first ends', 'one', 'two', 'three', ...rest]);
});
