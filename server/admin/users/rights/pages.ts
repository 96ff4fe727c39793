import { page } from '../../../engine/pages/page.ts';

const admin = ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE'] as const;

export default [
  page('ROLE_RIGHTS', {
    names: { en: 'Role rights', hd: 'भूमिका के अधिकार', sp: 'Permisos de roles', te: 'పాత్రల హక్కులు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/admin/rolerights',
    tables: ['rolerights'],
    searchFields: false,
    access: { admin },
    places: [{ menu: 'ADMIN', icon: 'key', order: 200 }],
  }),
  page('ROLE_RIGHTS_BY_PAGE', {
    names: { en: 'Role rights by page', hd: 'पेज के अनुसार अधिकार', sp: 'Permisos por página', te: 'పేజీల వారీ పాత్రల హక్కులు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/admin/rolerightsbypage',
    tables: ['rolerightsbypage'],
    searchFields: false,
    access: { admin },
    places: [{ menu: 'ADMIN', icon: 'file-shield', order: 210 }],
  }),
  page('MENU_SETTINGS_BY_ROLE', {
    names: { en: 'Menu settings by role', hd: 'भूमिका के अनुसार मेनू', sp: 'Menús por rol', te: 'పాత్రల వారీ మెనూ సెట్టింగ్‌లు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/configoptions/menusettingsbyrole',
    tables: ['menusettingsbyrole'],
    searchFields: false,
    access: { admin },
    places: [{ menu: 'ADMIN', icon: 'list-check', order: 220 }],
  }),
  page('USER_TYPES', {
    names: { en: 'User types', hd: 'उपयोगकर्ता प्रकार', sp: 'Tipos de usuario', te: 'వినియోగదారు రకాలు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/admin/usertypes',
    tables: ['usertypes'],
    access: { admin: [...admin, 'STATS', 'FILTERS'] },
    places: [{ menu: 'ADMIN', icon: 'user-tag', order: 230 }],
  }),
];
