import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { storageKeysEnum as keys } from '../../../domain/constants/storage-keys.ts';
import { isWithin, type Proof } from '../../../domain/engagement/treasure-hunts/clue-checks.ts';
import type {
  PlayedClue,
  TreasureHuntPlayEntry,
  TreasureHuntsPlayFile,
} from '../../../domain/engagement/treasure-hunts/play-file.ts';
import {
  leaderboardOf,
  type TreasureHuntUserNavigation as Run,
} from '../../../domain/engagement/treasure-hunts/treasure-hunt-run.ts';
import { huntStatus } from '../../../domain/engagement/treasure-hunts/hunt-status.ts';
import { PublishedFiles } from '../../core/configuration/published-files.ts';
import { LocalStorageUtils, stored } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { UnsavedInput } from '../../core/navigation/unsaved-input.ts';
import { Platform } from '../../core/platform/platform.ts';
import { RecordLookups } from '../../core/records/record-lookups.ts';
import { parseApiError } from '../../core/rest/api-error.ts';
import { session } from '../../core/session/session.ts';
import { TreasureHuntService, type Arrival } from './treasure-hunt-service.ts';

export type PlayScreen = 'welcome' | 'clue' | 'success' | 'failure' | 'final';

const SOURCE = 'TreasureHuntPlayComponent';
/** So often the page reads how far the others are. */
const OTHERS_MS = 15_000;

/** One player's way through one hunt. */
@Injectable()
export class PlayState {
  readonly #service = inject(TreasureHuntService);
  readonly #files = inject(PublishedFiles);
  readonly #platform = inject(Platform);
  readonly #logger = inject(LoggerService);
  readonly #enterprise = inject(RecordLookups).getSelcetedEnterpriseObj();
  readonly me = session.me;
  readonly isGuestUser = session.isGuest;
  readonly guestName = this.isGuestUser ? stored(keys.USER_NAME) : undefined;

  readonly screen = signal<PlayScreen>('welcome');
  readonly isLoading = signal(true);
  readonly isBusy = signal(false);
  /** A text key: why the game can't go on. */
  readonly fault = signal('');
  readonly treasureHuntDetailsObj = signal<TreasureHuntPlayEntry | undefined>(undefined);
  readonly currentClue = signal<PlayedClue | undefined>(undefined);
  readonly countDown = signal(0);
  readonly showHint = signal(false);
  readonly gpsValidating = signal(false);
  readonly run = signal<Run | undefined>(undefined);
  readonly #runs = signal<readonly Run[] | undefined>(undefined);
  /** The clues reached so far. Arrivals that the server missed travel again with the next one. */
  readonly #arrivals = signal<readonly Arrival[]>([]);
  #isUnsent = false;

  readonly hunt = computed(() => this.treasureHuntDetailsObj()?.tresureHuntObj);
  readonly status = computed(() => this.hunt() && huntStatus(this.hunt()!, new Date()));
  readonly totalClues = computed(() => Object.keys(this.treasureHuntDetailsObj()?.clues ?? {}).length);
  readonly cluesCompleted = computed(() => this.#arrivals().length);
  readonly treasureHuntDuration = computed(() => this.run()?.duration);
  readonly listViewData = computed(() => leaderboardOf(this.#runs() ?? [], this.hunt()?.leaderboard_user_count));
  /** How many have reached the current clue; unknown until the runs are read. */
  readonly reachedPlayers = computed(() => {
    const arrivals = this.#runs()?.flatMap((run) => run.user_navigated_clues);
    return arrivals?.filter(({ clue_id }) => clue_id === this.currentClue()?._id).length;
  });

  #huntId = 0;
  #timer?: ReturnType<typeof setInterval>;
  #recording: Promise<void> = Promise.resolve();

  constructor() {
    const others = setInterval(() => {
      if (this.#runs() && !document.hidden) void this.#getReachedPlayers().catch(() => undefined);
    }, OTHERS_MS);
    inject(DestroyRef).onDestroy(() => {
      clearInterval(this.#timer);
      clearInterval(others);
    });
    inject(UnsavedInput).watch(() => this.#isUnsent);
  }

  async initializeComponent(huntId: number): Promise<void> {
    this.#huntId = huntId;
    const [file] = await Promise.all([
      this.#files.getDynamicJson<TreasureHuntsPlayFile>(this.#enterprise.enterprise_id, 'treasure_hunts', '', true),
      huntId && this.#findRun().catch((error: unknown) => this.#logger.setLoggerError(SOURCE, 'showSuccess', error)),
    ]);
    this.treasureHuntDetailsObj.set(file[huntId]);
    this.isLoading.set(false);
  }

  /** Shows the first clue that is not reached yet, or the leaderboard when there is none. */
  async getclue(): Promise<void> {
    if (this.isBusy()) return;
    this.isBusy.set(true);
    this.fault.set('');
    try {
      if (this.status() === 'CLOSED') return await this.#showFinal();
      if (!this.isGuestUser && !this.run()) await this.#startRun();
      const next = this.#nextClue();
      if (next) return this.#showClue(next);
      await this.#recording;
      if (!this.run()?.end_datetime) await this.#record();
      await this.#showFinal();
    } catch (error) {
      this.#logger.setLoggerError(SOURCE, this.run() ? 'showSuccess' : 'createTreasureHuntUserNavigationRecord', error);
      const isOver = parseApiError(error).code === 'NOT_POSSIBLE';
      this.fault.set(isOver ? 'TREASURE_HUNTS.NOT_RUNNING' : 'TREASURE_HUNTS.NOT_SAVED');
    } finally {
      this.isBusy.set(false);
    }
  }

  /** False when the device has no position; the clue then stays open. */
  async checkPosition(): Promise<boolean> {
    if (this.gpsValidating()) return true;
    const clue = this.currentClue()!;
    this.gpsValidating.set(true);
    const position = await this.#platform.position();
    this.gpsValidating.set(false);
    if (position)
      this.conclude(clue, clue.visibility && isWithin(clue.visibility, position) ? { position } : undefined);
    else this.#logger.setLoggerError(SOURCE, 'validate', new Error('No position'));
    return !!position;
  }

  isKey(key: string): Promise<boolean> {
    return this.#service.isKeyOf(this.#huntId, this.currentClue()!._id, key);
  }

  /** Ends a check, unless another one has ended it meanwhile. Without a proof it has failed. */
  conclude(clue: PlayedClue, proof?: Proof): void {
    if (this.screen() !== 'clue' || clue !== this.currentClue()) return;
    this.screen.set(proof ? 'success' : 'failure');
    if (!proof) return;
    this.#arrivals.update((arrivals) => [...arrivals, { clue_id: clue._id, ...proof }]);
    if (this.isGuestUser) return;
    this.#recording = this.#recording
      .then(() => this.#record())
      .catch((error: unknown) => {
        this.#logger.setLoggerError(SOURCE, 'showSuccess', error);
        this.#isUnsent = true;
        this.fault.set('TREASURE_HUNTS.SENT_LATER');
      });
  }

  tryAgain(): void {
    this.screen.set('clue');
  }

  #nextClue(): PlayedClue | undefined {
    const { tresureHuntObj, clues } = this.treasureHuntDetailsObj()!;
    const last = this.#arrivals().at(-1);
    return clues[(last ? clues[last.clue_id]?.next_clue_id : tresureHuntObj.initial_clue_id) ?? ''];
  }

  #showClue(clue: PlayedClue): void {
    this.currentClue.set(clue);
    this.showHint.set(false);
    this.screen.set('clue');
    this.#startCountDown(clue.hint_countdown_seconds ?? 0);
    this.#getReachedPlayers().catch((error: unknown) =>
      this.#logger.setLoggerError(SOURCE, 'getReachedPlayers', error),
    );
  }

  /** Counts against a deadline: timers pause while the phone is in a pocket. */
  #startCountDown(seconds: number): void {
    const end = Date.now() + seconds * 1000;
    clearInterval(this.#timer);
    this.countDown.set(Math.ceil(seconds));
    this.#timer = setInterval(() => {
      this.countDown.set(Math.max(0, Math.ceil((end - Date.now()) / 1000)));
      if (!this.countDown()) clearInterval(this.#timer);
    }, 250);
  }

  async #showFinal(): Promise<void> {
    await this.#getReachedPlayers();
    this.screen.set('final');
  }

  async #getReachedPlayers(): Promise<void> {
    this.#runs.set(await this.#service.getTreasureHuntNavigation(this.#enterprise.enterprise_id, this.#huntId, ''));
  }

  async #findRun(): Promise<void> {
    if (this.isGuestUser) return;
    const [run] = await this.#service.getTreasureHuntNavigation(this.#enterprise.enterprise_id, this.#huntId, this.me);
    this.run.set(run);
    this.#arrivals.set(run?.user_navigated_clues ?? []);
  }

  /** The clock starts here. The player may have begun on another device since the page opened. */
  async #startRun(): Promise<void> {
    await this.#findRun();
    if (this.run()) return;
    this.run.set(
      await this.#service.createTreasureHuntUserNavigation({
        enterprise: this.#enterprise,
        treasure_hunt_id: this.#huntId,
        player_name: stored(keys.USER_NAME) ?? '',
        duuId: stored(keys.DEVICE_ID) ?? '',
      }),
    );
    LocalStorageUtils.removeValue(keys.USER_NAME);
    LocalStorageUtils.removeValue(keys.DEVICE_ID);
  }

  async #record(): Promise<void> {
    const changes = { user_navigated_clues: this.#arrivals() };
    this.run.set(await this.#service.patchTreasureHuntUserNavigation(this.run()!._id, changes));
    this.#isUnsent = false;
  }
}
