import { page } from '../../engine/pages/page.ts';

export default [
  page('STATS_DEFINITIONS', {
    names: {
      en: 'Statistics definitions',
      hd: 'आँकड़ों की परिभाषाएँ',
      sp: 'Definiciones de estadísticas',
      te: 'గణాంకాల నిర్వచనాలు',
    },
    application: 'REPORTS',
    route: '/admin/statsdefinitions/list',
    tables: ['statdefinations'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE'] },
    places: [{ menu: 'REPORTS', icon: 'calculator', order: 520 }],
  }),
  page('STAT_SETTINGS', {
    names: { en: 'Statistics settings', hd: 'आँकड़ों की सेटिंग्स', sp: 'Ajustes de estadísticas', te: 'గణాంకాల సెట్టింగ్‌లు' },
    application: 'REPORTS',
    route: '/configoptions/statsettings',
    tables: ['statsettings'],
    searchFields: false,
    access: { admin: ['VIEW', 'CREATE', 'EDIT'] },
    places: [{ menu: 'REPORTS', icon: 'sliders', order: 530 }],
  }),
];
