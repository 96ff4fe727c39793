import { Component, computed, DestroyRef, effect, ElementRef, inject, input, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButtonModule } from '@angular/material/button';
import { Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { storageKeysEnum } from '../../../../domain/constants/storage-keys.ts';
import { offsetMinutes, offsetText } from '../../../../domain/dates/utc-offset.ts';
import { isHighlightedToday, type HighlightEntry } from '../../../../domain/social/posts/highlights.ts';
import { LocalStorageUtils, stored } from '../../../core/local-storage.ts';
import { LoggerService } from '../../../core/logger.ts';
import { outOfSight } from '../../../core/out-of-sight.ts';
import { EventHandOver } from '../../../core/records/event-hand-over.ts';
import { parseApiError } from '../../../core/rest/api-error.ts';
import { AccountGate } from '../../../core/rights/account-gate.ts';
import { session } from '../../../core/session/session.ts';
import { SocketService } from '../../../core/sockets/socket-service.ts';
import { PostReader } from '../post-reader.ts';
import { PostService } from '../post-service.ts';
import { HighlightCards, type HighlightCard } from './highlight-cards.ts';

const AUTOPLAY_MS = 8000;
const SWIPE = 48;
const LONGEST_WAIT_MS = 2500;

interface Slide {
  readonly entry: HighlightEntry;
  readonly card: HighlightCard;
}

/** One mark for the person and one for the device; either hides the entry. */
const skipMarks = ({ object_type_obj, object_name_obj }: HighlightEntry) => [
  `${storageKeysEnum.SKIP}${session.enterpriseId}_${session.userId}_${object_name_obj._id}`,
  `skipped_items_${object_type_obj._id}_${object_name_obj._id}`,
];
const isSkipped = (entry: HighlightEntry) => skipMarks(entry).some((mark) => stored(mark) === 'true');

/** The carousel above the feed. A record is read only when its entry is reached. */
@Component({
  selector: 'app-highlights',
  imports: [MatButtonModule, TranslatePipe],
  templateUrl: './highlights.component.html',
  styleUrl: './highlights.component.scss',
  host: { '[class.empty]': '!hasRoom()' },
})
export class HighlightsComponent {
  readonly #posts = inject(PostService);
  readonly #cards = inject(HighlightCards);
  readonly #reader = inject(PostReader);
  readonly #events = inject(EventHandOver);
  readonly #gate = inject(AccountGate);
  readonly #router = inject(Router);
  readonly #logger = inject(LoggerService);
  /** Any new value starts the carousel anew. */
  readonly visit = input(0);

  /** The first card may be about to come. The feed waits below it meanwhile, so that no post moves under a finger. */
  readonly isChoosing = signal(true);

  /** Those that don't qualify leave as they are reached. */
  protected readonly upcomingEvents = signal<readonly HighlightEntry[]>([]);
  protected readonly shown = signal<Slide | undefined>(undefined);
  protected readonly position = computed(() => this.upcomingEvents().indexOf(this.shown()!.entry));
  /** Room without a card: one is still on its way, or the last one left while the posts below were being read. */
  protected readonly isReserved = signal(false);
  protected readonly isPaused = signal(false);
  protected readonly turnsByItself = !matchMedia('(prefers-reduced-motion)').matches;
  protected readonly hasRoom = computed(() => !!this.shown() || this.isReserved());
  readonly #element = inject<ElementRef<Element>>(ElementRef).nativeElement;
  readonly #destroyed = new AbortController();
  readonly #loaded = new Map<HighlightEntry, HighlightCard | undefined>();
  #moves = 0;
  #touchedAt = 0;
  #isUnread = false;
  #mayMovePosts = false;

  constructor() {
    // The server was away when the feed was opened.
    inject(SocketService)
      .restored.pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (!this.#isUnread) return;
        this.#isUnread = false;
        // The posts are read again as well.
        this.#mayMovePosts = true;
        void this.#getUpcomingEventsData().finally(() => (this.#mayMovePosts = false));
      });
    effect(() => {
      this.visit();
      untracked(() => void this.#getUpcomingEventsData());
    });
    const autoplay = setInterval(() => {
      const isWatched = this.#element.getBoundingClientRect().bottom > 0 && !document.hidden;
      const mayMove = this.turnsByItself && !this.isPaused() && !this.#element.matches(':hover, :focus-within');
      if (isWatched && mayMove && this.shown()) void this.eventTrigger(1);
    }, AUTOPLAY_MS);
    const patience = setTimeout(() => {
      if (!this.isChoosing()) return;
      this.isReserved.set(this.upcomingEvents().length > 0);
      this.isChoosing.set(false);
    }, LONGEST_WAIT_MS);
    inject(DestroyRef).onDestroy(() => {
      this.#destroyed.abort();
      clearInterval(autoplay);
      clearTimeout(patience);
    });
  }

  protected eventTrigger(step: 1 | -1): Promise<void> {
    return this.#show(this.position() + step, step);
  }

  protected skip(entry: HighlightEntry): Promise<void> {
    for (const mark of skipMarks(entry)) LocalStorageUtils.storeValue(mark, 'true');
    const position = this.position();
    this.upcomingEvents.update((entries) => entries.filter((one) => !isSkipped(one)));
    return this.#show(position, 1, true);
  }

  /** Also accepts an invitation or asks to join: the event's page does that when it is handed the status. */
  protected open({ url, status, needsAccount }: HighlightCard): void {
    if (!needsAccount) return void this.#router.navigateByUrl(url);
    this.#gate.requireAccount(() => {
      if (status) this.#events.changeEvent({ status });
      return this.#router.navigateByUrl(url);
    });
  }

  protected touched({ changedTouches: [touch], type }: TouchEvent): void {
    const moved = this.#touchedAt - touch!.clientX;
    if (type === 'touchstart') this.#touchedAt = touch!.clientX;
    else if (Math.abs(moved) > SWIPE) void this.eventTrigger(moved > 0 ? 1 : -1);
  }

  /** The card that is shown stays until the next one is ready, so that the feed below doesn't jump. */
  async #getUpcomingEventsData(): Promise<void> {
    try {
      const offset = offsetMinutes(offsetText(session.timeZone?.description) || '-05:00');
      const entries = await this.#posts.getUpcomingEvents(this.#reader.enterpriseId);
      this.#isUnread = false;
      this.#loaded.clear();
      this.upcomingEvents.set(entries.filter((one) => isHighlightedToday(one, new Date(), offset) && !isSkipped(one)));
      await this.#show(0, 1);
    } catch (error) {
      this.#isUnread = true;
      this.#logger.setLoggerError('HighlightsComponent', 'getUpcomingEventsData', error);
    } finally {
      this.isChoosing.set(false);
    }
  }

  async #show(position: number, step: 1 | -1, isSkipping = false): Promise<void> {
    const move = ++this.#moves;
    const entries = this.upcomingEvents();
    const index = (position + entries.length) % entries.length;
    const entry = entries[index];
    if (!entry) return this.#replace(undefined, move, isSkipping);
    try {
      if (!this.#loaded.has(entry)) this.#loaded.set(entry, await this.#cards.of(entry));
    } catch (error) {
      this.#logger.setLoggerError('HighlightsComponent', 'eventTrigger', error);
      // A record that is gone or closed to the reader is passed over; any other failure leaves the carousel as it is.
      const isRefused = [403, 404].includes(parseApiError(error).status);
      const shown = this.shown();
      if (!isRefused) return this.#replace(shown && !isSkipped(shown.entry) ? shown : undefined, move, isSkipping);
    }
    if (move !== this.#moves) return;
    const card = this.#loaded.get(entry);
    if (card) return this.#replace({ entry, card }, move, isSkipping);
    this.upcomingEvents.set(entries.toSpliced(index, 1));
    await this.#show(step > 0 ? index : index - 1, step, isSkipping);
  }

  /** Posts that are being read move only for a press on "Skip", and when the connection is back. */
  async #replace(slide: Slide | undefined, move: number, isSkipping: boolean): Promise<void> {
    if (!slide === this.hasRoom() && !this.isChoosing() && !isSkipping && !this.#mayMovePosts) {
      if (!slide) {
        this.isReserved.set(true);
        this.shown.set(undefined);
      }
      await outOfSight(this.#element, this.#destroyed.signal);
    }
    if (move !== this.#moves) return;
    this.shown.set(slide);
    this.isReserved.set(false);
  }
}
