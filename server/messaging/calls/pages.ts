import { page } from '../../engine/pages/page.ts';

export default page('CALL_RECORD', {
  names: { en: 'Call logs', hd: 'कॉल लॉग', sp: 'Registro de llamadas', te: 'కాల్ లాగ్‌లు' },
  application: 'MESSAGING',
  route: '/callrecords/list',
  tables: ['callrecords'],
  searchFields: ['participants.user_profile_id.f_name', 'group.group_name', 'createdAt'],
  access: { external: ['VIEW'] },
  places: [{ menu: 'MESSAGES', icon: 'phone', order: 20 }],
});
