import { READING_KINDS, type ReadingKind } from '../../../domain/health/reading-kinds.ts';
import { COUNTED, MEASURED, MOST_DAYS, type RecordedDays } from '../../../domain/health/recorded-days.ts';
import { wellnessTransaction } from '../../../domain/health/wellness-transaction.ts';
import { badRequest } from '../../engine/http/refusal.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { Query } from '../../engine/records/list-request.ts';
import type { Work } from '../../engine/work.ts';

/** The first moments of the days, oldest first. */
function startsIn({ starts = '' }: Query): string[] {
  const moments = starts.split(',').map((start) => new Date(start));
  if (moments.length > MOST_DAYS || moments.some((moment) => Number.isNaN(moment.getTime())))
    throw badRequest(`Not the starts of up to ${MOST_DAYS} days`);
  return moments.map((moment) => moment.toISOString()).toSorted();
}

/**
 * The caller's own days. Devices send a day's growing sum many times, and a monitor its measurements all day, so only what
 * counts of them is read: the highest sum of each day, and the newest measurements.
 */
export async function recordedDays(work: Work, query: Query): Promise<RecordedDays> {
  const starts = startsIn(query);
  const readings = (kind: ReadingKind, from: string | undefined, to?: string): Condition => ({
    all: [
      { path: 'user_profile_id', is: work.caller.profileId },
      { path: 'wellness_element.wellness_element_name', is: [...READING_KINDS[kind]] },
      { path: 'captured_time', from, to },
    ],
  });
  const days = [];
  for (const [day, start] of starts.entries()) {
    const figures: [string, number | undefined][] = [];
    for (const kind of COUNTED)
      figures.push([
        kind,
        await work.records.highest(wellnessTransaction, readings(kind, start, starts[day + 1]), 'value'),
      ]);
    days.push(Object.fromEntries(figures));
  }
  const newest = [];
  for (const kind of MEASURED) {
    const reading = await work.records.first(wellnessTransaction, readings(kind, starts[0]), 'captured_time$-1');
    newest.push([kind, reading && { value: reading.value, captured_time: reading.captured_time }]);
  }
  return { days, newest: Object.fromEntries(newest) };
}
