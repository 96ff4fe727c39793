import { page } from '../../engine/pages/page.ts';

export default [
  page('GROUP', {
    names: { en: 'Groups', hd: 'समूह', sp: 'Grupos', te: 'గ్రూప్‌లు' },
    application: 'SOCIAL',
    route: '/groups/groups/list',
    places: [
      { menu: 'COMMUNITY', icon: 'people-group', order: 200 },
      { menu: 'FOOTER', icon: 'people-group', order: 20 },
    ],
    search: { view: '/groups/groups/:id/view' },
    tables: ['groups', 'groupmembers'],
    settings: { module_settings: { is_activity_enabled: true } },
    access: {
      admin: ['IMPORT'],
      member: [
        ...(['VIEW', 'CREATE', 'EDIT', 'DELETE', 'ACTIVATE', 'INACTIVATE', 'FILTERS'] as const),
        ...(['REQUEST', 'INVITE_MEMBERS', 'MESSAGE', 'CALL', 'LOCATE', 'GROUP_POST'] as const),
      ],
    },
  }),
  page('PEOPLE', {
    names: { en: 'People', hd: 'लोग', sp: 'Personas', te: 'వ్యక్తులు' },
    application: 'SOCIAL',
    route: '/people/list',
    // Who may locate people sees streets and phone numbers.
    access: { admin: ['LOCATE'], member: ['VIEW'] },
    places: [{ menu: 'COMMUNITY', icon: 'address-book', order: 300 }],
    search: { list: { path: 'peoplenames', display: 'name' }, view: '/users/users/:id/view' },
  }),
];
