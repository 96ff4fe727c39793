import { page } from '../../engine/pages/page.ts';

export default [
  page('REPORTS', {
    names: { en: 'Reports', hd: 'रिपोर्ट', sp: 'Informes', te: 'నివేదికలు' },
    application: 'REPORTS',
    route: '/reports/list',
    tables: ['reports', 'reportsubmissions'],
    settings: { module_settings: { is_activity_enabled: true } },
    access: { member: ['VIEW', 'CREATE', 'GENERATE', 'CANCEL'] },
    places: [{ menu: 'REPORTS', icon: 'file-excel', order: 150 }],
    searchFields: ['report_name', 'report_group'],
  }),
  page('REPORT_SUBMISSIONS', {
    names: { en: 'Submissions', hd: 'जमा रिपोर्टें', sp: 'Envíos', te: 'సమర్పణలు' },
    application: 'REPORTS',
    route: '/reports/:id/submissions/list',
    tables: ['reportsubmissions'],
    access: { member: ['VIEW'] },
    places: [{ menu: 'REPORTS', icon: 'clock-rotate-left', order: 151, below: 'REPORTS' }],
    searchFields: false,
  }),
];
