import { computed, signal } from '@angular/core';
import type { PeopleReply, PersonRow } from '../../../../domain/social/groups/person-row.ts';
import { GrowingList, type GrowingSource } from '../../../framework/lists/growing-list.ts';
import type { NoticeReason } from '../../../framework/table/list-notice.component.ts';

interface PeopleSource extends Pick<GrowingSource<PersonRow, unknown>, 'log'> {
  readonly read: (page: number, search: string) => Promise<PeopleReply>;
  /** What narrows the list besides the search. */
  readonly within?: () => unknown;
}

/** People that arrive page by page as a list is scrolled. Needs an injection context. */
export class PeoplePages {
  readonly searchValue = signal('');
  readonly #list: GrowingList<PersonRow, readonly [search: string, within: unknown]>;
  readonly #within: () => unknown;

  constructor({ read, within = () => undefined, log }: PeopleSource) {
    this.#within = within;
    this.#list = new GrowingList({
      params: () => [this.searchValue(), within()] as const,
      async read([search], page) {
        const { result } = await read(page, search);
        return { rows: result.result.rows, totalCount: result.totalCount, pages: result.pageCount };
      },
      key: ({ user_id }) => user_id,
      log,
    });
  }

  readonly userListObj = computed(() => this.#list.rows());
  readonly isLoading = computed(() => this.#list.state() === 'loading');
  /** The next page can be asked for. */
  readonly maxPages = computed(() => this.#list.state() === 'ready' && this.#list.hasMore());
  readonly notice = computed((): NoticeReason | undefined => {
    if (this.#list.state() === 'failed') return 'failed';
    const isEmpty = this.#list.state() === 'ready' && !this.userListObj().length;
    return isEmpty ? (this.searchValue() ? 'unmatched' : 'empty') : undefined;
  });

  /** What a search or a filter has found. */
  readonly found = computed(() =>
    this.#list.state() === 'ready' && (this.searchValue() || this.#within()) ? this.#list.total() : undefined,
  );

  /** A new search starts the list over by itself. */
  restart(search = this.searchValue()): void {
    if (search === this.searchValue()) void this.#list.reload();
    else this.searchValue.set(search);
  }

  refresh(): Promise<void> {
    return this.#list.refresh();
  }
  get lastRead(): number {
    return this.#list.lastRead;
  }

  /** Also tries a failed page again. */
  doInfinite(): Promise<void> {
    return this.#list.loadMore();
  }
}
