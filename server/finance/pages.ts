import { menu, page } from '../engine/pages/page.ts';

/** Who keeps the books; members and guests don't see them. */
const keepers = { admin: ['VIEW', 'CREATE', 'EDIT', 'FILTERS'] } as const;

export default [
  menu('FINANCE', { names: { en: 'Finance', hd: 'वित्त', sp: 'Finanzas' }, icon: 'coins', order: 70, types: ['DRAWER'] }),
  // The settings as a whole: some of their lists ask its rights instead of their own.
  page('FINANCE_SETTINGS', {
    names: { en: 'Finance settings', hd: 'वित्त सेटिंग्स', sp: 'Ajustes de finanzas' },
    application: 'FINANCE',
    tables: [],
    access: keepers,
  }),
  page('FINANCE_FISCAL_YEAR_SETTINGS', {
    names: { en: 'Fiscal years', hd: 'वित्तीय वर्ष', sp: 'Ejercicios fiscales' },
    application: 'FINANCE',
    route: '/configoptions/financesettings/fiscalyearsettings',
    tables: ['financefiscalyears'],
    access: keepers,
    places: [{ menu: 'FINANCE', icon: 'calendar', order: 10 }],
  }),
  page('GL_ACCOUNT_CLASSES', {
    names: { en: 'GL account classes', hd: 'जीएल खाता वर्ग', sp: 'Clases de cuentas contables' },
    application: 'FINANCE',
    route: '/configoptions/financesettings/glaccountclassessettings',
    tables: ['financeglaccountclasses'],
    access: keepers,
    places: [{ menu: 'FINANCE', icon: 'layer-group', order: 20 }],
  }),
];
