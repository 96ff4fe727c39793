import { registrationKindsEnum } from '../../constants/vocabulary.ts';
import type { Actor } from '../../records/actor.ts';
import { flag, lookup, text, translations } from '../../records/fields.ts';
import { namedText } from '../../records/named-text.ts';
import { core } from '../../records/record-core.ts';
import type { LanguageTranslationEntry, LookupRef, TenantRecord } from '../../records/references.ts';
import { NOT_VALID } from '../../records/rules.ts';
import { mayGiveRole } from './managing-people.ts';
import { isGivenRole } from './roles.ts';

/** A named kind of user inside one role, such as the athletes among the end users. */
export interface UserType extends TenantRecord {
  user_role: LookupRef;
  user_type_name: string;
  user_type_display_name: string;
  description: string;
  is_enabled: boolean;
  create_parent_profile: boolean;
  language_translations: LanguageTranslationEntry[];
}

/** The group of the app's texts that has the names of the first types. */
export const USER_TYPE_TEXTS = 'USER_TYPE_NAMES';
/** What the person's language calls a type that a record names. A name of the enterprise's own stays. */
export const userTypeText = (name: string, translate: (key: string) => string): string =>
  namedText(USER_TYPE_TEXTS, name, translate);

/** Who can't give a role doesn't divide it either. */
const divides = { who: ({ user_role }: UserType, { role }: Actor) => mayGiveRole(role, user_role.lookup_name) };

export const userType = core<UserType>({
  path: 'usertypes',
  display: 'user_type_display_name',
  search: ['user_type_display_name', 'user_type_name', 'user_role.lookup_name'],
  page: 'USER_TYPES',
  fields: {
    user_role: lookup('USER_ROLES', { required: true, fixed: 'kept' }),
    user_type_name: text({ fixed: 'kept', max: 80 }),
    user_type_display_name: text({ required: true, max: 80 }),
    description: text({ required: true, max: 1000 }),
    is_enabled: flag(true),
    create_parent_profile: flag(false),
    language_translations: translations(),
  },
  actions: { EDIT: divides, DELETE: divides, ACTIVATE: divides, INACTIVATE: divides },
  rules: [
    ({ user_role }) =>
      user_role && !isGivenRole(user_role.lookup_name) ? { text: NOT_VALID, field: 'user_role' } : undefined,
  ],
  indexed: ['user_role.lookup_name', 'user_type_display_name', 'user_type_name'],
  unique: [['user_type_name']],
  perEnterprise: [
    'user_type_display_name',
    'description',
    'is_enabled',
    'create_parent_profile',
    'language_translations',
  ],
  tiles: {
    TOTAL_USER_TYPES: {},
    TOTAL_USER_TYPES_ENABLED: { is_enabled: true },
    TOTAL_USER_TYPES_DISABLED: { is_enabled: false },
    TOTAL_USER_TYPES_SYSTEM_OWNED: { 'enterprise.enterprise_id': 0 },
    TOTAL_USER_TYPES_ENTERPRISE_OWNED: { 'enterprise.enterprise_id': { not: 0 } },
  },
});

/** Fans choose where they join. Other types may have more rights, and need the enterprise's referral code. */
export const needsCode = ({ user_type_name }: Pick<UserType, 'user_type_name'>): boolean =>
  user_type_name !== registrationKindsEnum.FAN;
