/*
 * Registers the map as a page under PLACES, with the heat map right for administrators and viewing
 * and locating for guests.
 */
import { page } from '../engine/pages/page.ts';

export default [
  page('MAPS', {
    names: { en: 'Map', hd: 'नक्शा', sp: 'Mapa', te: 'మ్యాప్' },
    application: 'FACILITIES',
    route: '/maps/maps/list',
    access: { admin: ['HEAT_MAP'], guest: ['VIEW', 'LOCATE'] },
    places: [{ menu: 'PLACES', icon: 'map', order: 100 }],
    searchFields: false,
  }),
];
