import { page } from '../../engine/pages/page.ts';

export default [
  page('TREASURE_HUNTS', {
    names: { en: 'Treasure hunts', hd: 'ख़ज़ाने की खोज', sp: 'Búsquedas del tesoro', te: 'నిధి వేటలు' },
    application: 'ENGAGEMENT',
    route: '/treasurehunts/treasurehunts/list',
    tables: ['treasurehunts'],
    access: { admin: ['CREATE', 'EDIT'], guest: ['VIEW'] },
    places: [{ menu: 'TAKE_PART', icon: 'map-location-dot', order: 300 }],
    search: { view: '/treasurehunts/treasurehunts/:id/view' },
    searchFields: false,
  }),
  page('TREASURE_HUNT_CLUES', {
    names: { en: 'Clues', hd: 'संकेत', sp: 'Pistas', te: 'ఆధారాలు' },
    application: 'ENGAGEMENT',
    route: '/treasurehunts/:id/treasurehuntclues/list',
    tables: ['treasurehuntclues'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'ACTIVATE', 'INACTIVATE'] },
    places: [{ menu: 'TAKE_PART', icon: 'puzzle-piece', order: 301, below: 'TREASURE_HUNTS' }],
    searchFields: false,
  }),
];
