import { setTimeout as pause } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { workFor } from '../current-sender.ts';
import { fairShare } from './fair-share.ts';

test('requests that have waited for the same result let others in between as they go on', async () => {
  const result = pause(5);
  let done = 0;
  const goOn = async () => {
    await result;
    await fairShare();
    const end = performance.now() + 15;
    while (performance.now() < end);
    done++;
  };
  const all = workFor('greedy', () => Array.from({ length: 20 }, goOn));
  await workFor('modest', goOn);
  expect(done).toBeLessThan(5);
  await Promise.all(all);
  expect(done).toBe(21);
});
