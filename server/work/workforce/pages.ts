import { page } from '../../engine/pages/page.ts';

export default page('WORK_RESOURCES', {
  names: { en: 'Employees', hd: 'कर्मचारी', sp: 'Empleados', te: 'ఉద్యోగులు' },
  application: 'WORK',
  route: '/workresources/workresources',
  tables: ['workresources'],
  settings: { module_settings: { is_activity_enabled: true } },
  access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'IMPORT'] },
  places: [{ menu: 'WORK', icon: 'id-badge', order: 300 }],
  search: { view: '/workresources/workresources/:id/view' },
  searchFields: [
    'f_name',
    'l_name',
    'employment_profiles.department',
    'employment_profiles.designation',
    'joining_date',
  ],
});
