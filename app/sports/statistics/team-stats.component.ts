/*
 * Shows one category of a match's figures for the players of one team, as a grid or as a notice
 * when there is none. The figures, the event id and the category form the resource's request; its
 * reply is narrowed to rows of this entry's team and, if asked, to one player. The template then
 * picks its branch from those rows and the resource's state, testing for an error before it looks
 * at the rows.
 */
import { Component, computed, inject, input, resource } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { byPlayer, playerIdOf, playerKeyOf, type PlayerStats } from '../../../domain/sports/statistics/event-stats.ts';
import type { SportFigures, StatCategory } from '../../../domain/sports/statistics/sport-figures.ts';
import type { StarCard } from '../../../domain/sports/teams/squad-member.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { EditGridComponent } from '../../framework/grid/edit-grid.component.ts';
import type { RowHead } from '../../framework/grid/grid.ts';
import { ListNoticeComponent } from '../../framework/table/list-notice.component.ts';
import { pictureAt } from '../teams/pictures.ts';
import { EventStatsService, type StatsEntry } from './event-stats-service.ts';
import { gridColumnsOf, shownRows } from './stats-columns.ts';

/**
 * The cast is unchecked: the name and the avatar below rely on the row carrying the star's card
 * here, not a bare id.
 */
const cardOf = (row: PlayerStats) => row.user_profile_id as StarCard;

/** The players of one team in one match, in one category. */
@Component({
  selector: 'app-team-stats',
  imports: [EditGridComponent, ListNoticeComponent, TranslatePipe],
  template: `
    @if (entry().disableEventStats && (!category() || !rows().length)) {
      <p class="note">{{ 'SPORTS_STATS.INVITED_TEAM' | translate }}</p>
    } @else if (record.error()) {
      <app-list-notice reason="failed" (retried)="record.reload()" />
    } @else if (rows().length) {
      <app-edit-grid [label]="label()" [head]="head" [columns]="columns()" [rows]="rows()" />
    } @else if (record.status() === 'loading') {
      <div class="waiting" aria-busy="true"></div>
    } @else {
      <p class="note">{{ 'SPORTS_STATS.NO_FIGURES' | translate }}</p>
    }
  `,
  styleUrl: './statistics.scss',
})
export class TeamStatsComponent {
  readonly #service = inject(EventStatsService);
  readonly #forms = inject(TextForms);

  readonly entry = input.required<StatsEntry>();
  readonly figures = input.required<SportFigures>();
  readonly category = input.required<StatCategory>();
  readonly label = input.required<string>();
  /** Shows this player alone. */
  readonly profileId = input<number>();

  /**
   * A computed of its own compares ids, so a new entry object for the same event leaves the params
   * as they were and sends no second request.
   */
  readonly #eventId = computed(() => this.entry().iot_event.iot_event_id);
  protected readonly record = resource({
    // The tuple is spread into getEventStats, so its order has to match that method's parameters.
    // The team is left out because it is filtered from the reply.
    params: () => [this.figures(), this.#eventId(), this.category()] as const,
    loader: ({ params }) => this.#service.getEventStats(...params),
  });
  /**
   * Without a value, as during the first load or after a failure, this is an empty list. For an
   * entry with _id 7, a row of team 9 is dropped. A profileId that is unset or 0 keeps all players
   * of the team.
   */
  protected readonly rows = computed(() =>
    shownRows(
      [...byPlayer(this.record.hasValue() ? this.record.value().tournament_event_stats : []).values()]
        .filter((row) => row.tournament_event_team_id === this.entry()._id)
        .filter((row) => !this.profileId() || playerIdOf(row) === this.profileId()),
    ),
  );
  protected readonly columns = computed(() => gridColumnsOf(this.figures(), this.category()));
  protected readonly head: RowHead<PlayerStats> = {
    header: 'SPORTS_STATS.PLAYER_NAME',
    key: playerKeyOf,
    name: (row) => this.#forms.changeUserNameFormat(cardOf(row)),
    avatar: (row) => ({
      picture: pictureAt(cardOf(row).user_image_path, cardOf(row).user_image_name),
    }),
  };

  /**
   * Asks again with the same params. The resource keeps its value meanwhile, so a grid on screen
   * stays there instead of giving way to the waiting block.
   */
  getTeamStatsData(): void {
    this.record.reload();
  }
}
