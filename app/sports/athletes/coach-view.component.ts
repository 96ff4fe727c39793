import { Component, computed, inject, input } from '@angular/core';
import { Router } from '@angular/router';
import { TranslateService } from '@ngx-translate/core';
import { sportspeople } from '../../../domain/sports/athletes/sportsperson.ts';
import { team, type Team } from '../../../domain/sports/teams/team.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import type { Subject } from '../showcase/showcase.component.ts';
import { athleteCard, personCard, portraitOf, teamCard } from './cards.ts';
import { ACTIVE, BY_LAST_NAME, listing, readingStar, viewTitle } from './page-reads.ts';
import { StarPages } from './star-pages.ts';
import { VIEW_PARTS } from './view-parts.ts';

const SOURCE = 'CoachViewComponent';

@Component({
  selector: 'app-coach-view',
  imports: [VIEW_PARTS],
  template: `
    <app-showcase
      pageName="COACHES"
      [pageTitle]="pageTitle()"
      [subject]="subject()"
      [failure]="read.error()"
      [related]="{ coach: id() }"
      (retried)="read.reload()"
    >
      @if (teamsList.isShown) {
        <ng-template appShowcaseTab="COMMON_PAGE_TITLES.TEAMS" [count]="teamsList.total()">
          <app-picture-cards
            emptyText="STAR_PAGES.IN_NO_TEAM"
            [list]="teamsList"
            [card]="cards.teamCard"
            (opened)="navigateToViewPath($event)"
          />
        </ng-template>
      }
      @if (athletesList.isShown) {
        <ng-template appShowcaseTab="USERS.ATHLETES" [count]="athletesList.total()">
          <app-picture-cards
            emptyText="STAR_PAGES.NO_ATHLETES"
            [list]="athletesList"
            [card]="cards.athleteCard"
            (opened)="pages.formatSportsActionSheetData('ATHLETES', $event)"
          />
        </ng-template>
      }
      @if (rights.can('TOURNAMENT_EVENTS', 'VIEW')) {
        <ng-template appShowcaseTab="STAR_PAGES.MATCHES">
          <app-matches-by-year page="COACHES" [query]="[['coach_id', id()]]" />
        </ng-template>
      }
    </app-showcase>
  `,
})
export class CoachViewComponent {
  readonly id = input.required<string>();
  readonly sportName = input.required<string>();
  readonly #router = inject(Router);
  readonly #texts = inject(TranslateService);

  protected readonly pages = inject(StarPages);
  protected readonly rights = inject(RightsService);
  protected readonly cards = { teamCard, athleteCard };
  protected readonly read = readingStar('COACHES', this.id, [SOURCE, 'getRecordById']);
  readonly #coach = this.read.value;
  protected readonly pageTitle = computed(() => viewTitle('COMMON_PAGE_TITLES.COACHES', this.#coach()?.playerName));
  protected readonly subject = computed((): Subject | undefined => {
    const coach = this.#coach();
    if (!coach) return undefined;
    const sportNameStr = coach.sportNameArray.map(({ NAME }) => NAME).join(', ');
    const age = coach.facts?.age && (this.#texts.instant('STAR_PAGES.AGED', coach.facts) as string);
    const lines = [sportNameStr, [coach.enterprise.enterprise_name, age].filter(Boolean).join(' · ')];
    return { id: coach._id, name: personCard(coach).title, picture: portraitOf(coach), lines };
  });

  readonly #home = () => this.#coach()?.enterprise.enterprise_id;
  protected readonly teamsList = listing(team, {
    query: () => this.#coach() && [['selectedstarid', this.id()]],
    enterpriseId: this.#home,
    log: [SOURCE, 'getTeams'],
  });
  protected readonly athletesList = listing(sportspeople.ATHLETES, {
    query: () => this.#coach() && [['selectedUserProfileId', this.id()], ACTIVE, BY_LAST_NAME],
    enterpriseId: this.#home,
    log: [SOURCE, 'getUsersByType'],
  });

  protected navigateToViewPath({ _id }: Team): Promise<boolean> {
    return this.#router.navigate(['/teamview/view', _id, this.sportName()]);
  }
}
