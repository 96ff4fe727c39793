import { computed, effect, inject, signal, untracked } from '@angular/core';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { LoggerService } from '../../core/logger.ts';

type Page<T> = Pick<ListReply<T>, 'rows' | 'totalCount' | 'pages'>;

export interface PagedSource<T, Params> {
  /** The list starts over when this changes, and waits while it is undefined. */
  readonly params: () => Params | undefined;
  /** Pages count from 1. */
  readonly read: (params: Params, page: number) => Promise<Page<T>>;
  readonly log: readonly [source: string, operation: string];
}

/** A list that grows page by page, one request at a time; outdated replies are dropped. Needs an injection context. */
export class PagedList<T, Params = unknown> {
  readonly #logger = inject(LoggerService);
  readonly #source: PagedSource<T, Params>;
  readonly #pages = signal<readonly Page<T>[]>([]);
  #generation = 0;

  readonly state = signal<'loading' | 'failed' | 'ready'>('loading');
  readonly rows = computed(() => this.#pages().flatMap(({ rows }) => rows));
  readonly total = computed(() => this.#pages().at(-1)?.totalCount ?? 0);
  readonly hasMore = computed(() => this.#pages().length < (this.#pages()[0]?.pages ?? 0));

  constructor(source: PagedSource<T, Params>) {
    this.#source = source;
    const params = computed(source.params);
    effect(() => {
      params();
      untracked(() => void this.reload());
    });
  }

  reload(): Promise<void> {
    this.#pages.set([]);
    return this.#readNext();
  }

  /** The next page, or the one that failed. */
  async loadMore(): Promise<void> {
    if (this.state() !== 'loading') await this.#readNext();
  }

  async #readNext(): Promise<void> {
    const generation = ++this.#generation;
    const params = this.#source.params();
    this.state.set('loading');
    if (params === undefined) return;
    try {
      const page = await this.#source.read(params, this.#pages().length + 1);
      if (generation !== this.#generation) return;
      this.#pages.update((before) => [...before, page]);
      this.state.set('ready');
    } catch (error) {
      this.#logger.setLoggerError(...this.#source.log, error);
      if (generation === this.#generation) this.state.set('failed');
    }
  }
}
