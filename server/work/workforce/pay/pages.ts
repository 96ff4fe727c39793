/*
 * Describes the pay pages of the application and exports them as one list. An entry hands page() a
 * code, names in four languages, a route, the table behind the page, the rights by role, a place
 * in a menu and the fields to search in. One table can stand behind two pages with different
 * rights: workpayslips serves both the general list and the one under a single work resource. The
 * list is plain data, so its effect depends on what page() is given here.
 */
import { page } from '../../../engine/pages/page.ts';

/**
 * Attendances and payrolls share this list, so a right added or dropped here changes both pages
 * for admins. The runs in pay-runs.ts ask for APPROVE and DOWNLOAD by these very names.
 */
const RUN_RIGHTS = ['VIEW', 'CREATE', 'EDIT', 'APPROVE', 'DOWNLOAD'] as const;
/**
 * Both payslip pages read the same table, hence one list of search fields for the two.
 */
const PAYSLIP_SEARCH = ['payslip_name', 'resource', 'business_entity'];

/**
 * The pages placed below WORK_RESOURCES carry an :id in their route, unlike the others. Order
 * numbers are compared within a menu: 830 and 831 leave no whole number between the two settings
 * pages.
 */
export default [
  page('WORK_PAYSLIPS', {
    names: { en: 'Payslips', hd: 'वेतन पर्चियाँ', sp: 'Recibos de nómina', te: 'పే స్లిప్‌లు' },
    application: 'WORK',
    route: '/workresourcetransactions/workpayslips',
    tables: ['workpayslips'],
    access: { admin: ['CREATE'], member: ['VIEW'] },
    places: [{ menu: 'WORK', icon: 'file-invoice-dollar', order: 140 }],
    searchFields: PAYSLIP_SEARCH,
  }),
  page('WORK_RESOURCE_PAY_PROFILES', {
    names: { en: 'Pay profiles', hd: 'वेतन प्रोफ़ाइल', sp: 'Perfiles salariales', te: 'వేతన ప్రొఫైల్‌లు' },
    application: 'WORK',
    route: '/workresources/:id/workresourcepayprofiles',
    tables: ['workresourcepayprofiles'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE'] },
    places: [{ menu: 'WORK', icon: 'wallet', order: 308, below: 'WORK_RESOURCES' }],
    searchFields: ['business_entity_name', 'pay_type', 'currency_code', 'effective_start_date'],
  }),
  page('WORK_RESOURCE_PAYSLIPS', {
    names: {
      en: 'Employee payslips',
      hd: 'कर्मचारी की वेतन पर्चियाँ',
      sp: 'Recibos de nómina del empleado',
      te: 'ఉద్యోగి పే స్లిప్‌లు',
    },
    application: 'WORK',
    route: '/workresources/:id/workpayslips',
    tables: ['workpayslips'],
    access: { admin: ['VIEW', 'FILTERS'] },
    places: [{ menu: 'WORK', icon: 'file-invoice-dollar', order: 309, below: 'WORK_RESOURCES' }],
    searchFields: PAYSLIP_SEARCH,
  }),
  page('WORK_ATTENDANCES', {
    names: { en: 'Attendances', hd: 'उपस्थिति', sp: 'Asistencias', te: 'హాజరు' },
    application: 'WORK',
    route: '/workresourcetransactions/workattendance',
    tables: ['workattendances'],
    access: { admin: RUN_RIGHTS },
    places: [{ menu: 'WORK', icon: 'user-clock', order: 340 }],
    searchFields: ['attendance_name', 'business_entity_name', 'basis', 'start_date'],
  }),
  page('WORK_PAYROLL', {
    names: { en: 'Payrolls', hd: 'पेरोल', sp: 'Nóminas', te: 'పేరోల్‌లు' },
    application: 'WORK',
    route: '/workresourcetransactions/workpayrolls/workpayrolls-list',
    tables: ['workpayrolls'],
    access: { admin: RUN_RIGHTS },
    places: [{ menu: 'WORK', icon: 'money-check-dollar', order: 350 }],
    searchFields: ['payroll_name', 'business_entity', 'basis', 'start_date'],
  }),
  page('APPROVAL_SETTINGS', {
    names: { en: 'Approval settings', hd: 'मंज़ूरी सेटिंग्स', sp: 'Ajustes de aprobación', te: 'ఆమోదం సెట్టింగ్‌లు' },
    application: 'WORK',
    route: '/configoptions/approvalsettings',
    tables: ['configoptions'],
    access: { admin: ['VIEW', 'EDIT'] },
    places: [{ menu: 'SETTINGS', icon: 'user-check', order: 830 }],
    searchFields: false,
  }),
  page('WORK_EMPLOYEE_PAY_SETTINGS', {
    names: { en: 'Pay settings', hd: 'वेतन सेटिंग्स', sp: 'Ajustes salariales', te: 'వేతన సెట్టింగ్‌లు' },
    application: 'WORK',
    route: '/configoptions/workresourcepaysettings',
    tables: ['workresourcepaysettings'],
    access: { admin: ['VIEW', 'CREATE', 'ACTIVATE', 'INACTIVATE'] },
    places: [{ menu: 'SETTINGS', icon: 'calculator', order: 831 }],
    searchFields: ['business_entity_name', 'pay_type', 'effective_start_date'],
  }),
];
