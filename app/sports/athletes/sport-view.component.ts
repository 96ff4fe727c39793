import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { Router } from '@angular/router';
import { sportspeople, type SportspersonType } from '../../../domain/sports/athletes/sportsperson.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import type { StarCard } from '../../../domain/sports/teams/squad-member.ts';
import { team, type Team, type TeamMemberEntry } from '../../../domain/sports/teams/team.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { DropdownSingleselectComponent } from '../../framework/controls/dropdown-singleselect.component.ts';
import { ReadMoreComponent } from '../../framework/views/read-more.component.ts';
import { SportNames } from '../../social/index.ts';
import { GrowingList } from '../../framework/lists/growing-list.ts';
import type { Subject } from '../showcase/showcase.component.ts';
import { sportPicture } from '../teams/pictures.ts';
import { athleteCard, memberCard, personCard, teamCard } from './cards.ts';
import { ACTIVE, BY_LAST_NAME, listing, reading, readingRecord, readingTopPlayers, viewTitle } from './page-reads.ts';
import { StarPages } from './star-pages.ts';
import { VIEW_PARTS } from './view-parts.ts';

const SOURCE = 'SportViewComponent';
const TEAMS_PER_PAGE = 5;

/** A sport as the selected enterprise plays it. */
@Component({
  selector: 'app-sport-view',
  imports: [VIEW_PARTS, DropdownSingleselectComponent, ReadMoreComponent],
  templateUrl: './sport-view.component.html',
  styles: `
    app-dropdown-singleselect {
      max-width: 360px;
    }
  `,
})
export class SportViewComponent {
  readonly id = input.required<string>();
  readonly #teams = inject(Collections).of(team);
  readonly #pages = inject(StarPages);
  readonly #router = inject(Router);
  readonly #names = inject(SportNames);
  readonly #enterprise = inject(RecordLookups).getSelcetedEnterpriseObj();

  protected readonly rights = inject(RightsService);
  protected readonly cards = { athleteCard, memberCard, personCard, teamCard };
  protected readonly read = readingRecord(sport, this.id, [SOURCE, 'get']);
  protected readonly viewdata = this.read.value;
  protected readonly pageTitle = computed(() =>
    viewTitle('COMMON_PAGE_TITLES.SPORTS', this.#names.of(this.viewdata()?.display_name)),
  );
  protected readonly subject = computed((): Subject | undefined => {
    const one = this.viewdata();
    const lines = [this.#enterprise.enterprise_name];
    return (
      one && {
        id: one._id,
        name: this.#names.of(one.display_name),
        cover: sportPicture(one),
        hasNoPortrait: true,
        lines,
      }
    );
  });

  protected readonly topPlayers = readingTopPlayers(() => this.viewdata()?._id, [SOURCE, 'getTopPlayers']).value;
  protected readonly teamsList = listing(team, {
    query: () => [['sport_id', this.id()], ACTIVE],
    limit: TEAMS_PER_PAGE,
    log: [SOURCE, 'getTeams'],
  });
  protected readonly people = (['ATHLETES', 'COACHES'] as const).map((type) => ({
    type,
    card: type === 'ATHLETES' ? athleteCard : personCard,
    list: listing(sportspeople[type], {
      query: () => [['sports.sport_id', this.id()], ACTIVE, BY_LAST_NAME],
      log: [SOURCE, 'getAllRecords'],
    }),
  }));

  readonly #options = reading(
    () => (this.teamsList.isShown ? this.id() : undefined),
    (id) =>
      this.#teams.pick([
        ['enterprise.enterprise_id', this.#enterprise.enterprise_id],
        ['sport_id', id],
      ]),
    [SOURCE, 'getTeamsListData'],
  );
  protected readonly teamsListData = computed(() => (this.#options.value() ?? []).toSorted((a, b) => b.ID - a.ID));
  protected readonly selectedTeam = linkedSignal(() => this.teamsListData()[0]?.ID ?? 0);
  protected readonly teamMembers = new GrowingList({
    params: this.selectedTeam,
    read: async (id) => {
      const rows = id ? (await this.#teams.get(id, [], true)).team_members : [];
      return { rows, totalCount: rows.length, pages: 1 };
    },
    key: (member) => member,
    log: [SOURCE, 'getTeamViewData'],
  });

  protected navigateToUsers(type: SportspersonType, person: StarCard): Promise<unknown> {
    return this.#pages.open(type, person, this.viewdata()!.sport_name);
  }
  protected getPlayerProfile(member: TeamMemberEntry): Promise<unknown> {
    return this.#pages.getPlayerProfile(member, this.viewdata()!.sport_name);
  }
  protected navigateToTeamView({ _id }: Team): Promise<boolean> {
    return this.#router.navigate(['/teamview/view', _id, this.viewdata()!.sport_name]);
  }
  protected edit(): Promise<boolean> {
    return this.#router.navigate(['/sports/sports', this.id(), 'edit']);
  }
}
