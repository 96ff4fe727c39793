import { page } from '../../../engine/pages/page.ts';

const moderation = { application: 'SOCIAL', access: { admin: ['VIEW', 'EDIT', 'STATS'] } } as const;

export default [
  page('FLAGGED_POSTS', {
    ...moderation,
    names: { en: 'Flagged posts', hd: 'रिपोर्ट की गई पोस्ट', sp: 'Publicaciones denunciadas' },
    route: '/flaggedposts/flaggedposts/list',
    tables: ['flaggedposts'],
    places: [{ menu: 'ADMIN', icon: 'flag', order: 400 }],
  }),
  page('FLAGGED_USERS', {
    ...moderation,
    names: { en: 'Flagged users', hd: 'रिपोर्ट किए गए उपयोगकर्ता', sp: 'Usuarios denunciados' },
    route: '/flaggedusers/flaggedusers/list',
    tables: ['flaggedusers'],
    places: [{ menu: 'ADMIN', icon: 'user-slash', order: 410 }],
  }),
];
