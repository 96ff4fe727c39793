import { inject, Injectable } from '@angular/core';
import type { LoginUser } from '../../../domain/admin/users/login.ts';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { lastValueKey, READING_KINDS, type ReadingKind } from '../../../domain/health/reading-kinds.ts';
import { wellnessElement, type WellnessElement } from '../../../domain/health/wellness-element.ts';
import { wellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import { ConfigurationService, type LookupOption } from '../configuration/configuration-service.ts';
import { LocalStorageUtils, stored, storedObject } from '../local-storage.ts';
import { LoggerService } from '../logger.ts';
import { Collections } from '../rest/collections.ts';
import type { WearableDevice } from './device-interface.ts';

/** Elements are few; those beyond the first page aren't found. */
const ROWS = 10;

const keep = ({ wellness_element_name }: WellnessElement, value: number | string) =>
  LocalStorageUtils.storeValue(lastValueKey(wellness_element_name), value);

/** Records readings of devices as wellness transactions of the signed-in person. */
@Injectable({ providedIn: 'root' })
export class ReadingRecorder {
  readonly #elements = inject(Collections).of(wellnessElement);
  readonly #transactions = inject(Collections).of(wellnessTransaction);
  readonly #configuration = inject(ConfigurationService);
  readonly #logger = inject(LoggerService);
  /** The codes for readings that nobody typed. */
  entryMode: readonly LookupOption[] = [];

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

  /** The enterprise's element for readings of the kind, if it has one. */
  async getWellnessElementsListing(kind: ReadingKind, value: number | string): Promise<WellnessElement | undefined> {
    try {
      const { rows } = await this.#elements.list([
        ['skip', 1],
        ['limit', ROWS],
        ['enterprise.enterprise_id', stored(storageKeysEnum.SELECTED_ENTERPRISE)],
      ]);
      const names: readonly string[] = READING_KINDS[kind];
      const element = rows.findLast(({ wellness_element_name }) => names.includes(wellness_element_name));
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
      const { enterprise, user_profile_id } = storedObject<LoginUser>(storageKeysEnum.USER)!;
      const { enterprise_id, enterprise_name, short_name } = enterprise;
      await this.#transactions.create({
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

  #failed(operation: string, error: unknown): void {
    this.#logger.setLoggerError('HealthDeviceService', operation, error);
  }
}
