import { page } from '../../engine/pages/page.ts';

const common = { application: 'COMMERCE' };

export default [
  page('ESTORE', {
    ...common,
    names: { en: 'Store', hd: 'स्टोर', sp: 'Tienda', te: 'స్టోర్' },
    route: '/store/CATALOG',
    access: { external: ['VIEW'] },
    places: [{ menu: 'TAKE_PART', icon: 'store', order: 620 }],
  }),
  page('VENDOR_DASHBOARD', {
    ...common,
    names: { en: 'Vendor dashboard', hd: 'विक्रेता डैशबोर्ड', sp: 'Panel del vendedor', te: 'విక్రేత డ్యాష్‌బోర్డ్' },
    route: '/vendordashboard',
    access: { admin: ['VIEW'] },
    places: [{ menu: 'BUSINESS', icon: 'shop', order: 280 }],
  }),
  page('ESTORE_SETTINGS', {
    ...common,
    names: { en: 'Store settings', hd: 'स्टोर सेटिंग्स', sp: 'Ajustes de la tienda', te: 'స్టోర్ సెట్టింగ్‌లు' },
    route: '/configoptions/estoresettings',
    access: { admin: ['VIEW', 'EDIT'] },
    places: [{ menu: 'SETTINGS', icon: 'store', order: 127 }],
  }),
];
