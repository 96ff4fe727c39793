import { page } from '../../engine/pages/page.ts';

export default page('ANIMAL_SPOTLIGHT', {
  names: { en: 'Animal spotlight', hd: 'पशु स्पॉटलाइट', sp: 'Guía interactiva de animales', te: 'జంతువుల స్పాట్‌లైట్' },
  application: 'ENGAGEMENT',
  route: '/facilityspotlight/facilityspotlight/list',
  access: { guest: ['VIEW'] },
  places: [{ menu: 'TAKE_PART', icon: 'paw', order: 320 }],
  searchFields: false,
});
