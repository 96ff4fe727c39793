import { list, person, reference, text } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, NamedPerson, TenantRecord } from '../../records/references.ts';

/** What one person has for one attribute. A profile's reply lists them as `userAttributes`. */
export interface UserAttribute extends TenantRecord {
  attribute_name: string;
  /** A list of one. */
  attribute_values: (string | number)[];
  user_profile: NamedPerson;
  userdata: { user_profile_id: number; user_role: LookupRef; status: LookupRef };
}

export const userAttribute = core<UserAttribute>({
  path: 'userattributes',
  display: 'user_profile.f_name',
  search: ['user_profile.f_name', 'user_profile.l_name'],
  fields: {
    attribute_name: text({ required: true, max: 40 }),
    attribute_values: list({ required: true }),
    user_profile: person({ required: true }),
    userdata: reference('userprofiles', { id: 'user_profile_id', copy: ['user_role', 'status'], required: true }),
  },
  indexed: [
    'attribute_name',
    'user_profile.user_profile_id',
    'user_profile.f_name',
    'user_profile.l_name',
    'userdata.status.lookup_name',
  ],
});
