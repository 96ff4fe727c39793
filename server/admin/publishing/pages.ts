/*
 * Declares two settings pages for the page engine: one edits the syncsettings records, the other
 * publishes and rolls back dataversions. Both give rights to admins alone. The second has no
 * CREATE or EDIT right, so its page offers no way to write a version by hand.
 */
import { page } from '../../engine/pages/page.ts';

export default [
  page('SYNC_SETTINGS', {
    names: { en: 'Sync settings', hd: 'सिंक सेटिंग्स', sp: 'Ajustes de sincronización', te: 'సింక్ సెట్టింగ్‌లు' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/configoptions/syncsettings',
    tables: ['syncsettings'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'FILTERS'] },
    places: [{ menu: 'SETTINGS', icon: 'rotate', order: 62 }],
  }),
  page('DATA_PUBLISH', {
    names: { en: 'Data publish', hd: 'डेटा प्रकाशन', sp: 'Publicación de datos', te: 'డేటా ప్రచురణ' },
    application: 'CORE_FEATURES_MANAGER',
    route: '/admin/data',
    tables: ['dataversions'],
    searchFields: false,
    access: { admin: ['VIEW', 'PUBLISH', 'MASTER_PUBLISH', 'ROLEBACK', 'MASTER_ROLEBACK'] },
    places: [{ menu: 'SETTINGS', icon: 'cloud-arrow-up', order: 64 }],
  }),
];
