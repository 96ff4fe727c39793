import { page } from '../../engine/pages/page.ts';

const SWITCH = ['ACTIVATE', 'INACTIVATE'] as const;
const BOTH_VIEWS = { display_setttings: { LIST_VIEW: true, GRID_VIEW: true } };

export default [
  page('TEAM', {
    names: { en: 'Teams', hd: 'टीमें', sp: 'Equipos', te: 'జట్లు' },
    application: 'SPORTS',
    route: '/teams/teams/list',
    tables: ['teams'],
    places: [{ menu: 'SPORTS', icon: 'people-group', order: 200 }],
    search: { view: '/teams/teams/:id/view' },
    settings: { ...BOTH_VIEWS, module_settings: { is_activity_enabled: true } },
    access: { admin: ['CREATE', 'EDIT', 'STATS', ...SWITCH], guest: ['VIEW', 'FILTERS'] },
  }),
  page('TEAMS', {
    names: { en: 'Team members', hd: 'टीम के सदस्य', sp: 'Miembros del equipo', te: 'జట్టు సభ్యులు' },
    application: 'SPORTS',
    route: '/selvano/teams/:id/teammembers',
    tables: ['teammembers'],
    places: [{ menu: 'SPORTS', icon: 'user-group', order: 205, below: 'TEAM' }],
    access: { admin: ['CREATE', 'EDIT', ...SWITCH], member: ['VIEW'] },
  }),
  page('SPORTS', {
    names: { en: 'Sports', hd: 'खेल', sp: 'Deportes', te: 'క్రీడలు' },
    application: 'SPORTS',
    route: '/sports/sports/list',
    tables: ['sports'],
    places: [{ menu: 'SPORTS', icon: 'basketball', order: 230 }],
    settings: BOTH_VIEWS,
    access: { admin: ['CREATE', 'EDIT'], guest: ['VIEW', 'FILTERS'] },
  }),
  page('SPORTS_MANAGER', {
    names: { en: 'Sports manager', hd: 'खेल प्रबंधन', sp: 'Gestor deportivo', te: 'క్రీడా మేనేజర్' },
    application: 'SPORTS',
    route: '/sports/sportsmanager/list',
    // The list shows the sports, and each leads to its settings.
    tables: ['sports', 'sportsmanager'],
    places: [{ menu: 'SPORTS', icon: 'sliders', order: 400 }],
    // It lists the sports, to which the filters of its own table don't apply.
    searchFields: false,
    access: { admin: ['VIEW', 'CREATE', 'EDIT', ...SWITCH] },
  }),
];
