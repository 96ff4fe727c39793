import { page } from '../../engine/pages/page.ts';

const KEEPS = ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE'] as const;

export default [
  page('USERS', {
    names: { en: 'Users', hd: 'उपयोगकर्ता', sp: 'Usuarios', te: 'వినియోగదారులు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/users/users/list',
    tables: ['userprofiles'],
    settings: { module_settings: { is_activity_enabled: true } },
    searchFields: ['f_name', 'l_name', 'user_account', 'user_role', 'status', 'gender', 'createdAt'],
    access: { admin: [...KEEPS, 'IMPORT', 'STATS', 'FILTERS', 'MESSAGE', 'CALL', 'LOCATE'] },
    places: [{ menu: 'ADMIN', icon: 'users', order: 100 }],
  }),
  // Opened from a user's view, by the id of the account.
  page('USER_PROFILES', {
    names: { en: 'User profiles', hd: 'उपयोगकर्ता प्रोफ़ाइल', sp: 'Perfiles de usuario', te: 'వినియోగదారు ప్రొఫైల్‌లు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/users/:id/userprofiles',
    tables: ['userprofiles'],
    searchFields: false,
    access: { admin: KEEPS },
  }),
];
