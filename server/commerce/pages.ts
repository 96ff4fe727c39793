import { page } from '../engine/pages/page.ts';

const sellers = { admin: ['VIEW', 'CREATE', 'EDIT', 'ACTIVATE', 'INACTIVATE', 'FILTERS'] } as const;

export default [
  page('SPONSOR_BANNERS', {
    names: { en: 'Sponsor banners', hd: 'प्रायोजक बैनर', sp: 'Banners de patrocinadores' },
    application: 'COMMERCE',
    tables: ['sponsorbanners'],
    access: sellers,
  }),
  page('SPONSOR_CAMPAIGNS', {
    names: { en: 'Sponsor campaigns', hd: 'प्रायोजक अभियान', sp: 'Campañas de patrocinadores' },
    application: 'COMMERCE',
    tables: ['sponsorcampaigns'],
    access: sellers,
  }),
  page('SPONSOR_CAMPAIGN_CONFIGURATIONS', {
    names: { en: 'Sponsor campaign configurations', hd: 'प्रायोजक अभियान विन्यास', sp: 'Configuración de campañas' },
    application: 'COMMERCE',
    tables: ['sponsorCampaignConfigurations'],
    access: sellers,
  }),
];
