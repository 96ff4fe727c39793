import { page } from '../../engine/pages/page.ts';

export default [
  page('FINANCE_JOURNAL_ENTRIES', {
    names: { en: 'Journal entries', hd: 'जर्नल प्रविष्टियाँ', sp: 'Asientos contables', te: 'జర్నల్ ఎంట్రీలు' },
    application: 'FINANCE',
    route: '/finance/financejournalentries/list',
    tables: ['financejournalentries'],
    access: { admin: ['VIEW', 'CREATE', 'EDIT', 'RESPOND'] },
    places: [{ menu: 'BUSINESS', icon: 'book', order: 300 }],
  }),
  page('FINANCE_GLACCT_TRX', {
    names: { en: 'GL account transactions', hd: 'जीएल खाता लेनदेन', sp: 'Movimientos contables', te: 'GL ఖాతా లావాదేవీలు' },
    application: 'FINANCE',
    route: '/finance/financeglaccounttrx/list',
    tables: ['financeglaccttrx'],
    access: { admin: ['VIEW'] },
    places: [{ menu: 'BUSINESS', icon: 'list-ol', order: 302 }],
    searchFields: ['gl_account_code', 'gl_account_name', 'je_trx_num', 'business_entity_name', 'je_date'],
  }),
];
