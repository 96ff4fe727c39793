import type { ApplicationPage } from '../../admin/config/module-settings.ts';
import { flag, lookup, number, object, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';

/** A question about one page of the app, with its answer. */
export interface Faq extends TenantRecord {
  application: LookupRef;
  module: Pick<ApplicationPage, 'page_id' | 'page_name' | 'page_display_name'>;
  question_statement: string;
  answer: string;
  is_enabled: boolean;
}

export const faq = core<Faq>({
  path: 'faqs',
  display: 'question_statement',
  search: ['question_statement', 'answer', 'module.page_display_name'],
  page: 'FAQS',
  fields: {
    application: lookup('APPLICATION_NAMES', { required: true, fixed: 'kept' }),
    module: object({ required: true, fixed: 'kept' }),
    'module.page_id': number({ required: true }),
    'module.page_name': text({ max: 120 }),
    'module.page_display_name': text({ max: 120 }),
    question_statement: text({ required: true, max: 500 }),
    answer: text({ required: true, max: 4000 }),
    is_enabled: flag(true),
  },
});
