import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { debitTotal } from '../../../domain/finance/journal/journal-balance.ts';
import {
  JOURNAL_ANSWERS,
  journalEntry,
  type JournalEntry,
  NOTE_LENGTH,
} from '../../../domain/finance/journal/journal-entry.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { currencies } from '../../framework/field-groups/currency-options.ts';
import { attachments } from '../../framework/files/attachments.ts';
import type { FormRule } from '../../framework/forms/form-context.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { stateCell } from '../../framework/table/record-state.ts';
import { journalLines } from './journal-lines.ts';

const BASE = '/finance/financejournalentries';

const hasLines: FormRule<JournalEntry> = ({ values: { gl_account_trx: lines } }) =>
  lines?.length ? undefined : 'Add at least one Gl Account Trx';

const answers = () =>
  JOURNAL_ANSWERS.map((ID) => ({ ID, NAME: inject(TranslateService).instant(`JOURNAL.${ID}`) as string }));

export const journalEntries = kind(journalEntry, {
  title: 'COMMON_PAGE_TITLES.FINANCE_JOURNAL_ENTRIES',
  recordTitle: 'JOURNAL.ENTRY',
  module: 'journalentries',
  base: BASE,
  paths: { list: `${BASE}/list` },
  fields: {
    je_trx_num: { ...shown('FINANCE_JOURNAL_ENTRIES.FINANCE_JE_TRX_NUM'), in: ['view'] },
    business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY', pick: 0, store: 'whole' },
    je_date: { label: 'FINANCE_JOURNAL_ENTRIES.FINANCE_JE_DATE' },
    je_type: { label: 'FINANCE_JOURNAL_ENTRIES.FINANCE_JE_TYPE', pick: 0, store: 'whole' },
    je_ref_num: { label: 'FINANCE_JOURNAL_ENTRIES.FINANCE_JE_REF_NUM' },
    currency: { label: 'COMMON_FIELDS.CURRENCY', control: 'search', options: currencies, store: 'whole' },
    je_amount: {
      label: 'FINANCE_JOURNAL_ENTRIES.FINANCE_JE_AMOUNT',
      derive: ({ values }) => debitTotal(values.gl_account_trx ?? []),
    },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    status: {
      ...shown<JournalEntry>('COMMON_FIELDS.STATUS', ({ values }) => `JOURNAL.${values.status}`),
      in: ['view'],
    },
    je_memo: { label: 'JOURNAL.MEMO', control: 'textarea' },
    'response.note': {
      ...shown<JournalEntry>('JOURNAL.RESPONSE', ({ values: { response } }) =>
        [`${response?.responded_by.f_name} ${response?.responded_by.l_name}`, response?.note]
          .filter(Boolean)
          .join(': '),
      ),
      in: ['edit', 'view'],
      when: ({ values }) => !!values.response,
      wide: true,
    },
    gl_account_trx: journalLines,
    $attachments: attachments({ objectType: 'FINANCE_JOURNAL_ENTRIES' }),
  },
  actions: {
    EDIT: {},
    RESPOND: {
      action: 'respond',
      view: true,
      ask: [
        { name: 'status', label: 'COMMON_FIELDS.STATUS', control: 'radio', options: answers, pick: 0, required: true },
        { name: 'note', label: 'COMMON_FIELDS.NOTES', control: 'textarea', max: NOTE_LENGTH },
      ],
      toast: 'JOURNAL.RESPONDED',
    },
    VIEW: {},
  },
  list: {
    columns: 'getJournalEntriesColumnHeaders',
    cells: {
      enterprise_short_name: ({ enterprise }) => enterprise.short_name,
      status: ({ status }) => stateCell(inject(TranslateService).instant(`JOURNAL.${status}`) as string, status),
    },
    lines: ['je_memo', ['je_date', 'je_amount'], ['status', 'je_trx_num', 'je_ref_num', 'je_type']],
    empty: 'JOURNAL.EMPTY',
  },
  create: {
    start: () => ({ je_date: inject(DatesService).today() }),
    order: ['je_ref_num', 'currency', 'je_amount', 'je_memo', hasLines],
  },
  edit: {
    title: ({ je_trx_num }) => je_trx_num,
    order: ['currency', 'je_memo', hasLines],
    body: ({ record }) => ({ status: record?.status, je_trx_num: record?.je_trx_num }),
  },
  view: {},
});
