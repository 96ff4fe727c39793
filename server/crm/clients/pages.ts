import { BILL_RIGHTS, CONTRACT_RIGHTS } from '../../admin/tenants/billing/collections.ts';
import { page } from '../../engine/pages/page.ts';

export default [
  page('CLIENT', {
    names: { en: 'Clients', hd: 'क्लाइंट', sp: 'Clientes', te: 'క్లయింట్‌లు' },
    application: 'CRM',
    route: '/workclients/clients',
    tables: ['clients'],
    settings: { module_settings: { is_activity_enabled: true } },
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'FILTERS'] },
    places: [{ menu: 'BUSINESS', icon: 'handshake', order: 150 }],
    search: { view: '/workclients/clients/:id/view' },
  }),
  page('CLIENT_CONTRACTS', {
    names: { en: 'Client contracts', hd: 'क्लाइंट अनुबंध', sp: 'Contratos de clientes', te: 'క్లయింట్ ఒప్పందాలు' },
    application: 'CRM',
    route: '/workclients/:id/contracts',
    tables: ['clientcontracts'],
    access: { admin: CONTRACT_RIGHTS },
    places: [{ menu: 'BUSINESS', icon: 'file-signature', order: 151, below: 'CLIENT' }],
  }),
  // The menu entry and the header's settings belong to this page, what may be done with a bill to the next.
  page('CLIENT_BILLS_AND_PAYMENTS', {
    names: {
      en: 'Client bills and payments',
      hd: 'क्लाइंट के बिल और भुगतान',
      sp: 'Facturas y pagos de clientes',
      te: 'క్లయింట్ బిల్లులు, చెల్లింపులు',
    },
    application: 'CRM',
    route: '/workclients/:id/billsandpayments',
    tables: ['clientbillsandpayments'],
    access: { admin: ['VIEW', 'FILTERS'] },
    places: [{ menu: 'BUSINESS', icon: 'file-invoice-dollar', order: 152, below: 'CLIENT' }],
  }),
  page('WORK_CLIENT_BILLS_AND_PAYMENTS', {
    names: { en: 'Client bills', hd: 'क्लाइंट बिल', sp: 'Facturas de clientes', te: 'క్లయింట్ బిల్లులు' },
    application: 'CRM',
    tables: ['clientbillsandpayments'],
    access: { admin: BILL_RIGHTS },
  }),
];
