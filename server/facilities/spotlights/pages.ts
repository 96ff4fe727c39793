import { page } from '../../engine/pages/page.ts';

const access = { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE'] } as const;

export default [
  page('FACILITY_SPOTLIGHT', {
    names: {
      en: 'Facility spotlights',
      hd: 'सुविधा स्थल स्पॉटलाइट',
      sp: 'Guías interactivas',
      te: 'సదుపాయాల స్పాట్‌లైట్‌లు',
    },
    application: 'FACILITIES',
    route: '/screens/facilityspotlight/list',
    tables: ['facilityspotlights', 'facilityspotlightconfigurations'],
    folder: 'facility_spotlight_screens',
    access,
    places: [{ menu: 'PLACES', icon: 'lightbulb', order: 415 }],
  }),
  page('FACILITY_SPOTLIGHT_CONFIGURATIONS', {
    names: {
      en: 'Spotlight configurations',
      hd: 'स्पॉटलाइट कॉन्फ़िगरेशन',
      sp: 'Configuraciones de la guía interactiva',
      te: 'స్పాట్‌లైట్ కాన్ఫిగరేషన్‌లు',
    },
    application: 'FACILITIES',
    route: '/screens/:id/facilityspotlightconfigurations/list',
    tables: ['facilityspotlightconfigurations'],
    access,
    places: [{ menu: 'PLACES', icon: 'sliders', order: 416, below: 'FACILITY_SPOTLIGHT' }],
    searchFields: false,
  }),
];
