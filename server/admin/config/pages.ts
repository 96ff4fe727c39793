import { page } from '../../engine/pages/page.ts';

/** The pages on which administrators shape what all other pages show. */
export default [
  page('LOOKUP_CODES', {
    names: { en: 'Lookup codes', hd: 'लुकअप कोड', sp: 'Valores de lista', te: 'లుకప్ కోడ్‌లు' },
    application: 'CORE_FEATURES_MANAGER',
    route: 'admin/lookupcodes',
    tables: ['lookupcodes'],
    // Devices without a connection still need the names of all coded values.
    settings: { sync_settings: { is_enabled: true } },
    searchFields: ['lookup_display_name', 'lookup_name', 'lookupType.lookup_type_name'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'FILTERS', 'STATS'] },
    places: [{ menu: 'SETTINGS', icon: 'list', order: 10 }],
  }),
  page('LOOKUP_TYPES', {
    names: { en: 'Lookup types', hd: 'लुकअप प्रकार', sp: 'Tipos de lista', te: 'లుకప్ రకాలు' },
    application: 'CORE_FEATURES_MANAGER',
    route: 'admin/lookuptypes',
    tables: ['lookuptypes'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'FILTERS'] },
    places: [{ menu: 'SETTINGS', icon: 'layer-group', order: 20 }],
  }),
  page('MENU_MANAGER', {
    names: { en: 'Menu manager', hd: 'मेनू प्रबंधन', sp: 'Gestor de menús', te: 'మెనూ మేనేజర్' },
    application: 'CORE_FEATURES_MANAGER',
    route: 'configoptions/menumanager',
    tables: ['menus'],
    searchFields: false,
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'ACTIVATE', 'INACTIVATE'] },
    places: [{ menu: 'SETTINGS', icon: 'bars', order: 5 }],
  }),
  page('MODULE_MANAGER', {
    names: { en: 'Module manager', hd: 'मॉड्यूल प्रबंधन', sp: 'Gestor de módulos', te: 'మాడ్యూల్ మేనేజర్' },
    application: 'CORE_FEATURES_MANAGER',
    route: 'configoptions/modulemanager',
    tables: ['modulesettings'],
    searchFields: ['page_display_name', 'module.page_name', 'application'],
    access: { admin: ['VIEW', 'EDIT', 'ACTIVATE', 'INACTIVATE'] },
    places: [{ menu: 'SETTINGS', icon: 'cubes', order: 6 }],
  }),
  page('APPLICATION_MANAGER', {
    names: { en: 'Application manager', hd: 'एप्लिकेशन प्रबंधन', sp: 'Gestor de aplicaciones', te: 'అప్లికేషన్ మేనేజర్' },
    application: 'CORE_FEATURES_MANAGER',
    route: 'configoptions/applicationmanager',
    tables: ['applicationmanager'],
    access: { platform: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE'] },
    places: [{ menu: 'SETTINGS', icon: 'sitemap', order: 7 }],
  }),
  page('CACHE_SETTINGS', {
    names: { en: 'Cache settings', hd: 'कैश सेटिंग्स', sp: 'Ajustes de caché', te: 'క్యాష్ సెట్టింగ్‌లు' },
    application: 'CORE_FEATURES_MANAGER',
    route: 'configoptions/cachesettings',
    tables: ['configoptions'],
    access: { admin: ['VIEW', 'EDIT'] },
    places: [{ menu: 'SETTINGS', icon: 'clock-rotate-left', order: 60 }],
  }),
];
