import { amount, date, flag, list, lookup, number, object, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { byEmployeesColleagues, workResource, workResourceRef, type WorkResourceRef } from './work-resource.ts';

/** The amount of one pay element, for one pay period. */
export interface PayDetail {
  name: string;
  value: number;
  /** The key of the element's group. */
  group: string;
}

export interface PayProfile extends TenantRecord {
  business_entity_name: LookupRef;
  resource: WorkResourceRef;
  /** Of the person who is paid. */
  user_profile_id: number;
  pay_type: { pay_setting_id: number; pay_type_name: string };
  currency_code: LookupRef;
  automated_payment: boolean;
  bank_name?: LookupRef;
  bank_account_number?: string;
  pf_details: { pfb_participation: boolean; pf_account_number?: string };
  hib_participation: boolean;
  pay_frequencies?: LookupRef;
  saturday_off: boolean;
  total_cost_to_company: number;
  performance_incentives?: number;
  gross_salary: number;
  effective_start_date: string;
  effective_end_date?: string;
  is_enabled: boolean;
  pay_details: PayDetail[];
}

export const payProfile = core<PayProfile>({
  path: 'workresourcepayprofiles',
  display: 'resource.work_resource_name',
  search: ['resource.work_resource_name', 'pay_type.pay_type_name'],
  page: 'WORK_RESOURCE_PAY_PROFILES',
  fields: {
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true }),
    resource: { ...workResourceRef({ required: true }), fixed: true },
    pay_type: reference('workresourcepaysettings', {
      id: 'pay_setting_id',
      copy: ['pay_type_name'],
      within: { 'business_entity_name.lookup_id': 'business_entity_name.lookup_id' },
      required: true,
    }),
    currency_code: lookup('CURRENCIES', { required: true }),
    automated_payment: flag(true),
    bank_name: lookup('BANK_NAMES'),
    bank_account_number: text({ max: 20 }),
    pf_details: object(),
    'pf_details.pfb_participation': flag(true),
    'pf_details.pf_account_number': text({ max: 22 }),
    hib_participation: flag(true),
    pay_frequencies: lookup('WORK_PAY_FREQUENCIES'),
    saturday_off: flag(true),
    total_cost_to_company: amount({ required: true }),
    performance_incentives: amount(),
    gross_salary: amount({ required: true }),
    effective_start_date: date({ required: true }),
    effective_end_date: date({ owned: true }),
    is_enabled: flag(true),
    user_profile_id: number({ owned: true }),
    pay_details: list({ owned: true }),
  },
  actions: {
    CREATE: byEmployeesColleagues,
    EDIT: { ...byEmployeesColleagues, when: ({ is_enabled }) => is_enabled },
    ACTIVATE: { when: () => false },
    INACTIVATE: byEmployeesColleagues,
  },
  parent: { core: workResource, by: 'resource.work_resource_id' },
  indexed: ['resource.work_resource_id', 'user_profile_id', 'business_entity_name.lookup_id'],
});
