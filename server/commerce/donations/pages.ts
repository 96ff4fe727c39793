import { PROJECTS_BASE } from '../../../domain/commerce/donations/donate-project.ts';
import { page } from '../../engine/pages/page.ts';

export default page('DONATE_PROJECTS', {
  names: { en: 'Donation projects', hd: 'दान परियोजनाएँ', sp: 'Proyectos de donación', te: 'విరాళ ప్రాజెక్ట్‌లు' },
  application: 'COMMERCE',
  route: `${PROJECTS_BASE}/projects-list`,
  tables: ['donateprojects', 'donations'],
  access: {
    member: ['CREATE', 'EDIT', 'DELETE', 'ACTIVATE', 'INACTIVATE', 'STATS'],
    external: ['VIEW', 'FILTERS', 'DONATE', 'DOWNLOAD'],
  },
  places: [{ menu: 'TAKE_PART', icon: 'hand-holding-heart', order: 600 }],
  search: { view: `${PROJECTS_BASE}/:id/view` },
  searchFields: [
    'donate_project_name',
    'purpose',
    'donate_project_type',
    'donate_project_status',
    'start_date',
    'target_date',
  ],
  settings: { module_settings: { is_config_highlights_enabled: true, is_activity_enabled: true } },
});
