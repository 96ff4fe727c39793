import { FUTURE_EVENTS, liveEvent, liveEventOnSale } from '../../../domain/events/live/live-event.ts';
import type { Event } from '../../../domain/events/event.ts';
import { page } from '../../engine/pages/page.ts';
import { view, type ViewOptions } from '../../engine/records/view.ts';
import { events } from '../events.ts';

const ofTournaments: ViewOptions<Event> = {
  where: {
    all: [
      { path: 'tournament.tournament_name', contains: '' },
      { path: 'is_enabled', is: true },
    ],
  },
  sortAs: { tournament_name: 'tournament.tournament_name', default_end_datetime: 'end_datetime' },
  filters: {
    ...events.filters,
    eventStatusType: ({ value: type, work: { now } }) =>
      type === FUTURE_EVENTS
        ? { all: [{ path: 'start_datetime', from: now.toISOString() }, { not: { path: 'is_canceled', is: true } }] }
        : undefined,
  },
};

export default [
  view(liveEvent, events, ofTournaments),
  view(liveEventOnSale, events, ofTournaments),
  page('LIVE_EVENTS', {
    names: { en: 'Live events', hd: 'लाइव कार्यक्रम', sp: 'Eventos en directo', te: 'ప్రత్యక్ష ఈవెంట్‌లు' },
    application: 'EVENTS',
    route: '/events/liveevents/list',
    tables: ['liveevents'],
    searchFields: ['event_name', 'address.venue', 'start_datetime'],
    access: { admin: ['CREATE'], guest: ['VIEW', 'LOCATE'] },
    places: [{ menu: 'SPORTS', icon: 'tower-broadcast', order: 250 }],
  }),
  page('BUY_LIVE_EVENTS', {
    names: {
      en: 'Live events on sale',
      hd: 'बिक्री पर लाइव कार्यक्रम',
      sp: 'Eventos en directo a la venta',
      te: 'టికెట్‌లు లభించే ప్రత్యక్ష ఈవెంట్‌లు',
    },
    application: 'EVENTS',
    route: '/events/buyliveevents/list',
    tables: ['buyliveevents'],
    searchFields: ['event_name', 'address.venue', 'start_datetime'],
    access: { guest: ['VIEW', 'LOCATE'] },
    places: [{ menu: 'SPORTS', icon: 'ticket', order: 260 }],
  }),
];
