import { computed, inject, linkedSignal, resource } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { PageStat } from '../../../domain/reports/statistics/stat-definition.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { GREY, type ListStatTile } from './list-stats.ts';

interface StatisticsPlace {
  readonly page: string;
  readonly enterpriseId: number | string;
  readonly search: string;
}

/** A tile takes only the text and the first class of its markup. A parsed document runs and loads nothing. */
const tileOf = ({ stat_display_name, stat_html, whereCond }: PageStat): ListStatTile => ({
  field: whereCond && JSON.stringify(whereCond),
  title: stat_display_name,
  class: /class=&#34;(.*?)&#34;/.exec(stat_html)?.[1] ?? '',
  value: new DOMParser().parseFromString(stat_html, 'text/html').body.textContent.trim(),
});

/** Whether a chosen tile is one of these; the others are named by the core. */
export const isStatistic = (tile: string): boolean => tile.startsWith('{');

/** The statistics that administrators have set for a page, as tiles. Make it where `inject()` works. */
export class PageStatistics {
  readonly #lookups = inject(RecordLookups);
  readonly #texts = inject(TranslateService);
  readonly #place: () => StatisticsPlace | undefined;
  readonly #stats = resource({
    params: computed(() => this.#place(), { equal: (a, b) => JSON.stringify(a) === JSON.stringify(b) }),
    loader: ({ params: { page, enterpriseId, search } }) =>
      this.#lookups.getpageLevelStats<PageStat[]>(page, enterpriseId, search, this.#texts.getCurrentLang() ?? ''),
  });
  /** The last ones stay while new ones load. */
  readonly #known = linkedSignal<PageStat[] | undefined, ListStatTile[] | undefined>({
    source: () => (this.#stats.hasValue() ? this.#stats.value() : undefined),
    computation: (stats, before) => stats?.map(tileOf) ?? before?.value,
  });

  /** Whether there are any isn't known yet. */
  readonly isAwaited = computed(() => !this.#known() && this.#stats.isLoading());

  constructor(place: () => StatisticsPlace | undefined) {
    this.#place = place;
  }

  /** While one tile is chosen, the others are grey. */
  tiles(chosen?: string): ListStatTile[] {
    return (this.#known() ?? []).map((tile) => (chosen && chosen !== tile.field ? { ...tile, class: GREY } : tile));
  }

  recount(): void {
    if (this.#known()?.length) this.#stats.reload();
  }
}
