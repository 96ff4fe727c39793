import { minutesBetween, wholeMinute } from '../dates/time-window.ts';
import { amount, datetime, flag, lines, lookup, text } from '../records/fields.ts';
import { END_BEFORE_START } from '../records/period-rules.ts';
import type { LookupRef } from '../records/references.ts';

/** What downloading or viewing an asset costs during one period. */
export interface AssetPriceEntry {
  _id?: number;
  currency_code: LookupRef;
  price?: number | null;
  is_hold: boolean;
  start_datetime: string;
  end_datetime: string;
  /** The code and the description of the zone in which the period was entered. */
  time_zone_code?: string;
  time_zone_description?: string;
  created_by?: number;
  updated_by?: number;
}

type Period = Pick<AssetPriceEntry, 'start_datetime' | 'end_datetime'>;

/** Periods are compared by the minute. */
const minute = (date: string) => wholeMinute(new Date(date));

export const periodFault = ({ start_datetime: start, end_datetime: end }: Partial<Period>) =>
  start && end && !minutesBetween(minute(start), minute(end))
    ? ({ text: END_BEFORE_START, field: 'end_datetime' } as const)
    : undefined;

/** A new period ends those that it starts inside of, whatever their currency. */
export function endedBy<T extends Period>(others: readonly T[], { start_datetime }: Period): T[] {
  const start = minute(start_datetime);
  return others.map((other) =>
    minute(other.start_datetime) < start && start < minute(other.end_datetime)
      ? { ...other, end_datetime: start_datetime }
      : other,
  );
}

export const hasEnded = ({ end_datetime }: Period, now: Date): boolean => wholeMinute(now) > minute(end_datetime);

/** Of overlapping periods the one added last holds. Nothing while the asset is free. */
export function priceAt(entries: readonly AssetPriceEntry[] | undefined, now: Date): AssetPriceEntry | undefined {
  const at = now.toISOString();
  const running = entries?.findLast((one) => !one.is_hold && one.start_datetime <= at && at < one.end_datetime);
  return running?.price ? running : undefined;
}

export const pricePeriods = lines<AssetPriceEntry>({
  fields: {
    currency_code: lookup('CURRENCIES', { required: true }),
    price: amount(),
    is_hold: flag(),
    start_datetime: datetime({ required: true }),
    end_datetime: datetime({ required: true }),
    time_zone_code: text({ max: 80 }),
    time_zone_description: text({ max: 200 }),
  },
  max: 200,
  owned: ['created_by', 'updated_by'],
  rules: [periodFault],
});
