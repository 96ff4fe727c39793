import { inject } from '@angular/core';
import { glAccountTrx } from '../../../domain/finance/journal/gl-account-trx.ts';
import type { JournalEntry, JournalLine } from '../../../domain/finance/journal/journal-entry.ts';
import { AuthService } from '../../core/rest/auth-service.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { noAccountCodes } from '../finance-settings.ts';

const COLUMNS = [
  'gl_account_class_name',
  'gl_account_group_name',
  'gl_account_code',
  'gl_account_name',
  'debit_amount',
  'credit_amount',
  'notes',
] as const;

async function editgl(line: JournalLine): Promise<boolean> {
  const path = `api/v1/${glAccountTrx.path}/${encodeURIComponent(line.gl_account_code)}`;
  await inject(AuthService).write('PATCH', path, line);
  return true;
}

export const journalLines = lineTable<JournalLine, JournalEntry>({
  label: 'JOURNAL.LINES',
  name: 'JOURNAL.LINE',
  fields: {
    gl_account_trx_num: { ...shown('FINANCE_JOURNAL_ENTRIES.FINANCE_GL_ACCOUNT_TRX_NUM'), in: ['view'] },
    gl_account_code_id: {
      label: 'FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CODE',
      missing: noAccountCodes,
      in: ['create'],
    },
    gl_account_code: { ...shown('FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CODE'), in: ['edit', 'view'] },
    gl_account_name: shown('FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_NAME'),
    gl_account_class_name: shown('FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_CLASS'),
    gl_account_group_name: shown('FINANCE_SETTINGS.FINANCE_GL_ACCOUNT_GROUP'),
    'gl_account_class.gl_account_class_type': { ...shown('JOURNAL.CLASS_TYPE'), wide: true },
    // A line stays on the side on which it was entered.
    debit_amount: {
      label: 'FINANCE_JOURNAL_ENTRIES.FINANCE_DEBIT_AMOUNT',
      locked: ({ record }) => !!record && !record.debit_amount,
    },
    credit_amount: {
      label: 'FINANCE_JOURNAL_ENTRIES.FINANCE_CREDIT_AMOUNT',
      locked: ({ record }) => !!record?.debit_amount,
    },
    notes: { label: 'COMMON_FIELDS.NOTES', control: 'textarea' },
  },
  columns: ({ mode }) => (mode === 'view' ? ['gl_account_trx_num', ...COLUMNS] : COLUMNS),
  phone: ['gl_account_code_id', 'debit_amount', 'credit_amount', 'notes'],
  totals: ['debit_amount', 'credit_amount'],
  start: ({ values, mode }) => ({
    debit_amount: 0,
    credit_amount: 0,
    notes: values.je_memo ?? '',
    ...(mode === 'edit' && { newlyAdded: true }),
  }),
  tooFew: 'COMMON_VALIDATION_MESSAGES.VALID_GLACCOUNT_TRANSACTIONS_ATLEAST_TWO_IN_NUMBER',
  removed: (line) => line.newlyAdded === false && editgl(line),
  ids: { ADD: { dialog: 'exampleModal1' }, EDIT: { dialog: 'exampleModal2' }, DELETE: { dialog: 'exampleModal3' } },
  bodyClass: 'modale-popup-open',
});
