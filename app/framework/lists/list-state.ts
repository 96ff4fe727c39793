import { inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { audit, filter, type Observable, tap, timer } from 'rxjs';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { ConnectionService } from '../../core/connection.ts';
import { LoggerService } from '../../core/logger.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { Screen } from '../../core/screen.ts';
import type { ListRow } from '../table/list-row.ts';
import { ListingVariables, type LoadPageDataEvent } from '../table/listing-variables.ts';
import type { ListedPage, ListQuestion } from './list-request.ts';

/** A burst of live changes causes one read. */
const LIVE_MS = 200;

export interface ListSource {
  readonly logAs: string;
  read(page: ListedPage, force: boolean): Promise<ListReply<ListRow>>;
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
  /** The rows end early, since the next page could not be read. */
  readonly isCutShort = signal(false);

  source!: ListSource;
  /** The next read bypasses the cache. */
  isStale = false;
  lastRead = 0;
  /** The rows answer what is asked now: they stay when it can't be read again. */
  #isAnswered = false;
  #isAppending = false;
  #reading = 0;

  constructor() {
    inject(ConnectionService)
      .monitor()
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe(() => {
        this.isCutShort.set(false);
        if (this.failed() === 'failed') void this.reload();
      });
  }

  /** The table wants a page. */
  loadPageData(event: LoadPageDataEvent): void {
    if (event.forceRefresh) this.isStale = true;
    if (event.clearMobileData) this.phoneRows.set([]);
    this.#isAppending = event.isLoadMoreClicked === true;
    // Another page, order or view. Pulling the list down asks the same again.
    if (!this.#grows() && !event.forceRefresh) this.#isAnswered = false;
    void this.#getAllRecords(this.#page());
  }

  /** Changes the query and returns to page 1. */
  async ask(change: Partial<ListQuestion> = {}): Promise<void> {
    this.question.update((before) => ({ ...before, ...change }));
    this.listing.pageNumbers = 1;
    this.#isAppending = false;
    this.#isAnswered = false;
    this.source.restarted();
    await this.#getAllRecords(this.#page());
  }

  /** A tab starts without the search of the one before. */
  openTab(tab: number): Promise<void> {
    this.phoneRows.set([]);
    return this.ask({ tab, search: '', advanced: undefined });
  }

  /** Waits for the next reply without the rows and counts that are no longer true. */
  forget(): void {
    this.#showRows([]);
    this.stats.set(undefined);
    this.tabCounts.set([]);
  }

  /** Others may have changed the rows since. */
  isOlderThan(seconds: number): boolean {
    return this.lastRead > 0 && Date.now() - this.lastRead > seconds * 1000;
  }

  /**
   * Reads again from the server. A table stays on its page. A list that has grown page by page is read as far as it
   * reaches, so that its reader keeps the place.
   */
  reload(): Promise<void> {
    this.isStale = true;
    const { pageNumbers, rowsPerPage } = this.#page();
    const page = this.#grows() ? { pageNumbers: 1, rowsPerPage: pageNumbers * rowsPerPage } : this.#page();
    return this.#getAllRecords(page);
  }

  /** Reads again at each change, after the read under way: replies slower than the changes would never show. */
  follow(changes: Observable<unknown>): Observable<unknown> {
    const settled = timer(LIVE_MS, LIVE_MS).pipe(filter(() => !this.isLoading()));
    return changes.pipe(
      audit(() => settled),
      tap(() => void this.reload()),
    );
  }

  /** New pages are added to the rows that are shown. */
  #grows(): boolean {
    return this.#isAppending || this.#screen.isMobileWindow();
  }

  #page(): ListedPage {
    const { pageNumbers = 1, rowsPerPage } = this.listing;
    return { pageNumbers, rowsPerPage };
  }

  async #getAllRecords(page: ListedPage): Promise<void> {
    const reading = ++this.#reading;
    this.lastRead = Date.now();
    this.isLoading.set(true);
    this.failed.set(undefined);
    this.isCutShort.set(false);
    try {
      const reply = await this.source.read(page, this.isStale);
      if (reading !== this.#reading) return;
      // The last page has lost its last row. A list that grows page by page keeps the rows that it has.
      if (!this.#grows() && !reply.rows.length && page.pageNumbers > 1) return await this.ask();
      this.isStale = false;
      this.#show(reply, page);
    } catch (error) {
      if (reading !== this.#reading) return;
      this.#logger.setLoggerError(this.source.logAs, 'getAllRecords', error);
      const isClosed = [403, 404].includes(parseApiError(error).status);
      this.#showRows(this.#isAnswered && !isClosed ? [...this.rows()] : []);
      this.#countPages();
      if (this.#grows() && this.rows().length && page.pageNumbers > 1) this.isCutShort.set(true);
      else this.failed.set(isClosed ? 'closed' : 'failed');
    }
    this.isLoading.set(false);
  }

  #show({ rows, totalCount, stats, tabCounts }: ListReply<ListRow>, { pageNumbers }: ListedPage): void {
    this.#isAnswered = true;
    if (pageNumbers === 1 || totalCount) {
      this.listing.totalRecords = totalCount;
      this.listing.totalpages = Math.max(1, Math.ceil(totalCount / this.listing.rowsPerPage));
    }
    this.totalRecords.set(this.listing.totalRecords);
    this.totalPages.set(this.listing.totalpages ?? 1);
    if (stats) this.stats.set(stats);
    if (tabCounts) this.tabCounts.set(tabCounts);
    const fresh = new Set(rows.map((row) => row._id));
    const isNext = this.#grows() && pageNumbers > 1;
    this.#showRows(isNext ? [...this.rows().filter((row) => !fresh.has(row._id)), ...rows] : rows);
    if (!isNext) this.#countPages();
  }

  #showRows(rows: ListRow[]): void {
    this.rows.set(rows);
    this.phoneRows.set(rows);
  }

  /** The next page follows the last one that is shown. */
  #countPages(): void {
    if (this.#grows()) this.listing.pageNumbers = Math.max(1, Math.ceil(this.rows().length / this.listing.rowsPerPage));
  }
}
