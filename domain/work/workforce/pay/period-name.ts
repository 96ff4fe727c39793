import dayjs from 'dayjs';
import { dayOf } from '../dated-lines.ts';
import type { PayRun } from './pay-run.ts';

/** "March 2026" for a calendar month, else its first and last day. In the app, the months are in the person's language. */
export function periodName({ start_date, end_date }: Pick<PayRun, 'start_date' | 'end_date'>, locale?: string): string {
  const [start, end] = [dayjs(dayOf(start_date), { locale }), dayjs(dayOf(end_date), { locale })];
  const isMonth = start.date() === 1 && end.isSame(start.endOf('month'), 'day');
  return isMonth ? start.format('MMMM YYYY') : `${start.format('D MMM YYYY')} – ${end.format('D MMM YYYY')}`;
}
