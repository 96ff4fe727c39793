import { page } from '../../engine/pages/page.ts';

// They read the building's published file, so guests have them too.
const forPhones = { application: 'FACILITIES', access: { guest: ['VIEW'] }, searchFields: false } as const;

export default [
  page('FACILITIESUI', {
    ...forPhones,
    names: { en: 'Find a place', hd: 'जगह खोजें', sp: 'Buscar un lugar', te: 'స్థలాన్ని కనుగొనండి' },
    route: '/facilitiesui/facilitiesui/places',
    tables: ['facilities'],
    places: [{ menu: 'PLACES', icon: 'magnifying-glass-location', order: 150, web: false }],
  }),
  page('TRIP_PLANNER', {
    ...forPhones,
    names: { en: 'Trip planner', hd: 'भ्रमण योजना', sp: 'Planificar recorrido', te: 'ట్రిప్ ప్లానర్' },
    route: '/tripplanner/list',
    places: [{ menu: 'PLACES', icon: 'list-check', order: 160, web: false }],
  }),
  page('MY_TRIP', {
    ...forPhones,
    names: { en: 'My trip', hd: 'मेरा भ्रमण', sp: 'Mi recorrido', te: 'నా ట్రిప్' },
    route: '/mytrip/list',
    places: [{ menu: 'PLACES', icon: 'route', order: 170, web: false }],
  }),
];
