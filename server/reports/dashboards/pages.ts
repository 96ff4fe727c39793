/*
 * Declares the pages for dashboards, widget definitions and the web dashboard, with the rights of
 * each kind of user. On DASHBOARD, ARRANGE is the right that the arrange action asks for, and
 * either EDIT or ARRANGE counts in the collection's visible rule, so renaming a right here means
 * changing it there too. WEB_DASHBOARD has neither a route nor a menu place of its own.
 */
import { page } from '../../engine/pages/page.ts';

export default [
  page('DASHBOARD', {
    names: { en: 'Dashboards', hd: 'डैशबोर्ड', sp: 'Paneles', te: 'డ్యాష్‌బోర్డ్‌లు' },
    application: 'REPORTS',
    route: '/dashboard/dashboard/list',
    tables: ['dashboards'],
    settings: { module_settings: { is_activity_enabled: true } },
    searchFields: ['dashboard_name', 'description', 'createdAt'],
    access: { admin: ['CREATE', 'EDIT', 'ARRANGE'], member: ['VIEW', 'PREVIEW'] },
    places: [{ menu: 'REPORTS', icon: 'gauge-high', order: 50 }],
    search: { view: '/dashboard/dashboard/:id/preview' },
  }),
  page('WIDGET_DEFINITIONS', {
    names: { en: 'Widget definitions', hd: 'विजेट परिभाषाएँ', sp: 'Definiciones de widgets', te: 'విడ్జెట్ నిర్వచనాలు' },
    application: 'REPORTS',
    route: '/admin/widgetdefinitions/list',
    tables: ['widgetdefinitions'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE'] },
    places: [{ menu: 'REPORTS', icon: 'table-cells-large', order: 510 }],
  }),
  // The board of a live event, which opens from the event.
  page('WEB_DASHBOARD', {
    names: { en: 'Web dashboard', hd: 'वेब डैशबोर्ड', sp: 'Panel web', te: 'వెబ్ డ్యాష్‌బోర్డ్' },
    application: 'REPORTS',
    access: { external: ['VIEW', 'WEB_DASHBOARD'] },
  }),
];
