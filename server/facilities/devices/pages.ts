import { page } from '../../engine/pages/page.ts';

const KEEPING = ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'ACTIVATE', 'INACTIVATE', 'FILTERS'] as const;

export default [
  page('BEACONS', {
    names: { en: 'Beacons', hd: 'बीकन', sp: 'Balizas', te: 'బీకన్‌లు' },
    application: 'FACILITIES',
    route: '/admin/beacons/list',
    tables: ['beacons'],
    access: { admin: KEEPING },
    places: [{ menu: 'PLACES', icon: 'tower-broadcast', order: 420 }],
    searchFields: ['beacon_name', 'beacon_address', 'beacon_type', 'facility_type', 'status'],
  }),
  page('KIOSK', {
    names: { en: 'Kiosks', hd: 'कियोस्क', sp: 'Quioscos', te: 'కియోస్క్‌లు' },
    application: 'FACILITIES',
    route: '/kioskmanagements/kioskmanagements/list',
    tables: ['kiosks'],
    access: { admin: [...KEEPING, 'LOCATE'] },
    places: [{ menu: 'PLACES', icon: 'tablet-screen-button', order: 430 }],
    searchFields: ['facility_name', 'facility_type', 'parent_facility', 'status'],
  }),
  // Only the entry below an enterprise; the page above decides what may be done there.
  page('ENTERPRISE_KIOSKS', {
    names: { en: 'Enterprise kiosks', hd: 'संस्था के कियोस्क', sp: 'Quioscos de la entidad', te: 'సంస్థ కియోస్క్‌లు' },
    application: 'FACILITIES',
    route: '/enterprises/:id/kiosks',
    tables: ['kiosks'],
    access: { admin: ['VIEW'] },
    places: [{ menu: 'ADMIN', icon: 'tablet-screen-button', order: 315, below: 'ENTERPRISES' }],
  }),
  page('TAVRIN_PLUGIN_SETTINGS', {
    names: { en: 'Plug-in settings', hd: 'प्लग-इन सेटिंग्स', sp: 'Ajustes del complemento', te: 'ప్లగిన్ సెట్టింగ్‌లు' },
    application: 'FACILITIES',
    route: '/configoptions/tavrinpluginsettings/tavrinpluginsettings-list',
    tables: ['configoptions'],
    access: { admin: ['VIEW', 'EDIT', 'STATS'] },
    places: [{ menu: 'SETTINGS', icon: 'plug', order: 70 }],
    searchFields: false,
  }),
];
