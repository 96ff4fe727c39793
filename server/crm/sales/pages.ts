import type { PageKind } from '../../../domain/constants/pages.ts';
import type { RightsField } from '../../../domain/constants/rights.ts';
import { page } from '../../engine/pages/page.ts';

const RIGHTS: readonly RightsField[] = ['VIEW', 'CREATE', 'EDIT', 'IMPORT'];
const DEAL_FIELDS = ['account_details', 'status', 'probability_closure'];

const LISTS = {
  CRM_ACCOUNTS: {
    names: { en: 'Accounts', hd: 'खाते', sp: 'Cuentas', te: 'ఖాతాలు' },
    table: 'crmaccounts',
    icon: 'building',
    order: 100,
    searchFields: ['account_name', 'status', 'account_type', 'industry_type', 'address.city'],
  },
  CRM_OPPORTUNITIES: {
    names: { en: 'Opportunities', hd: 'अवसर', sp: 'Oportunidades', te: 'అవకాశాలు' },
    table: 'crmopportunities',
    icon: 'bullseye',
    order: 110,
    searchFields: ['opportunity_name', 'opportunity_num', ...DEAL_FIELDS, 'sales_stage', 'expected_close_date'],
  },
  CRM_QUOTES: {
    names: { en: 'Quotes', hd: 'कोटेशन', sp: 'Cotizaciones', te: 'కొటేషన్‌లు' },
    table: 'crmquotes',
    icon: 'file-contract',
    order: 120,
    searchFields: ['quote_name', 'quote_num', ...DEAL_FIELDS, 'quote_type', 'quote_expiry_date'],
  },
  CRM_SALESREPS: {
    names: { en: 'Sales representatives', hd: 'बिक्री प्रतिनिधि', sp: 'Representantes de ventas', te: 'విక్రయ ప్రతినిధులు' },
    table: 'crmsalesreps',
    icon: 'user-tie',
    order: 130,
    searchFields: ['work_resourse', 'business_entity_name', 'current_profile.manager', 'current_profile.status'],
  },
} as const;
type List = keyof typeof LISTS;

function mainPage(name: List) {
  const { names, table, icon, order, searchFields } = LISTS[name];
  return page(name, {
    names,
    application: 'CRM',
    route: `/${table}/${table}`,
    tables: [table],
    access: { admin: name === 'CRM_ACCOUNTS' ? [...RIGHTS, 'ACTIVATE', 'INACTIVATE'] : RIGHTS },
    places: [{ menu: 'BUSINESS', icon, order }],
    search: { view: `/${table}/${table}/:id/view` },
    searchFields,
    settings: { module_settings: { is_activity_enabled: true } },
  });
}

const OF = {
  CRM_ACCOUNTS: { en: 'Account', hd: 'खाते के', sp: 'de la cuenta', te: 'ఖాతా' },
  CRM_SALESREPS: { en: 'Sales representative', hd: 'बिक्री प्रतिनिधि के', sp: 'del representante', te: 'విక్రయ ప్రతినిధి' },
} as const;

/** A list below a record. It holds the menu entry; what may be done there follows the rights of the main list. */
function pageBelow(name: PageKind, list: List, parent: keyof typeof OF, place: number) {
  const { names, table, icon, searchFields } = LISTS[list];
  const of = OF[parent];
  return page(name, {
    names: {
      en: `${of.en} ${names.en.toLowerCase()}`,
      hd: `${of.hd} ${names.hd}`,
      sp: `${names.sp} ${of.sp}`,
      te: `${of.te} ${names.te}`,
    },
    application: 'CRM',
    route: `/${LISTS[parent].table}/:id/${table}`,
    tables: [table],
    access: { admin: ['VIEW', 'FILTERS'] },
    places: [{ menu: 'BUSINESS', icon, order: LISTS[parent].order + place, below: parent }],
    searchFields,
  });
}

export default [
  ...(Object.keys(LISTS) as List[]).map(mainPage),
  pageBelow('CRM_ACCOUNT_OPPORTUNITIES', 'CRM_OPPORTUNITIES', 'CRM_ACCOUNTS', 1),
  pageBelow('CRM_ACCOUNT_QUOTES', 'CRM_QUOTES', 'CRM_ACCOUNTS', 2),
  pageBelow('CRM_SALES_REP_ACCOUNTS', 'CRM_ACCOUNTS', 'CRM_SALESREPS', 1),
  pageBelow('CRM_SALES_REP_OPPORTUNITIES', 'CRM_OPPORTUNITIES', 'CRM_SALESREPS', 2),
  pageBelow('CRM_SALES_REP_QUOTES', 'CRM_QUOTES', 'CRM_SALESREPS', 3),
];
