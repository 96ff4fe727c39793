import { SPORT_FIGURES, statsPageOf } from '../statistics/sport-figures.ts';
import type { TournamentEvent } from './tournament-event.ts';

/** The statistics page of the sport that has this name in the person's language, or else the general one. */
export function statsRouteOf(name: string, translate: (key: string) => string): string {
  return statsPageOf(SPORT_FIGURES.find(({ sport }) => translate(`SPORTS.${sport}`) === name)?.sport);
}

/** From its start on; a cancelled match only until its end. */
export const hasStatistics = (
  {
    start_datetime,
    end_datetime,
    is_canceled,
  }: Pick<TournamentEvent, 'start_datetime' | 'end_datetime' | 'is_canceled'>,
  now: Date,
): boolean => now > new Date(start_datetime) && !(is_canceled && now > new Date(end_datetime));
