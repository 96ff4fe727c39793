/*
 * Runs the worker's script in a separate context with a faked `self`, clicks a notification, and
 * compares the recorded steps with the expected ones.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { runInNewContext } from 'node:vm';
import { expect, test } from 'vitest';

const script = readFileSync(join(import.meta.dirname, 'push-worker.js'), 'utf8');

// The first matching window wins and its query does not matter, but a trailing slash makes a
// different path, so the call is opened instead.
test.each([
  [['/home', '/chat/chat-web?a=1', '/chat/chat-web'], 'k3Tz', 'focus /chat/chat-web?a=1'],
  [['/messages/messages/list'], 'k3Tz', 'focus /messages/messages/list'],
  [['/chat/chat-web/'], 'k3Tz', 'open /call/k3Tz'],
  [[], undefined, 'open /call/'],
])('with windows at %j, a click on the call in %s does: %s', async (paths, roomnumber, expected) => {
  const done: unknown[] = [];
  const chosen = async (step: string) => (done.push(step), { postMessage: (posted: unknown) => done.push(posted) });
  const listeners = new Map<string, (event: object) => void>();
  const self = {
    addEventListener: listeners.set.bind(listeners),
    clients: {
      matchAll: async () =>
        paths.map((path) => ({ url: `https://app.test${path}`, focus: () => chosen(`focus ${path}`) })),
      openWindow: (path: string) => chosen(`open ${path}`),
    },
  };
  runInNewContext(script, { self, URL, console: { log: () => undefined } });
  const notification = { data: { roomnumber }, close: () => done.push('close') };
  // The promise's `resolve` stands in for `waitUntil`. Resolving with the promise of `openCall`
  // makes the test wait until the message has been posted.
  await new Promise((waitUntil) => listeners.get('notificationclick')!({ notification, waitUntil }));
  expect(done).toEqual(['close', expected, { roomnumber }]);
});
