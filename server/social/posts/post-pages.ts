import { configOptionNamesEnum } from '../../../domain/constants/config-options.ts';
import { highlightsCore } from '../../../domain/social/posts/highlights.ts';
import { option } from '../../engine/options/option.ts';
import { page } from '../../engine/pages/page.ts';

const feed = { application: 'COLLABORATION', tables: ['posts'] } as const;

export default [
  page('POST', {
    ...feed,
    names: { en: 'Posts', hd: 'पोस्ट', sp: 'Publicaciones', te: 'పోస్ట్‌లు' },
    route: '/posts/posts/list',
    search: { view: '/posts/:id/view' },
    // Guests are offered these too, and are then told how to sign in.
    access: {
      admin: ['STATS'],
      member: ['CREATE', 'EDIT', 'DELETE', 'PUBLISH', 'FILTERS'],
      guest: ['VIEW', 'LIKE', 'COMMENT', 'SHARE'],
    },
    places: [
      { menu: 'COMMUNITY', icon: 'newspaper', order: 100 },
      { menu: 'FOOTER', icon: 'house', order: 10 },
    ],
    settings: {
      module_settings: { is_groups_multi_select_enabled: true },
      display_setttings: { GRID_VIEW: true },
      filters: { MINE: true, LAST_7: true, LAST_30: true },
    },
  }),
  page('POSTS', {
    ...feed,
    names: { en: 'My posts', hd: 'मेरी पोस्ट', sp: 'Mis publicaciones', te: 'నా పోస్ట్‌లు' },
    route: '/posts/mylist',
    access: { member: ['VIEW'] },
    places: [{ menu: 'COMMUNITY', icon: 'pen-nib', order: 110 }],
  }),
  page('POST_DRAFTS', {
    ...feed,
    names: { en: 'My drafts', hd: 'मेरे ड्राफ़्ट', sp: 'Mis borradores', te: 'నా డ్రాఫ్ట్‌లు' },
    route: '/posts/mydraft',
    access: { member: ['VIEW'] },
    places: [{ menu: 'COMMUNITY', icon: 'file-pen', order: 120 }],
  }),
  option(configOptionNamesEnum.configHighlights, {
    page: 'CONFIG_HIGHLIGHTS',
    read: 'guests',
    core: highlightsCore,
    listAs: 'entries',
  }),
];
