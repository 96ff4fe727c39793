import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { storageKeysEnum } from '../../../../domain/constants/storage-keys.ts';
import { CHEERS } from '../../../../domain/health/wellness-element.ts';
import type { BoardFigures, StarCard } from '../../../../domain/reports/dashboards/board-figures.ts';
import {
  afterCheer,
  afterWhistle,
  NO_WHISTLES,
  restoredWhistles,
  withRemaining,
} from '../../../../domain/reports/dashboards/whistles.ts';
import { LocalStorageUtils, stored } from '../../../core/local-storage.ts';
import { LoggerService } from '../../../core/logger.ts';
import { DashboardService, type BoardPlace } from '../dashboard-service.ts';
import { DashboardObj } from './dashboard-obj.ts';

const { CHEER_COUNT, WHISTLE_COUNT, REDDEMED_WHISTLE_COUNT } = storageKeysEnum;
const [SYNC_MS, SOON_MS] = [10_000, 1000];

/** What the live widgets of one page show and do. The page provides it, and may feed `figures` with more. */
@Injectable()
export class LiveBoard {
  readonly #dashboards = inject(DashboardService);
  readonly #logger = inject(LoggerService);
  readonly cards = inject(DashboardObj).cards;
  readonly figures = signal<BoardFigures>({});
  readonly whistles = signal(NO_WHISTLES);

  #place?: BoardPlace;
  #timer?: ReturnType<typeof setInterval>;
  #watchers = 0;
  /** Until the stored record has been read, the counts are only this page's and must not replace it. */
  #isSeeded = false;
  #unsentCheers = 0;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearInterval(this.#timer));
  }

  start(place: BoardPlace): void {
    clearInterval(this.#timer);
    this.#place = place;
    this.#isSeeded = false;
    this.figures.set({});
    this.cards.set([]);
    this.whistles.set(NO_WHISTLES);
    if (!place.event) this.getSuperCheerCount();
    this.#timer = setInterval(() => this.#sync(), SYNC_MS);
    if (this.#watchers) this.#sync();
  }

  /** Nothing is read or written while no live widget is shown. Returns what ends the watch. */
  watch(): () => void {
    if (!this.#watchers++) this.#sync();
    return () => void this.#watchers--;
  }

  getCheerData(card: StarCard): void {
    const [cheerCount, totalCheerCount] = [card.cheerCount + 1, card.totalCheerCount + 1];
    const cheered = { ...card, cheerCount, cheerCountDisplayValue: cheerCount, totalCheerCount };
    this.cards.update((cards) => cards.map((one) => (one._id === card._id ? cheered : one)));
    LocalStorageUtils.storeValue(CHEER_COUNT, String(Number(stored(CHEER_COUNT) ?? 0) + 1));
    this.whistles.update(afterCheer);
    this.#unsentCheers++;
    setTimeout(() => void this.updateCheersData(card.star_id).then(() => this.#sync()), SOON_MS);
  }

  getSuperCheerCount(): void {
    this.whistles.update((now) => restoredWhistles(now, stored(WHISTLE_COUNT), stored(REDDEMED_WHISTLE_COUNT)));
  }

  getWhistlesCount(): void {
    this.whistles.update(afterWhistle);
    setTimeout(() => this.#sync(), SOON_MS);
  }

  async updateCheersData(starId: number): Promise<void> {
    try {
      const about = { star_profile: { star_profile_id: starId } };
      await this.#dashboards.createReading(CHEERS, this.#place!, { value: 1 }, about);
    } catch (error) {
      this.#logger.setLoggerError('DashboardViewComponent', 'updateCheersData', error);
    }
    this.#unsentCheers--;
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
      return { value: totalWhistles, secondary_value: Number(reddemedWhistles) };
    });
    this.whistles.update(withRemaining);
  }

  /** Failures are ignored: the next sync tries again. */
  #sync(): void {
    const place = this.#place;
    if (!place || this.#unsentCheers) return;
    const { totalWhistles, reddemedWhistles } = this.whistles();
    if (!place.event && totalWhistles) {
      LocalStorageUtils.storeValue(WHISTLE_COUNT, String(totalWhistles));
      LocalStorageUtils.storeValue(REDDEMED_WHISTLE_COUNT, String(Number(reddemedWhistles)));
    }
    if (this.#watchers || totalWhistles) void Promise.allSettled([this.updateWhistle(), this.#readFigures(place)]);
  }

  async #readFigures(place: BoardPlace): Promise<void> {
    const { enterprise, event } = place;
    const { cards, ...figures } = await this.#dashboards.getBoardFigures(enterprise.enterprise_id, event?.iot_event_id);
    // Cheers that are still on their way would be taken back.
    if (place !== this.#place || this.#unsentCheers) return;
    this.cards.set(cards);
    this.figures.update((known) => ({ ...known, ...figures }));
  }
}
