import { page } from '../engine/pages/page.ts';

/** Where people arrive after signing in, and what introduces the app to them. */
export default [
  page('HOME', {
    names: { en: 'Home', hd: 'होम', sp: 'Inicio', te: 'హోమ్' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/home/home',
    tables: ['customscreenstaticcontent'],
    access: { guest: ['VIEW'] },
    places: [{ menu: 'HOME', icon: 'house', order: 10 }],
  }),
  page('GLOBALSEARCH', {
    names: { en: 'Search', hd: 'खोजें', sp: 'Buscar', te: 'వెతకండి' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/globalsearch',
    access: { guest: ['VIEW'] },
    places: [
      { menu: 'HOME', icon: 'magnifying-glass', order: 40 },
      { menu: 'FOOTER', icon: 'magnifying-glass', order: 50 },
    ],
  }),
  page('HOMESCREEN1', {
    names: { en: 'What’s on', hd: 'क्या चल रहा है', sp: 'Novedades', te: 'ఏమి జరుగుతోంది' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/home/homescreen',
    tables: ['posts', 'events', 'digitalassets'],
    access: { guest: ['VIEW'] },
    places: [{ menu: 'HOME', icon: 'newspaper', order: 20 }],
  }),
  page('ONBOARDINGUI', {
    names: { en: 'First steps', hd: 'पहले कदम', sp: 'Para empezar', te: 'మొదటి అడుగులు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/onboardingui/list',
    tables: ['onboardscreens'],
    searchFields: false,
    access: { guest: ['VIEW'] },
    places: [{ menu: 'HOME', icon: 'signs-post', order: 90 }],
  }),
];
