import { END_BEFORE_START } from '../../records/period-rules.ts';

const DAY = 86_400_000;

/**
 * A period may end on the day that it starts, at any time of that day. Which day an instant is on depends on the
 * person's time zone, so forms compare the days, and this refuses only what is an earlier day in every zone.
 */
export const periodFault = <Path extends string>(start: string | undefined, end: string | undefined, field: Path) =>
  start && end && new Date(start).getTime() - new Date(end).getTime() >= DAY
    ? { text: END_BEFORE_START, field }
    : undefined;

/** Who changed a line last; the server notes it. */
export interface StampedLine {
  _id?: number;
  last_updated_by?: { f_name: string; l_name: string };
  last_updatedAt?: string;
}
export const STAMPS = ['last_updated_by', 'last_updatedAt'] as const;
