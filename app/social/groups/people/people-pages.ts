import { computed, signal } from '@angular/core';
import type { PeopleReply, PersonRow } from '../../../../domain/social/groups/person-row.ts';
import type { NoticeReason } from '../../../framework/table/list-notice.component.ts';

/** More would be too many requests for coming back. */
const MOST_PAGES = 5;

/** People that arrive page by page as a list is scrolled. */
export class PeoplePages {
  readonly userListObj = signal<readonly PersonRow[]>([]);
  readonly searchValue = signal('');
  readonly isLoading = signal(false);
  readonly #hasFailed = signal(false);
  readonly #pageNumber = signal(0);
  readonly #totalpages = signal(1);

  /** The next page can be asked for. */
  readonly maxPages = computed(
    () => !this.isLoading() && !this.#hasFailed() && this.#pageNumber() < this.#totalpages(),
  );
  readonly notice = computed((): NoticeReason | undefined => {
    if (this.#hasFailed()) return 'failed';
    const isEmpty = !this.isLoading() && !this.maxPages() && !this.userListObj().length;
    return isEmpty ? (this.searchValue() ? 'unmatched' : 'empty') : undefined;
  });

  readonly #read: (page: number, search: string) => Promise<PeopleReply>;
  readonly #failed: (error: unknown) => void;
  #reading = 0;

  constructor(read: (page: number, search: string) => Promise<PeopleReply>, failed: (error: unknown) => void) {
    this.#read = read;
    this.#failed = failed;
  }

  restart(search = this.searchValue()): Promise<void> {
    this.searchValue.set(search);
    this.userListObj.set([]);
    this.#pageNumber.set(0);
    return this.doInfinite();
  }

  /** Reads what is shown again, without moving it. Whoever has read on for long keeps it as it is. */
  async refresh(): Promise<void> {
    const count = this.#pageNumber();
    if (!count || this.isLoading() || count > MOST_PAGES) return;
    const reading = ++this.#reading;
    const numbers = Array.from({ length: count }, (_, before) => before + 1);
    const replies = await Promise.all(numbers.map((page) => this.#read(page, this.searchValue()))).catch(this.#failed);
    if (!replies || reading !== this.#reading) return;
    const rows = replies.flatMap(({ result }) => result.result.rows);
    this.userListObj.set([...new Map(rows.map((row) => [row.user_id, row])).values()]);
    this.#totalpages.set(replies.at(-1)!.result.pageCount);
  }

  /** Also tries a failed page again. */
  async doInfinite(): Promise<void> {
    const reading = ++this.#reading;
    const page = this.#pageNumber() + 1;
    this.isLoading.set(true);
    this.#hasFailed.set(false);
    try {
      const { result } = await this.#read(page, this.searchValue());
      if (reading !== this.#reading) return;
      // Somebody who joins meanwhile moves the later pages by one.
      const known = new Set(this.userListObj().map(({ user_id }) => user_id));
      this.userListObj.update((rows) => [...rows, ...result.result.rows.filter(({ user_id }) => !known.has(user_id))]);
      this.#pageNumber.set(page);
      this.#totalpages.set(result.pageCount);
    } catch (error) {
      if (reading !== this.#reading) return;
      this.#failed(error);
      this.#hasFailed.set(true);
    }
    this.isLoading.set(false);
  }
}
