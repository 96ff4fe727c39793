import { page } from '../../engine/pages/page.ts';

export default [
  page('FACILITIES', {
    names: { en: 'Facilities', hd: 'सुविधा स्थल', sp: 'Instalaciones' },
    application: 'FACILITIES',
    route: '/facilities/facilities/list',
    tables: ['facilities'],
    access: { admin: ['CREATE', 'EDIT', 'DELETE', 'ACTIVATE', 'INACTIVATE'], member: ['VIEW', 'LOCATE', 'FILTERS'] },
    places: [{ menu: 'PLACES', icon: 'door-open', order: 200 }],
    search: { view: '/facilities/facilities/:id/view' },
  }),
  page('FACILITY_TYPES', {
    names: { en: 'Facility types', hd: 'सुविधा स्थल के प्रकार', sp: 'Tipos de instalación' },
    application: 'FACILITIES',
    route: '/facilitytypes/facilitytypes/list',
    tables: ['facilitytypes'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'FILTERS'] },
    places: [{ menu: 'PLACES', icon: 'shapes', order: 410 }],
  }),
  page('BRANCHES', {
    names: { en: 'Branches', hd: 'शाखाएँ', sp: 'Sedes' },
    application: 'FACILITIES',
    route: '/branches/branches/list',
    tables: ['branches'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'FILTERS'] },
    places: [{ menu: 'PLACES', icon: 'city', order: 400 }],
  }),
  // Only the entry below an enterprise; what may be done there is decided by BRANCHES.
  page('ENTERPRISE_BRANCHES', {
    names: { en: 'Branches of an enterprise', hd: 'संस्था की शाखाएँ', sp: 'Sedes de una organización' },
    application: 'FACILITIES',
    route: '/enterprises/:id/branches',
    tables: ['branches'],
    access: { admin: ['VIEW'] },
    places: [{ menu: 'ADMIN', icon: 'city', order: 313, below: 'ENTERPRISES' }],
  }),
];
