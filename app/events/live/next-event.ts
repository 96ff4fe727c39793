import { inject, Injectable, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { FUTURE_EVENTS } from '../../../domain/events/live/live-event.ts';
import type { Event } from '../../../domain/events/event.ts';
import type { CoreOf } from '../../../domain/records/record-core.ts';
import { LoggerService } from '../../core/logger.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { QueryPart } from '../../core/rest/query-text.ts';

const PAGING = ['skip', 'limit', 'sort', 'period_from', 'period_to'];

/** The next of a list's events to start. */
@Injectable()
export class NextEvent {
  readonly #collections = inject(Collections);
  readonly #logger = inject(LoggerService);
  readonly deadline = signal<string | undefined>(undefined);
  readonly started = new Subject<void>();

  /** The list's page and order are left out: its first row need not be the next event. */
  async getFutureEvents(core: CoreOf<Event>, query: readonly QueryPart[]): Promise<void> {
    try {
      const narrowing = query.filter(([key]) => !PAGING.includes(key));
      const { rows } = await this.#collections
        .of(core)
        .list([...narrowing, ['eventStatusType', FUTURE_EVENTS], ['sort', 'start_datetime$1'], ['limit', 1]], true);
      this.deadline.set(rows[0]?.start_datetime);
    } catch (error) {
      this.#logger.setLoggerError('NextEvent', 'getFutureEvents', error);
    }
  }
}
