import { Component, computed, inject, input, linkedSignal, output, resource } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { debounceTime, filter, merge } from 'rxjs';
import { post } from '../../../../domain/social/posts/post.ts';
import { tilesNow, type ListStatTile } from '../../../framework/tiles/list-stats.ts';
import { PageStatistics } from '../../../framework/tiles/page-statistics.ts';
import { StatsComponent } from '../../../framework/tiles/stats.component.ts';
import { PostChanges } from '../post-changes.ts';
import { PostReader } from '../post-reader.ts';
import { PostRooms } from '../post-rooms.ts';
import { PostService } from '../post-service.ts';
import { FeedState } from './feed-state.ts';

const RECOUNT_MS = 500;

/** The counts above the feed. Choosing one narrows the feed; choosing it again takes that back. */
@Component({
  selector: 'app-feed-tiles',
  imports: [StatsComponent],
  template: `<app-stats
    class="stacked"
    [statsDisplay]="tiles()"
    [statData]="counts()"
    [statusDisplay]="chosen()"
    (changeStats)="getSimilarRecords($event.value)"
  />`,
})
export class FeedTilesComponent {
  readonly #feed = inject(FeedState);
  readonly #posts = inject(PostService);
  readonly #reader = inject(PostReader);
  readonly chosen = input('');
  readonly status = output<{ value: string; error: string }>();

  readonly #query = computed(() => JSON.stringify(this.#feed.query().filter(([key]) => key !== 'condition')));
  readonly #totals = resource({
    params: this.#query,
    loader: ({ params }) => this.#posts.getTotals(JSON.parse(params)),
  });
  readonly #statistics = new PageStatistics(() => ({
    page: 'POST',
    enterpriseId: this.#reader.enterpriseId,
    search: this.#feed.narrowing().search ?? '',
  }));
  /** The last counts stay while new ones load. */
  readonly #known = linkedSignal<Record<string, number> | undefined, Record<string, number> | undefined>({
    source: () => (this.#totals.hasValue() ? this.#totals.value() : undefined),
    computation: (totals, before) => totals ?? before?.value,
  });

  protected readonly counts = computed(() => this.#known() ?? {});
  protected readonly tiles = computed((): ListStatTile[] => [
    ...tilesNow(Object.keys(post.tiles!), this.#known(), this.chosen()),
    ...this.#statistics.tiles(this.chosen()),
  ]);

  constructor() {
    merge(inject(PostChanges).stream.pipe(filter(({ kind }) => kind !== 'patched')), inject(PostRooms).written)
      .pipe(debounceTime(RECOUNT_MS), takeUntilDestroyed())
      .subscribe(() => {
        this.#totals.reload();
        this.#statistics.recount();
      });
  }

  protected getSimilarRecords(value: string): void {
    this.status.emit({ value: value === this.chosen() ? '' : value, error: '' });
  }
}
