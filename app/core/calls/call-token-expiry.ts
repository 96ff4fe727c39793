import dayjs from 'dayjs';
import { STORED_LOCALE } from '../../../domain/dates/date-text.ts';

/** When the call token expires: after the cool-off period in whole days, by default one day. */
export function callTokenExpiry(now: Date, coolOffHours: string | undefined): string {
  const hours = Number.parseInt(coolOffHours ?? '', 10);
  const days = hours > 0 ? Math.round(hours / 24) : 1;
  return dayjs(now).add(days, 'day').locale(STORED_LOCALE).format('DD-MMM-YYYY HH:mm');
}
