import type { AddressEntry, ContactLine, StoredAttribute } from '../../admin/tenants/enterprise.ts';
import { preferenceSpecs, type UserPreferences } from '../../admin/users/preferences.ts';
import { statusRules } from '../../records/action-rules.ts';
import { addressList, addressSpecs, contactList, phoneSpecs } from '../../records/contact-specs.ts';
import { list, lookup, object, person, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';

/** A customer for whom work is done. */
export interface WorkClient extends TenantRecord {
  client_name: string;
  client_short_name: string;
  client_type: LookupRef;
  client_sub_type?: LookupRef;
  /** Who in the enterprise looks after the client. */
  enterprise_contact?: { user_profile_id: number; f_name: string; l_name: string };
  description?: string;
  status: LookupRef;
  reason_activate?: LookupRef;
  reason_inactivate?: LookupRef;
  address: Omit<AddressEntry, 'primary'> & { enterprise_id?: number };
  /** Sites besides the main address. */
  addresses?: AddressEntry[];
  contacts: ContactLine[];
  preferences?: UserPreferences;
  attributes?: StoredAttribute[];
}

export const workClient = core<WorkClient>({
  path: 'clients',
  page: 'CLIENT',
  display: 'client_name',
  search: ['client_name', 'client_short_name', 'address.city'],
  actions: statusRules,
  fields: {
    client_name: text({ required: true, max: 120 }),
    client_short_name: text({ required: true, max: 40 }),
    client_type: lookup('WORK_CLIENT_TYPES', { required: true }),
    client_sub_type: lookup('WORK_CLIENT_SUBTYPES'),
    enterprise_contact: person(),
    description: text({ max: 2000 }),
    status: lookup('WORK_CLIENT_STATUSES', { required: true }),
    reason_activate: lookup('REASONS_ENTERPRISE_ACTIVATE'),
    reason_inactivate: lookup('REASONS_ENTERPRISE_INACTIVATE'),
    address: object({ required: true }),
    'address.address_label': text({ max: 40 }),
    ...addressSpecs('address', { required: true }),
    'address.email': text({ format: 'email', max: 200 }),
    ...phoneSpecs('address'),
    addresses: addressList(),
    contacts: contactList(),
    ...preferenceSpecs,
    attributes: list(),
  },
  unique: [['client_name']],
  indexed: ['status.lookup_name', 'client_type.lookup_name'],
});
