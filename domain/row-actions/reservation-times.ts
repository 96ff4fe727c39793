import type { ListedRows } from './listed-rows.ts';
import { hasReserved } from '../facilities/reservations/reservation-holders.ts';
import { isAhead, isReached, type RowContext } from './row-context.ts';

type Reservation = ListedRows['Reservations'];

/** An extended reservation ends at its new end. */
export const isBeforeEnd = (row: Reservation, context: RowContext): boolean =>
  isAhead(row.extended_end_datetime, context);

/** The reservation is still in its initial status. One that nobody checked in to in time is closed before its end. */
export const isWaiting = (row: Reservation): boolean =>
  !row.is_canceled && !row.is_closed && !row.check_in_datetime && !row.check_out_datetime;

/** What is over can be booked again, unless it was called off. */
export const mayCopy = (row: Reservation, context: RowContext): boolean =>
  hasReserved(row, context) &&
  !row.is_canceled &&
  (!!row.is_closed || !!row.check_out_datetime || isReached(row.extended_end_datetime, context));
