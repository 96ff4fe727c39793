import type { AddressEntry, EnterpriseContact, StoredAttribute } from '../../admin/tenants/enterprise.ts';
import { preferenceSpecs, type UserPreferences } from '../../admin/users/preferences.ts';
import { statusRules } from '../../records/action-rules.ts';
import { image, list, lookup, reference, text, type FieldSpec } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { placeSpecs } from './place-specs.ts';

export interface BranchRef {
  branch_id: number;
  branch_name: string;
  branch_short_name: string;
}

/** A site or an office of an enterprise. */
export interface Branch extends TenantRecord {
  branch_name: string;
  branch_short_name: string;
  branch_type: LookupRef;
  branch_sub_type?: LookupRef;
  description?: string;
  status: LookupRef;
  reason_activate?: LookupRef;
  reason_inactivate?: LookupRef;
  address: Omit<AddressEntry, 'primary'>;
  contact_details?: EnterpriseContact;
  preferences?: UserPreferences;
  attributes?: StoredAttribute[];
  branch_icon_file_path?: string;
  branch_icon_file_name?: string;
}

export const branchReference = (spec: Pick<FieldSpec, 'required' | 'fixed'> & { owned?: true } = {}) =>
  reference('branches', { id: 'branch_id', copy: ['branch_name', 'branch_short_name'], ...spec });

export const branch = core<Branch>({
  path: 'branches',
  page: 'BRANCHES',
  json: 'BranchesData',
  display: 'branch_short_name',
  search: ['branch_name', 'branch_short_name', 'address.city'],
  actions: statusRules,
  fields: {
    branch_name: text({ required: true, fixed: 'kept', max: 120 }),
    branch_short_name: text({ required: true, fixed: 'kept', max: 40 }),
    branch_type: lookup('BRANCH_TYPES', { required: true }),
    branch_sub_type: lookup('BRANCH_SUB_TYPES'),
    description: text({ max: 2000 }),
    status: lookup('BRANCH_STATUSES', { required: true }),
    ...placeSpecs({ needsAddress: true }),
    ...preferenceSpecs,
    attributes: list(),
    branch_icon_file_path: image('branchIcon', 'branch_icon_file_name', { public: true }),
  },
  unique: [['branch_name'], ['branch_short_name']],
  indexed: ['status.lookup_name'],
});
