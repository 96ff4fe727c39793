import { page } from '../../../engine/pages/page.ts';

const logs = {
  application: 'WORK',
  tables: ['workeffortlogs'],
  searchFields: ['work_resource', 'work_project', 'status', 'effort_log_date', 'business_entity_name'],
};
const icon = 'stopwatch';

export default [
  page('WORK_EFFORT_LOGS', {
    ...logs,
    names: { en: 'Effort logs', hd: 'कार्य-समय लॉग', sp: 'Registros de horas', te: 'పని లాగ్‌లు' },
    route: '/workresourcetransactions/workeffortlogs/list',
    // Whose logs a member sees, changes and answers follows from the approval and effort log settings.
    access: { member: ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'RESPOND', 'STATS'] },
    places: [{ menu: 'WORK', icon, order: 110 }],
  }),
  page('WORK_PROJECT_EFFORT_LOGS', {
    ...logs,
    names: { en: 'Project effort logs', hd: 'परियोजना के कार्य-समय लॉग', sp: 'Horas del proyecto', te: 'ప్రాజెక్ట్ పని లాగ్‌లు' },
    route: '/workprojects/:id/workprojecteffortlogs/list',
    access: { member: ['VIEW', 'STATS'] },
    places: [{ menu: 'WORK', icon, order: 209, below: 'WORK_PROJECTS' }],
  }),
  page('WORK_RESOURCE_EFFORT_LOGS', {
    ...logs,
    names: { en: 'Employee effort logs', hd: 'कर्मचारी के कार्य-समय लॉग', sp: 'Horas del empleado', te: 'ఉద్యోగి పని లాగ్‌లు' },
    route: '/workresources/:id/effortlogs/list',
    access: { admin: ['VIEW', 'STATS'] },
    places: [{ menu: 'WORK', icon, order: 311, below: 'WORK_RESOURCES' }],
  }),
  page('WORK_CLIENT_EFFORT_LOGS', {
    ...logs,
    names: { en: 'Client effort logs', hd: 'क्लाइंट के कार्य-समय लॉग', sp: 'Horas del cliente', te: 'క్లయింట్ పని లాగ్‌లు' },
    route: '/workclients/:id/effortlogs/list',
    access: { admin: ['VIEW', 'STATS'] },
    places: [{ menu: 'BUSINESS', icon, order: 159, below: 'CLIENT' }],
  }),
  page('WORK_EFFORT_LOG_SETTINGS', {
    names: {
      en: 'Effort log settings',
      hd: 'कार्य-समय लॉग सेटिंग्स',
      sp: 'Ajustes del registro de horas',
      te: 'పని లాగ్ సెట్టింగ్‌లు',
    },
    application: 'WORK',
    route: '/configoptions/workeffortlogsettings/list',
    tables: ['workeffortlogsettings'],
    searchFields: ['business_entity_name', 'effort_log_approver', 'effective_start_date'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT'] },
    places: [{ menu: 'SETTINGS', icon, order: 811 }],
  }),
];
