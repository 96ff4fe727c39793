/*
 * Builds up to three tab templates for the page of one athlete or coach: matches, teams, and the
 * people of the other type. The host is hidden, since the templates are meant to be drawn by the
 * showcase that gets them through `tabs`. The fixed `type` attribute picks the entry of OTHERS
 * that decides which people are read and which card and texts they get. Both lists take their
 * query from `star`, and a click on a card leads on through the router or StarPages.
 */
import { Component, HostAttributeToken, inject, input, viewChildren } from '@angular/core';
import { Router } from '@angular/router';
import {
  sportspeople,
  type Sportsperson,
  type SportspersonType,
} from '../../../domain/sports/athletes/sportsperson.ts';
import { team, type Team } from '../../../domain/sports/teams/team.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { PictureCardsComponent } from '../showcase/picture-cards.component.ts';
import { ShowcaseTabDirective } from '../showcase/showcase-tab.directive.ts';
import { athleteCard, personCard, teamCard } from './cards.ts';
import { MatchesByYearComponent } from './matches-by-year.component.ts';
import { ACTIVE, BY_LAST_NAME, listing } from './page-reads.ts';
import { StarPages } from './star-pages.ts';

/** Whom an athlete's page lists, and whom a coach's. */
const OTHERS = {
  ATHLETES: {
    core: sportspeople.COACHES,
    label: 'USERS.COACHES',
    emptyText: 'STAR_PAGES.NO_COACHES',
    card: personCard,
    query: [ACTIVE],
    logs: [
      ['AthleteViewComponent', 'getAllRecords'],
      ['AthleteViewComponent', 'getAllRecords'],
    ],
  },
  COACHES: {
    core: sportspeople.ATHLETES,
    label: 'USERS.ATHLETES',
    emptyText: 'STAR_PAGES.NO_ATHLETES',
    card: athleteCard,
    query: [ACTIVE, BY_LAST_NAME],
    logs: [
      ['CoachViewComponent', 'getTeams'],
      ['CoachViewComponent', 'getUsersByType'],
    ],
  },
} as const;

/** The tabs that the pages of athletes and coaches hand to their showcase: matches, teams, and each other. */
@Component({
  selector: 'app-star-tabs',
  imports: [MatchesByYearComponent, PictureCardsComponent, ShowcaseTabDirective],
  template: `
    @if (seesMatches) {
      <ng-template appShowcaseTab="STAR_PAGES.MATCHES">
        <app-matches-by-year [page]="type" [query]="matches()" />
      </ng-template>
    }
    @if (teams.isShown) {
      <ng-template appShowcaseTab="COMMON_PAGE_TITLES.TEAMS" [count]="teams.total()">
        <app-picture-cards
          emptyText="STAR_PAGES.IN_NO_TEAM"
          [list]="teams"
          [card]="teamCard"
          (opened)="navigateToViewPath($event)"
        />
      </ng-template>
    }
    @if (people.isShown) {
      <ng-template [appShowcaseTab]="others.label" [count]="people.total()">
        <app-picture-cards
          [emptyText]="others.emptyText"
          [list]="people"
          [card]="others.card"
          (opened)="openPerson($event)"
        />
      </ng-template>
    }
  `,
  styles: ':host { display: none }',
})
export class StarTabsComponent {
  /**
   * Undefined while the person is not there yet; #asked and #home then give undefined as well.
   */
  readonly star = input.required<Pick<Sportsperson, '_id' | 'enterprise'> | undefined>();
  readonly matches = input.required<readonly QueryPart[]>();
  /** The sport in which teams open; each team's own when not given. */
  readonly sportName = input<string>();
  readonly #pages = inject(StarPages);
  readonly #router = inject(Router);

  readonly tabs = viewChildren(ShowcaseTabDirective);
  /**
   * A static attribute is read once, at construction: a bound [type] is not seen, and a missing
   * one throws. The initialisers below use the value, so this field must stay above them.
   */
  protected readonly type = inject(new HostAttributeToken('type')) as SportspersonType;
  protected readonly others = OTHERS[this.type];
  protected readonly seesMatches = inject(RightsService).can('TOURNAMENT_EVENTS', 'VIEW');
  protected readonly teamCard = teamCard;

  /**
   * A function rather than a value, because a required input throws when it is read during
   * construction.
   */
  readonly #home = () => this.star()?.enterprise.enterprise_id;
  /**
   * For a person with _id 7 the query is [['selectedstarid', 7]].
   */
  protected readonly teams = listing(team, {
    query: () => this.#asked('selectedstarid'),
    enterpriseId: this.#home,
    log: this.others.logs[0],
  });
  /**
   * With _id 7, an athlete's page asks for coaches by [['selectedUserProfileId', 7], ACTIVE]; a
   * coach's page asks for athletes and adds BY_LAST_NAME.
   */
  protected readonly people = listing(this.others.core, {
    query: () => this.#asked('selectedUserProfileId', ...this.others.query),
    enterpriseId: this.#home,
    log: this.others.logs[1],
  });

  protected navigateToViewPath({ _id, sport_id }: Team): Promise<boolean> {
    return this.#router.navigate(['/teamview/view', _id, this.sportName() ?? sport_id.sport_name]);
  }

  protected async openPerson(person: Sportsperson): Promise<unknown> {
    // An athlete with several sports brings up the sheet that asks for one; otherwise a page opens
    // at once.
    if (this.type === 'COACHES') return this.#pages.formatSportsActionSheetData('ATHLETES', person);
    const sportName = await this.#pages.firstSportOf(person);
    if (sportName) return this.#pages.open('COACHES', person, sportName);
    // Without a first sport that the enterprise plays, there is no sport to see the coach through,
    // so the user's record opens instead.
    return this.#router.navigate(['/users/users', person._id, 'view']);
  }

  /** Nothing is read before the person is there. */
  #asked(key: string, ...more: readonly QueryPart[]): readonly QueryPart[] | undefined {
    const id = this.star()?._id;
    return id === undefined ? undefined : [[key, id], ...more];
  }
}
