import type { PageKind } from '../../../domain/constants/pages.ts';
import { type Names, page } from '../../engine/pages/page.ts';

const optionPage = (name: PageKind, route: string, icon: string, order: number, names: Names) =>
  page(name, {
    names,
    application: 'CORE_FEATURES_MANAGER',
    route,
    tables: ['configoptions'],
    ...(name === 'GENERAL_SETTINGS' && { folder: 'enterprise_settings' }),
    access: { admin: ['VIEW', 'EDIT'] },
    places: [{ menu: 'SETTINGS', icon, order }],
  });

/** The pages that each edit one of an enterprise's named options. */
export default [
  optionPage('GENERAL_SETTINGS', 'configoptions/generalsettings', 'sliders', 1, {
    en: 'General settings',
    hd: 'सामान्य सेटिंग्स',
    sp: 'Ajustes generales',
    te: 'సాధారణ సెట్టింగ్‌లు',
  }),
  optionPage('SPLASH_SCREEN_SETTINGS', 'splashscreensettings/SplashComponent', 'image', 43, {
    en: 'Splash screen settings',
    hd: 'स्प्लैश स्क्रीन सेटिंग्स',
    sp: 'Ajustes de la pantalla de presentación',
    te: 'స్ప్లాష్ స్క్రీన్ సెట్టింగ్‌లు',
  }),
  optionPage('CONFIG_HIGHLIGHTS', 'configoptions/confighighlights', 'star', 110, {
    en: 'Highlights',
    hd: 'हाइलाइट',
    sp: 'Destacados',
    te: 'ముఖ్యాంశాలు',
  }),
  optionPage('EMAIL_SETTINGS', 'configoptions/emailsettings', 'envelope', 210, {
    en: 'E-mail settings',
    hd: 'ईमेल सेटिंग्स',
    sp: 'Ajustes de correo',
    te: 'ఇమెయిల్ సెట్టింగ్‌లు',
  }),
  optionPage('SPONSOR_SETTINGS', 'configoptions/sponsorsettings', 'rectangle-ad', 820, {
    en: 'Sponsor settings',
    hd: 'प्रायोजक सेटिंग्स',
    sp: 'Ajustes de patrocinadores',
    te: 'స్పాన్సర్ సెట్టింగ్‌లు',
  }),
];
