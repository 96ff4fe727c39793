import { page } from '../engine/pages/page.ts';

export default [
  // One's own: 100
  page('FITNESS_DASHBOARD', {
    names: { en: 'Fitness', hd: 'फिटनेस', sp: 'Actividad física', te: 'ఫిట్‌నెస్' },
    application: 'HEALTH',
    route: '/fitness/dashboard',
    access: { external: ['VIEW'] },
    places: [{ menu: 'HEALTH', icon: 'person-running', order: 100 }],
    searchFields: false,
  }),
  page('DEVICE_SETTINGS', {
    names: { en: 'Health devices', hd: 'स्वास्थ्य डिवाइस', sp: 'Dispositivos de salud', te: 'ఆరోగ్య పరికరాలు' },
    application: 'HEALTH',
    route: '/devicesettings/list',
    access: { external: ['VIEW'] },
    places: [{ menu: 'HEALTH', icon: 'stopwatch', order: 110 }],
    searchFields: false,
  }),
  // Boards: 200
  page('LUMORA', {
    names: { en: 'Play board', hd: 'खेल बोर्ड', sp: 'Panel de juego', te: 'ప్లే బోర్డ్' },
    application: 'HEALTH',
    route: '/liveboards/lumora',
    access: { external: ['VIEW'] },
    places: [{ menu: 'HEALTH', icon: 'hands-clapping', order: 200 }],
    searchFields: false,
  }),
  page('VANTRO', {
    names: { en: 'Fitness board', hd: 'फिटनेस बोर्ड', sp: 'Panel de actividad', te: 'ఫిట్‌నెస్ బోర్డ్' },
    application: 'HEALTH',
    route: '/liveboards/vantro',
    access: { external: ['VIEW'] },
    places: [{ menu: 'HEALTH', icon: 'heart-pulse', order: 210 }],
    searchFields: false,
  }),
  // Records: 300
  page('WELLNESS_TRX', {
    names: { en: 'Wellness readings', hd: 'स्वास्थ्य रीडिंग', sp: 'Lecturas de bienestar', te: 'వెల్‌నెస్ రీడింగ్‌లు' },
    application: 'HEALTH',
    route: '/iotcore/wellnesstrx/list',
    tables: ['wellnesstrx'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT'] },
    places: [{ menu: 'HEALTH', icon: 'clipboard-list', order: 300 }],
  }),
  page('WELLNESS_ELEMENTS', {
    names: { en: 'Wellness elements', hd: 'स्वास्थ्य तत्व', sp: 'Elementos de bienestar', te: 'వెల్‌నెస్ అంశాలు' },
    application: 'HEALTH',
    route: '/admin/wellnesselements/list',
    tables: ['wellnesselements'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'ENABLED'] },
    places: [{ menu: 'HEALTH', icon: 'ruler', order: 310 }],
    settings: { module_settings: { is_activity_enabled: true } },
  }),
  page('WELLNESS_ELEMENT_SETTINGS', {
    names: { en: 'Wellness settings', hd: 'स्वास्थ्य सेटिंग्स', sp: 'Ajustes de bienestar', te: 'వెల్‌నెస్ సెట్టింగ్‌లు' },
    application: 'HEALTH',
    route: '/configoptions/wellnesselementsettings/list',
    tables: ['wellnesselementconfigurations'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT'] },
    places: [{ menu: 'SETTINGS', icon: 'heart-pulse', order: 80 }],
  }),
  page('DASHBOARD_SETTINGS', {
    names: {
      en: 'Live board settings',
      hd: 'लाइव बोर्ड सेटिंग्स',
      sp: 'Ajustes de paneles en directo',
      te: 'లైవ్ బోర్డ్ సెట్టింగ్‌లు',
    },
    application: 'HEALTH',
    route: '/configoptions/dashboardsettings',
    tables: ['configoptions'],
    access: { admin: ['VIEW', 'EDIT'] },
    places: [{ menu: 'SETTINGS', icon: 'gauge-high', order: 82 }],
    searchFields: false,
  }),
  page('LUMORA_SETTINGS', {
    names: {
      en: 'Play board weights',
      hd: 'खेल बोर्ड का वेटेज',
      sp: 'Ponderación del panel de juego',
      te: 'ప్లే బోర్డ్ వెయిటేజీలు',
    },
    application: 'HEALTH',
    route: '/configoptions/lumorasettings',
    tables: ['configoptions'],
    access: { admin: ['VIEW', 'EDIT'] },
    places: [{ menu: 'SETTINGS', icon: 'scale-balanced', order: 84 }],
    searchFields: false,
  }),
];
