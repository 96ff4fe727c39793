import type { AddressEntry } from '../admin/tenants/enterprise.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';

/** Somebody who can own or coordinate an event. The address is given to the person and to administrators. */
export interface PersonOption {
  _id: number;
  ID: number;
  NAME: string;
  f_name: string;
  l_name: string;
  user_role: LookupRef;
  address?: (AddressEntry & { mobile_country_code?: LookupRef; mobile_number?: string })[];
}

/** Somebody who can be invited; the id is that of their profile. */
export interface InviteCandidate extends TenantRecord {
  f_name: string;
  l_name: string;
  user: string;
  city?: string;
  state_name?: string;
  country?: LookupRef;
  mobile_number?: string;
  user_image_path?: string;
  user_image_name?: string;
}
