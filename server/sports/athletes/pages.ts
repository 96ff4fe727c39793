import { page } from '../../engine/pages/page.ts';

export default [
  page('ATHLETES', {
    names: { en: 'Athletes', hd: 'खिलाड़ी', sp: 'Deportistas' },
    application: 'SPORTS',
    tables: ['userprofiles'],
    access: { admin: ['CAREER_STATS', 'GOAL_SETTINGS'], external: ['VIEW'] },
  }),
];
