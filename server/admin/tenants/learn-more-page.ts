/*
 * Declares a page that guests may view, with its names in four languages and its place in the HOME
 * menu.
 */
import { page } from '../../engine/pages/page.ts';

export default page('LEARNMORE', {
  names: { en: 'Learn more', hd: 'और जानें', sp: 'Más información', te: 'మరింత తెలుసుకోండి' },
  application: 'MEDIA',
  route: '/learnmore/learnmore/list',
  tables: ['customscreenstaticcontent'],
  searchFields: false,
  access: { guest: ['VIEW'] },
  places: [{ menu: 'HOME', icon: 'lightbulb', order: 70 }],
});
