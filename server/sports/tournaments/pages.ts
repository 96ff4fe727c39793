import { page } from '../../engine/pages/page.ts';

const WRITE = ['CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE'] as const;
const MATCH_SEARCH = ['iot_event_name', 'tournament', 'sport_id', 'address.venue', 'start_datetime'];

export default [
  page('TOURNAMENTS', {
    names: { en: 'Tournaments', hd: 'टूर्नामेंट', sp: 'Torneos', te: 'టోర్నమెంట్‌లు' },
    application: 'SPORTS',
    route: '/tournaments/tournaments/list',
    tables: ['tournaments'],
    settings: { module_settings: { is_activity_enabled: true } },
    places: [{ menu: 'SPORTS', icon: 'trophy', order: 100 }],
    search: { view: '/tournaments/tournaments/:id/view' },
    access: { admin: ['CREATE', 'EDIT', 'DELETE', 'CANCELLED', 'STATS'], guest: ['VIEW', 'FILTERS'] },
  }),
  page('TOURNAMENT_PARTICIPANTS', {
    names: {
      en: 'Tournament participants',
      hd: 'टूर्नामेंट के प्रतिभागी',
      sp: 'Participantes del torneo',
      te: 'టోర్నమెంట్‌లో పాల్గొనేవారు',
    },
    application: 'SPORTS',
    route: '/tournaments/:id/tournamentparticipants/selvanotournamentparticipants-list',
    tables: ['tournamentparticipants'],
    places: [{ menu: 'SPORTS', icon: 'users', order: 105, below: 'TOURNAMENTS' }],
    access: { admin: [...WRITE, 'DELETE'], guest: ['VIEW'] },
  }),
  page('TOURNAMENT_EVENT_TICKETS', {
    names: { en: 'Match tickets', hd: 'मैच के टिकट', sp: 'Entradas de partidos', te: 'మ్యాచ్ టికెట్‌లు' },
    application: 'SPORTS',
    route: '/tournamentevents/tickets/list',
    tables: ['tournamentevents'],
    places: [{ menu: 'SPORTS', icon: 'ticket-simple', order: 270 }],
    settings: { display_setttings: { CALENDAR_VIEW: false } },
    searchFields: MATCH_SEARCH,
    access: { admin: ['STATS'], guest: ['VIEW'] },
  }),
  page('TOURNAMENT_EVENTS', {
    names: { en: 'Matches', hd: 'मैच', sp: 'Partidos', te: 'మ్యాచ్‌లు' },
    application: 'SPORTS',
    route: '/tournamentevents/tournamentevents/list',
    tables: ['tournamentevents'],
    places: [{ menu: 'SPORTS', icon: 'stopwatch', order: 110 }],
    settings: { display_setttings: { CALENDAR_VIEW: false }, module_settings: { is_activity_enabled: true } },
    searchFields: MATCH_SEARCH,
    access: { admin: [...WRITE, 'CANCEL', 'STATS'], guest: ['VIEW', 'FILTERS'] },
  }),
  page('TOURNAMENT_EVENT_PARTICIPANTS', {
    names: { en: 'Match participants', hd: 'मैच के प्रतिभागी', sp: 'Participantes del partido', te: 'మ్యాచ్‌లో పాల్గొనేవారు' },
    application: 'SPORTS',
    route: '/selvano/tournamentevents/:id/tournamenteventparticipants/selvanotournamenteventparticipants-list',
    tables: ['eventparticipants', 'tournamenteventinvitedenterprises', 'eventparticipantentries'],
    places: [{ menu: 'SPORTS', icon: 'people-group', order: 115, below: 'TOURNAMENT_EVENTS' }],
    // Its two views list different collections.
    searchFields: false,
    access: { admin: [...WRITE, 'DELETE'], guest: ['VIEW'] },
  }),
];
