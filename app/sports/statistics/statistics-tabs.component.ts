import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { categoriesOf, figuresOf } from '../../../domain/sports/statistics/sport-figures.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { GrowingList } from '../../framework/lists/growing-list.ts';
import { CategoryTabsComponent } from './category-tabs.component.ts';
import { StatsEntryRights } from './entry-rights.ts';
import { EventStatsService } from './event-stats-service.ts';
import { EventStatsViewComponent } from './event-stats-view.component.ts';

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
        @if (entries.rows().length) {
          <app-event-stats-view
            [data]="entries.rows()"
            [sportName]="figures.sport"
            [selectedTab]="selectedStatTab()"
            [showEventName]="!eventId()"
            [pageName]="profileId() ? 'playerview' : undefined"
            [profileId]="profileId()"
            [multiple]="!teamId() || !!selectedStatTab()"
          />
        }
        @if (entries.state() === 'failed') {
          <app-list-notice reason="failed" (retried)="entries.loadMore()" />
        } @else if (entries.state() === 'loading') {
          <div class="waiting" aria-busy="true"></div>
        } @else if (entries.hasMore()) {
          <button matButton type="button" (click)="entries.loadMore()">
            {{ 'COMMON_BUTTONS.BUTTON_LOAD_MORE' | translate }}
          </button>
        } @else if (!entries.rows().length) {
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

  readonly sportName = input.required<string | undefined>();
  readonly eventId = input<number>();
  readonly teamId = input<number>();
  readonly profileId = input<number>();
  /** The match is one to enter figures for. */
  readonly offersEntry = input(false);

  protected readonly figures = computed(() => figuresOf(this.sportName()));
  protected readonly categories = computed(() => categoriesOf(this.figures()?.sport));
  protected readonly selectedStatTab = linkedSignal(() => this.categories()[0] ?? '');

  /** A match has the same teams in every category. */
  readonly #asked = computed(() => {
    const [figures, eventId, profileId, teamId] = [this.figures(), this.eventId(), this.profileId(), this.teamId()];
    if (!figures || !(eventId ?? profileId ?? teamId)) return undefined;
    const whose: QueryPart = profileId ? ['user_profile_id', profileId] : ['team_id', teamId];
    return eventId ?? ([figures, this.selectedStatTab(), whose] as const);
  });
  protected readonly entries = new GrowingList({
    params: this.#asked,
    read: async (asked, page) => {
      if (typeof asked === 'object') return this.#service.entriesPlayed(...asked, page);
      const rows = await this.#service.entriesOfMatch(asked);
      return { rows, totalCount: rows.length, pages: 1 };
    },
    key: ({ _id }) => _id,
    log: ['StatisticsTabsComponent', 'getAllRecords'],
  });
  protected readonly enterable = computed(() => {
    const rows = this.offersEntry() ? this.entries.rows() : [];
    const match = rows.find((entry) => !entry.disableEventStats)?.iot_event;
    return match && this.#rights.mayEnter(match.sport_id) ? match : undefined;
  });

  /** Reads the chosen category again, from its first page. */
  reload(): Promise<void> {
    return this.entries.reload();
  }
}
