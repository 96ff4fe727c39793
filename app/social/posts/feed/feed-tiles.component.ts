import { Component, computed, inject, input, linkedSignal, output, resource } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { debounceTime, filter, merge } from 'rxjs';
import { post } from '../../../../domain/social/posts/post.ts';
import { RecordLookups } from '../../../core/records/record-lookups.ts';
import { TextForms } from '../../../core/texts/text-forms.ts';
import { PublishedPages } from '../../../framework/header/published-pages.ts';
import { tilesNow, type ListStatTile } from '../../../framework/tiles/list-stats.ts';
import { StatsComponent } from '../../../framework/tiles/stats.component.ts';
import { PostChanges } from '../post-changes.ts';
import { PostReader } from '../post-reader.ts';
import { PostRooms } from '../post-rooms.ts';
import { PostService } from '../post-service.ts';
import { FeedState } from './feed-state.ts';

/** A statistic that administrators have defined for the page. */
interface PageStat {
  readonly stat_display_name: string;
  readonly stat_html?: string;
  readonly whereCond?: object;
}

const RECOUNT_MS = 500;

/** The counts above the feed. Choosing one narrows the feed; choosing it again takes that back. */
@Component({
  selector: 'app-feed-tiles',
  imports: [StatsComponent],
  template: `<app-stats
    [statsDisplay]="tiles()"
    [statData]="counts()"
    [statusDisplay]="chosen()"
    (changeStats)="getSimilarRecords($event.value)"
  />`,
})
export class FeedTilesComponent {
  readonly #feed = inject(FeedState);
  readonly #posts = inject(PostService);
  readonly #lookups = inject(RecordLookups);
  readonly #pages = inject(PublishedPages);
  readonly #reader = inject(PostReader);
  readonly #forms = inject(TextForms);
  readonly chosen = input('');
  readonly status = output<{ value: string; error: string }>();

  readonly #query = computed(() => JSON.stringify(this.#feed.query().filter(([key]) => key !== 'condition')));
  readonly #totals = resource({
    params: this.#query,
    loader: ({ params }) => this.#posts.getTotals(JSON.parse(params)),
  });
  readonly #pageStats = resource({
    params: () => this.#feed.narrowing().search ?? '',
    loader: async ({ params: search }) =>
      (await this.#pages.of('STATS_DEFINITIONS'))
        ? this.#lookups.getpageLevelStats<PageStat[]>('POST', this.#reader.enterpriseId, search)
        : [],
  });
  readonly #statsDisplayObj = computed(() =>
    (this.#pageStats.hasValue() ? this.#pageStats.value() : []).map(
      ({ stat_display_name, stat_html = '', whereCond }) => ({
        field: JSON.stringify(whereCond ?? {}),
        title: stat_display_name,
        class: /class=&#34;(.*?)&#34;/.exec(stat_html)?.[1] ?? '',
        count: Number(this.#forms.strip(stat_html).replace(/\D/g, '')),
      }),
    ),
  );
  /** The last counts stay while new ones load. */
  readonly #known = linkedSignal<Record<string, number> | undefined, Record<string, number> | undefined>({
    source: () => (this.#totals.hasValue() ? this.#totals.value() : undefined),
    computation: (totals, before) => totals ?? before?.value,
  });

  protected readonly counts = computed(() => ({
    ...this.#known(),
    ...Object.fromEntries(this.#statsDisplayObj().map(({ field, count }) => [field, count])),
  }));
  protected readonly tiles = computed((): ListStatTile[] => [
    ...tilesNow(Object.keys(post.tiles!), this.#known(), this.chosen()),
    ...this.#statsDisplayObj().map((tile) =>
      this.chosen() && this.chosen() !== tile.field ? { ...tile, class: 'badge-secondary disabled' } : tile,
    ),
  ]);

  constructor() {
    merge(inject(PostChanges).stream.pipe(filter(({ kind }) => kind !== 'patched')), inject(PostRooms).written)
      .pipe(debounceTime(RECOUNT_MS), takeUntilDestroyed())
      .subscribe(() => this.#totals.reload());
  }

  protected getSimilarRecords(value: string): void {
    this.status.emit({ value: value === this.chosen() ? '' : value, error: '' });
  }
}
