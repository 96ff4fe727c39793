import { date, flag, lines, list, lookup, number, text } from '../../../records/fields.ts';
import { endsAfter } from '../../../records/period-rules.ts';
import { core } from '../../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../../records/references.ts';
import type { PayDetail } from '../pay-profile.ts';
import { elementAmounts, formulaName } from './pay-formula.ts';

export interface RelatedElement {
  ID: number;
  NAME: string;
  element_id: number;
  element_name: string;
}

export interface PayElement {
  element_id: number;
  element_name: string;
  element_group: LookupRef;
  element_group_Name?: string;
  /** Gives the amount for one pay period. */
  formula: string;
  related_elements?: RelatedElement[];
}

/** How pay of one type is broken down in one business entity. */
export interface WorkPaySetting extends TenantRecord {
  business_entity_name: LookupRef;
  pay_type: LookupRef;
  pay_type_name: string;
  is_enabled: boolean;
  pay_elements: PayElement[];
  effective_start_date: string;
  effective_end_date?: string;
}

export const relatedTo = ({ element_id, element_name }: PayElement): RelatedElement => ({
  ID: element_id,
  NAME: element_name,
  element_id,
  element_name,
});

export function payDetailsOf(elements: readonly PayElement[], costToCompany: number, currency?: string): PayDetail[] {
  const amounts = elementAmounts(elements, costToCompany, currency);
  return elements.map(({ element_name, element_group }, i) => ({
    name: formulaName(element_name),
    value: amounts[i]!,
    group: element_group.lookup_name,
  }));
}

export const paySetting = core<WorkPaySetting>({
  path: 'workresourcepaysettings',
  display: 'pay_type_name',
  search: ['pay_type_name', 'business_entity_name.lookup_name'],
  page: 'WORK_EMPLOYEE_PAY_SETTINGS',
  fields: {
    business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true }),
    pay_type: lookup('WORK_PAY_TYPES', { required: true }),
    is_enabled: flag(true),
    pay_elements: lines<PayElement>({
      max: 50,
      withoutIds: true,
      unique: ['element_name'],
      fields: {
        element_id: number(),
        element_name: text({ required: true, max: 60 }),
        element_group: lookup('WORK_PAY_ELEMENT_GROUPS', { required: true }),
        formula: text({ required: true, max: 300 }),
        related_elements: list(),
      },
    }),
    effective_start_date: date({ required: true }),
    effective_end_date: date(),
    pay_type_name: text({ owned: true }),
  },
  rules: [endsAfter('effective_start_date', 'effective_end_date', { or: 'sameDay' })],
  // Pay profiles are computed from it, so it is only ever switched on and off.
  actions: { EDIT: { when: () => false } },
  indexed: ['business_entity_name.lookup_id'],
});
