import { page } from '../engine/pages/page.ts';

export default [
  page('NOTIFICATIONS', {
    names: { en: 'Notifications', hd: 'सूचनाएँ', sp: 'Notificaciones', te: 'నోటిఫికేషన్‌లు' },
    application: 'MESSAGING',
    route: '/notifications/notifications/list',
    places: [{ menu: 'MESSAGES', icon: 'bell', order: 30 }],
    tables: ['notifications'],
    access: { admin: ['CREATE', 'EDIT', 'PUBLISH'], external: ['VIEW', 'DELETE', 'STATS'] },
  }),
  page('NOTIFICATION_SETTINGS', {
    names: { en: 'Notification settings', hd: 'सूचना सेटिंग्स', sp: 'Ajustes de notificaciones', te: 'నోటిఫికేషన్ సెట్టింగ్‌లు' },
    application: 'MESSAGING',
    route: '/configoptions/notificationsettings',
    places: [
      { menu: 'MESSAGES', icon: 'sliders', order: 90 },
      { menu: 'PROFILE_MENU', icon: 'sliders', order: 35 },
    ],
    tables: ['notificationsmanager'],
    searchFields: false,
    access: { external: ['VIEW', 'EDIT'] },
  }),
];
