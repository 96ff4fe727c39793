import { computed, effect, ElementRef, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter } from 'rxjs';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { LoggerService } from '../../core/logger.ts';
import { Screen } from '../../core/screen.ts';

/** More would be too many requests for coming back. */
const MOST_REFRESHED = 5;

type Page<T> = Pick<ListReply<T>, 'rows' | 'totalCount' | 'pages'>;

export interface GrowingSource<T, Params> {
  /** The list starts over when this changes, and waits while it is undefined. */
  readonly params: () => Params | undefined;
  /** Pages count from 1. */
  readonly read: (params: Params, page: number) => Promise<Page<T>>;
  /** What a row is known by. One that a new row has moved to the next page stays where it was. */
  readonly key: (row: T) => unknown;
  readonly log: readonly [source: string, operation: string];
}

/** A list that grows page by page, one request at a time; outdated replies are dropped. Needs an injection context. */
export class GrowingList<T, Params = unknown> {
  readonly #logger = inject(LoggerService);
  readonly #source: GrowingSource<T, Params>;
  /** The pages that have arrived, so that a failed one is asked for again. */
  readonly #pages = signal(0);
  #reads = 0;
  /** When what is shown was asked for. */
  lastRead = 0;

  readonly state = signal<'loading' | 'failed' | 'ready'>('loading');
  readonly rows = signal<readonly T[]>([]);
  /** Unknown until the first page is there. */
  readonly total = signal<number | undefined>(undefined);
  readonly hasMore = signal(false);

  constructor(source: GrowingSource<T, Params>) {
    this.#source = source;
    const params = computed(source.params);
    effect(() => {
      params();
      untracked(() => void this.reload());
    });
    const page = inject<ElementRef<HTMLElement>>(ElementRef, { optional: true })?.nativeElement;
    inject(Screen)
      .turnedTo.pipe(
        filter(() => page?.isConnected ?? true),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.refresh());
  }

  reload(): Promise<void> {
    this.rows.set([]);
    this.total.set(undefined);
    this.hasMore.set(false);
    this.#pages.set(0);
    return this.#read(1, 1);
  }

  /** Reads what is shown again, without moving it. Whoever has read on for long keeps it as it is. */
  async refresh(): Promise<void> {
    const count = this.#pages();
    if (count && count <= MOST_REFRESHED && this.state() === 'ready') await this.#read(1, count, true);
  }

  /** The next page, or the one that failed. */
  async loadMore(): Promise<void> {
    if (this.state() !== 'loading') await this.#read(this.#pages() + 1, this.#pages() + 1);
  }

  async #read(first: number, last: number, isQuiet = false): Promise<void> {
    const { params, read, key, log } = this.#source;
    const current = ++this.#reads;
    this.lastRead = Date.now();
    const asked = params();
    if (!isQuiet) this.state.set('loading');
    if (asked === undefined) return;
    try {
      const numbers = Array.from({ length: last - first + 1 }, (_, i) => first + i);
      const pages = await Promise.all(numbers.map((page) => read(asked, page)));
      if (current !== this.#reads) return;
      const earlier = first === 1 ? [] : this.rows();
      const rows = [...earlier, ...pages.flatMap((page) => page.rows)];
      this.rows.set([...new Map(rows.map((row) => [key(row), row])).values()]);
      this.total.set(pages.at(-1)!.totalCount);
      this.hasMore.set(last < pages.at(-1)!.pages);
      this.#pages.set(last);
      this.state.set('ready');
    } catch (error) {
      this.#logger.setLoggerError(...log, error);
      if (current === this.#reads && !isQuiet) this.state.set('failed');
    }
  }
}
