import { END_BEFORE_START } from '../../records/period-rules.ts';
import { type DatedLine, ended, inDateOrder } from '../workforce/dated-lines.ts';

type When = string | null | undefined;

/** A dated line whose start is required, and whose end a form may have emptied. */
export interface EffectiveLine extends Omit<DatedLine, 'effective_end_date'> {
  effective_start_date: string;
  effective_end_date?: When;
}

export const isOpen = ({ effective_end_date }: Partial<EffectiveLine>): boolean => !effective_end_date;

/** The text key for an end before the start, by calendar day. */
export const dayOrderFault = (start: When, end: When): string | undefined =>
  inDateOrder({ effective_start_date: start ?? '', effective_end_date: end ?? '' });

export const timeOrderFault = (start: When, end: When): string | undefined =>
  start && end && Date.parse(end) < Date.parse(start) ? END_BEFORE_START : undefined;

/** The end of a line that is closed today. */
export const closingDay = (start: string, today: string): string =>
  ended<DatedLine>({ effective_start_date: start }, today).effective_end_date!;
