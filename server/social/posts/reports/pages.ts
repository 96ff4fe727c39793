import { page } from '../../../engine/pages/page.ts';

const moderation = { application: 'SOCIAL', access: { admin: ['VIEW', 'EDIT', 'STATS'] } } as const;

export default [
  page('FLAGGED_POSTS', {
    ...moderation,
    names: { en: 'Flagged posts', hd: 'रिपोर्ट की गई पोस्ट', sp: 'Publicaciones denunciadas', te: 'రిపోర్ట్ చేసిన పోస్ట్‌లు' },
    searchFields: [
      'post.post_owner.f_name',
      'post.group.group_name',
      'post_flag_status',
      'post.post_type',
      'createdAt',
    ],
    route: '/flaggedposts/flaggedposts/list',
    tables: ['flaggedposts'],
    places: [{ menu: 'ADMIN', icon: 'flag', order: 400 }],
  }),
  page('FLAGGED_USERS', {
    ...moderation,
    names: { en: 'Flagged users', hd: 'रिपोर्ट किए गए उपयोगकर्ता', sp: 'Usuarios denunciados', te: 'రిపోర్ట్ చేసిన వినియోగదారులు' },
    searchFields: ['users.reported_user_profile.f_name', 'users.user_flag_status', 'createdAt'],
    route: '/flaggedusers/flaggedusers/list',
    tables: ['flaggedusers'],
    places: [{ menu: 'ADMIN', icon: 'user-slash', order: 410 }],
  }),
];
