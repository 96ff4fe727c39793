/*
 * Declares the contract and bill pages of sponsors by handing the parts that are particular to
 * sponsors to the shared contractPages and billPages. Both use the same parent and party, and both
 * lists take :parentId from their address. A new contract looks back at the address that was open
 * before it to propose a sponsor.
 */
import { inject } from '@angular/core';
import {
  agreesOnNothing,
  NO_AMOUNT,
  paysNothing,
  sponsor,
  sponsorBill,
  sponsorContract,
} from '../../../domain/commerce/sponsor.ts';
import { billPages, contractPages, switchContract } from '../../admin/index.ts';
import { NavigationService } from '../../core/navigation/navigation-service.ts';
import { Collections } from '../../core/rest/collections.ts';
import { defaultCurrency } from '../../framework/field-groups/currency-options.ts';
import { under } from '../../framework/kinds/mount.ts';

const parent = under(sponsor, { key: 'sponsor_id' });
const party = { name: 'sponsor_name', label: 'SPONSORS.SPONSOR' } as const;
const CONTRACTS = '/sponsorfeatures/sponsorcontracts';
const BILLS = '/sponsorfeatures/sponsorbillsandpayments';

/** Any sponsor can be chosen; the one whose contracts were open is proposed. */
async function sponsorOfList() {
  // The digits must end the address or be followed by a query: 'sponsorcontracts/42?page=2' gives
  // '42', but 'sponsorcontracts/42/edit' gives nothing. No previous address and no match both
  // leave id undefined, and then no request is made.
  const [, id] = /sponsorcontracts\/(\d+)(\?|$)/.exec(inject(NavigationService).getPreviousUrl() ?? '') ?? [];
  const [one] = id
    ? await inject(Collections)
        .of(sponsor)
        .pick([['_id', id]])
    : [];
  // An empty object proposes nobody, so that spreading it into the start values adds no sponsor
  // fields.
  return one ? { sponsor_id: one.ID, sponsor_name: one.NAME } : {};
}

export const sponsorContracts = contractPages(sponsorContract, {
  title: 'COMMON_PAGE_TITLES.SPONSOR_CONTRACTS',
  base: CONTRACTS,
  paths: { list: `${CONTRACTS}/:parentId`, create: '/sponsorfeatures/:enterpriseId/sponsorcontracts/create' },
  track: 'CONTRACT',
  columns: 'getSponsorContractColumnHeaders',
  links: ['contract_name'],
  parent,
  party,
  terms: {
    sponsor_name: { label: party.label, control: 'shown', in: ['edit', 'view'] },
    sponsor_id: { label: party.label, in: ['create'] },
  },
  // The currency is asked for before anything is awaited, and sponsorOfList does its own
  // injections before its first await. Keep that order, since inject() fails once the call has
  // been suspended.
  start: async () => ({ currency_code: defaultCurrency(), ...(await sponsorOfList()) }),
  amountRule: ({ values }) => (agreesOnNothing(values) ? NO_AMOUNT : undefined),
  actions: {
    EDIT: { sheet: { when: ({ is_enabled }) => is_enabled } },
    VIEW: {},
    CHECKBOX: { only: 'table', ...switchContract() },
  },
});

export const sponsorBills = billPages(sponsorBill, {
  title: 'COMMON_PAGE_TITLES.SPONSOR_BILLS_AND_PAYMENTS',
  base: BILLS,
  paths: { list: `${BILLS}/:parentId` },
  track: 'SPONSOR_BILLSANDPAYMENTS',
  columns: 'getSponsorBillsAndPayments',
  parent,
  party,
  // Returns NO_AMOUNT for a bill that pays nothing; undefined raises no objection. Contracts
  // follow the same pattern with agreesOnNothing.
  amountRule: ({ values }) => (paysNothing(values) ? NO_AMOUNT : undefined),
  actions: { DELETE: { declined: 'reload' }, EDIT: {}, VIEW: {} },
});
