import { inject, Injectable } from '@angular/core';
import { READING_KINDS } from '../../../domain/health/reading-kinds.ts';
import { wellnessTransaction, type WellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import { Collections } from '../../core/rest/collections.ts';

/** Devices send a day's growing sum many times. */
const MOST = 1000;

/** What the server keeps of a person's readings, whichever device took them. */
@Injectable({ providedIn: 'root' })
export class RecordedReadings {
  readonly #readings = inject(Collections).of(wellnessTransaction);

  /** Newest first. */
  async since(userId: number | string, start: number): Promise<readonly WellnessTransaction[]> {
    const asked = {
      captured_time: { start_date: new Date(start).toISOString() },
      'wellness_element.wellness_element_name': Object.values(READING_KINDS).flat(),
    };
    const { rows } = await this.#readings.list(
      [
        ['skip', 1],
        ['limit', MOST],
        ['sort', 'captured_time$-1'],
        ['user_profile_id', userId],
        ['advSearchString', JSON.stringify(asked)],
      ],
      true,
    );
    return rows;
  }
}
