import { attributeDefinition, takesInput } from '../../../domain/admin/config/attribute-definition.ts';
import { userAttribute, type UserAttribute } from '../../../domain/admin/users/user-attribute.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import { supplement } from '../../engine/records/supplement.ts';
import type { Work } from '../../engine/work.ts';
import { seesAsUser, seesWhole } from './profile-privacy.ts';

const LONGEST_VALUE = 400;
const MOST_VALUES = 100;

const attributesOf = ({ _id }: UserProfile, work: Work) =>
  work.records.find(userAttribute, { path: 'user_profile.user_profile_id', is: _id });

const definitionsIn = ({ enterprise }: UserProfile, { records }: Work) =>
  records.find(attributeDefinition, {
    all: [
      { path: 'enterprise.enterprise_id', is: enterprise.enterprise_id },
      { path: 'page_name.page_name', is: 'USERS' },
    ],
  });

/** Those for all people of the enterprise, and those that refer to one of the person's user types. */
async function definitionsFor(profile: UserProfile, work: Work) {
  const held = (profile.user_types ?? []).map(({ user_type_id }) => Number(user_type_id));
  return (await definitionsIn(profile, work))
    .filter(({ is_enabled, attribute_type }) => is_enabled && takesInput(attribute_type))
    .filter((one) => !one.is_field_level_attribute || held.includes(Number(one.ref_field_value)));
}

export const attributeRecord = (profile: UserProfile, attribute_name: string, ...values: (string | number)[]) => {
  const { _id: user_profile_id, enterprise, f_name, l_name, user_role, status } = profile;
  return {
    enterprise,
    attribute_name,
    attribute_values: values,
    user_profile: { user_profile_id, f_name, l_name },
    userdata: { user_profile_id, user_role, status },
  } satisfies Partial<UserAttribute>;
};

/**
 * Stores the values of attributes that the enterprise has defined for its people; a blank value removes the record. Those of
 * user types are on the users' page alone, so they are no `own` details.
 */
export async function keepAttributes(profile: UserProfile, sent: readonly unknown[], work: Work, own = false) {
  const definitions = (await definitionsFor(profile, work)).filter((one) => !own || !one.is_field_level_attribute);
  const stored = await attributesOf(profile, work);
  for (const { attribute_name, is_mandatory } of definitions) {
    const entry = sent.filter(isObject).find((one) => one['attribute_name'] === attribute_name);
    if (!entry) continue;
    const values = [entry['attribute_values'] ?? []].flat().filter((value) => value !== '') as (string | number)[];
    const isValue = (value: unknown) =>
      typeof value === 'number' || (typeof value === 'string' && value.length <= LONGEST_VALUE);
    if (values.length > MOST_VALUES || !values.every(isValue) || (is_mandatory && !values.length))
      throw notValid(`userAttributes.${attribute_name}`);
    const old = stored.find((one) => one.attribute_name === attribute_name);
    if (old && !values.length) await work.records.remove(userAttribute, old._id);
    else if (old) await work.records.update(userAttribute, old._id, { attribute_values: values });
    else if (values.length)
      await work.records.insert(userAttribute, attributeRecord(profile, attribute_name, ...values));
  }
}

export default supplement(userProfile, async (profile, work) => {
  if (!(await seesWhole(profile, work))) return {};
  // Also of a type that the person has lost.
  const ofTypes = (await definitionsIn(profile, work)).filter((one) => one.is_field_level_attribute);
  const values = (await attributesOf(profile, work)).map(({ _id, attribute_name, attribute_values }) => ({
    _id,
    attribute_name,
    attribute_values,
  }));
  const isOfType = (value: { attribute_name: string }) =>
    ofTypes.some(({ attribute_name }) => attribute_name === value.attribute_name);
  return {
    userAttributes: values.filter((value) => !isOfType(value)),
    ...((await seesAsUser(profile, work)) && { userTypeAttributes: values.filter(isOfType) }),
  };
});
