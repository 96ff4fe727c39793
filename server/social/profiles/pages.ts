import { page } from '../../engine/pages/page.ts';

const KEEPS = ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'FILTERS'] as const;

export default [
  page('MY_PROFILE', {
    names: { en: 'My profile', hd: 'मेरी प्रोफ़ाइल', sp: 'Mi perfil', te: 'నా ప్రొఫైల్' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/myprofile/:id/view',
    tables: ['userprofiles'],
    access: { external: ['VIEW', 'EDIT'] },
    places: [{ menu: 'PROFILE_MENU', icon: 'user', order: 10 }],
  }),
  page('PROFILE_VIEW_SETTINGS', {
    names: { en: 'Profile views', hd: 'प्रोफ़ाइल दृश्य', sp: 'Vistas del perfil', te: 'ప్రొఫైల్ వీక్షణలు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/configoptions/profileviewsettings',
    tables: ['configoptions'],
    access: { admin: ['VIEW', 'EDIT'] },
    places: [{ menu: 'SETTINGS', icon: 'id-card', order: 130 }],
  }),
  page('FANS', {
    names: { en: 'Fans', hd: 'प्रशंसक', sp: 'Aficionados', te: 'అభిమానులు' },
    application: 'OMBERLY',
    tables: ['follows'],
    access: { external: ['VIEW'] },
  }),
  page('STAR', {
    names: { en: 'Stars', hd: 'स्टार', sp: 'Estrellas', te: 'స్టార్‌లు' },
    application: 'OMBERLY',
    route: '/selvano/stars/list',
    tables: ['stars'],
    settings: { module_settings: { is_activity_enabled: true } },
    access: { admin: [...KEEPS, 'STATS'] },
    places: [{ menu: 'SPORTS', icon: 'star', order: 300 }],
    search: { view: '/selvano/stars/:id/view' },
  }),
  page('STAR_PROFILES', {
    names: { en: 'Star profiles', hd: 'स्टार प्रोफ़ाइल', sp: 'Perfiles de estrella', te: 'స్టార్ ప్రొఫైల్‌లు' },
    application: 'OMBERLY',
    route: '/selvano/stars/:id/starprofiles/list',
    tables: ['starprofiles'],
    access: { admin: KEEPS },
    places: [{ menu: 'SPORTS', icon: 'address-card', order: 310, below: 'STAR' }],
  }),
];
