/*
 * Declares the FAQ list and its create, edit and view pages as one kind. The application and
 * module fields come from the shared page cascade, while the list refers to fields by name, so a
 * renamed field has to be changed in the lines and links too.
 */
import { faq, type Faq } from '../../../domain/engagement/faqs/faq.ts';
import { pageCascade } from '../../framework/field-groups/page-cascade.ts';
import { kind } from '../../framework/kinds/kind.ts';

export const faqs = kind(faq, {
  title: 'COMMON_PAGE_TITLES.FAQS',
  recordTitle: 'COMMON_PAGE_TITLES.FAQ',
  base: '/faqs',
  paths: { list: '/faqs/list', create: '/faqs/:enterpriseId/create' },
  fields: {
    ...pageCascade<Faq>({ application: 'application', page: 'module', keepsOrder: true }),
    question_statement: { label: 'COMMON_FIELDS.QUESTION' },
    answer: { label: 'COMMON_FIELDS.ANSWER' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  },
  actions: { EDIT: {}, VIEW: {} },
  list: {
    columns: 'getFaqColumnHeaders',
    lines: ['question_statement', 'answer', 'module.page_display_name'],
    links: ['question_statement'],
    wraps: true,
  },
  create: {},
  edit: {},
  view: { title: () => '' },
});
