import { registrationKindsEnum } from '../../../domain/constants/vocabulary.ts';
import type { Option } from '../../framework/controls/option.ts';
import type { FormField } from '../../framework/forms/form-field.ts';
import type { RegistrationData } from './registration-data.ts';
import { lookups, phone } from './registration-fields.ts';

/**
 * As whom visitors can register, by the name of the user type: besides these, whatever the enterprise has for outsiders.
 * While none is chosen, only the code of an athlete or a coach tells where they belong.
 */
const KINDS: readonly Option[] = [
  { ID: registrationKindsEnum.ATHLETES, NAME: 'COMMON_FIELDS.ATHLETE' },
  { ID: registrationKindsEnum.COACHES, NAME: 'COMMON_FIELDS.COACH' },
];

export async function registrationKinds(data: RegistrationData, enterpriseId: number): Promise<Option[]> {
  if (!enterpriseId) return [...KINDS];
  const outsiders = (await data.userTypes(enterpriseId))['ENTERPRISE_EXTERNAL_USER'] ?? [];
  return [
    ...KINDS,
    ...outsiders.map(({ user_type_name, user_type_display_name }) => ({
      ID: user_type_name,
      NAME: user_type_name === registrationKindsEnum.FAN ? 'REGISTRATION.FAN' : user_type_display_name,
    })),
  ];
}

export const personFields: readonly FormField[] = [
  {
    name: 'referral_code',
    label: 'NEW_VARIABLES.REFERRAL_CODE',
    control: 'text',
    required: true,
    max: 120,
    when: ({ values }) => !!values['$needsCode'],
  },
  { name: 'f_name', label: 'COMMON_FIELDS.FIRST_NAME', control: 'text', required: true, max: 60 },
  { name: 'm_name', label: 'COMMON_FIELDS.MIDDLE_NAME', control: 'text', max: 60 },
  { name: 'l_name', label: 'COMMON_FIELDS.LAST_NAME', control: 'text', required: true, max: 60 },
  { name: 'nick_name', label: 'USERS.NICK_NAME', control: 'text', max: 60 },
  { name: 'user_account', label: 'COMMON_FIELDS.USER_NAME', control: 'text', required: true, min: 3, max: 60 },
  { name: 'gender', label: 'REGISTRATION.GENDER', control: 'select', required: true, options: lookups('GENDER') },
  {
    name: 'date_of_birth',
    label: 'REGISTRATION.DATE_OF_BIRTH',
    control: 'date',
    required: true,
    min: '1900-01-01',
    max: () => new Date(),
    pattern: ({ values }) => values['$dateFormat'] as string | undefined,
  },
  { name: 'email', label: 'COMMON_FIELDS.EMAIL', control: 'email', required: true, max: 120 },
  ...phone('', { code: 'mobile_number_country_code', number: 'mobile_number' }),
];

/** The validation order. The first field that fails gets the focus. */
export const PERSON_CHECKS = [
  'referral_code',
  'f_name',
  'l_name',
  'user_account',
  'gender',
  'date_of_birth',
  'email',
  'mobile_number_country_code',
  'mobile_number',
];
