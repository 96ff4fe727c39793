import { flag, lookup } from '../records/fields.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';

/** What every finance settings record has: the business entity it was made for never changes. */
export interface FinanceRecord extends TenantRecord {
  business_entity_name: LookupRef;
  is_enabled: boolean;
}

export const financeFields = {
  business_entity_name: lookup('BUSINESS_ENTITY_NAMES', { required: true, fixed: 'kept' }),
  is_enabled: flag(true),
};
