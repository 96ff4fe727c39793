import { SPORT_FIGURES } from '../../../domain/sports/statistics/sport-figures.ts';
import { page } from '../../engine/pages/page.ts';

export default [
  page('TOURNAMENT_EVENT_STATS', {
    names: { en: 'Match statistics', hd: 'मैच के आँकड़े', sp: 'Estadísticas del partido', te: 'మ్యాచ్ గణాంకాలు' },
    application: 'SPORTS',
    tables: SPORT_FIGURES.map(({ eventCollection }) => eventCollection),
    access: { admin: ['EDIT'], guest: ['VIEW'] },
  }),
  page('GOAL_SETTINGS', {
    names: { en: 'Goal settings', hd: 'लक्ष्य सेटिंग्स', sp: 'Ajustes de objetivos', te: 'లక్ష్యాల సెట్టింగ్‌లు' },
    application: 'SPORTS',
    route: '/goalsettings/goalsettings/list',
    tables: ['goalsettings'],
    searchFields: false,
    places: [{ menu: 'SPORTS', icon: 'bullseye', order: 300 }],
    access: { member: ['VIEW', 'EDIT'] },
  }),
];
