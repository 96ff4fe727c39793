import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import type { Event } from '../../../domain/events/event.ts';
import { lastValueKey, READING_KINDS, type ReadingKind } from '../../../domain/health/reading-kinds.ts';
import { durationText } from '../../../domain/health/sleep.ts';
import type { WellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import { EventBusService } from '../../core/event-bus.ts';
import { LocalStorageUtils, stored, storedObject } from '../../core/local-storage.ts';
import { LoggerService } from '../../core/logger.ts';
import { NO_DEVICE } from '../../core/devices/device-interface.ts';
import { session } from '../../core/session/session.ts';
import { HealthService } from './health-service.ts';
import { ReadingRecorder } from '../../core/devices/reading-recorder.ts';

/** For what the enterprise has set no interval. */
const REREAD_MS = 300_000;

interface Query {
  /** Under which its value is handed on. */
  readonly topic: string;
  readonly query: () => Promise<number | string | undefined>;
  readonly kind?: ReadingKind;
}

type Subjects = Omit<WellnessTransaction['object'], 'enterprise'>;
type ChosenEvent = Pick<Event, 'enterprise' | 'event_name' | 'end_datetime' | 'tournament'> & {
  readonly _id: number;
  readonly iot_event_display_name?: string;
  readonly team?: { team_id: number; team_name?: string; team_short_name?: string };
};

/** The live event that the person has chosen counts their readings too, as long as it runs. */
function chosenEvent(): Subjects {
  const event = storedObject<ChosenEvent>(storageKeysEnum.EVENT_INFO);
  const isHere = event?.enterprise.enterprise_id === session.selectedEnterpriseId;
  if (!event || !isHere || !(Date.parse(event.end_datetime) > Date.now())) return {};
  const { _id, iot_event_display_name = event.event_name, tournament, team } = event;
  return {
    iot_event: { iot_event_id: _id, iot_event_name: iot_event_display_name },
    tournament: tournament && { tournament_id: tournament.tournament_id, tournament_name: tournament.tournament_name },
    team: team && { team_id: team.team_id, team_name: team.team_name, team_short_name: team.team_short_name },
  };
}

/** Reads the phone's health store while a page is open, and hands its values on. */
@Injectable()
export class HealthStoreReadings {
  readonly #store = inject(HealthService);
  readonly #recorder = inject(ReadingRecorder);
  readonly #events = inject(EventBusService);
  readonly #logger = inject(LoggerService);
  readonly #page = inject(DestroyRef);
  #rereading: readonly ReturnType<typeof setInterval>[] = [];

  readonly isHealthKitConnected = signal(false);
  /** By topic. */
  readonly values = signal<Readonly<Record<string, number | string>>>({});

  readonly #queries: readonly Query[] = [
    { topic: 'heart_rate', query: () => this.#store.heartRate(), kind: 'HR' },
    { topic: 'steps', query: () => this.#store.steps(), kind: 'steps' },
    { topic: 'distance', query: () => this.#store.distance(), kind: 'distance' },
    { topic: 'calories', query: () => this.#store.calories(), kind: 'calories' },
    { topic: 'sleep', query: () => this.#sleep() },
    { topic: 'blood_pressure', query: () => this.#store.bloodPressure(), kind: 'BPM' },
  ];

  constructor() {
    this.#page.onDestroy(() => this.#rereading.forEach(clearInterval));
  }

  async authorizeHealth(): Promise<void> {
    try {
      await this.#store.requestAuthorization();
      this.#setConnected(true);
    } catch (error) {
      this.#setConnected(false);
      this.#failed('authorizeHealth', error);
      return;
    }
    await this.#recorder.learn().catch((error: unknown) => this.#failed('learn', error));
    for (const one of this.#queries) await this.#read(one);
    this.#rereading.forEach(clearInterval);
    if (this.#page.destroyed) return;
    this.#rereading = this.#queries.map((one) =>
      setInterval(() => void this.#read(one), (one.kind && this.#recorder.intervalOf(one.kind)) || REREAD_MS),
    );
  }

  async #sleep(): Promise<string | undefined> {
    const night = await this.#store.sleep();
    return night && durationText(night.inBed);
  }

  /** A query that fails or finds nothing leaves the last value. What the enterprise has switched off isn't read. */
  async #read({ topic, query, kind }: Query): Promise<void> {
    if (kind && this.#recorder.off().includes(kind)) return;
    try {
      const value = await query();
      if (value === undefined) return;
      this.values.update((all) => ({ ...all, [topic]: value }));
      this.#events.publish(topic, value);
      if (kind) await this.createHealthElements(kind, value);
    } catch (error) {
      this.#failed(topic, error);
    }
  }

  async createHealthElements(kind: ReadingKind, value: number | string): Promise<void> {
    // The store's last heart rate or blood pressure may be days old, and whoever measured it has recorded it.
    if (kind === 'HR' || kind === 'BPM') return void (await this.#recorder.getWellnessElementsListing(kind, value));
    // A sum that has not grown was recorded before.
    if (stored(lastValueKey(READING_KINDS[kind][0])) === String(value)) return;
    const source = { ...NO_DEVICE, type: 'health_store', name: 'Health store' };
    await this.#recorder.record(kind, source, value, chosenEvent());
  }

  #setConnected(isConnected: boolean): void {
    this.isHealthKitConnected.set(isConnected);
    LocalStorageUtils.storeValue(storageKeysEnum.IS_HEALTHKIT_CONNECTED, isConnected);
  }
  #failed(operation: string, error: unknown): void {
    this.#logger.setLoggerError('HealthStoreReadings', operation, error);
  }
}
