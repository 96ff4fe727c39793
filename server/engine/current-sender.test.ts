import { setTimeout as pause } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { currentSender, workFor } from './current-sender.ts';
import { joinTransactions } from './database/current-transaction.ts';
import type { Database } from './database/database.ts';
import { LimitedThreads } from './threads/limited-threads.ts';
import { inTurn } from './threads/portions.ts';

/** Answers one after the other, as the embedded database does. */
let last: Promise<unknown> = Promise.resolve();
const database = joinTransactions({
  mostReads: 2,
  query: () => (last = last.then(() => pause(2, []))) as Promise<never[]>,
} as Partial<Database> as Database);

const script = `import { parentPort } from 'node:worker_threads';
parentPort.on('message', () => setTimeout(() => parentPort.postMessage({ result: 1 }), 5));
parentPort.postMessage('ready');`;
const threads = new LimitedThreads<number, number>(new URL(`data:text/javascript,${encodeURIComponent(script)}`), {
  threads: 2,
  longestMs: 5000,
  memoryMb: 50,
});

test.for<[name: string, run: () => Promise<unknown>]>([
  ['statements', () => database.query('select')],
  ['portions of long work', () => inTurn(() => pause(2))],
  ['tasks in threads', () => threads.run(1)],
])('whoever asks for fifty %s keeps nobody else waiting for them', async ([, run]) => {
  // Threads take long to start.
  await Promise.all([run(), run()]);
  let done = 0;
  const all = workFor('greedy', () => Array.from({ length: 50 }, () => run().then(() => done++)));
  await workFor('modest', run);
  expect(done).toBeLessThan(10);
  await Promise.all(all);
  expect(done).toBe(50);
  expect(currentSender()).toBe('');
});
