import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { expect, test, vi } from 'vitest';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { LoggerService } from '../../core/logger.ts';
import { Screen } from '../../core/screen.ts';
import { GrowingList } from './growing-list.ts';

test('a growing list skips no page, repeats a failed one, drops outdated replies and has each row once', async () => {
  const turnedTo = new Subject<void>();
  TestBed.configureTestingModule({
    providers: [
      { provide: LoggerService, useValue: { setLoggerError: vi.fn() } },
      { provide: Screen, useValue: { turnedTo } },
    ],
  });
  const sport = signal('soccer');
  const asked: (PromiseWithResolvers<ListReply<string>> & { name: string })[] = [];
  const read = (key: string, page: number) => {
    asked.push({ ...Promise.withResolvers<ListReply<string>>(), name: `${key} ${page}` });
    return asked.at(-1)!.promise;
  };
  const answer = async (index: number, ...rows: string[]) => {
    asked[index]!.resolve({ rows: [asked[index]!.name, ...rows], totalCount: 2, pages: 2 });
    await asked[index]!.promise;
  };
  const list = TestBed.runInInjectionContext(
    () => new GrowingList({ params: sport, read, key: (row) => row, log: ['test', 'read'] }),
  );
  TestBed.tick();
  sport.set('cricket');
  TestBed.tick();
  await answer(1);
  await answer(0);
  expect([list.rows(), list.hasMore()]).toEqual([['cricket 1'], true]);

  const failing = Promise.all([list.loadMore(), list.loadMore()]);
  asked[2]!.reject(new Error('offline'));
  await failing;
  expect(list.state()).toBe('failed');
  void list.loadMore();
  // A new row has moved the first page's last one on.
  await answer(3, 'cricket 1');
  expect([list.rows(), list.hasMore(), asked.length]).toEqual([['cricket 1', 'cricket 2'], false, 4]);

  // Others may have changed it while the person was in another window.
  await expect.poll(() => list.state()).toBe('ready');
  turnedTo.next();
  expect(asked.slice(4).map(({ name }) => name)).toEqual(['cricket 1', 'cricket 2']);
});
