import { Component, computed, inject, input, resource } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { statsFieldsIn } from '../../../domain/sports/statistics/goal-setting.ts';
import { figuresOf } from '../../../domain/sports/statistics/sport-figures.ts';
import { LoggerService } from '../../core/logger.ts';
import { Collections } from '../../core/rest/collections.ts';
import { session } from '../../core/session/session.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { AthleteSports } from './athlete-sports.ts';
import { EventStatsService } from './event-stats-service.ts';
import { GoalSettingsService } from './goal-settings-service.ts';
import { SportGoalsComponent, type GoalSport } from './sport-goals.component.ts';

/** One's own goals, or with `athleteId` those that one sets for an athlete. */
@Component({
  selector: 'app-goal-settings',
  imports: [ListNoticeComponent, PageheaderComponent, RecordUnreadComponent, SportGoalsComponent, TranslatePipe],
  template: `
    <app-pageheader pageName="GOAL_SETTINGS" [pageTitle]="pageTitle" />
    @if (loaded.error(); as failure) {
      <app-record-unread list="/" [failure]="failure" (retried)="loaded.reload()" />
    } @else if (loaded.value(); as goals) {
      <div class="card">
        @if (coachId()) {
          <h2>{{ 'GOALS.YOURS_FOR' | translate: { name: goals.name } }}</h2>
        }
        @for (sport of goals.sports; track sport.ID) {
          <details open>
            <summary>{{ sport.NAME }}</summary>
            <app-sport-goals [sport]="sport" [athlete]="goals.profile" [coachId]="coachId()" />
          </details>
        } @empty {
          <app-list-notice reason="empty" [emptyText]="coachId() ? 'GOALS.NO_SPORTS' : 'GOALS.NO_OWN_SPORTS'" />
        }
      </div>
    } @else {
      <div class="card skeleton" aria-busy="true"></div>
    }
  `,
  styleUrl: '../../framework/views/record-page.scss',
})
export class GoalSettingsComponent {
  readonly #goals = inject(GoalSettingsService);
  readonly #stats = inject(EventStatsService);
  readonly #sports = inject(AthleteSports);
  readonly #profiles = inject(Collections).of(userProfile);
  readonly #logger = inject(LoggerService);
  readonly #me = session.me;

  readonly athleteId = input<string>();

  protected readonly pageTitle = [
    { key: 'COMMON_PAGE_TITLES.GOAL_SETTINGS', value: '', showSubMenuDisplayName: false },
  ];
  protected readonly athlete = computed(() => Number(this.athleteId() ?? this.#me));
  protected readonly coachId = computed(() => (this.athlete() === this.#me ? undefined : this.#me));
  protected readonly loaded = resource({
    params: () => [this.athlete(), this.coachId()] as const,
    loader: ({ params }) =>
      this.#getExistingGoalSettingsData(...params).catch((error: unknown) => {
        this.#logger.setLoggerError('GoalSettingsComponent', 'getGoalSettingsData', error);
        throw error;
      }),
  });

  async #getExistingGoalSettingsData(athleteId: number, coachId?: number) {
    const profile = await this.#profiles.get(athleteId, [], true);
    const played = await this.#sports.of(profile);
    const { rows } = played.length
      ? await this.#goals.getGoalSettingsData(profile.enterprise.enterprise_id, athleteId, coachId)
      : { rows: [] };
    const sports = played.map(async ({ ID, NAME, sport }): Promise<GoalSport> => {
      const figures = figuresOf(sport.sport_name);
      const { columns } = figures ? await this.#stats.getFieldNames(figures.eventCollection) : { columns: [] };
      return {
        ID,
        NAME,
        figures,
        statsList: statsFieldsIn(columns),
        records: rows.filter((one) => one.sport_id === ID),
      };
    });
    return { profile, name: `${profile.f_name} ${profile.l_name}`, sports: await Promise.all(sports) };
  }
}
