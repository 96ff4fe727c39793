import { page } from '../../engine/pages/page.ts';

export default page('PAYMENT_GATEWAY_SETTINGS', {
  names: { en: 'Payment settings', hd: 'भुगतान सेटिंग्स', sp: 'Ajustes de pago', te: 'చెల్లింపు సెట్టింగ్‌లు' },
  application: 'COMMERCE',
  route: '/configoptions/paygatesettings',
  access: { admin: ['VIEW', 'EDIT'] },
  places: [{ menu: 'SETTINGS', icon: 'credit-card', order: 126 }],
});
