import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, merge, type Subscription } from 'rxjs';
import { fanMetricPointsEnum } from '../../../../domain/constants/figures.ts';
import { storageKeysEnum } from '../../../../domain/constants/storage-keys.ts';
import {
  boardEvents,
  fanRoomOf,
  hallRoomOf,
  type BoardSocketMessage,
  type FanMetricReport,
  type LiveEventMessage,
} from '../../../../domain/health/boards/board-messages.ts';
import {
  fanMetricOf,
  POINTS,
  type FanMetricEntry,
  type FanMetricKind,
} from '../../../../domain/health/boards/fan-metric.ts';
import type { StarCard } from '../../../../domain/health/boards/star-card.ts';
import { joined } from '../../../../domain/health/boards/whistle-totals.ts';
import { afterMessage } from '../../../../domain/health/boards/widget-data.ts';
import { lastValueKey } from '../../../../domain/health/reading-kinds.ts';
import type { BoardFigures } from '../../../../domain/reports/dashboards/board-figures.ts';
import {
  afterCheer,
  afterWhistle,
  NO_WHISTLES,
  restoredWhistles,
  withRemaining,
} from '../../../../domain/reports/dashboards/whistles.ts';
import { LocalStorageUtils, stored } from '../../../core/local-storage.ts';
import { SocketService } from '../../../core/sockets/socket-service.ts';
import { DashboardService, type BoardPlace } from '../dashboard-service.ts';
import { boardRoom } from './board-room.ts';
import { DashboardObj } from './dashboard-obj.ts';

const { CHEER_COUNT, WHISTLE_COUNT, REDDEMED_WHISTLE_COUNT } = storageKeysEnum;
const [SYNC_MS, SOON_MS] = [10_000, 1000];
const HEARTBEATS_TARGET = 100_000;

const boardOf = ({ enterprise, event }: BoardPlace) => ({
  enterprise_id: enterprise.enterprise_id,
  event_id: event?.iot_event_id,
});

/** The last reading of the person's own devices. */
const lastReading = (element: string): number | undefined => Number(stored(lastValueKey(element))) || undefined;

/** What the live widgets of one page show and do. The page provides it. */
@Injectable()
export class LiveBoard {
  readonly #dashboards = inject(DashboardService);
  readonly #sockets = inject(SocketService);
  readonly cards = inject(DashboardObj).cards;
  readonly figures = signal<BoardFigures>({});
  readonly whistles = signal(NO_WHISTLES);
  /** Cheers and whistles count. Before and after an event they don't. */
  readonly isOpen = signal(true);
  /** What the enterprise doesn't measure. */
  readonly off = signal<readonly FanMetricKind[]>([]);

  #place?: BoardPlace;
  #timer?: ReturnType<typeof setInterval>;
  #soon?: ReturnType<typeof setTimeout>;
  #watchers = 0;
  #keepsWhistles = true;
  #isKeeping = false;
  /** Until the stored record has been read, the counts are only this page's and must not replace it. */
  #isSeeded = false;
  #rooms: readonly Subscription[] = [];
  /** What the person has done here, and how much of it has been reported. */
  #entries: FanMetricEntry[] = [];
  #reported = 0;
  #weights = POINTS;

  constructor() {
    // A page that is reloaded or put away gets no other chance.
    merge(fromEvent(document, 'visibilitychange'), fromEvent(window, 'pagehide'))
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.#place && this.#report(this.#place));
    inject(DestroyRef).onDestroy(() => this.#stop());
  }

  /** A page that counts whistles by itself has them left alone here. */
  start(place: BoardPlace, { keepsWhistles = true } = {}): void {
    this.#stop();
    this.#keepsWhistles = keepsWhistles;
    this.#place = place;
    this.#isSeeded = false;
    this.#entries = [];
    this.#reported = 0;
    this.figures.set({});
    this.cards.set([]);
    this.whistles.set(NO_WHISTLES);
    if (!place.event) this.getSuperCheerCount();
    this.#timer = setInterval(() => this.#sync(), SYNC_MS);
    if (this.#watchers) this.#open();
  }

  /** Nothing is read or written while no live widget is shown. Returns what ends the watch. */
  watch(): () => void {
    if (!this.#watchers++) this.#open();
    return () => void this.#watchers--;
  }

  /** A slow device hands over several presses before it draws the card again. */
  getCheerData({ _id, id }: StarCard): void {
    const cheered = (card: StarCard): StarCard => ({
      ...card,
      cheerCount: card.cheerCount + 1,
      cheerCountDisplayValue: card.cheerCount + 1,
      totalCheerCount: card.totalCheerCount + 1,
      publisedCheerCount: (card.publisedCheerCount ?? 0) + 1,
    });
    this.cards.update((cards) => cards.map((one) => (one._id === _id ? cheered(one) : one)));
    LocalStorageUtils.storeValue(CHEER_COUNT, String(Number(stored(CHEER_COUNT) ?? 0) + 1));
    this.whistles.update(afterCheer);
    this.#act({ wellness_element: 'CHEERS', star_id: id });
  }

  getSuperCheerCount(): void {
    this.whistles.update((now) => restoredWhistles(now, stored(WHISTLE_COUNT), stored(REDDEMED_WHISTLE_COUNT)));
  }

  getWhistlesCount(): void {
    const before = this.whistles();
    this.whistles.update(afterWhistle);
    if (before.reddemedWhistles !== this.whistles().reddemedWhistles) this.#act({ wellness_element: 'WHISTLES' });
  }

  async updateWhistle(): Promise<void> {
    const place = this.#place;
    if (!place?.event) return;
    await this.#dashboards.keepWhistles({ ...place, event: place.event }, (kept) => {
      if (place !== this.#place) return kept;
      if (!this.#isSeeded)
        this.whistles.update((now) => ({
          ...now,
          totalWhistles: now.totalWhistles + kept.value,
          reddemedWhistles: Number(now.reddemedWhistles) + kept.secondary_value,
        }));
      this.#isSeeded = true;
      const { totalWhistles, reddemedWhistles } = this.whistles();
      // Another device or page may have earned more meanwhile.
      return joined(kept, { value: totalWhistles, secondary_value: Number(reddemedWhistles) });
    });
    this.whistles.update(withRemaining);
  }

  #act(entry: Omit<FanMetricEntry, 'date'>): void {
    this.#entries.push({ ...entry, date: new Date().toISOString() });
    this.#measure();
    // One for all presses of a second.
    if (this.#soon) return;
    this.#soon = setTimeout(() => {
      this.#soon = undefined;
      this.#sync();
    }, SOON_MS);
  }

  #measure(): void {
    const fanMetric = fanMetricOf(this.#entries, new Date(), this.#weights);
    this.figures.update((known) => ({ ...known, fanMetric }));
  }

  /** Failures are ignored: the next sync tries again. */
  #sync(): void {
    const place = this.#place;
    if (!place) return;
    this.#report(place);
    const { totalWhistles, reddemedWhistles } = this.whistles();
    if (!place.event && totalWhistles) {
      LocalStorageUtils.storeValue(WHISTLE_COUNT, String(totalWhistles));
      LocalStorageUtils.storeValue(REDDEMED_WHISTLE_COUNT, String(Number(reddemedWhistles)));
    }
    this.#measure();
    this.figures.update((known) => ({
      ...known,
      heartRate: lastReading('Heart Rate'),
      steps: lastReading('Steps'),
      distance: lastReading('Distance Covered'),
    }));
    // Two at once would both begin the record. What one leaves out, the next one keeps.
    if (!this.#keepsWhistles || this.#isKeeping || !(this.#watchers || totalWhistles)) return;
    this.#isKeeping = true;
    void this.updateWhistle()
      .catch(() => undefined)
      .finally(() => (this.#isKeeping = false));
  }

  #report(place: BoardPlace): void {
    const entries = this.#entries.slice(this.#reported);
    this.#reported = this.#entries.length;
    const report: FanMetricReport = { ...boardOf(place), entries };
    if (entries.length) this.#sockets.emitEvent(boardEvents.REPORT, report);
  }

  #open(): void {
    if (!this.#place || this.#rooms.length) return;
    const board = boardOf(this.#place);
    this.#rooms = [
      boardRoom<BoardSocketMessage>(this.#sockets, fanRoomOf(board)).subscribe((message) => this.#showFans(message)),
      boardRoom<LiveEventMessage>(this.#sockets, hallRoomOf(board)).subscribe((message) => this.#showAll(message)),
    ];
    this.#sync();
  }

  #stop(): void {
    clearInterval(this.#timer);
    if (this.#place) this.#report(this.#place);
    for (const room of this.#rooms) room.unsubscribe();
    this.#rooms = [];
  }

  #showFans({ cards, points, isOpen, off, Cheers, Fanmetric }: BoardSocketMessage): void {
    if (points) this.#weights = points;
    if (isOpen !== undefined) this.isOpen.set(isOpen);
    if (off) this.off.set(off);
    if (cards) this.#takeCards(cards);
    if (Cheers) this.cards.update((known) => known.map((card) => afterMessage(card, Cheers)));
    if (Fanmetric) this.figures.update((known) => ({ ...known, averageFanMetric: Fanmetric.fmAvg }));
  }

  /** Cheers that the server has not heard yet stay counted. All that were given lead to the next whistle. */
  #takeCards(delivered: readonly StarCard[]): void {
    const unheard = Map.groupBy(this.#entries.slice(this.#reported), ({ star_id }) => star_id);
    const cards = delivered.map((card): StarCard => {
      const given = unheard.get(card.id)?.length ?? 0;
      const cheerCount = card.cheerCount + given;
      const totalCheerCount = card.totalCheerCount + given;
      return { ...card, cheerCount, cheerCountDisplayValue: cheerCount, totalCheerCount, publisedCheerCount: given };
    });
    this.cards.set(cards);
    const own = cards.reduce((sum, { cheerCount }) => sum + cheerCount, 0);
    this.whistles.update((now) => ({ ...now, cheers: own % fanMetricPointsEnum.WHISTLES }));
  }

  #showAll({ CHEERS, LATEST_CHEERS, HEART_RATE, eventLeaderBoardList }: LiveEventMessage): void {
    this.figures.update((known) => ({
      ...known,
      latestCheersCount: LATEST_CHEERS?.latest_count,
      totalCheersCount: CHEERS?.total_count,
      leaderBoardData: eventLeaderBoardList,
      webTotalHeartRageBar: HEART_RATE && {
        totalSum: HEART_RATE.total_count * HEART_RATE.total_avg,
        targetValue: HEARTBEATS_TARGET,
      },
    }));
  }
}
