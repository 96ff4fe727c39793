import { inject } from '@angular/core';
import type { PageKind } from '../../../domain/constants/pages.ts';
import { crmOpportunity, crmQuote, type Deal, type DealWord } from '../../../domain/crm/sales/deals.ts';
import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import { coreFor, type CoreOf } from '../../../domain/records/record-core.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { enterpriseLink } from '../../framework/columns/enterprise-link.ts';
import { currencies, defaultCurrency } from '../../framework/field-groups/currency-options.ts';
import { attachments } from '../../framework/files/attachments.ts';
import type { FormRule } from '../../framework/forms/form-context.ts';
import type { FormDeclaration, KindEntry } from '../../framework/forms/form-declaration.ts';
import { kind, type Kind } from '../../framework/kinds/kind.ts';
import { mount } from '../../framework/kinds/mount.ts';
import { importing } from '../../framework/lists/header-actions.ts';
import type { ListColumns } from '../../framework/lists/list-columns.ts';
import { underAccount } from './crm-accounts.ts';
import { servedBy, underSalesRep } from './crm-sales-reps.ts';
import { contactTable, productTable, salesRepTable } from './deal-lines.ts';

/** Opportunities and quotes name their own fields apart, so the shared declaration takes any name. */
type AnyDeal = Deal & Record<string, unknown>;

interface DealPages {
  readonly word: DealWord;
  readonly title: string;
  readonly recordTitle: string;
  readonly columns: ListColumns;
  readonly importAs: string;
  /** What only this kind has. */
  readonly fields: Readonly<Record<string, KindEntry<AnyDeal>>>;
  /** The place of the option that a new record starts with, by field, besides the first ones that both kinds take. */
  readonly picks: Readonly<Record<string, number>>;
  /** Shown while there is no contact, no sales representative and no line. */
  readonly missing: readonly [contact: string, salesRep: string, line: string];
  readonly pagesBelow: readonly [account: PageKind, salesRep: PageKind];
}

const today = () => new Date(dayIn(new Date(), inject(DatesService).ownOffset())).toISOString();

/** The main pages of opportunities or quotes, and those below an account and below a sales representative. */
function dealKinds<T extends Deal>(core: CoreOf<T>, pages: DealPages): Kind<AnyDeal>[] {
  const { word, title, recordTitle, columns, missing, pagesBelow } = pages;
  const own = (field: string) => `${word}_${field}`;
  const base = `/${core.path}/${core.path}`;
  const texts = `${core.page}.CRM_${word.toUpperCase()}`;
  const firstOptions = ['business_entity_name', own('type'), 'currency', own('focus')]
    .concat('estimated_closure', 'probability_closure')
    .map((name) => [name, 0] as const);
  const picks = [...firstOptions, ...Object.entries(pages.picks)].map(([name, pick]) => [name, { pick }] as const);
  const tables = ['contact_details', 'sales_rep', own('lines')].map(
    (name, place): FormRule<AnyDeal> =>
      ({ values }) =>
        (valueAt(values, name) as unknown[] | undefined)?.length ? undefined : missing[place],
  );
  const checks = [own('name'), own('type'), 'description', ...tables];
  const create: FormDeclaration<AnyDeal> = {
    start: () => ({ currency: defaultCurrency() }),
    fields: Object.fromEntries(picks),
    order: ['business_entity_name', 'account_details', own('num'), ...checks],
    locksOnRefusal: true,
  };

  const main = kind(coreFor<AnyDeal>(core), {
    title,
    recordTitle,
    base,
    fields: {
      business_entity_name: { label: 'COMMON_FIELDS.BUSINESS_ENTITY' },
      account_details: { label: 'COMMON_PAGE_TITLES.CRM_ACCOUNT' },
      [own('num')]: { label: `${texts}_NUM` },
      [own('name')]: { label: `${texts}_NAME` },
      [own('type')]: { label: `${texts}_TYPE` },
      status: { label: 'COMMON_FIELDS.STATUS' },
      currency: { label: 'COMMON_FIELDS.CURRENCY', control: 'search', options: currencies },
      [own('total')]: { label: `${texts}_TOTAL` },
      [own('focus')]: { label: 'CRM_OPPORTUNITIES.FOCUS' },
      ...pages.fields,
      estimated_closure: { label: 'CRM_OPPORTUNITIES.ESTIMATED_CLOSURE' },
      probability_closure: { label: 'CRM_OPPORTUNITIES.PROBABILITY_CLOSURE' },
      description: { label: 'COMMON_FIELDS.DESCRIPTION' },
      contact_details: contactTable,
      sales_rep: salesRepTable,
      [own('lines')]: productTable(`${texts}_LINES`),
      $attachments: attachments({ objectType: core.page! }),
    },
    actions: { EDIT: {}, VIEW: {} },
    list: {
      columns,
      cells: { 'enterprise.short_name': enterpriseLink },
      lines: [own('name'), 'account_details.account_name', [own('num'), 'status', own('total'), 'currency']],
      links: [own('name')],
      header: { IMPORT: importing(pages.importAs, { hint: 'CRM_OPPORTUNITIES.IMPORT_HINT' }) },
    },
    create,
    edit: { title: (deal) => String(deal[own('name')]), order: checks, locksOnRefusal: true },
    view: {
      title: (deal, { parent }) => [!parent && deal[own('num')], deal[own('name')]].filter(Boolean).join(' '),
    },
  });

  const below = (area: string, page: PageKind, createWord: string) => ({
    page,
    rightsPage: core.page,
    list: { title: () => title },
    base: `/${area}/:parentId/${core.path}`,
    paths: { create: `/${area}/:parentId/${core.path}/${createWord}${word}-create`, edit: `${base}/:id/edit` },
  });
  return [
    main,
    mount(main, {
      ...below('crmaccounts', pagesBelow[0], 'crmaccount'),
      parent: underAccount,
      create: { ...create, fields: { ...create.fields, account_details: { when: () => false } } },
    }),
    mount(main, {
      ...below('crmsalesreps', pagesBelow[1], 'crmsalesrep'),
      parent: underSalesRep,
      create: { ...create, start: ({ parent }) => ({ currency: defaultCurrency(), ...servedBy(parent, today()) }) },
    }),
  ];
}

export const opportunityKinds = dealKinds(crmOpportunity, {
  word: 'opportunity',
  title: 'COMMON_PAGE_TITLES.CRM_OPPORTUNITIES',
  recordTitle: 'COMMON_PAGE_TITLES.CRM_OPPORTUNITY',
  columns: 'getOpportunityColumnHeaders',
  importAs: 'crmOpportunities',
  fields: {
    sales_stage: { label: 'CRM_OPPORTUNITIES.SALES_STAGE' },
    expected_close_date: { label: 'CRM_OPPORTUNITIES.EXPECTED_CLOSE_DATE' },
  },
  picks: { sales_stage: 0, status: 3 },
  missing: [
    'COMMON_VALIDATION_MESSAGES.VALID_ADD_CONTACT_DETAIL',
    'COMMON_VALIDATION_MESSAGES.VALID_ADD_SALES_REP',
    'COMMON_VALIDATION_MESSAGES.VALID_ADD_OPPORTUNITY_LINE',
  ],
  pagesBelow: ['CRM_ACCOUNT_OPPORTUNITIES', 'CRM_SALES_REP_OPPORTUNITIES'],
});

export const quoteKinds = dealKinds(crmQuote, {
  word: 'quote',
  title: 'COMMON_PAGE_TITLES.CRM_QUOTES',
  recordTitle: 'CRM_QUOTES.CRM_QUOTE',
  columns: 'getQuoteColumnHeaders',
  importAs: 'crmQuotes',
  fields: {
    reference_opportunity: { label: 'CRM_QUOTES.REFERENCE_OPPORTUNITY' },
    quote_expiry_date: { label: 'CRM_QUOTES.EXPIRY_DATE' },
  },
  picks: { reference_opportunity: 0, status: 0 },
  missing: ['Add at least one contact detail', 'Add at least one Sales Rep', 'Add at least one Quote Line'],
  pagesBelow: ['CRM_ACCOUNT_QUOTES', 'CRM_SALES_REP_QUOTES'],
});
