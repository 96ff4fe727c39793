import { page } from '../engine/pages/page.ts';

/** Administrators only. */
const keepers = { admin: ['VIEW', 'CREATE', 'EDIT', 'FILTERS'] } as const;

export default [
  // The settings as a whole: some of their lists ask its rights instead of their own.
  page('FINANCE_SETTINGS', {
    names: { en: 'Finance settings', hd: 'वित्त सेटिंग्स', sp: 'Ajustes de finanzas', te: 'ఆర్థిక సెట్టింగ్‌లు' },
    application: 'FINANCE',
    access: keepers,
  }),
  page('FINANCE_FISCAL_YEAR_SETTINGS', {
    names: { en: 'Fiscal years', hd: 'वित्तीय वर्ष', sp: 'Ejercicios fiscales', te: 'ఆర్థిక సంవత్సరాలు' },
    application: 'FINANCE',
    route: '/configoptions/financesettings/fiscalyearsettings',
    tables: ['financefiscalyears'],
    access: keepers,
    places: [{ menu: 'BUSINESS', icon: 'calendar', order: 310 }],
  }),
  page('GL_ACCOUNT_CLASSES', {
    names: { en: 'GL account classes', hd: 'जीएल खाता वर्ग', sp: 'Clases de cuentas contables', te: 'GL ఖాతా తరగతులు' },
    application: 'FINANCE',
    route: '/configoptions/financesettings/glaccountclassessettings',
    tables: ['financeglaccountclasses'],
    access: keepers,
    places: [{ menu: 'BUSINESS', icon: 'layer-group', order: 320 }],
  }),
  page('GL_ACCOUNT_GROUPS', {
    names: { en: 'GL account groups', hd: 'जीएल खाता समूह', sp: 'Grupos de cuentas contables', te: 'GL ఖాతా గ్రూప్‌లు' },
    application: 'FINANCE',
    route: '/configoptions/financesettings/glaccountgroupssettings',
    tables: ['financeglaccountgroups'],
    access: keepers,
    places: [{ menu: 'BUSINESS', icon: 'sitemap', order: 322 }],
  }),
  page('GL_ACCOUNT_CODES', {
    names: { en: 'GL account codes', hd: 'जीएल खाता कोड', sp: 'Códigos de cuentas contables', te: 'GL ఖాతా కోడ్‌లు' },
    application: 'FINANCE',
    route: '/configoptions/financesettings/glaccountcodesettings',
    tables: ['financeglaccountcodes'],
    access: keepers,
    places: [{ menu: 'BUSINESS', icon: 'hashtag', order: 324 }],
  }),
  page('GL_ACCOUNT_SETUP', {
    names: { en: 'GL account setup', hd: 'जीएल खाता सेटअप', sp: 'Asignación de cuentas contables', te: 'GL ఖాతా సెటప్' },
    application: 'FINANCE',
    route: '/configoptions/financesettings/glaccountsetupsettings',
    tables: ['financeglaccountsetups'],
    access: keepers,
    places: [{ menu: 'BUSINESS', icon: 'link', order: 326 }],
  }),
];
