import { Component, computed, inject, input, numberAttribute, resource } from '@angular/core';
import { Router } from '@angular/router';
import { typeWordOf } from '../../../domain/facilities/sites/facility-type.ts';
import { eventParticipant, type EventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import {
  otherEnterpriseParticipant,
  type OtherEnterpriseParticipant,
} from '../../../domain/sports/tournaments/invited-enterprise.ts';
import { tournamentEvent, type TournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { FacilitiesService } from '../../facilities/index.ts';
import { RecordListComponent } from '../../framework/lists/record-list.component.ts';
import { GrowingList } from '../../framework/lists/growing-list.ts';
import { PictureCardsComponent, type PictureCard } from '../showcase/picture-cards.component.ts';
import { ShowcaseTabDirective } from '../showcase/showcase-tab.directive.ts';
import { ShowcaseComponent, type Subject } from '../showcase/showcase.component.ts';
import { pictureAt } from '../teams/pictures.ts';
import { TeamPages } from '../teams/team-pages.ts';
import { matchRows } from '../tournaments/tournament-event-list.ts';
import { tournamentEvents } from '../tournaments/tournament-events.ts';

/** A team in one of the facility's matches. */
interface Appearance {
  readonly match: TournamentEvent;
  readonly side: EventParticipant | OtherEnterpriseParticipant;
}

const MATCHES_A_PAGE = 5;

/** A facility as a venue: the matches that are played there, and their teams. */
@Component({
  selector: 'app-facility-sports-view',
  imports: [PictureCardsComponent, RecordListComponent, ShowcaseComponent, ShowcaseTabDirective],
  template: `
    <app-showcase
      pageName="FACILITY_SPORTS"
      [pageTitle]="titles"
      [subject]="subject()"
      [failure]="record.error()"
      [isEditAction]="isEditAction"
      (editClicked)="edit()"
      (retried)="record.reload()"
    >
      <ng-template appShowcaseTab="COMMON_PAGE_TITLES.TOURNAMENT_EVENTS">
        <app-record-list [kind]="matches" [query]="here()" />
      </ng-template>
      <ng-template appShowcaseTab="COMMON_PAGE_TITLES.TEAMS">
        <app-picture-cards
          [list]="teams"
          [card]="card"
          emptyText="TOURNAMENTS.NO_PARTICIPANTS"
          (opened)="goToTeamView($event)"
        />
      </ng-template>
    </app-showcase>
  `,
})
export class FacilitySportsViewComponent {
  readonly id = input.required({ transform: numberAttribute });
  readonly #facilities = inject(FacilitiesService);
  readonly #collections = inject(Collections);
  readonly #teamPages = inject(TeamPages);
  readonly #dates = inject(DatesService);
  readonly #router = inject(Router);

  protected readonly titles = [
    { key: 'COMMON_PAGE_TITLES.FACILITY' },
    { key: '', value: '-' },
    { key: 'COMMON_PAGE_TITLES.SPORTS' },
  ];
  /** A new match would be held elsewhere. */
  protected readonly matches = { ...tournamentEvents, list: { ...matchRows, create: false } };
  protected readonly isEditAction = inject(RightsService).can('FACILITIES', 'EDIT');
  protected readonly here = computed(() => [['facility.facility_id', this.id()]] as const);
  protected readonly record = resource({
    params: this.id,
    loader: ({ params: id }) => this.#facilities.get(id),
  });
  protected readonly subject = computed((): Subject | undefined => {
    if (!this.record.hasValue()) return undefined;
    const one = this.record.value();
    return {
      id: one._id,
      name: one.facility_display_name,
      picture: pictureAt(one.facility_image_file_path, one.facility_image_file_name),
      lines: [typeWordOf(one.facility_type.facility_type_name), one.branch.branch_name],
    };
  });

  protected readonly teams = new GrowingList({
    params: this.here,
    read: async (here, page) => {
      const { rows, ...counts } = await this.#collections
        .of(tournamentEvent)
        .list([...here, ['skip', page], ['limit', MATCHES_A_PAGE], ['sort', 'start_datetime$-1']]);
      return { ...counts, rows: (await Promise.all(rows.map((match) => this.#teamsOf(match)))).flat() };
    },
    key: ({ match, side }) => `${match._id} ${side.team.team_name}`,
    log: ['FacilitySportsViewComponent', 'getParticipants'],
  });

  protected readonly card = ({ match, side }: Appearance): PictureCard => ({
    title: side.team.team_name,
    line: this.#dates.dbTimezoneFormatWithHours(match.start_datetime),
    picture: !('players' in side) ? pictureAt(side.team.team_image_path, side.team.team_image_name) : undefined,
  });

  protected edit(): Promise<boolean> {
    return this.#router.navigate(['/facilities/facilities', this.id(), 'edit']);
  }

  protected async goToTeamView({ match, side }: Appearance): Promise<void> {
    if (!('players' in side)) return this.#teamPages.open(side.team.team_id, side.team.sport_id);
    await this.#router.navigate(['/selvano', match._id, 'freeentry-view'], {
      queryParams: {
        invitedenterpriseid: side.tournament_event_invited_enterprise_id,
        intivedenterprisename: side.invited_enterprise_name,
      },
    });
  }

  async #teamsOf(match: TournamentEvent): Promise<Appearance[]> {
    const ofMatch = [
      ['iot_event.iot_event_id', match._id],
      ['limit', 100],
    ] as const;
    const [own, invited] = await Promise.all([
      this.#collections.of(eventParticipant).list(ofMatch),
      this.#collections.of(otherEnterpriseParticipant).list(ofMatch),
    ]);
    return [...own.rows, ...invited.rows].map((side) => ({ match, side }));
  }
}
