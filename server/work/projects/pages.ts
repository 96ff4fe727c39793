import type { PageKind } from '../../../domain/constants/pages.ts';
import { page } from '../../engine/pages/page.ts';

const LISTS = {
  projects: {
    icon: 'diagram-project',
    searchFields: [
      'project_short_name',
      'project_number',
      'current_status',
      'client',
      'department',
      'project_priority',
      'project_on_track_status',
    ],
  },
  tasks: {
    icon: 'list-check',
    searchFields: [
      'task_short_name',
      'task_number',
      'task_status',
      'project',
      'task_priority',
      'department',
      'target_delivery_date',
    ],
  },
  tickets: {
    icon: 'ticket',
    searchFields: [
      'ticket_short_name',
      'ticket_number',
      'ticket_status',
      'project',
      'ticket_priority',
      'ticket_type',
      'createdAt',
    ],
  },
};
type List = keyof typeof LISTS;

const NAMES = {
  projects: { en: 'Projects', hd: 'परियोजनाएँ', sp: 'Proyectos', te: 'ప్రాజెక్ట్‌లు' },
  tasks: { en: 'Tasks', hd: 'टास्क', sp: 'Tareas', te: 'టాస్క్‌లు' },
  tickets: { en: 'Tickets', hd: 'टिकट', sp: 'Tickets', te: 'టికెట్‌లు' },
};

const OWNERS = {
  CLIENT: {
    path: 'workclients',
    menu: 'BUSINESS',
    order: 153,
    en: 'Client',
    hd: 'क्लाइंट',
    sp: 'del cliente',
    te: 'క్లయింట్',
  },
  WORK_PROJECTS: {
    path: 'workprojects',
    menu: 'WORK',
    order: 201,
    en: 'Project',
    hd: 'परियोजना',
    sp: 'del proyecto',
    te: 'ప్రాజెక్ట్',
  },
  WORK_RESOURCES: {
    path: 'workresources',
    menu: 'WORK',
    order: 301,
    en: 'Employee',
    hd: 'कर्मचारी',
    sp: 'del empleado',
    te: 'ఉద్యోగి',
  },
} as const;

const listPage = (name: PageKind, list: List, order: number, view: string, settings = {}) =>
  page(name, {
    names: NAMES[list],
    application: 'WORK',
    route: `/workprojects/work${list}`,
    tables: [`work${list}`],
    access: { admin: ['CREATE', 'EDIT', 'IMPORT'], member: ['VIEW'] },
    places: [{ menu: 'WORK', icon: LISTS[list].icon, order }],
    search: { view },
    searchFields: LISTS[list].searchFields,
    settings,
  });

/** The entry of a list below another record. What may be done there follows the rights of the list's own page. */
function below(name: PageKind, owner: keyof typeof OWNERS, list: List) {
  const { path, menu, order, en, hd, sp, te } = OWNERS[owner];
  const names = NAMES[list];
  return page(name, {
    names: {
      en: `${en} ${list}`,
      hd: `${hd} ${list === 'projects' ? 'की' : 'के'} ${names.hd}`,
      sp: `${names.sp} ${sp}`,
      te: `${te} ${names.te}`,
    },
    application: 'WORK',
    route: `/${path}/:id/work${list}`,
    tables: [`work${list}`],
    access: owner === 'WORK_PROJECTS' ? { member: ['VIEW'] } : { admin: ['VIEW'] },
    places: [{ menu, icon: LISTS[list].icon, order: order + Object.keys(LISTS).indexOf(list), below: owner }],
    searchFields: LISTS[list].searchFields,
  });
}

export default [
  listPage('WORK_PROJECTS', 'projects', 200, '/workprojects/workprojects/:id/view', {
    module_settings: { is_activity_enabled: true },
  }),
  // The table's Edit and the edit page ask for this page's right, the phone's sheet for the list's.
  page('WORK_PROJECT', {
    names: { en: 'Project', hd: 'परियोजना', sp: 'Proyecto', te: 'ప్రాజెక్ట్' },
    application: 'WORK',
    tables: ['workprojects'],
    access: { admin: ['EDIT'] },
  }),
  listPage('WORK_TASKS', 'tasks', 210, '/workprojects/:id/worktasks/view', {
    module_settings: { is_activity_enabled: true },
  }),
  listPage('WORK_TICKETS', 'tickets', 220, '/workprojects/:id/worktickets/view'),
  below('WORK_PROJECT_TASKS', 'WORK_PROJECTS', 'tasks'),
  below('WORK_PROJECT_TICKETS', 'WORK_PROJECTS', 'tickets'),
  below('CLIENT_PROJECTS', 'CLIENT', 'projects'),
  below('CLIENT_TASKS', 'CLIENT', 'tasks'),
  below('CLIENT_TICKETS', 'CLIENT', 'tickets'),
  below('WORK_RESOURCE_PROJECTS', 'WORK_RESOURCES', 'projects'),
  below('WORK_RESOURCE_TASKS', 'WORK_RESOURCES', 'tasks'),
  below('WORK_RESOURCE_TICKETS', 'WORK_RESOURCES', 'tickets'),
  page('WORK_INFRA_ELEMENTS', {
    names: { en: 'IT devices', hd: 'आईटी डिवाइस', sp: 'Dispositivos de TI', te: 'IT పరికరాలు' },
    application: 'WORK',
    route: '/admin/workinfraelements/list',
    tables: ['workinfraelements'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'IMPORT'] },
    places: [{ menu: 'WORK', icon: 'laptop', order: 390 }],
    search: { view: '/admin/workinfraelements/:id/view' },
    searchFields: ['device_name', 'device_number', 'status', 'device_type', 'make', 'location', 'acquired_date'],
  }),
];
