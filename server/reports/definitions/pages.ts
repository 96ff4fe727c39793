/*
 * Declares the administrators' page for report definitions, with its route, menu place and the
 * fields it can be searched by.
 */
import { page } from '../../engine/pages/page.ts';

export default page('REPORT_DEFINITIONS', {
  names: { en: 'Report definitions', hd: 'रिपोर्ट परिभाषाएँ', sp: 'Definiciones de informes', te: 'నివేదిక నిర్వచనాలు' },
  application: 'REPORTS',
  route: '/admin/reportdefinitions',
  tables: ['reportdefinitions'],
  access: { admin: ['VIEW', 'CREATE', 'EDIT'] },
  places: [{ menu: 'REPORTS', icon: 'file-code', order: 300 }],
  searchFields: ['report_name', 'report_code', 'report_group', 'report_status'],
});
