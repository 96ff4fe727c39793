import { END_BEFORE_START } from '../../records/period-rules.ts';

/** A line of a history. It is open while it has no end. */
export interface DatedLine {
  _id?: number;
  effective_start_date?: string;
  effective_end_date?: string;
  last_updated_by?: { f_name: string; l_name: string };
  last_updatedAt?: string;
}

export const LINE_STAMPS = ['last_updated_by', 'last_updatedAt'] as const;

/** The calendar day of a stored date, as "2026-01-05". */
export const dayOf = (date: string | Date): string =>
  (typeof date === 'string' && date.endsWith('Z') ? date : new Date(date).toISOString()).slice(0, 10);

/** Days are compared, so a line may end on the day that it starts. */
export const inDateOrder = ({ effective_start_date: start, effective_end_date: end }: DatedLine) =>
  start && end && dayOf(end) < dayOf(start) ? END_BEFORE_START : undefined;

/**
 * The line, ended on the day of whoever ends it, as a date field stores that. One that has not begun yet ends at its start:
 * an earlier end could not be stored.
 */
export function ended<L extends DatedLine>(line: L, today: string): L {
  const [start, day] = [new Date(line.effective_start_date || today), new Date(dayOf(today))];
  return { ...line, effective_end_date: (start > day ? start : day).toISOString() };
}

/** What an added line does to the others: an open one takes over from the first that was open. */
export function closedBy<L extends DatedLine>(others: readonly L[], added: L, today: string): readonly L[] {
  const open = added.effective_end_date ? -1 : others.findIndex((line) => !line.effective_end_date);
  return others.map((line, place) => (place === open ? ended(line, today) : line));
}
