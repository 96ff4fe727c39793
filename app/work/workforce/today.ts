import { inject } from '@angular/core';
import { DatesService } from '../../core/dates/dates-service.ts';

/** As a date field stores it: the person's own day, or the one that many days later. */
export const today = (daysLater = 0): string =>
  new Date(Date.parse(inject(DatesService).today()) + daysLater * 86_400_000).toISOString();

/** A day of the month that many months from the person's own; day 0 is the last of the month before. */
export function dayOfMonth(months: number, day: number): string {
  const now = new Date(today());
  return new Date(Date.UTC(now.getUTCFullYear(), now.getUTCMonth() + months, day)).toISOString();
}
