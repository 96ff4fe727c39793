/*
 * Brings together the two things a board needs, its layout and the place it is about (enterprise,
 * event, team), and opens the board once both are known. They arrive on their own, in either
 * order, and one effect joins them. The board named lumora picks its place from the running events
 * and their teams, and counts down to the next event when none runs; other boards take theirs from
 * the address or from their widgets. While an event is chosen, a timer keeps asking whether it
 * still runs. The choice goes to the device's storage and into the address, from where later
 * lookups read it again.
 */
import { Component, computed, effect, inject, resource, signal, untracked } from '@angular/core';
import { MatButtonModule } from '@angular/material/button';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { columnSizesEnum } from '../../../domain/constants/vocabulary.ts';
import { event as anyEvent, type Event } from '../../../domain/events/event.ts';
import { liveEvent, timeLeft } from '../../../domain/events/live/live-event.ts';
import type { Board } from '../../../domain/reports/dashboards/board.ts';
import { eventIn } from '../../../domain/reports/dashboards/dashboard.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { LocalStorageUtils, storedObject } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { Platform } from '../../core/platform/platform.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { Collections } from '../../core/rest/collections.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { Screen } from '../../core/screen.ts';
import { NextEvent } from '../../events/index.ts';
import { DropdownSingleselectComponent } from '../../framework/controls/dropdown-singleselect.component.ts';
import type { FieldChange } from '../../framework/controls/field-control.ts';
import { optionOf, type OptionId } from '../../framework/controls/option.ts';
import type { PageTitleItem } from '../../framework/header/page-header-items.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { WidgetGridComponent } from '../../framework/widget-grid/widget-grid.component.ts';
import { DashboardService, LiveBoard } from '../../reports/index.ts';
import { HealthDeviceService } from '../../core/devices/health-device-service.ts';
import { BoardHeartRate } from './board-heart-rate.ts';
import { BoardWhistles } from './board-whistles.ts';
import { BoardWidgetComponent } from './board-widget.component.ts';
import { placedWidgets, type PlacedWidget } from './placed-widget.ts';
import { PlayBoard, type PlayPlace } from './play-board.ts';
import { SponsorAds } from './sponsor-ads.ts';
import { UntilLeave } from './until-leave.ts';
import { WidgetEffects } from './widget-effects.ts';

/**
 * Both come from PlayPlace, so an option that the person picks can go into a place as it is.
 */
type BoardEvent = NonNullable<PlayPlace['event']>;
type BoardTeam = NonNullable<PlayPlace['team']>;

/** A match has no more teams than this. */
const MOST_TEAMS = 200;
/** So often the board reads whether its match still runs: the times may be moved, and the match called off. */
const LOOK_MS = 60_000;
/** Any other board is called by its dashboard's name. */
const TITLES: Readonly<Record<string, PageTitleItem>> = {
  lumora: { key: 'PLAY_BOARD.PAGE' },
  vantro: { key: 'PLAY_BOARD.FITNESS' },
};
/**
 * Keyed by what device() can answer; a new device name needs its number of columns here.
 */
const COLUMNS = { mobile: 3, tab: 6, web: 10 } as const;

/** The board on a fan's phone: the fitness board, or the play board of a match and a team. */
@Component({
  selector: 'app-iot-dashboard',
  imports: [
    BoardWidgetComponent,
    DropdownSingleselectComponent,
    MatButtonModule,
    PageheaderComponent,
    RouterLink,
    TranslatePipe,
    WidgetGridComponent,
  ],
  providers: [BoardHeartRate, BoardWhistles, LiveBoard, NextEvent, PlayBoard, SponsorAds, UntilLeave, WidgetEffects],
  templateUrl: './iot-dashboard.component.html',
  styleUrl: './iot-dashboard.component.scss',
})
export class IotDashboardComponent {
  readonly #route = inject(ActivatedRoute);
  readonly #router = inject(Router);
  readonly #dashboards = inject(DashboardService);
  readonly #collections = inject(Collections);
  readonly #next = inject(NextEvent);
  readonly #running = inject(UntilLeave);
  readonly #logger = inject(LoggerService);
  readonly #screen = inject(Screen);
  /**
   * Read once, when the component is built. The requests for layouts, events and teams use this
   * enterprise, while the place that is opened may carry the event's own.
   */
  readonly #enterprise = inject(RecordLookups).getSelcetedEnterpriseObj();

  /**
   * The route's parameter wins over its fixed data. The name comes from a snapshot and serves
   * three ends: it decides how the board finds its event, it picks the title, and it is the name
   * under which the layout is fetched.
   */
  protected readonly parameterName = String(this.#route.snapshot.params['name'] ?? this.#route.snapshot.data['name']);
  protected readonly isLumora = this.parameterName === 'lumora';
  protected readonly titles = [TITLES[this.parameterName] ?? { value: this.parameterName }];
  protected readonly isEnableDevice = inject(RightsService).page('DEVICE_SETTINGS');
  protected readonly isShareEnabled = !inject(Platform).isBrowserApp();
  protected readonly isShareBtnSize = this.isShareEnabled
    ? columnSizesEnum.COLUMN_SIZE_FIVE
    : columnSizesEnum.COLUMN_SIZE_SIX;
  protected readonly board = inject(PlayBoard);
  protected readonly heartRate = inject(BoardHeartRate);
  readonly #whistles = inject(BoardWhistles);
  readonly #live = inject(LiveBoard);

  protected readonly activeEventsOptions = signal<readonly BoardEvent[]>([]);
  protected readonly teamsOptions = signal<readonly BoardTeam[]>([]);
  protected readonly selectedEvent = signal<BoardEvent | undefined>(undefined);
  /** The match of the address isn't running, so another one's board is shown. */
  protected readonly isOthersBoard = signal(false);
  /**
   * Each new object set here opens the board again, even for the same event and team. Undefined
   * means that nothing is chosen, and the opening effect then does nothing.
   */
  readonly #place = signal<PlayPlace | undefined>(undefined);
  /** The fitness board waits for the person's wearable. */
  readonly #isEquipped = signal(this.parameterName !== 'vantro');

  /**
   * With no event running, exactly one of this and isErrorMessage is true, depending on whether a
   * next event is known. Choosing an event clears both.
   */
  protected readonly isenabledtimer = signal(false);
  protected readonly isErrorMessage = signal(false);
  /**
   * Moved by the clock once a second. The countdown recomputes because this signal changes, since
   * the deadline itself stays the same.
   */
  readonly #now = signal(new Date());
  protected readonly remaining = computed(() => {
    const { days, hours, minutes, seconds } = timeLeft(this.#next.deadline() ?? '', this.#now());
    return [
      { value: days, unit: 'TIME_LEFT.DAYS' },
      { value: hours, unit: 'TIME_LEFT.HOURS' },
      { value: minutes, unit: 'TIME_LEFT.MINUTES' },
      { value: seconds, unit: 'NEW_VARIABLES.SEC' },
    ];
  });

  /**
   * The phone check comes first, so a window that passes both checks counts as mobile. As a
   * computed string it notifies its readers when the answer changes, not at each change of size,
   * which spares the layout a new request.
   */
  protected readonly device = computed(() => {
    if (this.#screen.phoneWindow()) return 'mobile';
    return this.#screen.phoneFrame() ? 'tab' : 'web';
  });
  protected readonly columns = computed(() => COLUMNS[this.device()]);
  /**
   * Fetched again when the device changes. Until the new layout is there hasValue() is false, so
   * the effects below wait instead of opening the board with the former one.
   */
  protected readonly layout = resource({
    params: this.device,
    loader: ({ params: device }) =>
      this.#dashboards.getBoard(this.#enterprise.enterprise_id, this.parameterName, device),
  });

  constructor() {
    const devices = inject(HealthDeviceService);
    void inject(SponsorAds).sponsorBannersData();
    effect(() => {
      // Both signals are read before the test, so the effect depends on each of them from its
      // first run. The check of hasValue() is needed because value() throws after a failed
      // request.
      const [layout, place] = [this.layout.hasValue() ? this.layout.value() : undefined, this.#place()];
      // Opening a board reads and writes many signals. Untracked, they don't become dependencies
      // of this effect, which would otherwise run again for changes that it made itself.
      if (layout && place) untracked(() => this.#initializeComponent(place, placedWidgets(layout)));
    });
    // This board finds its events without the layout, so it starts at once. The others wait for
    // the layout, because its widgets may name the event.
    if (this.isLumora) void this.getActiveEvents(true);
    else
      effect(() => {
        const layout = this.layout.hasValue() && this.layout.value();
        if (layout && this.#isEquipped()) untracked(() => void this.#openFixed(layout));
      });
    // From here on it is about the fitness board alone. The connection is asked for once the
    // devices are restored; a connected one sets the signal that the effect above waits for, and
    // without one the person is sent to the device list, unless they have left in the meantime.
    if (this.#isEquipped()) return;
    void devices.restored.then(() => {
      if (devices.deviceIsConnected()) this.#isEquipped.set(true);
      else if (this.#isShown()) void this.#router.navigateByUrl('/devicesettings/list', { replaceUrl: true });
    });
  }

  /** Boards without a choice are about the event of their address, or else the one that their widgets name. */
  async #openFixed({ widgets }: Board): Promise<void> {
    // Without the parameter Number gives NaN, which is falsy, so the event of the widgets is
    // taken. An address with parentId 42 gives 42, whatever the widgets name.
    const id = Number(this.#route.snapshot.params['parentId']) || eventIn(widgets);
    const match =
      id &&
      (await this.#collections
        .of(anyEvent)
        .get(id)
        .catch(() => undefined));
    // No id, or a request that failed, still opens the board, but for the enterprise as a whole,
    // without event and team.
    if (!match) return this.#place.set({ enterprise: this.#enterprise });
    // The record's fields get the names that PlayPlace uses, ID and NAME. The enterprise is the
    // event's own here, not the selected one.
    const { _id: ID, event_name: NAME, end_datetime, enterprise } = match;
    this.#place.set({ enterprise, event: { ID, NAME, end_datetime, enterprise } });
  }

  /**
   * Runs again for each new place or layout, for example after a change of team or when the window
   * becomes a phone's. The play board comes first: its open() still sends what the person did at
   * the former place before it takes the new one.
   */
  #initializeComponent(place: PlayPlace, widgets: PlacedWidget[]): void {
    this.board.open(place, widgets);
    const { enterprise, event } = place;
    const iot_event = event && { iot_event_id: event.ID, iot_event_name: event.NAME };
    this.#live.start({ enterprise, event: iot_event }, { keepsWhistles: false });
    this.heartRate.start();
    this.#whistles.start();
  }

  /**
   * Called when the page opens, by the timers and when an event is over. A failed request is
   * logged and then goes the way of an empty list: no options, and the countdown instead of a
   * board.
   */
  protected async getActiveEvents(isOpening = false): Promise<void> {
    const events = await this.#dashboards.getActiveEvents(this.#enterprise.enterprise_id).catch((error: unknown) => {
      this.#logger.setLoggerError('IotDashboardComponent', 'getActiveEvents', error);
      return undefined;
    });
    this.activeEventsOptions.set(events ?? []);
    const { queryParams, params } = this.#route.snapshot;
    // The query goes before the path, because #open writes the person's choice there. With eventId
    // 12 and running events 7 and 9, asked is undefined, the board of 7 opens and isOthersBoard
    // becomes true. With no id at all, wanted is NaN: it equals no ID and is falsy, so the first
    // event opens without that notice.
    const wanted = parseInt(queryParams['eventId'] ?? params['parentId'], 10);
    const asked = events?.find(({ ID }) => ID === wanted);
    if (!asked && isOpening) this.#tellOfEnd(wanted);
    const event = asked ?? events?.[0];
    this.isOthersBoard.set(!!wanted && !asked);
    await (event ? this.#choose(event) : this.#getfeatureEventsList());
  }

  async #getfeatureEventsList(): Promise<void> {
    this.#place.set(undefined);
    await this.#next.getFutureEvents(liveEvent, [['enterprise.enterprise_id', this.#enterprise.enterprise_id]]);
    const deadline = this.#next.deadline();
    this.isenabledtimer.set(!!deadline);
    this.isErrorMessage.set(!deadline);
    // Set with or without a deadline, so an event that was not announced still shows up at the
    // next look.
    this.#running.after('look', LOOK_MS, () => void this.getActiveEvents());
    if (!deadline) return;
    this.#running.every('clock', 1000, () => {
      this.#now.set(new Date());
      // The deadline counts as reached when the tick equals it. The clock ends before the events
      // are read, so it doesn't ask for them again every second.
      if (new Date(deadline) > this.#now()) return;
      this.#running.end('clock');
      void this.getActiveEvents();
    });
  }

  protected changeEvent({ value }: FieldChange<OptionId>): void {
    const event = optionOf(this.activeEventsOptions(), value);
    // The person has now picked for themselves, so the notice about another event's board goes
    // away.
    this.isOthersBoard.set(false);
    if (event) void this.#choose(event);
  }

  protected changeTeam({ value }: FieldChange<OptionId>): void {
    // A value that matches no option gives undefined, and the board then opens for the event
    // without a team.
    this.#open(optionOf(this.teamsOptions(), value));
  }

  async #choose(event: BoardEvent): Promise<void> {
    // Set before the teams are requested: the check after the wait compares against it.
    this.selectedEvent.set(event);
    this.isenabledtimer.set(false);
    this.isErrorMessage.set(false);
    const teams = await this.#teamsOf(event).catch((error: unknown) => {
      this.#logger.setLoggerError('IotDashboardComponent', 'getTeams', error);
      return [];
    });
    // If the person picks event 7 and then 9 before the teams of 7 arrive, the answer for 7 finds
    // 9 selected and stops here. Otherwise it would put the teams of 7 under event 9.
    if (event !== this.selectedEvent()) return;
    this.teamsOptions.set(teams);
    // The team of the address is kept if it takes part in this event, else the first one is taken.
    // With no teams, or after a failed request, the event opens without a team.
    this.#open(optionOf(teams, this.#route.snapshot.queryParams['teamId']) ?? teams[0]);
    this.#follow(event);
  }

  #follow(event: BoardEvent): void {
    // An event that ends in 25 seconds is looked at after 25 seconds, one that ends in two hours
    // after 60. If the look itself fails, the event counts as still running in the second case and
    // as over in the first.
    const left = Date.parse(event.end_datetime) - Date.now();
    this.#running.after('look', Math.min(left, LOOK_MS), async () => {
      const events = await this.#dashboards
        .getActiveEvents(this.#enterprise.enterprise_id)
        .catch(() => (left > LOOK_MS ? [event] : []));
      // Compared by ID and not as objects: after the first look, event is a fresh copy from the
      // server, while selectedEvent still holds the one that was picked.
      if (event.ID !== this.selectedEvent()?.ID) return;
      const running = optionOf(events, event.ID);
      if (running) {
        // Stores the event with its current times but leaves the place alone, so the board isn't
        // opened again at each look. The next look is planned from the new end time.
        this.#remember(running, this.#place()?.team);
        return this.#follow(running);
      }
      this.#dashboards.toastMsgForLumoraDashboardDisplay();
      void this.getActiveEvents();
    });
  }

  /** Wearables count their readings for this event until it ends. */
  #remember(event?: BoardEvent, team?: BoardTeam): void {
    // Replaces the whole entry, so the device knows one event and team at a time.
    LocalStorageUtils.storeValue(storageKeysEnum.EVENT_INFO, { ...event, team });
  }

  /** Only the event that was chosen last is known here once it no longer runs. */
  #tellOfEnd(eventId: number): void {
    if (storedObject<Event>(storageKeysEnum.EVENT_INFO)?._id === eventId) this.#dashboards.getLumoraDashBoard();
  }

  async #teamsOf({ ID }: BoardEvent): Promise<BoardTeam[]> {
    const { rows } = await this.#collections.of(eventParticipant).list([
      ['enterprise.enterprise_id', this.#enterprise.enterprise_id],
      ['iot_event.iot_event_id', ID],
      ['is_enabled', true],
      ['limit', MOST_TEAMS],
    ]);
    // The team's own fields are spread last and would win over ID and NAME if it had fields of
    // these names.
    return rows.map(({ team }) => ({ ID: team.team_id, NAME: team.team_name, ...team }));
  }

  /** The address keeps the choice for a reload. */
  #open(team?: BoardTeam): void {
    const event = this.selectedEvent();
    this.#remember(event, team);
    // Setting the place is what opens the board, and it happens whether or not the page is still
    // shown; only the change of address depends on that.
    this.#place.set({ enterprise: event?.enterprise ?? this.#enterprise, event, team });
    if (!this.#isShown()) return;
    void this.#router.navigate([], {
      relativeTo: this.#route,
      queryParams: { eventId: event?.ID, teamId: team?.ID },
      queryParamsHandling: 'merge',
      replaceUrl: true,
    });
  }

  /** Events and wearables may answer when the person has left or is leaving, and must not call them back. */
  #isShown(): boolean {
    // The query is ignored in the comparison since #open changes it itself. A navigation under way
    // counts as leaving, even while the address is still this page's.
    const own = this.#router.createUrlTree([], { relativeTo: this.#route });
    const ignored = { queryParams: 'ignored', matrixParams: 'ignored', fragment: 'ignored' } as const;
    return !this.#router.currentNavigation() && this.#router.isActive(own, { paths: 'exact', ...ignored });
  }
}
