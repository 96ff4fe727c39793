import { READING_KINDS } from './reading-kinds.ts';
import type { WellnessTransaction } from './wellness-transaction.ts';

/** What a person's devices count in a day. */
export interface DayFigures {
  readonly steps?: number;
  /** In kilometres. */
  readonly distance?: number;
  /** In kilocalories. */
  readonly calories?: number;
}

const COUNTED = ['steps', 'distance', 'calories'] as const;
type Reading = Pick<WellnessTransaction, 'captured_time' | 'value' | 'wellness_element'>;

/**
 * The figures of each day, which are named by their first moments, oldest first. Devices send a day's sum again as it
 * grows, so the highest counts.
 */
export function recordedDays(readings: readonly Reading[], starts: readonly number[]): DayFigures[] {
  const days = starts.map((): { -readonly [kind in keyof DayFigures]: number } => ({}));
  for (const { captured_time, value, wellness_element } of readings) {
    const day = days[starts.findLastIndex((start) => Date.parse(captured_time) >= start)];
    const kind = COUNTED.find((one) => {
      const names: readonly string[] = READING_KINDS[one];
      return names.includes(wellness_element.wellness_element_name);
    });
    if (day && kind && typeof value === 'number') day[kind] = Math.max(day[kind] ?? 0, value);
  }
  return days;
}
