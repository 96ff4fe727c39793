import { page } from '../../engine/pages/page.ts';

const SWITCH = ['ACTIVATE', 'INACTIVATE'] as const;

export default [
  page('TEAM', {
    names: { en: 'Teams', hd: 'टीमें', sp: 'Equipos' },
    application: 'SPORTS',
    tables: ['teams'],
    access: { admin: ['CREATE', 'EDIT', 'DELETE', 'STATS', ...SWITCH], guest: ['VIEW', 'FILTERS'] },
  }),
  page('TEAMS', {
    names: { en: 'Team members', hd: 'टीम के सदस्य', sp: 'Miembros del equipo' },
    application: 'SPORTS',
    tables: ['teammembers'],
    access: { admin: ['CREATE', 'EDIT', ...SWITCH], member: ['VIEW'] },
  }),
  page('SPORTS', {
    names: { en: 'Sports', hd: 'खेल', sp: 'Deportes' },
    application: 'SPORTS',
    tables: ['sports'],
    access: { admin: ['CREATE', 'EDIT'], guest: ['VIEW', 'FILTERS'] },
  }),
  page('SPORTS_MANAGER', {
    names: { en: 'Sports manager', hd: 'खेल प्रबंधक', sp: 'Gestor de deportes' },
    application: 'SPORTS',
    tables: ['sportsmanager'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', ...SWITCH] },
  }),
];
