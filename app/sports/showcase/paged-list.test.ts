/*
 * Checks `PagedList` against replies that the test settles by hand, which lets them arrive late,
 * out of order or not at all.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { LoggerService } from '../../core/logger.ts';
import { PagedList } from './paged-list.ts';

test('a paged list skips no page, repeats a failed one and drops outdated replies', async () => {
  TestBed.configureTestingModule({ providers: [{ provide: LoggerService, useValue: { setLoggerError: vi.fn() } }] });
  const sport = signal('soccer');
  // Requests are kept in the order they were made: 0 is "soccer 1", 1 is "cricket 1", and 2 and 3
  // are both "cricket 2".
  const asked: (PromiseWithResolvers<ListReply<string>> & { name: string })[] = [];
  const read = (key: string, page: number) => {
    asked.push({ ...Promise.withResolvers<ListReply<string>>(), name: `${key} ${page}` });
    return asked.at(-1)!.promise;
  };
  const answer = async (index: number) => {
    asked[index]!.resolve({ rows: [asked[index]!.name], totalCount: 2, pages: 2 });
    await asked[index]!.promise;
  };
  const list = TestBed.runInInjectionContext(() => new PagedList({ params: sport, read, log: ['test', 'read'] }));
  TestBed.tick();
  sport.set('cricket');
  TestBed.tick();
  // The newer request is answered first. The late soccer reply must then leave the rows alone.
  await answer(1);
  await answer(0);
  expect([list.rows(), list.hasMore()]).toEqual([['cricket 1'], true]);

  // Two calls at once must share one request; the total of four at the end confirms it.
  const failing = Promise.all([list.loadMore(), list.loadMore()]);
  asked[2]!.reject(new Error('offline'));
  await failing;
  expect(list.state()).toBe('failed');
  // Not awaited, because its reply is given on the next line and waiting here would never end.
  void list.loadMore();
  await answer(3);
  expect([list.rows(), list.hasMore(), asked.length]).toEqual([['cricket 1', 'cricket 2'], false, 4]);
});
