import { page } from '../../engine/pages/page.ts';

export default page('MESSAGES', {
  names: { en: 'Messages', hd: 'संदेश', sp: 'Mensajes', te: 'సందేశాలు' },
  application: 'SOCIAL',
  route: '/messages/messages/list',
  // What refers to a record of this page means a message.
  tables: ['conversationmessages', 'conversations'],
  searchFields: false,
  access: { external: ['VIEW'] },
  places: [
    { menu: 'MESSAGES', icon: 'comments', order: 10 },
    { menu: 'FOOTER', icon: 'comments', order: 40 },
  ],
});
