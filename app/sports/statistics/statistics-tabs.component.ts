import { Component, computed, inject, input, linkedSignal, resource, signal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { categoriesOf, figuresOf } from '../../../domain/sports/statistics/sport-figures.ts';
import { UiUtilsService } from '../../core/notices/ui-utils.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { CategoryTabsComponent } from './category-tabs.component.ts';
import { StatsEntryRights } from './entry-rights.ts';
import { EventStatsService, type StatsEntry } from './event-stats-service.ts';
import { EventStatsViewComponent } from './event-stats-view.component.ts';

type Entries = { readonly rows: readonly StatsEntry[]; readonly totalCount: number };

/** The statistics of a match (`eventId`), of a team (`teamId`) or of an athlete (`profileId`) in one sport. */
@Component({
  selector: 'app-statistics-tabs',
  imports: [
    CategoryTabsComponent,
    EventStatsViewComponent,
    ListNoticeComponent,
    MatButtonModule,
    RouterLink,
    TranslatePipe,
  ],
  template: `
    @if (figures(); as figures) {
      @if (enterable(); as match) {
        <div class="buttons">
          <a
            matButton="outlined"
            [routerLink]="figures.entryPage"
            [queryParams]="{ eventId: match.iot_event_id, eventName: match.iot_event_name }"
          >
            {{ 'SPORTS_STATS.ENTER' | translate }}
          </a>
        </div>
      }
      <app-category-tabs [categories]="categories()" [(selected)]="selectedStatTab">
        @if (entries.error()) {
          <app-list-notice reason="failed" (retried)="entries.reload()" />
        } @else if (!entries.hasValue()) {
          <div class="waiting" aria-busy="true"></div>
        } @else if (entries.value().rows.length) {
          <app-event-stats-view
            [data]="entries.value().rows"
            [sportName]="figures.sport"
            [selectedTab]="selectedStatTab()"
            [showEventName]="!eventId()"
            [pageName]="profileId() ? 'playerview' : undefined"
            [profileId]="profileId()"
            [multiple]="!teamId() || !!selectedStatTab()"
          />
          @if (entries.value().rows.length < entries.value().totalCount) {
            <button matButton type="button" [disabled]="isLoadingMore()" (click)="loadMore()">
              {{ 'COMMON_BUTTONS.BUTTON_LOAD_MORE' | translate }}
            </button>
          }
        } @else {
          <app-list-notice
            reason="empty"
            [emptyText]="eventId() ? 'SPORTS_STATS.NO_TEAMS' : 'SPORTS_STATS.NO_FIGURES'"
          />
        }
      </app-category-tabs>
    }
  `,
  styleUrl: './statistics.scss',
})
export class StatisticsTabsComponent {
  readonly #service = inject(EventStatsService);
  readonly #rights = inject(StatsEntryRights);
  readonly #notices = inject(UiUtilsService);

  readonly sportName = input.required<string | undefined>();
  readonly eventId = input<number>();
  readonly teamId = input<number>();
  readonly profileId = input<number>();

  protected readonly figures = computed(() => figuresOf(this.sportName()));
  protected readonly categories = computed(() => categoriesOf(this.figures()?.sport));
  protected readonly selectedStatTab = linkedSignal(() => this.categories()[0] ?? '');
  protected readonly isLoadingMore = signal(false);

  /** A match has the same teams in every category. */
  readonly #asked = computed(() => {
    const [figures, eventId, profileId, teamId] = [this.figures(), this.eventId(), this.profileId(), this.teamId()];
    if (!figures || !(eventId ?? profileId ?? teamId)) return undefined;
    const whose: QueryPart = profileId ? ['user_profile_id', profileId] : ['team_id', teamId];
    return eventId ?? ([figures, this.selectedStatTab(), whose] as const);
  });
  protected readonly entries = resource({
    params: this.#asked,
    loader: async ({ params }): Promise<Entries> => {
      if (typeof params === 'object') return this.#service.entriesPlayed(...params, 0);
      const rows = await this.#service.entriesOfMatch(params);
      return { rows, totalCount: rows.length };
    },
  });
  protected readonly enterable = computed(() => {
    const rows = this.eventId() && this.entries.hasValue() ? this.entries.value().rows : [];
    const match = rows.find((entry) => !entry.disableEventStats)?.iot_event;
    return match && this.#rights.mayEnter(match.sport_id) ? match : undefined;
  });

  /** Reads the chosen category again, from its first page. */
  reload(): void {
    this.entries.reload();
  }

  protected async loadMore(): Promise<void> {
    const [asked, shown] = [this.#asked(), this.entries.value()!];
    if (typeof asked !== 'object') return;
    this.isLoadingMore.set(true);
    try {
      const { rows, totalCount } = await this.#service.entriesPlayed(...asked, shown.rows.length);
      const all = new Map([...shown.rows, ...rows].map((entry) => [entry._id, entry]));
      if (asked === this.#asked()) this.entries.set({ rows: [...all.values()], totalCount });
    } catch {
      this.#notices.displayWarningMessage('LISTS.FAILED');
    } finally {
      this.isLoadingMore.set(false);
    }
  }
}
