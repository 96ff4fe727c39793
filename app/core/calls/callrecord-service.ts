import { inject, Injectable } from '@angular/core';
import { callRecord, type CallRecord, type ParticipantUpdate } from '../../../domain/messaging/call-record.ts';
import type { Admission, Peer } from '../../../domain/messaging/conference.ts';
import type { ListReply } from '../../../domain/records/list-reply.ts';
import { LoggerService } from '../logger.ts';
import { Collections } from '../rest/collections.ts';
import type { QueryPart } from '../rest/query-text.ts';

/** Nothing is cached: other people's devices change these records. */
@Injectable({ providedIn: 'root' })
export class CallrecordService {
  readonly #records = inject(Collections).of(callRecord);
  readonly #logger = inject(LoggerService);

  /** Missed calls that have been listed no longer count in the header. */
  async getAll(query: readonly QueryPart[]): Promise<ListReply<CallRecord>> {
    const reply = await this.#records.list(query, true);
    if (reply.rows.some((row) => row.unseen_by))
      this.#records
        .run('seen')
        .catch((error: unknown) => this.#logger.setLoggerError('CallrecordService', 'getAll', error));
    return reply;
  }

  update(id: number, changes: Pick<CallRecord, 'participants'>): Promise<CallRecord> {
    return this.#records.run('participants', changes, id);
  }
  updateParticipant(callLog: ParticipantUpdate): Promise<unknown> {
    return this.#records.run('status', callLog);
  }

  admit(room: string): Promise<Admission> {
    return this.#records.run('admit', { room });
  }
  async activePeople(room: string): Promise<Peer[]> {
    return (await this.#records.special<{ rows: Peer[] }>('activepeople', [['roomnumber', room]], true)).rows;
  }

  /** Counts for the signed-in user. */
  getMissedCallsCount(_userProfileId: number | string): Promise<{ missed_calls_count: number }> {
    return this.#records.special('missedcount', [], true);
  }
}
