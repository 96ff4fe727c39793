import { page } from '../../engine/pages/page.ts';

const WRITE = ['CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE'] as const;

export default [
  page('TOURNAMENTS', {
    names: { en: 'Tournaments', hd: 'टूर्नामेंट', sp: 'Torneos' },
    application: 'SPORTS',
    tables: ['tournaments'],
    access: { admin: ['CREATE', 'EDIT', 'DELETE', 'CANCEL', 'STATS'], guest: ['VIEW', 'FILTERS'] },
  }),
  page('TOURNAMENT_PARTICIPANTS', {
    names: { en: 'Tournament participants', hd: 'टूर्नामेंट के प्रतिभागी', sp: 'Participantes del torneo' },
    application: 'SPORTS',
    tables: ['tournamentparticipants'],
    access: { admin: [...WRITE, 'DELETE'], guest: ['VIEW'] },
  }),
  page('TOURNAMENT_EVENTS', {
    names: { en: 'Matches', hd: 'मैच', sp: 'Partidos' },
    application: 'SPORTS',
    tables: ['tournamentevents'],
    access: { admin: [...WRITE, 'CANCEL', 'STATS'], guest: ['VIEW', 'FILTERS'] },
  }),
  page('TOURNAMENT_EVENT_PARTICIPANTS', {
    names: { en: 'Match participants', hd: 'मैच के प्रतिभागी', sp: 'Participantes del partido' },
    application: 'SPORTS',
    tables: ['eventparticipants', 'tournamenteventinvitedenterprises', 'eventparticipantentries'],
    access: { admin: [...WRITE, 'DELETE'], guest: ['VIEW'] },
  }),
];
