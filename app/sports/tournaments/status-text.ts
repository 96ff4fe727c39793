import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { EventDisplayStatus } from '../../../domain/events/event-rules.ts';

/** The state of a tournament or a match in words. Call it where `inject()` works. */
export const statusText = (status: EventDisplayStatus | undefined): string =>
  status ? (inject(TranslateService).instant(`EVENTS.STATUS_${status}`) as string) : '';

export const isOver = ({ statusDisplay }: { statusDisplay?: EventDisplayStatus }) =>
  statusDisplay === 'CANCELED' || statusDisplay === 'CLOSED';
