import { TestBed } from '@angular/core/testing';
import { interval } from 'rxjs';
import { expect, test, vi } from 'vitest';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { LoggerService } from '../../core/logger.ts';
import { Screen } from '../../core/screen.ts';
import type { ListRow } from '../table/list-row.ts';
import { ListState } from './list-state.ts';

const replyOf = (ids: number[], totalCount = ids.length) => ({
  rows: ids.map((_id) => ({ _id })),
  totalCount,
  pages: 1,
});

/** A list of two rows a page over ids that the test can change. */
function listOf(ids: number[]) {
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      ListState,
      { provide: Screen, useValue: { isMobileWindow: () => false } },
      { provide: LoggerService, useValue: { setLoggerError: vi.fn() } },
    ],
  });
  const state = TestBed.inject(ListState);
  const read = vi.fn(async (): Promise<ListReply<ListRow>> => {
    const page = state.listing.pageNumbers ?? 1;
    return replyOf(ids.slice(page * 2 - 2, page * 2), ids.length);
  });
  state.source = { logAs: 'test', read, restarted: vi.fn() };
  const turnTo = async (page: number, isLoadMoreClicked = false) => {
    state.listing.pageNumbers = page;
    const event = { forceRefresh: false, clearMobileData: false, isPaginationChange: true, isLoadMoreClicked };
    state.loadPageData({ ...event, listingVariables: state.listing });
    await vi.waitFor(() => expect(state.isLoading()).toBe(false));
  };
  return { state, read, turnTo, shown: () => state.rows().map(({ _id }) => _id) };
}

test('a reply that comes after a later one is dropped', async () => {
  const { state, read, shown } = listOf([1, 2]);
  let answer!: (reply: ListReply<ListRow>) => void;
  read.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const slow = state.ask({ search: 'a' });
  await state.ask({ search: 'ab' });
  answer(replyOf([9]));
  await slow;
  expect(shown()).toEqual([1, 2]);
});

test('replies that are slower than the live changes are shown all the same', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'setTimeout', 'clearTimeout', 'Date'] });
  const { state, read, shown } = listOf([]);
  read.mockImplementation(() => new Promise((resolve) => setTimeout(() => resolve(replyOf([1])), 5000)));
  const following = state.follow(interval(3000)).subscribe();
  await vi.advanceTimersByTimeAsync(9000);
  following.unsubscribe();
  vi.useRealTimers();
  expect(shown()).toEqual([1]);
});

test('a table stays on its page after a change, unless that page is gone', async () => {
  const ids = [1, 2, 3, 4];
  const { state, turnTo, shown } = listOf(ids);
  await turnTo(2);
  ids.pop();
  await state.reload();
  expect(shown()).toEqual([3]);
  ids.pop();
  await state.reload();
  expect(shown()).toEqual([1, 2]);
  expect(state.source.restarted).toHaveBeenCalledOnce();
});

test('cards that have grown by a page start over after a change', async () => {
  const { state, turnTo, shown } = listOf([1, 2, 3]);
  await turnTo(1);
  await turnTo(2, true);
  expect(shown()).toEqual([1, 2, 3]);
  await state.reload();
  expect(shown()).toEqual([1, 2]);
});

test('cards keep their rows when the next page has gone meanwhile', async () => {
  const ids = [1, 2, 3];
  const { turnTo, shown } = listOf(ids);
  await turnTo(1);
  ids.pop();
  await turnTo(2, true);
  expect(shown()).toEqual([1, 2]);
});

test('a list grows old, unless its reader has come further than the first page', async () => {
  const { state, turnTo } = listOf([1, 2, 3]);
  expect(state.isOlderThan(100)).toBe(false);
  await turnTo(1);
  expect(state.isOlderThan(100)).toBe(false);
  state.lastRead -= 101_000;
  expect(state.isOlderThan(100)).toBe(true);
  await turnTo(2, true);
  state.lastRead -= 101_000;
  expect(state.isOlderThan(100)).toBe(false);
});
