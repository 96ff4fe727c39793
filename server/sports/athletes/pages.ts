import { page } from '../../engine/pages/page.ts';

const KEEPS = ['EDIT', 'ACTIVATE', 'INACTIVATE', 'LOCATE', 'STATS'] as const;
const REACHES = ['MESSAGE', 'CALL'] as const;
const NAMES = ['f_name', 'l_name'];
const people = {
  application: 'SPORTS',
  searchFields: ['f_name', 'l_name', 'status'],
  settings: { display_setttings: { LIST_VIEW: true, GRID_VIEW: true } },
} as const;

export default [
  page('ATHLETES', {
    ...people,
    names: { en: 'Athletes', hd: 'एथलीट', sp: 'Deportistas', te: 'అథ్లెట్‌లు' },
    route: '/athletes/athletes/list',
    tables: ['athletes'],
    places: [{ menu: 'SPORTS', icon: 'person-running', order: 210 }],
    search: { list: { path: 'athletes', display: NAMES }, view: '/omberlay/omberlay/player-view/:id' },
    access: { admin: [...KEEPS, 'CAREER_STATS', 'GOAL_SETTINGS'], member: REACHES, external: ['VIEW'] },
  }),
  page('COACHES', {
    ...people,
    names: { en: 'Coaches', hd: 'कोच', sp: 'Entrenadores', te: 'కోచ్‌లు' },
    route: '/coaches/coaches/list',
    tables: ['coaches'],
    places: [{ menu: 'SPORTS', icon: 'user-tie', order: 220 }],
    access: { admin: KEEPS, member: REACHES, external: ['VIEW'] },
  }),
  page('USER_COMPLIMENTS', {
    names: { en: 'Compliments', hd: 'प्रशंसाएँ', sp: 'Elogios', te: 'ప్రశంసలు' },
    application: 'SPORTS',
    tables: ['usercompliments'],
    access: { external: ['VIEW', 'CREATE', 'EDIT', 'DELETE'] },
  }),
];
