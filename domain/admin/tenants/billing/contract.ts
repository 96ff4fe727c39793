import type { PageKind } from '../../../constants/pages.ts';
import { lastDays, past } from '../../../records/criteria.ts';
import { amount, date, type FieldSpecs, flag, lookup, text, number, datetime } from '../../../records/fields.ts';
import { endsAfter } from '../../../records/period-rules.ts';
import { core, coreFor, type CoreOf } from '../../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../../records/references.ts';
import type { Rule } from '../../../records/rules.ts';

/** What is agreed with an enterprise, a client or a sponsor. Once it is made, only its end and its switch change. */
export interface Contract extends TenantRecord {
  contract_name: string;
  contract_number: string;
  contract_type: LookupRef;
  payment_terms: LookupRef;
  amount_per_period: number;
  currency_code: LookupRef;
  description: string;
  start_date: string;
  end_date: string;
  is_enabled: boolean;
  /** The number of the last period that has its bill. */
  periods_billed?: number;
  /** When it was last switched on again. */
  resumed_on?: string;
}

/** What sets one party's contracts or bills apart. */
export interface BillingParty {
  readonly path: string;
  readonly page: PageKind;
  /** The party's reference, and whatever else only its records have. */
  readonly fields?: FieldSpecs;
  readonly rules?: readonly Rule<never>[];
  /** The path of the party's id, when it is not the enterprise itself. */
  readonly key?: string;
}

export const contractCore = <T extends Contract>(
  { path, page, fields, rules = [], key }: BillingParty,
  numbers: { readonly prefix: string; readonly across?: true },
): CoreOf<T> =>
  coreFor(
    core<Contract>({
      path,
      page,
      display: 'contract_name',
      search: ['contract_name', 'contract_number'],
      fields: {
        contract_name: text({ required: true, fixed: 'kept', max: 120 }),
        contract_type: lookup('CONTRACT_TYPES', { required: true, fixed: 'kept' }),
        payment_terms: lookup('BILLING_CYCLES', { required: true, fixed: 'kept' }),
        amount_per_period: amount({ required: true, fixed: 'kept' }),
        currency_code: lookup('CURRENCIES', { required: true, fixed: 'kept' }),
        description: text({ required: true, fixed: 'kept', max: 2000 }),
        start_date: date({ required: true, fixed: 'kept' }),
        end_date: date({ required: true }),
        is_enabled: flag(true),
        periods_billed: number({ owned: true }),
        resumed_on: datetime({ owned: true }),
        ...fields,
      },
      rules: [endsAfter('start_date', 'end_date', { or: 'sameDay' }), ...(rules as readonly Rule<Contract>[])],
      numbered: { contract_number: { ...numbers, digits: 4 } },
      indexed: ['contract_name', 'start_date', 'end_date', ...(key ? [key as never] : [])],
      tiles: {
        TOTAL_CONTRACTS: {},
        TOTAL_CONTRACTS_ACTIVE: { is_enabled: true, end_date: { not: past } },
        TOTAL_CONTRACTS_CLOSED: [{ is_enabled: false }, { end_date: past }],
        TOTAL_CONTRACTS_IN_LAST_60_DAYS: { start_date: lastDays(60) },
        TOTAL_CONTRACTS_IN_LAST_120_DAYS: { start_date: lastDays(120) },
        TOTAL_CONTRACTS_IN_LAST_365_DAYS: { start_date: lastDays(365) },
      },
    }),
  );

export interface EnterpriseContract extends Contract {
  licensing_mode: LookupRef;
}

/** The platform is the other party of all of them, so they share one sequence of numbers. */
export const enterpriseContract = contractCore<EnterpriseContract>(
  {
    path: 'contracts',
    page: 'CONTRACTS',
    fields: { licensing_mode: lookup('LICENSING_MODES', { required: true, fixed: 'kept' }) },
  },
  { prefix: 'EC-', across: true },
);
