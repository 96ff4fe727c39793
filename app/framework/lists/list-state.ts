import { inject, Injectable, signal } from '@angular/core';
import { audit, filter, type Observable, tap, timer } from 'rxjs';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { LoggerService } from '../../core/logger.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { Screen } from '../../core/screen.ts';
import type { ListRow } from '../table/list-row.ts';
import { ListingVariables, type LoadPageDataEvent } from '../table/listing-variables.ts';
import type { ListQuestion } from './list-request.ts';

/** A burst of live changes causes one read. */
const LIVE_MS = 200;

export interface ListSource {
  readonly logAs: string;
  read(force: boolean): Promise<ListReply<ListRow>>;
  /** The list has gone back to its first page. */
  restarted(): void;
}

/** The rows of one list and what was asked of it. It knows no route and no template; the list's hooks can inject it. */
@Injectable()
export class ListState {
  readonly #logger = inject(LoggerService);
  readonly #screen = inject(Screen);

  readonly listing = new ListingVariables();
  readonly question = signal<ListQuestion>({ search: '', tab: 0, values: {} });
  readonly rows = signal<ListRow[]>([]);
  readonly phoneRows = signal<ListRow[]>([]);
  readonly stats = signal<Record<string, number> | undefined>(undefined);
  readonly tabCounts = signal<readonly number[]>([]);
  readonly totalRecords = signal(0);
  readonly totalPages = signal(0);
  readonly isLoading = signal(false);
  /** Why the last read brought nothing: "closed" when the person may no longer see the list. */
  readonly failed = signal<'failed' | 'closed' | undefined>(undefined);

  source!: ListSource;
  /** The next read bypasses the cache. */
  isStale = false;
  lastRead = 0;
  #isAppending = false;
  #reading = 0;

  /** The table wants a page. */
  loadPageData(event: LoadPageDataEvent): void {
    if (event.forceRefresh) this.isStale = true;
    if (event.clearMobileData) this.phoneRows.set([]);
    this.#isAppending = event.isLoadMoreClicked === true;
    void this.#getAllRecords();
  }

  /** Changes the query and returns to page 1. */
  async ask(change: Partial<ListQuestion> = {}): Promise<void> {
    this.question.update((before) => ({ ...before, ...change }));
    this.listing.pageNumbers = 1;
    this.#isAppending = false;
    this.source.restarted();
    await this.#getAllRecords();
  }

  /** A tab starts without the search of the one before. */
  openTab(tab: number): Promise<void> {
    this.phoneRows.set([]);
    return this.ask({ tab, search: '', advanced: undefined });
  }

  /** Others may have changed the rows since. A list that has grown page by page keeps its reader's place instead. */
  isOlderThan(seconds: number): boolean {
    return this.lastRead > 0 && !this.#isAppending && Date.now() - this.lastRead > seconds * 1000;
  }

  /** Reads again from the server. A table stays on its page; a list that has grown page by page starts over. */
  reload(): Promise<void> {
    this.isStale = true;
    return this.#isAppending || this.#screen.isMobileWindow() ? this.ask() : this.#getAllRecords();
  }

  /** Reads again at each change, after the read under way: replies slower than the changes would never show. */
  follow(changes: Observable<unknown>): Observable<unknown> {
    const settled = timer(LIVE_MS, LIVE_MS).pipe(filter(() => !this.isLoading()));
    return changes.pipe(
      audit(() => settled),
      tap(() => void this.reload()),
    );
  }

  async #getAllRecords(): Promise<void> {
    const reading = ++this.#reading;
    this.lastRead = Date.now();
    this.isLoading.set(true);
    this.failed.set(undefined);
    try {
      const reply = await this.source.read(this.isStale);
      if (reading !== this.#reading) return;
      // The last page has lost its last row. A list that grows page by page keeps the rows that it has.
      const grows = this.#isAppending || this.#screen.isMobileWindow();
      if (!grows && !reply.rows.length && (this.listing.pageNumbers ?? 1) > 1) return await this.ask();
      this.isStale = false;
      this.#show(reply);
    } catch (error) {
      if (reading !== this.#reading) return;
      this.#logger.setLoggerError(this.source.logAs, 'getAllRecords', error);
      this.rows.set([]);
      this.phoneRows.set([]);
      this.failed.set(parseApiError(error).status === 403 ? 'closed' : 'failed');
    }
    this.isLoading.set(false);
  }

  #show({ rows, totalCount, pages, stats, tabCounts }: ListReply<ListRow>): void {
    const isFirstPage = (this.listing.pageNumbers ?? 1) === 1;
    if (isFirstPage || totalCount) Object.assign(this.listing, { totalRecords: totalCount, totalpages: pages });
    this.totalRecords.set(this.listing.totalRecords);
    this.totalPages.set(this.listing.totalpages ?? 1);
    if (stats) this.stats.set(stats);
    if (tabCounts) this.tabCounts.set(tabCounts);
    const fresh = new Set(rows.map((row) => row._id));
    const appended = (before: ListRow[]) => [...before.filter((row) => !fresh.has(row._id)), ...rows];
    this.rows.update((before) => (this.#isAppending ? appended(before) : rows));
    this.phoneRows.update((before) => (isFirstPage ? rows : appended(before)));
  }
}
