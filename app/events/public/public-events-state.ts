/*
 * Holds the chosen day, week or month and the events that start within it. Each load fetches the
 * enterprise's whole published list and filters it here, so the window is not part of the request.
 * Changing the window resets the visible count and loads again, while scrolling only raises the
 * count over events already held. After a connection failure, moves change the window alone until
 * a load succeeds.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import {
  movedWindow,
  startsIn,
  windowAround,
  type EventWindow,
  type WindowMode,
} from '../../../domain/events/public/event-window.ts';
import { LocalStorageUtils } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { publicContext, PublicEventService } from './public-event-service.ts';
import { PublicEventTexts, type ShownEvent } from './public-event-texts.ts';

const STEP = 20;
const PAUSE_MS = 500;

/** The public events of one day, week or month, shown in steps. */
@Injectable()
export class PublicEventsState {
  readonly #events = inject(PublicEventService);
  readonly #texts = inject(PublicEventTexts);
  readonly #logger = inject(LoggerService);
  readonly #all = signal<readonly ShownEvent[]>([]);
  readonly #count = signal(STEP);
  /**
   * Number of the newest load. An older answer that arrives late finds a higher number and is
   * dropped, so it cannot overwrite the events of a newer window.
   */
  #latest = 0;
  /** A load has failed for want of a connection: moves send no requests. */
  #apiCall = false;

  readonly window = signal(windowAround('Month', new Date()));
  readonly status = signal<'loading' | 'loaded' | 'failed'>('loading');
  /** Events that scrolling adds show a time to go, but no status. */
  readonly shown = computed(() =>
    this.#all()
      .slice(0, this.#count())
      .map((one, i) => (i < STEP || one.isUpcoming ? one : { ...one, togodate: ' ', tone: undefined })),
  );
  /**
   * With 45 events the count goes 20, 40, 60, and this turns false at 60.
   */
  readonly hasMore = computed(() => this.#count() < this.#all().length);

  setMode(mode: WindowMode): void {
    this.#show(windowAround(mode, new Date()));
  }
  move(steps: number): void {
    this.#show(movedWindow(this.window(), steps));
  }
  reconnected(): void {
    // Loads for the window that is current now, which may have moved while the connection was
    // gone.
    if (this.#apiCall) void this.getpubliceventslocal();
  }

  async getpubliceventslocal(): Promise<void> {
    // The window is captured with the number, so filtering uses the one the load was started for.
    const [load, window] = [++this.#latest, this.window()];
    try {
      const events = await this.#events.getEventData(publicContext().enterpriseId);
      if (load !== this.#latest) return;
      this.#apiCall = false;
      if (events.length) LocalStorageUtils.storeValue(storageKeysEnum.SELECT_DATE, window.mode);
      const offset = this.#texts.offset();
      const kept = events.filter(({ start_datetime }) => startsIn(window, start_datetime, offset));
      this.#all.set(kept.map((one) => this.#texts.shown(one)));
      this.status.set('loaded');
    } catch (error) {
      if (load !== this.#latest) return;
      this.#logger.setLoggerError('PublicEventsState', 'getpubliceventslocal', error);
      const { status } = parseApiError(error);
      // Both statuses are taken as an enterprise without events: an empty list, not an error.
      // Other failures keep the events already held.
      const hasNone = status === 403 || status === 404;
      if (status === 0) this.#apiCall = true;
      if (hasNone) this.#all.set([]);
      this.status.set(hasNone ? 'loaded' : 'failed');
    }
  }

  async doInfinite(): Promise<void> {
    const window = this.window();
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    // A window replaced during the pause has already reset the count, so the step is dropped.
    if (window === this.window()) this.#count.update((count) => count + STEP);
  }

  #show(window: EventWindow): void {
    this.window.set(window);
    this.#count.set(STEP);
    if (this.#apiCall) return;
    this.status.set('loading');
    void this.getpubliceventslocal();
  }
}
