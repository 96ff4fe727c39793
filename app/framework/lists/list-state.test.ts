import { TestBed } from '@angular/core/testing';
import { interval } from 'rxjs';
import { expect, test, vi } from 'vitest';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { LoggerService } from '../../core/logger.ts';
import { Screen } from '../../core/screen.ts';
import type { ListRow } from '../table/list-row.ts';
import type { ListedPage } from './list-request.ts';
import { ListState } from './list-state.ts';
import { whileAnyRow } from './polling.ts';

const replyOf = (ids: number[], totalCount = ids.length) => ({
  rows: ids.map((_id) => ({ _id })),
  totalCount,
  pages: 1,
});

/** A list of two rows a page over ids that the test can change. */
function listOf(ids: number[], isPhone = false) {
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      ListState,
      { provide: Screen, useValue: { isMobileWindow: () => isPhone } },
      { provide: LoggerService, useValue: { setLoggerError: vi.fn() } },
    ],
  });
  const state = TestBed.inject(ListState);
  state.listing.rowsPerPage = 2;
  const read = vi.fn(async ({ pageNumbers: page, rowsPerPage: size }: ListedPage): Promise<ListReply<ListRow>> => {
    return replyOf(ids.slice(page * size - size, page * size), ids.length);
  });
  state.source = { logAs: 'test', read, restarted: vi.fn() };
  const turnTo = async (page: number, isLoadMoreClicked = false, forceRefresh = false) => {
    state.listing.pageNumbers = page;
    const event = { forceRefresh, clearMobileData: forceRefresh, isPaginationChange: true, isLoadMoreClicked };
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

test('a list that waits for its rows goes on after a failed read, until they are ready', async () => {
  vi.useFakeTimers();
  const { state, read } = listOf([1]);
  await state.ask();
  let isPending = true;
  const polls = TestBed.runInInjectionContext(whileAnyRow(() => isPending));
  const following = state.follow(polls).subscribe();
  read.mockRejectedValueOnce('{}');
  await vi.advanceTimersByTimeAsync(4000);
  expect(state.failed()).toBe('failed');
  isPending = false;
  await vi.advanceTimersByTimeAsync(10_000);
  expect(read).toHaveBeenCalledTimes(3);
  following.unsubscribe();
  vi.useRealTimers();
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

test.each([
  ['cards', false],
  ['a phone list', true],
])('%s that have grown are read again as far as they reach', async (_view, isPhone) => {
  const ids = [1, 2, 3, 4, 5, 6, 7];
  const { state, read, turnTo, shown } = listOf(ids, isPhone);
  await turnTo(1);
  await turnTo(2, !isPhone);
  await turnTo(3, !isPhone);
  ids.shift();
  await state.reload();
  expect(shown()).toEqual([2, 3, 4, 5, 6, 7]);
  expect(read).toHaveBeenCalledTimes(4);
  ids.splice(2);
  await state.reload();
  expect(shown()).toEqual([2, 3]);
  expect(state.listing.pageNumbers).toBe(1);
});

test('a phone list keeps its rows without a connection, and goes on when there is one', async () => {
  const { state, read, turnTo, shown } = listOf([1, 2, 3, 4, 5], true);
  const lost = () => read.mockRejectedValueOnce(JSON.stringify({ status: 0 }));
  await turnTo(1);
  await turnTo(2);
  lost();
  await turnTo(3);
  expect([shown(), state.isCutShort(), state.failed()]).toEqual([[1, 2, 3, 4], true, undefined]);
  expect(state.listing.pageNumbers).toBe(2);
  window.dispatchEvent(new Event('online'));
  expect(state.isCutShort()).toBe(false);
  await turnTo(3);
  expect(shown()).toEqual([1, 2, 3, 4, 5]);

  lost();
  await state.reload();
  expect([shown(), state.failed()]).toEqual([[1, 2, 3, 4, 5], 'failed']);
  window.dispatchEvent(new Event('online'));
  await vi.waitFor(() => expect(state.isLoading()).toBe(false));
  expect(state.failed()).toBe(undefined);

  lost();
  await state.ask({ search: 'other' });
  expect(shown()).toEqual([]);
  await state.reload();
  read.mockRejectedValueOnce(JSON.stringify({ status: 403 }));
  await state.reload();
  expect([shown(), state.failed()]).toEqual([[], 'closed']);
});

test("a table keeps its rows when they can't be read again, but shows none under another question", async () => {
  const { state, read, turnTo, shown } = listOf([1, 2, 3, 4]);
  const fail = (status: number) => read.mockRejectedValueOnce(JSON.stringify({ status }));
  await turnTo(2);
  fail(502);
  await state.reload();
  expect([shown(), state.failed()]).toEqual([[3, 4], 'failed']);
  fail(502);
  await turnTo(1);
  expect([shown(), state.failed()]).toEqual([[], 'failed']);

  await state.reload();
  fail(502);
  // Tablets show a table that is too wide as a list, which can be pulled down.
  await turnTo(1, false, true);
  expect([shown(), state.phoneRows().length]).toEqual([[1, 2], 2]);
  // Others change a record before the search is answered.
  read.mockReturnValueOnce(new Promise(() => {}));
  void state.ask({ search: 'other' });
  fail(502);
  await state.reload();
  expect(shown()).toEqual([]);

  for (const status of [403, 404]) {
    await state.reload();
    fail(status);
    await state.reload();
    expect([shown(), state.failed()]).toEqual([[], 'closed']);
  }
});

test('cards keep their rows when the next page has gone meanwhile', async () => {
  const ids = [1, 2, 3];
  const { turnTo, shown } = listOf(ids);
  await turnTo(1);
  ids.pop();
  await turnTo(2, true);
  expect(shown()).toEqual([1, 2]);
});
