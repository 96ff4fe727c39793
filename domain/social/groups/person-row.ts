import type { LookupRef } from '../../records/references.ts';

/** What the members of an enterprise see of each other. */
export interface PersonRow {
  /** Both are the id of the user profile. */
  _id: number;
  user_id: number;
  f_name: string;
  l_name: string;
  nick_name?: string;
  user_image_path: string | null;
  user_image_name: string | null;
  user_role?: LookupRef;
  /** What the person is in the enterprise. */
  secondLine: string;
  userAttributeValues?: { attribute_value: string; userAttributes: { attribute_name: string } }[];
  primaryGroup?: string | null;
  secondaryGroup?: string | null;
  createdAt: string;
  lastSeenInfo: { last_active: string }[];
  primary_address_line1?: string;
  primary_address_line2?: string;
  primary_city?: string;
  primary_ZIP?: string;
  PrimaryStateName?: { state_name: string };
  country?: LookupRef;
  mobile_number?: string;
  /** Of a candidate for an invitation: the earlier dealings with the group. */
  participated_groups_info?: { group_id: number }[];
}

export interface PeopleReply {
  result: { result: { rows: PersonRow[] }; pageCount: number; totalCount: number };
}

/** What the people requests send in place of a search text. */
export const NO_SEARCH = '$undefined$';
