import { BILL_RIGHTS, CONTRACT_RIGHTS } from '../../admin/tenants/billing/collections.ts';
import { page } from '../../engine/pages/page.ts';

const application = 'COMMERCE';
const RIGHTS = ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'FILTERS'] as const;

export default [
  page('SPONSORS', {
    names: { en: 'Sponsors', hd: 'प्रायोजक', sp: 'Patrocinadores', te: 'స్పాన్సర్‌లు' },
    application,
    route: '/sponsorfeatures/sponsors',
    tables: ['sponsors'],
    access: { admin: RIGHTS },
    places: [{ menu: 'BUSINESS', icon: 'award', order: 200 }],
    search: { view: '/sponsorfeatures/sponsors/:id/view' },
  }),
  page('SPONSOR_CONTRACTS', {
    names: { en: 'Sponsor contracts', hd: 'प्रायोजक अनुबंध', sp: 'Contratos de patrocinadores', te: 'స్పాన్సర్ ఒప్పందాలు' },
    application,
    route: '/sponsorfeatures/sponsorcontracts/:id',
    tables: ['sponsorcontracts'],
    access: { admin: CONTRACT_RIGHTS },
    places: [{ menu: 'BUSINESS', icon: 'file-signature', order: 201, below: 'SPONSORS' }],
    searchFields: false,
  }),
  page('SPONSOR_BILLS_AND_PAYMENTS', {
    names: {
      en: 'Sponsor bills and payments',
      hd: 'प्रायोजक के बिल और भुगतान',
      sp: 'Facturas y pagos de patrocinadores',
      te: 'స్పాన్సర్ బిల్లులు, చెల్లింపులు',
    },
    application,
    route: '/sponsorfeatures/sponsorbillsandpayments/:id',
    tables: ['sponsorbillsandpayments'],
    access: { admin: BILL_RIGHTS },
    places: [{ menu: 'BUSINESS', icon: 'file-invoice-dollar', order: 202, below: 'SPONSORS' }],
    searchFields: false,
  }),
  page('SPONSOR_BANNERS', {
    names: { en: 'Sponsor banners', hd: 'प्रायोजक बैनर', sp: 'Banners de patrocinadores', te: 'స్పాన్సర్ బ్యానర్‌లు' },
    application,
    route: '/sponsorfeatures/sponsorbanners',
    tables: ['sponsorbanners'],
    access: { admin: RIGHTS },
    places: [{ menu: 'BUSINESS', icon: 'rectangle-ad', order: 205 }],
    searchFields: ['sponsor'],
    settings: { display_setttings: { GRID_VIEW: false } },
  }),
  page('SPONSOR_CAMPAIGNS', {
    names: { en: 'Sponsor campaigns', hd: 'प्रायोजक अभियान', sp: 'Campañas de patrocinadores', te: 'స్పాన్సర్ ప్రచారాలు' },
    application,
    route: '/sponsorfeatures/sponsorcampaigns',
    tables: ['sponsorcampaigns'],
    access: { admin: [...RIGHTS, 'STATS'] },
    places: [{ menu: 'BUSINESS', icon: 'bullhorn', order: 210 }],
    searchFields: ['campaign_name', 'sponsor', 'campaign_type', 'start_date'],
  }),
  // Opened from the campaigns, whose rights hold here too.
  page('SPONSOR_CAMPAIGN_CONFIGURATIONS', {
    names: {
      en: 'Sponsor campaign configurations',
      hd: 'प्रायोजक अभियान कॉन्फ़िगरेशन',
      sp: 'Configuración de campañas',
      te: 'స్పాన్సర్ ప్రచార కాన్ఫిగరేషన్‌లు',
    },
    application,
    route: '/sponsorfeatures/sponsorcampaignconfigurations',
    tables: ['sponsorCampaignConfigurations'],
    access: { admin: ['VIEW'] },
    searchFields: false,
  }),
];
