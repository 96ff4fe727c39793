import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { glAccountTrx, type GlAccountTrx } from '../../../domain/finance/journal/gl-account-trx.ts';
import { amountText } from '../../core/amounts.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';

const BASE = '/finance/financeglaccounttrx';

function sideOf({ debit_amount, credit_amount }: GlAccountTrx): string {
  const side = `FINANCE_JOURNAL_ENTRIES.FINANCE_${debit_amount ? 'DEBIT' : 'CREDIT'}_AMOUNT`;
  return `${inject(TranslateService).instant(side)} ${amountText(debit_amount || credit_amount)}`;
}

export const glAccountTransactions = kind(glAccountTrx, {
  title: 'COMMON_PAGE_TITLES.FINANCE_GLACCTTRX',
  base: BASE,
  paths: { list: `${BASE}/list` },
  fields: {
    gl_account_trx_num: shown('FINANCE_JOURNAL_ENTRIES.FINANCE_GL_ACCOUNT_TRX_NUM'),
    je_trx_num: shown('FINANCE_JOURNAL_ENTRIES.FINANCE_JE_TRX_NUM'),
    je_date: { label: 'FINANCE_JOURNAL_ENTRIES.FINANCE_JE_DATE' },
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY' },
    gl_account_code: shown('FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CODE'),
    gl_account_name: shown('FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_NAME'),
    'gl_account_class.gl_account_class_name': shown('FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CLASS'),
    'gl_account_group.gl_account_group_name': shown('FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_GROUP'),
    debit_amount: { label: 'FINANCE_JOURNAL_ENTRIES.FINANCE_DEBIT_AMOUNT' },
    credit_amount: { label: 'FINANCE_JOURNAL_ENTRIES.FINANCE_CREDIT_AMOUNT' },
    currency: { label: 'COMMON_FIELDS.CURRENCY' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    notes: { ...shown('COMMON_FIELDS.NOTES'), wide: true },
  },
  actions: { VIEW: { table: false } },
  list: {
    columns: 'getGLAcctTrxColumnHeaders',
    cells: {
      enterprise_short_name: ({ enterprise }) => enterprise.short_name,
      // For phones, which show the one side that a line has.
      'debit_amount.side': sideOf,
    },
    lines: [
      ['gl_account_code', 'gl_account_name'],
      'debit_amount.side',
      ['je_date', 'je_trx_num', 'gl_account_trx_num'],
    ],
    track: 'GLACCTTRX_LIST',
  },
  view: {},
});
