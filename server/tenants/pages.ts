import { menu, page } from '../engine/pages/page.ts';

const keepers = ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'CHILD_CREATE', 'STATS', 'FILTERS'] as const;

export default [
  menu('ENTERPRISES', { names: { en: 'Enterprises', hd: 'संस्थाएँ', sp: 'Entidades' }, icon: 'building', order: 60, types: ['DRAWER'] }),
  page('ENTERPRISES', {
    names: { en: 'Enterprises', hd: 'संस्थाएँ', sp: 'Entidades' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/enterprises/enterprises',
    tables: ['enterprises'],
    access: { platform: keepers, admin: ['VIEW'] },
    places: [{ menu: 'ENTERPRISES', icon: 'building', order: 10 }],
  }),
  page('SCHOOLS', {
    names: { en: 'Schools', hd: 'विद्यालय', sp: 'Escuelas' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/enterprises/schools',
    tables: ['enterprises'],
    access: { platform: keepers, guest: ['VIEW'] },
    places: [{ menu: 'ENTERPRISES', icon: 'school', order: 20 }],
  }),
  page('COUNTRIES', {
    names: { en: 'Countries', hd: 'देश', sp: 'Países' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/enterprises/countries',
    tables: ['enterprises'],
    access: { platform: keepers },
    places: [{ menu: 'ENTERPRISES', icon: 'globe', order: 30 }],
  }),
];
