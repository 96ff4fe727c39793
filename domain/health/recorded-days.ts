import type { WellnessTransaction } from './wellness-transaction.ts';

/** What a person's devices count in a day. */
export interface DayFigures {
  readonly steps?: number;
  /** In kilometres. */
  readonly distance?: number;
  /** In kilocalories. */
  readonly calories?: number;
}

export const COUNTED = ['steps', 'distance', 'calories'] as const;
export const MEASURED = ['HR', 'BPM'] as const;
/** More days are not asked for at once. */
export const MOST_DAYS = 31;

/** What the server keeps of a person's days, whichever device took it. */
export interface RecordedDays {
  /** One for each first moment that was asked for. */
  readonly days: readonly DayFigures[];
  /** The newest readings since the first of them. */
  readonly newest: {
    readonly [kind in (typeof MEASURED)[number]]?: Pick<WellnessTransaction, 'value' | 'captured_time'>;
  };
}
