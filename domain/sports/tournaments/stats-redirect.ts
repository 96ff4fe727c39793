import type { TournamentEvent } from './tournament-event.ts';

const WITH_PAGES = ['AMERICAN_FOOTBALL', 'BASKETBALL', 'SOCCER', 'CRICKET', 'BASEBALL', 'SOFTBALL'];

/** The statistics page of the sport that has this name in the person's language, or else the general one. */
export function statsRouteOf(name: string, translate: (key: string) => string): string {
  const sport = WITH_PAGES.find((key) => translate(`SPORTS.${key}`) === name);
  return `/sports/${sport?.replace('_', '').toLowerCase() ?? 'tournamentevent'}stat`;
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
