import { page } from '../../engine/pages/page.ts';

export default [
  page('FACILITIES', {
    names: { en: 'Facilities', hd: 'सुविधा स्थल', sp: 'Instalaciones' },
    application: 'FACILITIES',
    tables: ['facilities'],
    access: { admin: ['CREATE', 'EDIT', 'DELETE', 'ACTIVATE', 'INACTIVATE'], member: ['VIEW', 'LOCATE', 'FILTERS'] },
  }),
  page('FACILITY_TYPES', {
    names: { en: 'Facility types', hd: 'सुविधा स्थल के प्रकार', sp: 'Tipos de instalación' },
    application: 'FACILITIES',
    tables: ['facilitytypes'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'DELETE', 'FILTERS'] },
  }),
  page('BRANCHES', {
    names: { en: 'Branches', hd: 'शाखाएँ', sp: 'Sedes' },
    application: 'FACILITIES',
    tables: ['branches'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'FILTERS'] },
  }),
];
