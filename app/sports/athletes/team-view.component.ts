/*
 * Shows one team with its players, matches, statistics and coaches as tabs of a showcase. A single
 * read of the team by `id` feeds nearly everything: the title, the subject, the sport key and both
 * member lists are computed from it, so they fill in together once it arrives. Players are paged
 * in memory, because they come inside the team record. Only the top players need a second read,
 * which waits for the team and is then matched against its squad.
 */
import { Component, computed, inject, input, viewChild } from '@angular/core';
import { Router } from '@angular/router';
import { paginationCountsEnum } from '../../../domain/constants/figures.ts';
import { figuresOf } from '../../../domain/sports/statistics/sport-figures.ts';
import { isCoach, starIdOf } from '../../../domain/sports/teams/squad-member.ts';
import { team, type TeamMemberEntry } from '../../../domain/sports/teams/team.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { SportNames } from '../../social/index.ts';
import { GrowingList } from '../../framework/lists/growing-list.ts';
import type { Subject } from '../showcase/showcase.component.ts';
import { StatisticsTabsComponent } from '../statistics/statistics-tabs.component.ts';
import { memberCard, teamCard } from './cards.ts';
import { FollowButtonComponent } from './follow-button.component.ts';
import { readingRecord, readingTopPlayers, viewTitle } from './page-reads.ts';
import { PlayersSliderComponent } from './players-slider.component.ts';
import { StarPages } from './star-pages.ts';
import { VIEW_PARTS } from './view-parts.ts';

const SOURCE = 'TeamViewComponent';
const PER_PAGE = paginationCountsEnum.VIEW_LIST_PER_PAGE_COUNT;

/** A team as fans see it. Its own sport counts, whichever the address names. */
@Component({
  selector: 'app-team-view',
  imports: [VIEW_PARTS, FollowButtonComponent, PlayersSliderComponent, StatisticsTabsComponent],
  template: `
    <app-showcase
      pageName="TEAM"
      audiosLabel="Audios"
      [pageTitle]="pageTitle()"
      [subject]="subject()"
      [failure]="read.error()"
      [related]="{ team: id() }"
      [isEditAction]="isEditAction()"
      (editClicked)="edit()"
      (retried)="read.reload()"
    >
      <app-follow-button showcaseActions [followed]="{ team_id: +id() }" />
      @if (topPlayers().length) {
        <app-players-slider showcaseSummary [players]="topPlayers()" (opened)="getPlayerProfile($event)" />
      } @else if (named.isLoading()) {
        <div showcaseSummary class="awaited"></div>
      }
      <ng-template appShowcaseTab="MATCHES.PLAYERS" [count]="playersList.total()">
        <app-picture-cards
          emptyText="SPORT_PAGES.NO_MEMBERS"
          [list]="playersList"
          [card]="memberCard"
          (opened)="getPlayerProfile($event)"
        />
      </ng-template>
      @if (rights.can('TOURNAMENT_EVENTS', 'VIEW')) {
        <ng-template appShowcaseTab="STAR_PAGES.MATCHES">
          <app-matches-by-year page="TEAM" [query]="[['team_id', id()]]" />
        </ng-template>
      }
      @if (hasStatistics()) {
        <ng-template appShowcaseTab="COMMON_BLOCK_TITLES.STATS" (chosen)="statistics()?.reload()">
          <app-statistics-tabs [sportName]="sportKey()" [teamId]="+id()" />
        </ng-template>
      }
      <ng-template appShowcaseTab="USERS.COACHES" [count]="coaches().length">
        <app-picture-cards
          emptyText="STAR_PAGES.NO_COACHES"
          [list]="coaches()"
          [card]="memberCard"
          (opened)="getPlayerProfile($event)"
        />
      </ng-template>
    </app-showcase>
  `,
})
export class TeamViewComponent {
  /**
   * Kept as text, as the read and the edit path take it; the template turns it into a number with
   * + where a numeric id is wanted.
   */
  readonly id = input.required<string>();
  readonly #pages = inject(StarPages);
  readonly #router = inject(Router);
  readonly #names = inject(SportNames);
  /**
   * Taken once at construction, so an enterprise selected later does not change what this instance
   * compares with.
   */
  readonly #enterpriseId = inject(RecordLookups).getSelcetedEnterpriseObj().enterprise_id;

  protected readonly rights = inject(RightsService);
  protected readonly memberCard = memberCard;
  /**
   * Undefined until the statistics tab has been rendered, hence the ?. where the template reloads
   * it.
   */
  protected readonly statistics = viewChild(StatisticsTabsComponent);
  /**
   * Takes the signal itself, not its value: the input is not set yet while fields are initialised.
   * The template uses the error and reload of the same read for its failure and retry.
   */
  protected readonly read = readingRecord(team, this.id, [SOURCE, 'getRecordById']);
  readonly #team = this.read.value;
  protected readonly sportKey = computed(() => this.#team()?.sport_id.sport_name);
  protected readonly pageTitle = computed(() => viewTitle('COMMON_PAGE_TITLES.TEAM', this.#team()?.team_name));
  protected readonly isEditAction = computed(() => !!this.#team() && this.rights.can('TEAM', 'EDIT'));
  /**
   * Needs both figures defined for the sport and the right to see them. Before the team is read
   * the sport key is undefined.
   */
  protected readonly hasStatistics = computed(
    () => !!figuresOf(this.sportKey()) && this.rights.can('TOURNAMENT_EVENT_STATS', 'VIEW'),
  );
  /**
   * Undefined until the team is read. The picture comes from teamCard, so the page shows the same
   * one as the team's card does in lists. A badge appears for any status other than ACTIVE.
   */
  protected readonly subject = computed((): Subject | undefined => {
    const one = this.#team();
    if (!one) return undefined;
    return {
      id: one._id,
      name: one.team_name,
      picture: teamCard(one).picture,
      lines: [`${this.#names.of(one.sport_id.display_name)} · ${one.enterprise.enterprise_name}`],
      badge: one.status.lookup_name === 'ACTIVE' ? undefined : { label: 'LISTS.INACTIVE', tone: 'over' },
    };
  });

  /**
   * Stays undefined until the team is read, so that a team not yet known differs from one without
   * players.
   */
  readonly #players = computed(() => this.#team()?.team_members.filter((member) => !isCoach(member)));
  /**
   * Falls back to an empty list, because the template reads its length at once.
   */
  protected readonly coaches = computed(() => this.#team()?.team_members.filter(isCoach) ?? []);
  protected readonly playersList = new GrowingList({
    params: this.#players,
    // Pages count from 1. With 45 players and 20 per page, page 3 is slice(40, 60), which gives
    // the last 5 rows, and pages is ceil(2.25) = 3. A team without players has 0 pages.
    read: async (players, page) => ({
      rows: players.slice((page - 1) * PER_PAGE, page * PER_PAGE),
      totalCount: players.length,
      pages: Math.ceil(players.length / PER_PAGE),
    }),
    // The member object is its own key. That works because filter and slice hand on the same
    // objects; copying members on the way would give each copy a new identity.
    key: (player) => player,
    log: [SOURCE, 'getAllRecords'],
  });

  /** A visiting team's settings of its sport are its own enterprise's business. */
  protected readonly named = readingTopPlayers(() => {
    const one = this.#team();
    // Undefined both before the team is read and for a team of another enterprise, so topPlayers
    // stays empty in either case.
    return one?.enterprise.enterprise_id === this.#enterpriseId ? one.sport_id._id : undefined;
  }, [SOURCE, 'getAllRecords']);
  /**
   * Keeps the order of the named players and drops those who are not in the squad: named 7, 3, 9
   * with only 3 and 7 in the team gives 7, 3. The empty array makes flatMap leave out a player
   * that is not found. Coaches never match, since #players excludes them.
   */
  protected readonly topPlayers = computed(() =>
    (this.named.value() ?? []).flatMap(({ _id }) => this.#players()?.find((one) => starIdOf(one) === _id) ?? []),
  );

  protected getPlayerProfile(member: TeamMemberEntry): Promise<unknown> {
    // The key is there by then: members come out of the same team record that holds the sport.
    return this.#pages.getPlayerProfile(member, this.sportKey()!);
  }
  protected edit(): Promise<boolean> {
    return this.#router.navigate(['/teams/teams', this.id(), 'edit']);
  }
}
