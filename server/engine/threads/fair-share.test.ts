import { setTimeout as pause } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { workFor } from '../current-sender.ts';
import { beginAnswer, endAnswer } from '../under-way.ts';
import { fairShare, take } from './fair-share.ts';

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

test('who has taken much lets others have their answers first, but not for ever', async () => {
  const goOn = (sender: string) => workFor(sender, fairShare).then(() => performance.now());
  const asked = {};
  for (const isAnswered of [true, false]) {
    take('eager', 250);
    beginAnswer(asked, 'calm');
    const start = performance.now();
    const eager = goOn('eager');
    expect((await goOn('calm')) - start).toBeLessThan(50);
    await pause(60);
    const answered = performance.now();
    if (isAnswered) endAnswer(asked);
    const waited = (await eager) - answered;
    if (isAnswered) expect(waited).toBeLessThan(60);
    else expect(waited).toBeGreaterThan(100);
    endAnswer(asked);
    await pause(400);
  }
});
