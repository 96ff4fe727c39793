/*
 * Loads a match with its board layout and teams, and then keeps the widgets up to date from the
 * messages of the event's room. Each figure in a message finds its widget through an index by
 * figure name; it is merged into what that widget already shows and written to the device. A
 * figure that rises sets off fireworks and, where the widget has them, its sound and animation.
 * Widgets have to be placed before the room is listened to, as messages are matched against them.
 * Apart from that, a size observer keeps the board scaled to its element.
 */
import {
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  resource,
  signal,
  untracked,
  viewChild,
  ViewEncapsulation,
} from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { event } from '../../../domain/events/event.ts';
import {
  hallRoomOf,
  LEADERBOARD,
  type FigureKey,
  type LeaderboardEntry,
  type LiveEventMessage,
  type LiveFigure,
} from '../../../domain/health/boards/board-messages.ts';
import { filledWidget, type WidgetFigures } from '../../../domain/health/boards/board-widgets.ts';
import { risingFigure, type LastFigures } from '../../../domain/health/boards/rising-figure.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { LocalStorageUtils, storedObject } from '../../core/local-storage.ts';
import { SafeMarkupPipe } from '../../core/markup/safe-markup.ts';
import { Collections } from '../../core/rest/collections.ts';
import { Screen } from '../../core/screen.ts';
import { SocketService } from '../../core/sockets/socket-service.ts';
import { MediaUrls } from '../../core/sync/media-urls.ts';
import { ButtonComponent } from '../../framework/controls/button.component.ts';
import { PageheaderComponent } from '../../framework/header/page-header.component.ts';
import { AvatarComponent } from '../../framework/table/avatar.component.ts';
import { RecordUnreadComponent } from '../../framework/views/record-unread.component.ts';
import { wallZoom } from '../../framework/widget-grid/wall-zoom.ts';
import { WidgetGridComponent } from '../../framework/widget-grid/widget-grid.component.ts';
import {
  boardRoom,
  CheersCountComponent,
  DashboardService,
  FansLeaderboardComponent,
  WidgetComponent,
} from '../../reports/index.ts';
import { placedWidgets, type PlacedWidget } from './placed-widget.ts';
import { UntilLeave } from './until-leave.ts';
import { WidgetEffects } from './widget-effects.ts';

/** The dashboard that holds the layout. An enterprise can have its own of that name. */
const BOARD = 'Event screen';
/**
 * SHOW_MS is how long the fireworks last and how long a widget stays raised; both numbers are also
 * handed to the animation.
 */
const [AGAIN_MS, SHOW_MS] = [3000, 6000];
/** Pictures keep their whole path and name, even where these look like numbers. */
const PICTURE = ['user_image_path', 'user_image_name'];
/** In pixels: the room above the widgets. */
const HEADER = 96;
const [BURSTS, SPARKS] = [7, 18];
const COLUMNS = { mobile: 3, bigscreen: 16 } as const;

/**
 * Without a figure a widget is still drawn, but no message reaches it.
 */
interface HallWidget extends PlacedWidget {
  /** The figure of the messages that it shows. */
  readonly figure?: FigureKey | typeof LEADERBOARD;
}

/** Each widget keeps its figures on the device, by event. */
type EventFigures = Readonly<Record<string, WidgetFigures | undefined>>;

/**
 * Cheers and the leaderboard are known by their kind, all others by the element in their click
 * information. A widget that has neither gives undefined.
 */
function figureOf({ kind, click_widget_info }: PlacedWidget): HallWidget['figure'] {
  if (kind === 'cheers') return 'CHEERS';
  return kind === 'leaderboard' ? LEADERBOARD : (click_widget_info.wellness_element as FigureKey | undefined);
}

/** The screen in the hall of a running event. */
@Component({
  selector: 'app-live-event-dashboard',
  imports: [
    AvatarComponent,
    ButtonComponent,
    CheersCountComponent,
    FansLeaderboardComponent,
    PageheaderComponent,
    RecordUnreadComponent,
    SafeMarkupPipe,
    TranslatePipe,
    WidgetComponent,
    WidgetGridComponent,
  ],
  providers: [UntilLeave, WidgetEffects],
  templateUrl: './live-event-dashboard.component.html',
  styleUrl: './live-event-dashboard.component.scss',
  // The widgets bring markup of their own.
  encapsulation: ViewEncapsulation.None,
})
export class LiveEventDashboardComponent {
  readonly #dashboards = inject(DashboardService);
  readonly #collections = inject(Collections);
  readonly #sockets = inject(SocketService);
  readonly #media = inject(MediaUrls);
  readonly #screen = inject(Screen);
  readonly #running = inject(UntilLeave);
  readonly #effects = inject(WidgetEffects);
  readonly #params = inject(ActivatedRoute).snapshot.params;

  /**
   * Besides the requests, this number is the key under which each widget's stored figures are
   * kept, so two events on the same board don't mix.
   */
  readonly selectedEvent = Number(this.#params['eventId'] ?? this.#params['parentId']);
  protected readonly mayFillScreen = document.fullscreenEnabled;
  protected readonly device = computed(() => (this.#screen.phoneWindow() ? 'mobile' : 'bigscreen'));
  protected readonly columns = computed(() => COLUMNS[this.device()]);
  protected readonly loaded = resource({
    params: this.device,
    loader: async ({ params: device }) => {
      // The match has to come first, since its enterprise says whose board to fetch. Board and
      // teams don't depend on each other and load side by side. If one of the three fails, there
      // is no value, so no widgets are placed and no room is joined.
      const match = await this.#collections.of(event).get(this.selectedEvent);
      const { enterprise_id } = match.enterprise;
      const [board, teams] = await Promise.all([
        this.#dashboards.getBoard(enterprise_id, BOARD, device),
        this.#teams(enterprise_id),
      ]);
      return { match, board, teams };
    },
  });

  /**
   * Asks hasValue() first because value() throws when loading has failed. The template gets
   * undefined here, and an empty list for the teams.
   */
  protected readonly match = computed(() => (this.loaded.hasValue() ? this.loaded.value().match : undefined));
  protected readonly teams = computed(() => (this.loaded.hasValue() ? this.loaded.value().teams : []));
  protected readonly bursts = Array.from({ length: BURSTS }, (_, burst) => burst);
  /**
   * Even steps from 0 to 17/18; 1 itself is left out.
   */
  protected readonly sparks = Array.from({ length: SPARKS }, (_, spark) => spark / SPARKS);

  /**
   * #widgetIndexesJson holds positions in this very list, so the two have to be replaced together,
   * as #placeWidgets does.
   */
  protected readonly widgetsData = signal<readonly HallWidget[]>([]);
  /** By figure, the place of the widget that shows it. */
  #widgetIndexesJson: Readonly<Record<string, number | undefined>> = {};
  /**
   * Not cleared when the widgets are placed again, so after a change of device the next message is
   * still compared with the last one.
   */
  #previouseLatestDataJson: LastFigures = {};
  /**
   * By the widget's storage key, and for the selected event only; the device keeps those of other
   * events too.
   */
  readonly #figures = signal<Readonly<Record<string, WidgetFigures>>>({});
  protected readonly isPyro = signal(false);
  protected readonly raised = signal<number | undefined>(undefined);
  protected readonly zoom = signal(1);
  protected readonly wall = viewChild<ElementRef<HTMLElement>>('wall');

  constructor() {
    effect(() => {
      if (!this.loaded.hasValue()) return;
      // Both values are taken from the same load, so the widgets and the room belong to the same
      // match. A missing board gives no widgets, but the room is still joined.
      const { match, board } = this.loaded.value();
      untracked(() => {
        // Placing comes before listening: a message that arrived earlier would find an empty index
        // and be dropped.
        this.#placeWidgets(board ? placedWidgets(board) : []);
        this.#intializeSocket(hallRoomOf({ enterprise_id: match.enterprise.enterprise_id, event_id: match._id }));
      });
    });
    const sizes = new ResizeObserver(() => this.#fit());
    // The element exists once the template has drawn it and may be replaced later, so the observer
    // lets go of the former one first. Observing reports once at the start, which gives the first
    // zoom without an actual change of size.
    effect(() => {
      const wall = this.wall()?.nativeElement;
      sizes.disconnect();
      if (wall) sizes.observe(wall);
    });
    inject(DestroyRef).onDestroy(() => sizes.disconnect());
  }

  /**
   * An empty object stands for no figures yet, so the readers below need no check of their own.
   */
  protected figuresOf({ localStorageKey }: HallWidget): WidgetFigures {
    return this.#figures()[localStorageKey] ?? {};
  }
  protected countIn(widget: HallWidget, name: keyof LiveFigure): number | undefined {
    return this.figuresOf(widget)[name] as number | undefined;
  }
  protected leadersIn(widget: HallWidget): readonly LeaderboardEntry[] {
    return (this.figuresOf(widget)['eventLeaderBoardList'] as LeaderboardEntry[] | undefined) ?? [];
  }
  protected markupOf(widget: HallWidget): string {
    return filledWidget(widget.widget_html, widget.labels, this.figuresOf(widget), PICTURE);
  }

  async #teams(enterpriseId: number) {
    const { rows } = await this.#collections.of(eventParticipant).list([
      ['enterprise.enterprise_id', enterpriseId],
      ['iot_event.iot_event_id', this.selectedEvent],
      ['is_enabled', true],
    ]);
    return rows.map(({ team }) => team);
  }

  /** Until the first message arrives, the widgets show what the device remembers of the event. */
  #placeWidgets(widgets: readonly PlacedWidget[]): void {
    const placed = widgets.map((widget): HallWidget => ({ ...widget, figure: figureOf(widget) }));
    // Widgets without a figure are left out, yet the others keep their place in the full list.
    // When two show the same figure the later one wins: CHEERS, nothing, CHEERS gives { CHEERS: 2
    // }, and messages go to the third widget.
    this.#widgetIndexesJson = Object.fromEntries(
      placed.flatMap(({ figure }, index) => (figure ? [[figure, index]] : [])),
    );
    this.#figures.set(
      Object.fromEntries(
        placed.map(({ localStorageKey: key }) => [key, storedObject<EventFigures>(key)?.[this.selectedEvent] ?? {}]),
      ),
    );
    this.widgetsData.set(placed);
  }

  /**
   * What comes in as eventName is the name of the room that hallRoomOf built, not the name of the
   * event.
   */
  #intializeSocket(eventName: string): void {
    this.#running.listen('room', boardRoom<LiveEventMessage>(this.#sockets, eventName), (message) =>
      this.#receive(message),
    );
  }

  #receive(message: LiveEventMessage): void {
    for (const [key, figure] of Object.entries(message)) {
      // A figure that no widget shows gets the position -1, which is undefined in an array, and is
      // passed over.
      const widget = this.widgetsData()[this.#widgetIndexesJson[key] ?? -1];
      // A list is kept whole under its own key, while a single figure is spread out into its
      // fields, which the widget's HTML can name.
      if (widget) this.#store(widget, Array.isArray(figure) ? { [key]: figure } : this.#figuresFrom(figure));
    }
    // Tells risingFigure which figures have a widget. The assertions at the end rely on this: a
    // rising figure has to be found in the index.
    const isShown = (key: FigureKey) => Object.hasOwn(this.#widgetIndexesJson, key);
    const { rising, last } = risingFigure(message, this.#previouseLatestDataJson, isShown);
    // Kept even if nothing rises, or the next message would be compared with an older state. The
    // figures are stored before this, so a raised widget already shows its new number.
    this.#previouseLatestDataJson = last;
    if (rising) this.widgetsItemClick(this.widgetsData()[this.#widgetIndexesJson[rising]!]!);
  }

  /**
   * Without a profile just the counts come back, and since #store merges, the person shown before
   * stays. With a profile, both picture fields are always filled, if need be with the placeholder;
   * otherwise a person without a picture would appear with the picture of the one before.
   */
  #figuresFrom({ user_profile, ...counts }: LiveFigure): WidgetFigures {
    if (!user_profile) return { ...counts };
    const { user_image_path, user_image_name, ...person } = user_profile;
    const hasPicture = user_image_path && user_image_name;
    return {
      ...counts,
      ...person,
      user_image_path: hasPicture ? this.#media.imageManipulation(user_image_path) : 'assets/images',
      user_image_name: hasPicture ? user_image_name : 'profile-pic.png',
    };
  }

  /**
   * The change goes over the known figures, and the widget's own click information, labels and
   * time go over both, so a message can't replace these.
   */
  #store({ localStorageKey: key, labels, click_widget_info }: HallWidget, change: WidgetFigures): void {
    const figures = {
      ...this.#figures()[key],
      ...change,
      click_widget_info,
      labels,
      stored_time: new Date().toISOString(),
    };
    this.#figures.update((known) => ({ ...known, [key]: figures }));
    // The stored text holds several events, so it is read again and one entry is exchanged. With
    // figures stored for events 7 and 9 and 9 selected, those of 7 stay as they were.
    LocalStorageUtils.storeValue(key, { ...storedObject<EventFigures>(key), [this.selectedEvent]: figures });
  }

  /** Fireworks, and the widget's own sound and animation above the others. */
  widgetsItemClick({ key, click_widget_info: click }: HallWidget): void {
    this.isPyro.set(true);
    this.#running.after('fireworks', SHOW_MS, () => this.isPyro.set(false));
    // A widget without a sound has the fireworks and nothing more.
    if (!click.audioFile) return;
    this.#effects.play(click.audioFile);
    // The animation needs a class, a tag, a start and an end; a time of 0 counts as missing. The
    // widget's own times are just a condition here, as animate gets the fixed ones.
    if (!click.actionClass || !click.actionTag || !click.actionStartms || !click.actionEndms) return;
    this.#effects.animate(click, AGAIN_MS, SHOW_MS);
    this.raised.set(key);
    this.#running.after('raised', SHOW_MS, () => this.raised.set(undefined));
  }

  /** Wide screens show the whole board at once, as large as it can be. */
  #fit(): void {
    const wall = this.wall()?.nativeElement;
    if (!wall || this.device() === 'mobile') return this.zoom.set(1);
    const isFull = document.fullscreenElement === wall;
    const { paddingInlineStart, paddingTop } = getComputedStyle(wall);
    // The padding at the start is taken off twice, so both sides have to be equal: 1920 pixels
    // with a padding of 16 leave 1888.
    const width = wall.clientWidth - 2 * parseFloat(paddingInlineStart);
    // Outside full screen the page can scroll, so the height sets no limit and the width alone
    // decides. In full screen the board has to fit both ways. Another element in full screen
    // doesn't count.
    const height = isFull ? wall.clientHeight - 2 * parseFloat(paddingTop) : Infinity;
    this.zoom.set(wallZoom(wall, { width, height }, HEADER));
  }
}
