import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { LoggerService } from '../logger.ts';
import { ApiError } from '../rest/api-error.ts';
import { AuthService } from '../rest/auth-service.ts';
import { OutboxStore, type OutboxEntry } from './outbox-store.ts';
import { Outbox } from './outbox.ts';

interface Note {
  text: string;
}

let kept: Map<string, OutboxEntry>;
let storeIsFull: boolean;
/** The status with which the server fails, by the note's text. */
let failing: Record<string, number>;
let received: string[];

/** Starts the app anew, over the same store. */
async function startAs(name: string) {
  localStorage.setItem(storageKeysEnum.TOKEN, name);
  localStorage.setItem(storageKeysEnum.LOG_IN_USER_ID, name === 'ann' ? '1' : '2');
  const write = async (_method: string, _path: string, note: Note) => {
    if (note.text in failing) throw new ApiError({ status: failing[note.text]! });
    received.push(`${name}: ${note.text}`);
    return note;
  };
  const store = {
    all: async () => [...kept.values()],
    put: async (entry: OutboxEntry) => (storeIsFull ? Promise.reject('full') : kept.set(entry.id, entry)),
    remove: async (id: string) => kept.delete(id),
  };
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: AuthService, useValue: { userToken: name, write } },
      { provide: OutboxStore, useValue: store },
      { provide: LoggerService, useValue: { setLoggerError: () => undefined } },
    ],
  });
  const queue = TestBed.inject(Outbox).of<Note>({ path: 'notes', display: 'text' }, 'offline_note_id');
  await pass(0);
  return queue;
}
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

beforeEach(() => {
  [kept, storeIsFull, failing, received] = [new Map(), false, {}, []];
  vi.useFakeTimers();
  vi.stubGlobal(
    'BroadcastChannel',
    class {
      postMessage() {}
      close() {}
    },
  );
});
afterEach(() => void TestBed.resetTestingModule());

test('what is written offline outlasts a restart, and is sent once, in order and only by its author', async () => {
  const queue = await startAs('ann');
  window.dispatchEvent(new Event('offline'));
  queue.add({ text: 'one' });
  expect(await queue.submit({ text: 'two' })).toBeUndefined();
  expect(queue.waiting().map(({ state }) => state)).toEqual(['waiting', 'waiting']);

  expect((await startAs('bob')).waiting()).toEqual([]);
  await pass(10);
  expect(received).toEqual([]);

  await startAs('ann');
  await startAs('ann');
  expect(received).toEqual(['ann: one', 'ann: two']);
  expect(kept.size).toBe(0);
});

test('a failed send holds up its own lane only, and is tried again', async () => {
  const queue = await startAs('ann');
  failing = { one: 0 };
  for (const [text, lane] of Object.entries({ one: 1, two: 1, other: 2 })) queue.add({ text }, { lane });
  await pass(7);
  expect(received).toEqual(['ann: other']);
  failing = {};
  await pass(3);
  expect(received).toEqual(['ann: other', 'ann: one', 'ann: two']);
});

test.for([403, 500])('an entry answered with %i steps aside until its author sends it again', async (status) => {
  const queue = await startAs('ann');
  failing = { one: status };
  const id = queue.add({ text: 'one' });
  queue.add({ text: 'two' });
  await pass(30);
  expect(queue.waiting()).toMatchObject([{ id, state: 'refused' }]);
  queue.revise(id, { text: 'better' });
  await pass(0);
  expect(received).toEqual(['ann: two', 'ann: better']);
});

test('a form gets the stored record or the refusal, even when the device can keep nothing', async () => {
  const queue = await startAs('ann');
  [storeIsFull, failing] = [true, { bad: 400 }];
  expect(await queue.submit({ text: 'good' })).toEqual({ text: 'good', offline_note_id: expect.any(String) });
  await expect(queue.submit({ text: 'bad' })).rejects.toContain('400');
  expect(queue.waiting()).toEqual([]);
});

test('a tab stops sending when another one has changed the session', async () => {
  const queue = await startAs('ann');
  failing = { one: 0 };
  queue.add({ text: 'one' });
  await pass(0);
  localStorage.setItem(storageKeysEnum.TOKEN, 'bob');
  failing = {};
  await pass(10);
  expect(received).toEqual([]);
});
