import { page } from '../../engine/pages/page.ts';

const READS = ['VIEW', 'STATS', 'FILTERS'] as const;

export default [
  page('DIST_ALUMNI', {
    names: {
      en: 'Distinguished alumni',
      hd: 'विशिष्ट पूर्व छात्र',
      sp: 'Exalumnos ilustres',
      te: 'విశిష్ట పూర్వ విద్యార్థులు',
    },
    application: 'ALUMNI_MANAGER',
    route: '/alumnifeatures/distalumni/list',
    tables: ['userattributes'],
    searchFields: ['user_profile', 'createdAt'],
    settings: { display_setttings: { GRID_VIEW: true } },
    access: { member: READS },
    places: [{ menu: 'COMMUNITY', icon: 'award', order: 600 }],
  }),
  page('RANKERS', {
    names: { en: 'Rankers', hd: 'टॉपर', sp: 'Alumnos destacados', te: 'ర్యాంకర్లు' },
    application: 'ALUMNI_MANAGER',
    route: '/alumnifeatures/rankers/list',
    tables: ['userattributes'],
    searchFields: ['user_profile', 'createdAt'],
    settings: { display_setttings: { GRID_VIEW: true } },
    access: { admin: ['CREATE', 'EDIT', 'IMPORT'], member: READS },
    places: [{ menu: 'COMMUNITY', icon: 'ranking-star', order: 610 }],
  }),
  page('TEACHERS', {
    names: { en: 'Teachers', hd: 'शिक्षक', sp: 'Profesores', te: 'ఉపాధ్యాయులు' },
    application: 'ALUMNI_MANAGER',
    route: '/alumnifeatures/teachers/list',
    tables: ['teachers'],
    // Their records hold home addresses.
    access: { admin: [...READS, 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'IMPORT'] },
    places: [{ menu: 'COMMUNITY', icon: 'chalkboard-user', order: 620 }],
    search: { view: '/alumnifeatures/teachers/:id/view' },
  }),
];
