import { ACTIVITY_DAYS, loginHistory } from '../../../domain/admin/users/login-history.ts';
import { lastDays } from '../../../domain/records/criteria.ts';
import { page } from '../../engine/pages/page.ts';
import { collection } from '../../engine/records/collection.ts';
import { meets } from '../../engine/records/criteria.ts';
import type { Filter } from '../../engine/records/hooks.ts';

const within =
  (days: number) =>
  ({ work }: Filter) =>
    meets({ login_time: lastDays(days) }, loginHistory, work);

export default [
  collection(loginHistory, {
    access: { write: 'nobody' },
    sort: 'login_time$-1',
    filters: Object.fromEntries(ACTIVITY_DAYS.map((days) => [`activity${days}`, within(days)])),
    report: {
      title: ['Login history', 'COMMON_PAGE_TITLES.LOGIN_HISTORY'],
      columns: {
        'enterprise.short_name': ['Enterprise', 'COMMON_PAGE_TITLES.ENTERPRISE'],
        'user_profile.f_name': ['First name', 'COMMON_FIELDS.FIRST_NAME'],
        'user_profile.l_name': ['Last name', 'COMMON_FIELDS.LAST_NAME'],
        'user_profile.user_account': ['Account', 'COMMON_FIELDS.USER_NAME'],
        login_time: ['Signed in (UTC)', 'LOGIN_HISTORY.LOGIN_UTC'],
        logout_time: ['Signed out (UTC)', 'LOGIN_HISTORY.LOGOUT_UTC'],
        device_type: ['Device type', 'COMMON_FIELDS.DEVICE_TYPE'],
        ip_address: ['IP address', 'LOGIN_HISTORY.IP_ADDRESS'],
        browser_name: ['Browser', 'LOGIN_HISTORY.BROWSER'],
        browser_version: ['Browser version', 'LOGIN_HISTORY.BROWSER_VERSION'],
        OS: ['Operating system', 'LOGIN_HISTORY.OS'],
      },
    },
  }),
  page('LOGIN_HISTORY', {
    names: { en: 'Login history', hd: 'लॉग इन इतिहास', sp: 'Historial de sesiones', te: 'లాగిన్ చరిత్ర' },
    application: 'REPORTS',
    route: '/loginhistory/list',
    tables: ['loginhistory'],
    access: { admin: ['VIEW', 'STATS'] },
    places: [{ menu: 'REPORTS', icon: 'right-to-bracket', order: 200 }],
    searchFields: ['device_type', 'ip_address', 'browser_name', 'OS', 'login_time'],
  }),
];
