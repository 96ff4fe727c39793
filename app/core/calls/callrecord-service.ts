import { inject, Injectable } from '@angular/core';
import { callRecord } from '../../../domain/messaging/call-record.ts';
import { Collections } from '../rest/collections.ts';

@Injectable({ providedIn: 'root' })
export class CallrecordService {
  readonly #records = inject(Collections).of(callRecord);

  /** The server counts for whoever is signed in. Calls are missed without a word to this app, so it asks each time. */
  getMissedCallsCount(_userProfileId: number | string): Promise<{ missed_calls_count: number }> {
    return this.#records.special('missedcount', [], true);
  }
}
