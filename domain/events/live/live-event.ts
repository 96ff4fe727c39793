import { placeQuery } from '../../facilities/sites/locating.ts';
import { datetime } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { Event, EventAddress } from '../event.ts';

/** The events that belong to a tournament. */
export const liveEvent = core<Event>({
  path: 'liveevents',
  display: 'event_name',
  page: 'LIVE_EVENTS',
  fields: { start_datetime: datetime(), end_datetime: datetime() },
  period: { start: 'start_datetime', end: 'end_datetime' },
});

export const liveEventOnSale = core<Event>({ ...liveEvent, path: 'buyliveevents', page: 'BUY_LIVE_EVENTS' });

export const FUTURE_EVENTS = 'futureevents';

export function timeLeft(deadline: string, now: Date) {
  const left = Math.max(0, Math.ceil((Date.parse(deadline) - now.getTime()) / 1000));
  return {
    days: Math.floor(left / 86_400),
    hours: Math.floor(left / 3600) % 24,
    minutes: Math.floor(left / 60) % 60,
    seconds: left % 60,
  };
}

/** What a maps application is asked for: latitude and longitude, or else the address. */
export function mapQueryOf(address: EventAddress): string {
  const [longitude, latitude] = address.geo_coordinates ?? [];
  return placeQuery({ ...address, latitude, longitude });
}
