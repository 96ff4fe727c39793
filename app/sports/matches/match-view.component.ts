/*
 * Shows one match with its sides, facts and statistics, and decides which buttons and tabs the
 * person gets. `read` loads the match for the `id` input, and `match` passes it on once it is
 * there. The heading, the facts and the conditions for editing and entering are computed from
 * `match`, so they follow when another id comes in. The list of sides waits for the same match,
 * because `getSides` needs the whole record. The methods at the end react to the person and mostly
 * navigate.
 */
import {
  Component,
  computed,
  inject,
  Injector,
  input,
  resource,
  runInInjectionContext,
  signal,
  viewChild,
} from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { displayStatusOf, isOpenEvent } from '../../../domain/events/event-rules.ts';
import { isPrivileged } from '../../../domain/records/actor.ts';
import { participantDisplayName } from '../../../domain/sports/statistics/participant-name.ts';
import { categoriesOf } from '../../../domain/sports/statistics/sport-figures.ts';
import { hasStatistics } from '../../../domain/sports/tournaments/stats-redirect.ts';
import type { TournamentEvent } from '../../../domain/sports/tournaments/tournament-event.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { LoggerService } from '../../core/logger.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import type { PageTitleItem } from '../../framework/header/page-header-items.ts';
import { toneOf } from '../../framework/table/record-state.ts';
import { SportNames } from '../../social/index.ts';
import { FiguresComponent, type Figure } from '../showcase/figures.component.ts';
import { GrowingList } from '../../framework/lists/growing-list.ts';
import { PictureCardsComponent, type PictureCard } from '../showcase/picture-cards.component.ts';
import { ShowcaseTabDirective } from '../showcase/showcase-tab.directive.ts';
import { ShowcaseComponent, type Subject } from '../showcase/showcase.component.ts';
import { StatisticsTabsComponent } from '../statistics/statistics-tabs.component.ts';
import { pictureAt } from '../teams/pictures.ts';
import { TeamPages } from '../teams/team-pages.ts';
import { EventParticipantService, isFreeEntry, type Side } from './event-participant-service.ts';
import { freeEntryUrl } from './participant-paths.ts';

const SOURCE = 'SportTournamentEventViewComponent';

/** A match as fans see it: who plays, when and where, the statistics and the media. */
@Component({
  selector: 'app-sport-tournament-event-view',
  imports: [
    FiguresComponent,
    MatButtonModule,
    PictureCardsComponent,
    ShowcaseComponent,
    ShowcaseTabDirective,
    StatisticsTabsComponent,
    TranslatePipe,
  ],
  templateUrl: './match-view.component.html',
  styleUrl: './match-view.component.scss',
})
export class SportTournamentEventViewComponent {
  readonly id = input.required<string>();
  readonly #service = inject(EventParticipantService);
  readonly #teams = inject(TeamPages);
  readonly #rights = inject(RightsService);
  readonly #dates = inject(DatesService);
  readonly #router = inject(Router);
  /**
   * Kept for `goToTeamView`, which needs an injection context long after construction.
   */
  readonly #injector = inject(Injector);
  readonly #logger = inject(LoggerService);
  readonly #names = inject(SportNames);

  protected readonly pageTitle: PageTitleItem[] = [
    { key: 'COMMON_PAGE_TITLES.TOURNAMENT_EVENT' },
    { key: '', value: '-' },
    { key: 'COMMON_BUTTONS.BUTTON_VIEW' },
  ];
  /**
   * Read once, when the component is created. The fields above must be initialised first, since
   * `#rights` is used here.
   */
  protected readonly enabledTabsJSON = {
    PARTICIPANTS: this.#rights.page('TOURNAMENT_EVENT_PARTICIPANTS'),
    STATS: this.#rights.can('TOURNAMENT_EVENT_STATS', 'VIEW'),
  };
  /**
   * Undefined as long as the template does not render the statistics.
   */
  protected readonly statistics = viewChild(StatisticsTabsComponent);
  protected readonly show = signal(true);

  protected readonly read = resource({
    params: this.id,
    loader: ({ params: id }) =>
      this.#service.getEventDetails(id).catch((error: unknown) => {
        // The error is logged and thrown again. Without the second step the resource would count
        // as loaded, with `undefined` for a match.
        this.#logger.setLoggerError(SOURCE, 'getRecordById', error);
        throw error;
      }),
  });
  /**
   * `hasValue()` has to come first, because `value()` throws when the resource has failed.
   * Everything below can thus treat a failed match like one that is still loading: as undefined.
   */
  protected readonly match = computed(() => (this.read.hasValue() ? this.read.value() : undefined));
  /**
   * The parameters are undefined until the match has loaded, and stay so for a person without the
   * right to the participants. The sides arrive all at once, so the reply is declared as a single
   * page: two sides give a `totalCount` of 2 and `pages` of 1.
   */
  protected readonly participantsList = new GrowingList({
    params: () => (this.enabledTabsJSON.PARTICIPANTS ? this.match() : undefined),
    read: async (match) => {
      const rows = await this.#service.getSides(match);
      return { rows, totalCount: rows.length, pages: 1 };
    },
    key: (side) => side,
    log: [SOURCE, 'getAllRecords'],
  });

  /**
   * The clock is no signal, so passing time alone does not renew the status; it is worked out
   * again when the match changes. Empty names are filtered out before joining: "Soccer" and "City
   * Cup" give "Soccer · City Cup", while a missing sport leaves "City Cup" without a separator.
   */
  protected readonly subject = computed((): Subject | undefined => {
    const match = this.match();
    if (!match) return undefined;
    const status = displayStatusOf(match, new Date());
    const cover = pictureAt(match.iot_event_image_path, match.iot_event_image_name);
    return {
      id: match._id,
      name: match.iot_event_name,
      cover,
      hasNoPortrait: !!cover,
      lines: [
        [this.#names.of(match.sport_id.display_name), match.tournament.tournament_name].filter(Boolean).join(' · '),
      ],
      badge: { label: `EVENTS.STATUS_${status}`, tone: toneOf(status) },
    };
  });
  /**
   * Both dates get the zone code appended and so are never empty. The filter at the end can
   * therefore drop just the venue, and before the match is loaded there are no facts at all.
   */
  protected readonly facts = computed((): Figure[] => {
    const match = this.match();
    if (!match) return [];
    const { timeZoneCode } = this.#dates.getLoginUserTimeZoneDateFormat();
    const withZone = (date: string) => `${this.#dates.dbTimezoneFormatWithHours(date)} ${timeZoneCode}`;
    return [
      { label: 'COMMON_FIELDS.START_DATE', value: withZone(match.start_datetime) },
      { label: 'COMMON_FIELDS.END_DATE', value: withZone(match.end_datetime) },
      { label: 'COMMON_ADDRESS_BLOCK.VENUE', value: match.address?.venue },
    ].filter(({ value }) => value);
  });
  /**
   * Takes both the right to the statistics and a sport for which `categoriesOf` knows at least one
   * category.
   */
  protected readonly hasStatistics = computed(
    () => this.enabledTabsJSON.STATS && categoriesOf(this.match()?.sport_id.sport_name ?? '').length > 0,
  );
  /**
   * Calls the imported `hasStatistics`, which judges the match at the present time, and not the
   * signal of the same name above, which is reached through `this`.
   */
  protected readonly offersEntry = computed(() => {
    const match = this.match();
    return !!match && hasStatistics(match, new Date());
  });
  protected readonly isEditAction = computed(() => {
    const match = this.match();
    return !!match && this.#getIsEditAction(match);
  });

  /**
   * An invited enterprise "North School" with the team "Lions" gives the line "North School
   * (Lions)". A side without an invitation gets its line from `participantDisplayName`, which is
   * told the host. The match can be asserted because sides are read after it has loaded. Being an
   * arrow function, this keeps its `this` when passed on as a value.
   */
  protected readonly cardOf = (side: Side): PictureCard => {
    const invited = isFreeEntry(side)
      ? side.invited_enterprise_name
      : side.tournament_event_invited_enterprise_id?.enterprise.enterprise_name;
    const host = this.match()!.enterprise.enterprise_id;
    return {
      title: side.team.team_short_name,
      line: invited ? `${invited} (${side.team.team_name})` : participantDisplayName(side, host),
      picture: isFreeEntry(side) ? null : pictureAt(side.team.team_image_path, side.team.team_image_name),
      initialsOf: side.team.team_name,
    };
  };

  protected toggle(): void {
    this.show.update((isOpen) => !isOpen);
  }

  protected edit(): Promise<boolean> {
    return this.#router.navigate(['/selvano/tournamentevents', this.id(), 'edit']);
  }

  /**
   * A registered team opens by its team id and sport. A free entry goes to its own page, addressed
   * by the invitation. `freeEntryUrl` calls `inject`, which fails in an event handler, hence the
   * stored injector.
   */
  protected goToTeamView(side: Side): Promise<unknown> {
    if (!isFreeEntry(side)) return this.#teams.open(side.team.team_id, side.iot_event.sport_id);
    return this.#router.navigateByUrl(
      runInInjectionContext(this.#injector, () =>
        freeEntryUrl('view', side.tournament_event_invited_enterprise_id, side),
      ),
    );
  }

  /** Its creator and the administrators, as long as the server would take the change. */
  #getIsEditAction(match: TournamentEvent): boolean {
    // Being the creator or privileged is not enough: the person also needs the edit right, and the
    // match must still be open at this moment.
    const isTheirs = match.created_by?._id === session.me || isPrivileged(session);
    return isTheirs && this.#rights.can('TOURNAMENT_EVENTS', 'EDIT') && isOpenEvent(match, new Date());
  }
}
