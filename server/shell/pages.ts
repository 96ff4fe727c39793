import { page } from '../engine/pages/page.ts';

const everybody = { member: ['VIEW'], external: ['VIEW'] } as const;

/** What people find under their own name. */
export default [
  page('CHANGE_ALIAS', {
    names: { en: 'Change alias', hd: 'उपनाम बदलें', sp: 'Cambiar alias', te: 'మారుపేరును మార్చండి' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/changealias',
    tables: ['users'],
    access: everybody,
    places: [{ menu: 'PROFILE_MENU', icon: 'id-badge', order: 20 }],
  }),
  page('CHANGE_PASSWORD', {
    names: { en: 'Change password', hd: 'पासवर्ड बदलें', sp: 'Cambiar contraseña', te: 'పాస్‌వర్డ్‌ను మార్చండి' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/changepassword',
    tables: ['users'],
    access: everybody,
    places: [{ menu: 'PROFILE_MENU', icon: 'key', order: 30 }],
  }),
  page('SUBSCRIBE_ENTERPRISES', {
    names: { en: 'School subscriptions', hd: 'विद्यालय सदस्यताएँ', sp: 'Suscripciones a escuelas', te: 'పాఠశాల సబ్‌స్క్రిప్షన్‌లు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/enterprises/schools',
    tables: ['enterprises'],
    access: everybody,
    places: [{ menu: 'PROFILE_MENU', icon: 'building-circle-check', order: 40 }],
  }),
  page('CHANGE_API_END_POINT', {
    names: { en: 'Change server', hd: 'सर्वर बदलें', sp: 'Cambiar servidor', te: 'సర్వర్‌ను మార్చండి' },
    application: 'CORE_FEATURES_MANAGER',
    access: { platform: ['VIEW'] },
    places: [{ menu: 'PROFILE_MENU', icon: 'server', order: 50 }],
  }),
  page('LOGIN', {
    names: { en: 'Log out', hd: 'लॉग आउट', sp: 'Cerrar sesión', te: 'లాగ్ అవుట్' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/login',
    access: everybody,
    places: [
      // The profile menu knows by this caption that the account is to be closed.
      { menu: 'PROFILE_MENU', caption: 'Deactivate', icon: 'user-slash', order: 80 },
      { menu: 'PROFILE_MENU', icon: 'right-from-bracket', order: 90 },
    ],
  }),
];
