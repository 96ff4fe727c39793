/*
 * Checks that one person's requests neither block themselves nor hold up others. Each of the
 * thirty asks for further turns while it still has one, and would never end if it had to wait for
 * itself.
 */
import { setTimeout as pause } from 'node:timers/promises';
import { expect, test } from 'vitest';
import { Gate } from './gate.ts';
import { NOBODY, type Caller } from './session/caller.ts';

const person = (userId: number): Caller => ({ ...NOBODY, sessionId: `of ${userId}`, userId });

test("one person's requests wait for each other, and for nothing that they have to wait for themselves", async () => {
  const gate = new Gate(14);
  let done = 0;
  const request = () =>
    gate.run('read', person(1), async () => {
      await gate.run('write', person(1), () => gate.run('read', person(1), () => gate.run('run', person(1), pause)));
      done++;
    });
  const all = Array.from({ length: 30 }, request);
  // Comes after thirty requests of the first person, but must get through before ten are done.
  await gate.run('read', person(2), pause);
  expect(done).toBeLessThan(10);
  await Promise.all(all);
});
