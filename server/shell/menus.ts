import type { MenuKey } from '../../domain/constants/menus.ts';
import { menu, type Names } from '../engine/pages/page.ts';

const sidebar = (key: MenuKey, order: number, icon: string, names: Names) =>
  menu(key, { names, icon, order, types: ['DRAWER'] });

/**
 * Daily work comes before settings, and a menu shows only when the person may open one of its pages. The comments give
 * the `order` at which each group of pages starts. A page belongs to the first menu that has it, so the profile menu and
 * the footer come last.
 */
export default [
  sidebar('HOME', 10, 'house', { en: 'Home', hd: 'होम', sp: 'Inicio', te: 'హోమ్' }),
  // posts 100, groups 200, people 300, events 400, media 500
  sidebar('COMMUNITY', 20, 'users', { en: 'Community', hd: 'समुदाय', sp: 'Comunidad', te: 'కమ్యూనిటీ' }),
  sidebar('MESSAGES', 30, 'comments', { en: 'Messages', hd: 'संदेश', sp: 'Mensajes', te: 'సందేశాలు' }),
  // surveys 100, polls 200, hunts 300, questions 400, feedback 500
  sidebar('TAKE_PART', 40, 'hand', { en: 'Take part', hd: 'भाग लें', sp: 'Participa', te: 'పాల్గొనండి' }),
  // tournaments 100, teams 200
  sidebar('SPORTS', 50, 'trophy', { en: 'Sports', hd: 'खेल', sp: 'Deportes', te: 'క్రీడలు' }),
  // map 100, facilities 200, reservations 300
  sidebar('PLACES', 60, 'location-dot', { en: 'Places', hd: 'स्थान', sp: 'Lugares', te: 'స్థలాలు' }),
  // one's own figures and devices 100, boards 200, records 300
  sidebar('HEALTH', 70, 'heart-pulse', { en: 'Health', hd: 'स्वास्थ्य', sp: 'Salud', te: 'ఆరోగ్యం' }),
  // own records 100, projects 200, workforce 300, appraisals 400
  sidebar('WORK', 80, 'briefcase', { en: 'Work', hd: 'कार्य', sp: 'Trabajo', te: 'పని' }),
  // customers 100, sponsors 200, finance 300
  sidebar('BUSINESS', 90, 'handshake', { en: 'Business', hd: 'व्यवसाय', sp: 'Negocio', te: 'వ్యాపారం' }),
  sidebar('REPORTS', 100, 'chart-column', { en: 'Reports', hd: 'रिपोर्ट', sp: 'Informes', te: 'నివేదికలు' }),
  // people 100, rights 200, enterprises 300, moderation 400
  sidebar('ADMIN', 110, 'user-shield', { en: 'Administration', hd: 'प्रशासन', sp: 'Administración', te: 'పరిపాలన' }),
  // the app's configuration below 100, then the areas' settings in the order of their menus
  sidebar('SETTINGS', 120, 'gear', { en: 'Settings', hd: 'सेटिंग्स', sp: 'Ajustes', te: 'సెట్టింగ్‌లు' }),

  menu('PROFILE_MENU', {
    names: { en: 'My account', hd: 'मेरा खाता', sp: 'Mi cuenta', te: 'నా ఖాతా' },
    icon: 'circle-user',
    order: 910,
    types: ['HEADER'],
  }),
  // The five things that a member does most; more don't fit on a phone.
  menu('FOOTER', {
    names: { en: 'Tabs', hd: 'टैब', sp: 'Pestañas', te: 'ట్యాబ్‌లు' },
    icon: 'table-columns',
    order: 920,
    types: ['FOOTER'],
  }),
];
