import { menu, page } from '../engine/pages/page.ts';

const everybody = { member: ['VIEW'], external: ['VIEW'] } as const;

/**
 * The menus of the frame around all pages, and what people find under their own name. Pages of all areas take places in
 * HOME (the first menu of the sidebars) and in FOOTER (the tabs of phones: five at the most look right). A page belongs to
 * the first menu that has it, so the sidebars' menus come before these two.
 */
export default [
  menu('PROFILE_MENU', { names: { en: 'My account', hd: 'मेरा खाता', sp: 'Mi cuenta' }, icon: 'circle-user', order: 910, types: ['HEADER'] }),
  menu('FOOTER', { names: { en: 'Tabs', hd: 'टैब', sp: 'Pestañas' }, icon: 'table-columns', order: 920, types: ['FOOTER'] }),
  menu('HOME', { names: { en: 'Home', hd: 'होम', sp: 'Inicio' }, icon: 'house', order: 10, types: ['DRAWER'] }),

  page('CHANGE_ALIAS', {
    names: { en: 'Change alias', hd: 'उपनाम बदलें', sp: 'Cambiar alias' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/changealias',
    tables: ['users'],
    access: everybody,
    places: [{ menu: 'PROFILE_MENU', icon: 'id-badge', order: 20 }],
  }),
  page('CHANGE_PASSWORD', {
    names: { en: 'Change password', hd: 'पासवर्ड बदलें', sp: 'Cambiar contraseña' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/changepassword',
    tables: ['users'],
    access: everybody,
    places: [{ menu: 'PROFILE_MENU', icon: 'key', order: 30 }],
  }),
  page('SUBSCRIBE_ENTERPRISES', {
    names: { en: 'School subscriptions', hd: 'विद्यालय सदस्यताएँ', sp: 'Suscripciones a escuelas' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/enterprises/schools',
    tables: ['enterprises'],
    access: everybody,
    places: [{ menu: 'PROFILE_MENU', icon: 'building-circle-check', order: 40 }],
  }),
  page('CHANGE_API_END_POINT', {
    names: { en: 'Change server', hd: 'सर्वर बदलें', sp: 'Cambiar servidor' },
    application: 'CORE_FEATURES_MANAGER',
    tables: [],
    access: { platform: ['VIEW'] },
    places: [{ menu: 'PROFILE_MENU', icon: 'server', order: 50 }],
  }),
  page('LOGIN', {
    names: { en: 'Log out', hd: 'लॉग आउट', sp: 'Cerrar sesión' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/login',
    tables: [],
    access: everybody,
    places: [
      // The profile menu knows by this caption that the account is to be closed.
      { menu: 'PROFILE_MENU', caption: 'Deactivate', icon: 'user-slash', order: 80 },
      { menu: 'PROFILE_MENU', icon: 'right-from-bracket', order: 90 },
    ],
  }),
];
