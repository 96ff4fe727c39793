import { inject, Injectable, signal } from '@angular/core';
import {
  elementFor,
  lastSentKey,
  lastValueKey,
  READING_KINDS,
  type ReadingKind,
} from '../../../domain/health/reading-kinds.ts';
import { wellnessElement, type WellnessElement } from '../../../domain/health/wellness-element.ts';
import {
  intervalOf,
  isMeasured,
  wellnessElementSetting,
  type WellnessElementSetting,
} from '../../../domain/health/wellness-element-setting.ts';
import { wellnessTransaction, type WellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import { ConfigurationService, type LookupOption } from '../configuration/configuration-service.ts';
import { LocalStorageUtils, storedObject } from '../local-storage.ts';
import { LoggerService } from '../logger.ts';
import { Collections } from '../rest/collections.ts';
import { session } from '../session/session.ts';
import type { WearableDevice } from './device-interface.ts';

/** Elements are few; those beyond the first page aren't found. */
const ROWS = 10;

/** The record that this device made last for an element. */
interface Sent {
  readonly id: number;
  readonly at: number;
  /** Whose reading it was, of what and of which day: a day's sums start anew. */
  readonly about: string;
}

const keep = ({ wellness_element_name }: WellnessElement, value: number | string) =>
  LocalStorageUtils.storeValue(lastValueKey(wellness_element_name), value);

/** Records readings of devices as wellness transactions of the signed-in person. */
@Injectable({ providedIn: 'root' })
export class ReadingRecorder {
  readonly #elements = inject(Collections).of(wellnessElement);
  readonly #settings = inject(Collections).of(wellnessElementSetting);
  readonly #transactions = inject(Collections).of(wellnessTransaction);
  readonly #configuration = inject(ConfigurationService);
  readonly #logger = inject(LoggerService);
  /** The codes for readings that nobody typed. */
  entryMode: readonly LookupOption[] = [];
  /** What the enterprise has said of its elements, as last read. */
  #known: { elements: readonly WellnessElement[]; settings: readonly WellnessElementSetting[] } = {
    elements: [],
    settings: [],
  };
  /** The readings that the enterprise has switched off. */
  readonly off = signal<readonly ReadingKind[]>([]);

  /** `subjects` are what the reading belongs to besides the enterprise, such as an event. */
  async record(
    kind: ReadingKind,
    device: WearableDevice,
    value: number | string,
    subjects: object = {},
  ): Promise<void> {
    const element = await this.getWellnessElementsListing(kind, value);
    if (!element) return;
    if (!this.entryMode.length) await this.getEntryModeTypes();
    await this.createHealthElements(element, device, value, subjects);
  }

  async getEntryModeTypes(): Promise<void> {
    try {
      const codes = await this.#configuration.lookupOptions('WELLNESS_ELEMENT_TRX_TYPES');
      this.entryMode = codes.filter(({ lookup_name }) => lookup_name === 'AUTOMATED');
    } catch (error) {
      this.#failed('getEntryModeTypes', error);
    }
  }

  /** Reads which readings the enterprise takes, and how often. */
  async learn(): Promise<void> {
    const enterprise = ['enterprise.enterprise_id', session.selectedEnterpriseId] as const;
    const [{ rows: elements }, { rows: settings }] = await Promise.all([
      this.#elements.list([['skip', 1], ['limit', ROWS], enterprise], true),
      this.#settings.list([enterprise], true),
    ]);
    this.#known = { elements, settings };
    const kinds = Object.keys(READING_KINDS) as ReadingKind[];
    this.off.set(
      kinds.filter((kind) => {
        const element = elementFor(kind, elements);
        return element && !isMeasured(element, settings);
      }),
    );
  }

  /** How often readings of the kind are sent, in milliseconds; 0 when the enterprise has not said. */
  intervalOf(kind: ReadingKind): number {
    const { elements, settings } = this.#known;
    const element = elementFor(kind, elements);
    return element ? intervalOf(element, settings) : 0;
  }

  /** The enterprise's element for readings of the kind, if it has one and takes them. */
  async getWellnessElementsListing(kind: ReadingKind, value: number | string): Promise<WellnessElement | undefined> {
    try {
      await this.learn();
      const element = this.off().includes(kind) ? undefined : elementFor(kind, this.#known.elements);
      if (element && (kind === 'HR' || kind === 'BPM')) keep(element, value);
      return element;
    } catch (error) {
      this.#failed('getWellnessElementsListing', error);
      return undefined;
    }
  }

  async createHealthElements(
    element: WellnessElement,
    { name, type, id }: WearableDevice,
    value: number | string,
    subjects: object = {},
  ): Promise<void> {
    try {
      const [mode] = this.entryMode;
      if (!mode) throw new Error('There is no entry mode for readings of devices');
      keep(element, value);
      const { enterprise, user_profile_id } = session.user!;
      const { enterprise_id, enterprise_name, short_name } = enterprise;
      await this.#send(element.wellness_element_name, intervalOf(element, this.#known.settings), {
        object: { enterprise: { enterprise_id, enterprise_name, short_name }, ...subjects },
        user_profile_id,
        source: { source_name: name, source_type: type, source_id: id },
        wellness_element: {
          wellness_element_id: element._id,
          wellness_element_name: element.wellness_element_name,
          wellness_element_short_name: element.wellness_element_short_name,
          wellness_element_type: element.wellness_element_type,
          unit_of_measure: element.unit_of_measure,
        },
        value,
        entry_mode: { lookup_id: mode.lookup_id, lookup_name: mode.lookup_name },
      });
    } catch (error) {
      this.#failed('createHealthElements', error);
    }
  }

  /** An element has one record in each interval, which the later readings renew. */
  async #send(elementName: string, interval: number, reading: Partial<WellnessTransaction>) {
    const key = lastSentKey(elementName);
    const about = JSON.stringify([reading.user_profile_id, reading.object, new Date().toDateString()]);
    const last = storedObject<Sent>(key);
    const isRenewal = last?.about === about && Date.now() - last.at < interval;
    if (isRenewal && (await this.#transactions.update(last.id, reading).catch(() => undefined))) return;
    const { _id: id } = await this.#transactions.create(reading);
    LocalStorageUtils.storeValue(key, { id, at: Date.now(), about } satisfies Sent);
  }

  #failed(operation: string, error: unknown): void {
    this.#logger.setLoggerError('ReadingRecorder', operation, error);
  }
}
