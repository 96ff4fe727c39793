import { page } from '../../engine/pages/page.ts';

export default page('CALL_RECORD', {
  names: { en: 'Call logs', hd: 'कॉल लॉग', sp: 'Registro de llamadas' },
  application: 'MESSAGING',
  route: '/callrecords/list',
  tables: ['callrecords'],
  access: { external: ['VIEW'] },
  places: [{ menu: 'MESSAGES', icon: 'phone', order: 20 }],
});
