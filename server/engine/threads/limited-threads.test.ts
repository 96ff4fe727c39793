import { expect, test } from 'vitest';
import { workFor } from '../current-sender.ts';
import { LimitedThreads } from './limited-threads.ts';

const script = `import { parentPort } from 'node:worker_threads';
parentPort.on('message', () => setTimeout(() => parentPort.postMessage({ result: 1 }), 5));
parentPort.postMessage('ready');`;
const threads = new LimitedThreads<number, number>(new URL(`data:text/javascript,${encodeURIComponent(script)}`), {
  threads: 2,
  longestMs: 5000,
  memoryMb: 50,
});

test('whoever has fifty tasks for threads keeps nobody else waiting for them', async () => {
  // Threads take long to start.
  await Promise.all([threads.run(1), threads.run(1)]);
  let done = 0;
  const all = workFor('greedy', () => Array.from({ length: 50 }, () => threads.run(1).then(() => done++)));
  await workFor('modest', () => threads.run(1));
  expect(done).toBeLessThan(10);
  await Promise.all(all);
  expect(done).toBe(50);
});
