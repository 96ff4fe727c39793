/*
 * Holds the state of one open board: its widgets, the star cards, the fan's own score and the
 * figures each widget keeps. A cheer or a click changes the signals at once, is written to the
 * device, and joins a list that goes to the server at intervals and when the page is hidden or
 * left. Messages from the room come back the other way and may bring cards that don't yet include
 * the unsent cheers, so these are added on top. The board has to be opened with a place before
 * anything can be sent, and opening another place first sends what belongs to the former one.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { fanMetricPointsEnum as points } from '../../../domain/constants/figures.ts';
import {
  boardEvents,
  fanRoomOf,
  type BoardSocketMessage,
  type FanMetricReport,
} from '../../../domain/health/boards/board-messages.ts';
import type { ClickWidgetInfo, WidgetFigures } from '../../../domain/health/boards/board-widgets.ts';
import {
  fanMetricOf,
  POINTS,
  rewardsAt,
  type FanMetricEntry,
  type FanMetricKind,
} from '../../../domain/health/boards/fan-metric.ts';
import { SHARE_FIGURES_KEY, type ShareFigures } from '../../../domain/health/boards/share-figures.ts';
import type { StarCard } from '../../../domain/health/boards/star-card.ts';
import {
  afterCheer,
  afterClick,
  afterMessage,
  countIn,
  figuresIn,
  withFigures,
  type BoardWidgetData,
} from '../../../domain/health/boards/widget-data.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { LocalStorageUtils, storedObject } from '../../core/local-storage.ts';
import { SocketService } from '../../core/sockets/socket-service.ts';
import { boardRoom } from '../../reports/index.ts';
import type { PlacedWidget } from './placed-widget.ts';
import { UntilLeave } from './until-leave.ts';
import { WidgetEffects } from './widget-effects.ts';

/**
 * Played when a reward is earned; using one plays the widget's own sound.
 */
const PARTICLES_SOUND = 'assets/particles.mp3';

/** What a widget has people do or share. */
const measuredBy = ({ kind, click_widget_info }: PlacedWidget): FanMetricKind | undefined =>
  kind === 'stars' ? 'CHEERS' : kind === 'bpm' ? 'HEART_RATE' : click_widget_info.wellness_element;

export interface PlayPlace {
  /** The event's own: the platform's people see the matches of all. */
  readonly enterprise: EnterpriseRef;
  readonly event?: {
    readonly ID: number;
    readonly NAME: string;
    readonly end_datetime: string;
    readonly enterprise: EnterpriseRef;
  };
  readonly team?: {
    readonly ID: number;
    readonly NAME: string;
    readonly team_image_path?: string;
    readonly team_image_name?: string;
  };
}

/** What a fan does and sees on a live board: cheers, what they earn, and the figures of all fans. */
@Injectable()
export class PlayBoard {
  readonly #sockets = inject(SocketService);
  readonly #running = inject(UntilLeave);
  readonly #effects = inject(WidgetEffects);

  readonly #placed = signal<readonly PlacedWidget[]>([]);
  /** What the enterprise doesn't measure. */
  readonly #off = signal<readonly FanMetricKind[]>([]);
  /**
   * The positions handed to the effects are positions in this filtered list, not in the full one.
   * A widget that measures nothing stays, whatever is switched off; with HEART_RATE off, the bpm
   * widget goes.
   */
  readonly widgetsData = computed(() =>
    this.#placed().filter((widget) => this.#off().every((kind) => kind !== measuredBy(widget))),
  );
  readonly place = signal<PlayPlace | undefined>(undefined);
  /**
   * Picks the figures of this event and team out of a widget's stored data, for reading and for
   * writing alike.
   */
  readonly #choice = computed(() => ({ eventId: this.place()?.event?.ID, teamId: this.place()?.team?.ID }));
  /** By the widget's storage key. */
  readonly #data = signal<Readonly<Record<string, BoardWidgetData | undefined>>>({});

  readonly cards = signal<readonly StarCard[]>([]);
  /** Until then, a board without cards may still get some. */
  readonly hasHeard = signal(false);
  /** Moved by the person's own cheers only, so that each of them can reach a reward. */
  readonly totalCheerCount = signal(0);
  /** The person's own fan metric. */
  readonly fanMetric = signal(0);
  /** What the enterprise calls the figures, where it has names of its own. */
  readonly labels = signal<NonNullable<BoardSocketMessage['labels']>>({});

  /** What the person has done in the last minute, and what of it the server has not heard yet. */
  #entries: FanMetricEntry[] = [];
  /**
   * Emptied with each publication, while #entries keeps the same objects for the score.
   */
  #unsent: FanMetricEntry[] = [];
  /**
   * Stays as it is when another board is opened, until a message brings other weights.
   */
  #weights = POINTS;
  /** Own cheers that a card's total shows before the server has heard them. */
  #added = new Map<number, number>();

  constructor() {
    // May be called several times in a row, as hiding and leaving a page can follow each other:
    // the first call takes all unsent entries, and the next finds none to send.
    const publish = () => this.#publish();
    this.#running.hold('last publication', publish);
    // A page that is reloaded or put away gets no other chance.
    this.#running.on(document, 'visibilitychange', publish);
    this.#running.on(window, 'pagehide', publish);
  }

  /** Shows the board of an event and team, first with what the device remembers of it. */
  open(place: PlayPlace, widgets: readonly PlacedWidget[]): void {
    // Has to come before the new place is set, because the report takes its ids from place().
    // Later, cheers for one match would be reported for the next. At the first opening there is no
    // place yet, and nothing happens.
    this.#publish();
    this.#entries = [];
    this.fanMetric.set(0);
    this.hasHeard.set(false);
    this.place.set(place);
    this.#placed.set(widgets);
    this.#data.set(Object.fromEntries(widgets.map(({ localStorageKey: key }) => [key, storedObject(key)])));
    const stars = widgets.find(({ kind }) => kind === 'stars');
    // Without stored cards an empty list is passed, which also clears the cards and the total of
    // the former board.
    this.getDashboardJson((stars && (this.figuresOf(stars)?.['cards'] as StarCard[])) ?? []);
    // Without any values this still writes the new event and team, and drops the values of another
    // event.
    this.#share({});
    this.#intializeSocket(place);
  }

  figuresOf({ localStorageKey }: PlacedWidget): WidgetFigures | undefined {
    return figuresIn(this.#data()[localStorageKey], this.#choice());
  }

  dataOf({ localStorageKey }: PlacedWidget): BoardWidgetData | undefined {
    return this.#data()[localStorageKey];
  }

  /** Of several for one reward, the last counts. */
  rewardWidget(kind: FanMetricKind): PlacedWidget | undefined {
    return this.widgetsData().findLast(({ click_widget_info: click }) => click.wellness_element === kind);
  }

  countOf(widget: PlacedWidget): number {
    return countIn(this.figuresOf(widget), widget.click_widget_info.updateField);
  }

  #intializeSocket({ enterprise, event, team }: PlayPlace): void {
    const room = fanRoomOf({ enterprise_id: enterprise.enterprise_id, event_id: event?.ID, team_id: team?.ID });
    this.#running.listen('room', boardRoom<BoardSocketMessage>(this.#sockets, room), (message) =>
      this.#receive(message),
    );
    this.#running.every('publication', points.PUBLISH_FREQUENCY, () => this.#publish());
  }

  #receive({ cards, points: weights, off, labels, Heart_Rate, Fanmetric, Cheers }: BoardSocketMessage): void {
    if (weights) this.#weights = weights;
    // Comes before the figures below, since these are written to the widgets that remain after the
    // filter.
    if (off) this.#off.set(off);
    if (labels) this.labels.set(labels);
    if (cards) this.getDashboardJson(cards);
    this.hasHeard.set(true);
    if (Heart_Rate) this.#writeAll('heartRate', { hrAvg: Heart_Rate.hrAvg });
    if (Fanmetric) this.#writeAll('fanMetric', { totalSum: Fanmetric.fmAvg });
    if (!Cheers) return;
    // The counts in the message go over the cards as they are now, including those that the same
    // message may just have delivered.
    this.cards.update((known) => known.map((card) => afterMessage(card, Cheers)));
    this.updateCheersDataIntoLocal();
  }

  /** Cheers that the server has not heard yet stay counted. */
  getDashboardJson(delivered: readonly StarCard[]): void {
    // Entries other than cheers have no star_id and fall into a group of their own, which no card
    // asks for.
    const unheard = Map.groupBy(this.#unsent, ({ star_id }) => star_id);
    this.#added = new Map();
    const cards = delivered.map((card): StarCard => {
      const given = unheard.get(card.id)?.length ?? 0;
      // A card that arrives with a cheerCount of 40 and a total of 10 while 3 cheers are unsent
      // shows 43 and 13, and 3 are noted in #added. A missing total or one of 0 stays 0 and
      // nothing is noted, but the cheerCount still becomes 43.
      const total = card.totalCheerCount || 0;
      if (total) this.#added.set(card.id, given);
      const cheerCount = card.cheerCount + given;
      return { ...card, cheerCount, cheerCountDisplayValue: cheerCount, totalCheerCount: total && total + given };
    });
    this.cards.set(cards);
    this.totalCheerCount.set(cards.reduce((sum, { totalCheerCount }) => sum + totalCheerCount, 0));
  }

  getCheerData({ _id }: StarCard): void {
    // Looked up again by _id, because the card that was passed in may be older than the one in the
    // signal. A card that is no longer on the board is ignored.
    const card = this.cards().find((one) => one._id === _id);
    if (!card) return;
    this.cards.update((cards) => cards.map((one) => (one === card ? afterCheer(card) : one)));
    // Looks at the card from before the cheer, so a card that had no total is left out here as it
    // is in getDashboardJson.
    if (card.totalCheerCount) this.#added.set(card.id, (this.#added.get(card.id) ?? 0) + 1);
    this.totalCheerCount.update((total) => total + 1);
    this.#act({ wellness_element: 'CHEERS', star_id: card.id });
    this.updateCheersDataIntoLocal();
    // Comes after the total has gone up, as the rewards depend on the new number. One total may
    // bring several rewards.
    for (const kind of rewardsAt(this.totalCheerCount())) this.widgetDependencyCountIncrement(kind);
  }

  updateCheersDataIntoLocal(): void {
    const figures = { cards: this.cards(), totalUserCheerCount: this.totalCheerCount() };
    for (const widget of this.widgetsData()) if (widget.kind === 'stars') this.write(widget, figures);
  }

  widgetDependencyCountIncrement(kind: FanMetricKind): void {
    const widget = this.rewardWidget(kind);
    // Uses the widget's click information in the other direction: the count goes up by way of the
    // same field that a click uses.
    if (widget) this.#count(widget, { ...widget.click_widget_info, action: 'increment', audioFile: '' });
  }

  /** Uses one of what the widget counts. */
  widgetsItemClick(widget: PlacedWidget): void {
    this.#count(widget, widget.click_widget_info);
  }

  #count(widget: PlacedWidget, click: ClickWidgetInfo): void {
    // Where afterClick gives no figures, the click has no effect at all: no sound, nothing stored,
    // nothing reported.
    const figures = afterClick(this.figuresOf(widget), click, this.cards()[0]);
    if (!figures || !click.wellness_element) return;
    const index = this.widgetsData().indexOf(widget);
    const isEarned = click.action === 'increment';
    if (isEarned) this.#effects.play(PARTICLES_SOUND);
    else if (click.audioFile) this.#effects.play(click.audioFile);
    this.#effects.particlesclick(index);
    this.write(widget, figures);
    // Earning a reward is no act of its own. Just its use is reported, enters the score and runs
    // the widget's animation.
    if (!isEarned) {
      this.#act({ wellness_element: click.wellness_element });
      this.#effects.animate(click, click.actionStartms ?? 0, click.actionEndms ?? 0);
    }
    // Cheers are left out because share() takes no such kind.
    if (click.wellness_element !== 'CHEERS') this.share(click.wellness_element, countIn(figures, click.updateField));
  }

  /** Counts a heart rate that the person shares with the team. */
  shareHeartRate(value: number): void {
    this.#act({ wellness_element: 'HEART_RATE', value });
  }

  share(kind: Exclude<FanMetricKind, 'CHEERS'> | 'FANMETRIC', value: number): void {
    this.#share({ [kind]: value });
  }

  /** Reads the stored text again: another window may have changed it. */
  write(widget: PlacedWidget, change: WidgetFigures): void {
    const { localStorageKey: key, labels, click_widget_info } = widget;
    // The end of the event may be replaced by the change, but the time, labels and click
    // information come after it and can't be.
    const data = withFigures(storedObject<BoardWidgetData>(key), this.#choice(), {
      event_end_datetime: this.place()?.event?.end_datetime ?? null,
      ...change,
      stored_time: new Date().toISOString(),
      labels,
      click_widget_info,
    });
    LocalStorageUtils.storeValue(key, data);
    // The signal gets the same object as the storage, so widgets redraw at once and a reload finds
    // what they showed.
    this.#data.update((known) => ({ ...known, [key]: data }));
  }

  #writeAll(feeds: 'heartRate' | 'fanMetric', change: WidgetFigures): void {
    for (const widget of this.widgetsData()) if (widget.feeds.includes(feeds)) this.write(widget, change);
  }

  #act(entry: Omit<FanMetricEntry, 'date'>): void {
    // One dated object goes into both lists: the first feeds the score, the second the next
    // report.
    const dated = { ...entry, date: new Date().toISOString() };
    this.#entries.push(dated);
    this.#unsent.push(dated);
    this.#measure();
  }

  #measure(): void {
    // Computed afresh from the entries and the present time instead of being added up, so it can
    // change without a new act.
    this.fanMetric.set(fanMetricOf(this.#entries, new Date(), this.#weights));
    this.share('FANMETRIC', this.fanMetric());
  }

  #publish(): void {
    const place = this.place();
    if (!place) return;
    const entries = this.#unsent;
    // The list is exchanged for a new one, so the report keeps its entries while later acts
    // collect for the next.
    this.#unsent = [];
    // Comes before the early return, so each round brings the score up to date even if the person
    // has done nothing since.
    this.#measure();
    if (!entries.length) return;
    const { enterprise, event, team } = place;
    const report: FanMetricReport = {
      enterprise_id: enterprise.enterprise_id,
      event_id: event?.ID,
      team_id: team?.ID,
      entries,
    };
    this.#sockets.emitEvent(boardEvents.REPORT, report);
    const added = this.#added;
    this.#added = new Map();
    // What was just sent moves over to the published count: a card with 5 published and 3 added
    // now has 8. The map was exchanged before, so these cheers aren't counted again next time.
    this.cards.update((cards) =>
      cards.map((card) => ({
        ...card,
        publisedCheerCount: (card.publisedCheerCount ?? 0) + (added.get(card.id) ?? 0),
      })),
    );
  }

  #share(values: ShareFigures['values']): void {
    const { event, team } = this.place() ?? {};
    const known = storedObject<ShareFigures>(SHARE_FIGURES_KEY);
    // Values pile up within an event: a stored HEART_RATE stays when FANMETRIC is shared. For
    // another event the comparison gives false, which spreads to nothing, and just the new values
    // are kept.
    const figures: ShareFigures = {
      event_id: event?.ID,
      event_name: event?.NAME,
      team_image_path: team?.team_image_path,
      team_image_name: team?.team_image_name,
      date: new Date().toISOString(),
      values: { ...(known?.event_id === event?.ID && known?.values), ...values },
    };
    LocalStorageUtils.storeValue(SHARE_FIGURES_KEY, figures);
  }
}
