import { page } from '../../engine/pages/page.ts';

export default [
  page('FACILITIES', {
    names: { en: 'Facilities', hd: 'सुविधा स्थल', sp: 'Instalaciones', te: 'సదుపాయాలు' },
    application: 'FACILITIES',
    route: '/facilities/facilities/list',
    tables: ['facilities'],
    settings: { module_settings: { is_activity_enabled: true } },
    access: { admin: ['CREATE', 'EDIT', 'DELETE', 'ACTIVATE', 'INACTIVATE'], member: ['VIEW', 'LOCATE', 'FILTERS'] },
    places: [{ menu: 'PLACES', icon: 'door-open', order: 200 }],
    searchFields: ['facility_name', 'facility_code', 'facility_type', 'parent_facility', 'branch', 'status'],
    search: { view: '/facilities/facilities/:id/view' },
  }),
  page('FACILITY_SPORTS', {
    names: { en: 'Matches and teams', hd: 'मैच और टीमें', sp: 'Partidos y equipos', te: 'మ్యాచ్‌లు, జట్లు' },
    application: 'FACILITIES',
    route: '/facilities/facilities/:id/sports',
    access: { member: ['VIEW'] },
    places: [{ menu: 'PLACES', icon: 'trophy', order: 205, below: 'FACILITIES' }],
  }),
  page('FACILITY_TYPES', {
    names: { en: 'Facility types', hd: 'सुविधा स्थल के प्रकार', sp: 'Tipos de instalación', te: 'సదుపాయాల రకాలు' },
    application: 'FACILITIES',
    route: '/facilitytypes/facilitytypes/list',
    tables: ['facilitytypes'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'FILTERS'] },
    places: [{ menu: 'PLACES', icon: 'shapes', order: 410 }],
  }),
  page('BRANCHES', {
    names: { en: 'Branches', hd: 'शाखाएँ', sp: 'Sedes', te: 'శాఖలు' },
    application: 'FACILITIES',
    route: '/branches/branches/list',
    tables: ['branches'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'FILTERS'] },
    places: [{ menu: 'PLACES', icon: 'city', order: 400 }],
  }),
  // These two are only the entries below an enterprise; the pages above decide what may be done there.
  page('ENTERPRISE_FACILITY_TYPES', {
    names: {
      en: 'Enterprise facility types',
      hd: 'संस्था के सुविधा स्थल के प्रकार',
      sp: 'Tipos de instalación de la entidad',
      te: 'సంస్థ సదుపాయాల రకాలు',
    },
    application: 'FACILITIES',
    route: '/enterprises/:id/facilitytypes',
    tables: ['facilitytypes'],
    access: { admin: ['VIEW'] },
    places: [{ menu: 'ADMIN', icon: 'shapes', order: 314, below: 'ENTERPRISES' }],
  }),
  page('ENTERPRISE_BRANCHES', {
    names: { en: 'Enterprise branches', hd: 'संस्था की शाखाएँ', sp: 'Sedes de la entidad', te: 'సంస్థ శాఖలు' },
    application: 'FACILITIES',
    route: '/enterprises/:id/branches',
    tables: ['branches'],
    access: { admin: ['VIEW'] },
    places: [{ menu: 'ADMIN', icon: 'city', order: 313, below: 'ENTERPRISES' }],
  }),
];
