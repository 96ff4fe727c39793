/*
 * Declares two pages over the same digitalassets table, both in the COMMUNITY menu. The first
 * grants rights by role, from VIEW for guests up to PUBLISH for administrators; the second is a
 * management table that lists administrators alone.
 */
import { page } from '../engine/pages/page.ts';

/**
 * Only the first page names a search view, and it has no search fields. The second lists seven,
 * with tags given as dotted paths into related_type.
 */
export default [
  page('DIGITAL_ASEETS', {
    names: { en: 'Media library', hd: 'मीडिया लाइब्रेरी', sp: 'Mediateca', te: 'మీడియా లైబ్రరీ' },
    application: 'MEDIA',
    route: '/digitalassets/home',
    tables: ['digitalassets'],
    searchFields: false,
    access: {
      admin: ['CREATE', 'EDIT', 'DELETE', 'PUBLISH'],
      external: ['LIKE', 'SHARE', 'DOWNLOAD'],
      guest: ['VIEW'],
    },
    places: [{ menu: 'COMMUNITY', icon: 'photo-film', order: 500 }],
    search: { view: '/digitalassets/digitalassets/:id/view' },
  }),
  // The table of all assets. What can be done with its rows follows the library's rights.
  page('DIGITAL_ASSETS_LIST', {
    names: { en: 'Manage media', hd: 'मीडिया प्रबंधन', sp: 'Gestionar multimedia', te: 'మీడియా నిర్వహణ' },
    application: 'MEDIA',
    route: '/digitalassets/digitalassets/digitalassets/list',
    tables: ['digitalassets'],
    searchFields: [
      'title',
      'digital_asset_type',
      'related_type.sport',
      'related_type.team',
      'related_type.tournament',
      'related_type.athlete',
      'createdAt',
    ],
    access: { admin: ['VIEW'] },
    places: [{ menu: 'COMMUNITY', icon: 'table-list', order: 510 }],
  }),
];
