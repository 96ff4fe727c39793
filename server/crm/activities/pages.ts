import { page } from '../../engine/pages/page.ts';

export default page('ACTIVITIES', {
  names: { en: 'Activities', hd: 'गतिविधियाँ', sp: 'Actividades', te: 'కార్యకలాపాలు' },
  application: 'CRM',
  route: '/activities/activities',
  tables: ['activities'],
  access: { admin: ['VIEW', 'CREATE', 'EDIT', 'STATS', 'VIEWCALENDER'] },
  places: [{ menu: 'BUSINESS', icon: 'clipboard-list', order: 140 }],
  searchFields: ['description', 'object.object_name', 'type', 'status', 'assigned_to', 'action', 'required_date'],
});
