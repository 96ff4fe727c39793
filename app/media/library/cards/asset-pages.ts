import { computed, effect, inject, signal, untracked } from '@angular/core';
import { paginationCountsEnum } from '../../../../domain/constants/figures.ts';
import type { DigitalAsset } from '../../../../domain/media/digital-asset.ts';
import { LoggerService } from '../../../core/logger.ts';
import { DigitalAssetsService, type AssetQuestion } from '../digital-assets-service.ts';

const PER_PAGE = paginationCountsEnum.DIGI_PAGINATION_PER_PAGE_COUNT;

/** The assets that answer a question, read page by page. Make it where `inject()` works. */
export class AssetPages {
  readonly #assets = inject(DigitalAssetsService);
  readonly #logger = inject(LoggerService);
  readonly #question: () => AssetQuestion;
  /** The pages that have arrived, so that a failed one is asked for again. */
  readonly #pages = signal(0);
  /** Only the reply to the latest read is taken. */
  #reads = 0;

  readonly rows = signal<readonly DigitalAsset[]>([]);
  readonly total = signal<number | undefined>(undefined);
  readonly status = signal<'loading' | 'ready' | 'failed'>('loading');
  readonly hasMore = computed(() => (this.total() ?? 0) > this.#pages() * PER_PAGE);

  constructor(question: () => AssetQuestion) {
    this.#question = computed(question, { equal: (a, b) => JSON.stringify(a) === JSON.stringify(b) });
    effect(() => {
      this.#question();
      untracked(() => {
        this.#pages.set(0);
        void this.loadMore();
      });
    });
  }

  loadMore(): Promise<void> {
    return this.#load(this.#pages() + 1, 1);
  }

  /** Reads again all that is shown. */
  refresh(): Promise<void> {
    return this.#load(1, this.#pages() || 1);
  }

  async #load(page: number, length: number): Promise<void> {
    const read = ++this.#reads;
    this.status.set('loading');
    try {
      const { rows, totalCount } = await this.#assets.getAll(page, length * PER_PAGE, this.#question());
      if (read !== this.#reads) return;
      const earlier = page === 1 ? [] : this.rows().filter(({ _id }) => !rows.some((row) => row._id === _id));
      this.rows.set([...earlier, ...rows]);
      this.total.set(totalCount);
      this.#pages.set(page * length);
      this.status.set('ready');
    } catch (error) {
      this.#logger.setLoggerError('AssetPages', 'getDigitalAssetsListData', error);
      if (read === this.#reads) this.status.set('failed');
    }
  }
}
