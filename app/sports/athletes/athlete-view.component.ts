import { Component, computed, inject, input, linkedSignal, viewChild } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { TranslatePipe } from '@ngx-translate/core';
import { figuresOf } from '../../../domain/sports/statistics/sport-figures.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import { FiguresComponent, type Figure } from '../showcase/figures.component.ts';
import { ShowcaseTabDirective } from '../showcase/showcase-tab.directive.ts';
import { ShowcaseComponent, type Subject } from '../showcase/showcase.component.ts';
import { CareerSummaryComponent } from '../statistics/career-summary.component.ts';
import { StatisticsTabsComponent } from '../statistics/statistics-tabs.component.ts';
import { personCard, portraitOf } from './cards.ts';
import { FollowButtonComponent } from './follow-button.component.ts';
import { readingStar, viewTitle } from './page-reads.ts';
import { StarTabsComponent } from './star-tabs.component.ts';
import { UserComplimentsComponent } from './user-compliments.component.ts';

const FILLER: Figure = { label: '--' };

/** An athlete as fans see them, in one of their sports at a time. */
@Component({
  selector: 'app-athlete-view',
  imports: [
    CareerSummaryComponent,
    FiguresComponent,
    FollowButtonComponent,
    MatButtonModule,
    ShowcaseComponent,
    ShowcaseTabDirective,
    StarTabsComponent,
    StatisticsTabsComponent,
    TranslatePipe,
    UserComplimentsComponent,
  ],
  templateUrl: './athlete-view.component.html',
  styles: `
    .sports {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
  `,
})
export class AthleteViewComponent {
  readonly id = input.required<string>();
  /** The athlete's first sport where the address names none. */
  readonly sportName = input<string>();
  readonly #dates = inject(DatesService);
  readonly #lookups = inject(LookupNames);

  protected readonly rights = inject(RightsService);
  protected readonly statistics = viewChild(StatisticsTabsComponent);
  protected readonly read = readingStar('ATHLETES', this.id, ['AthleteViewComponent', 'get']);
  protected readonly playerData = this.read.value;
  protected readonly isMe = computed(() => Number(this.id()) === session.me);
  protected readonly pageTitle = computed(() => viewTitle('COMMON_FIELDS.ATHLETE', this.playerData()?.playerName));

  protected readonly selectedSport = linkedSignal(() => {
    const [sports = [], key] = [this.playerData()?.sportNameArray, this.sportName()];
    return key ? sports.find(({ sport }) => sport.sport_name === key) : sports[0];
  });
  /** A team may field the athlete in a sport that the profile doesn't name. */
  protected readonly sportKey = computed(() => this.selectedSport()?.sport.sport_name ?? this.sportName());
  protected readonly hasFigures = computed(() => !!figuresOf(this.sportKey()));

  protected readonly subject = computed((): Subject | undefined => {
    const player = this.playerData();
    if (!player) return undefined;
    const lines = [player.nick_name && `“${player.nick_name}”`, player.enterprise.enterprise_name];
    return { id: player._id, name: personCard(player).title, picture: portraitOf(player), lines };
  });
  protected readonly facts = computed((): Figure[] => {
    const { height, weight, country, age, date_of_birth } = this.playerData()?.facts ?? {};
    const first = [
      { label: 'STAR_PAGES.HEIGHT', value: height, unit: 'cm' },
      { label: 'STAR_PAGES.WEIGHT', value: weight, unit: 'kg' },
      { label: 'STAR_PAGES.COUNTRY', value: country && this.#lookups.lookupLanguageTranslations(country.lookup_id) },
      { label: 'STAR_PAGES.AGE', value: age },
    ];
    if (age !== undefined && !date_of_birth) return first;
    const born = date_of_birth && this.#dates.dbTimezoneFormat(date_of_birth);
    return [...first, { label: 'STAR_PAGES.BORN', value: born }, FILLER, FILLER, FILLER];
  });
}
