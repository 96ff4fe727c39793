import { inject } from '@angular/core';
import { registrationKindsEnum } from '../../../domain/constants/vocabulary.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { RegistrationLookups } from '../../core/users/registration-lookups.ts';
import type { FormField } from '../../framework/forms/form-field.ts';
import { RegistrationData } from './registration-data.ts';

/** Who has a second step, in which the referral code decides the enterprise. */
export type DetailedKind = typeof registrationKindsEnum.ATHLETES | typeof registrationKindsEnum.COACHES;
export const hasDetails = (kind: string): kind is DetailedKind => kind === registrationKindsEnum.ATHLETES || kind === registrationKindsEnum.COACHES;

const sports: FormField = {
  name: 'sports',
  label: 'COMMON_PAGE_TITLES.SPORTS',
  control: 'multi',
  options: ({ enterpriseId }) => inject(RegistrationData).sports(enterpriseId as number),
  store: 'whole',
};

const body: readonly FormField[] = [
  { name: 'height', label: 'REGISTRATION.HEIGHT', control: 'number', decimals: true, min: 30, max: 300 },
  { name: 'weight', label: 'REGISTRATION.WEIGHT', control: 'number', decimals: true, min: 1, max: 500 },
];

/** A postal address below the given path of the form. */
export const addressFields = (path: string, required: boolean): readonly FormField[] => [
  { name: `${path}.address_line1`, label: 'COMMON_ADDRESS_BLOCK.ADDRESS_LINE1', control: 'text', required, max: 200 },
  { name: `${path}.address_line2`, label: 'COMMON_ADDRESS_BLOCK.ADDRESS_LINE2', control: 'text', max: 200 },
  {
    name: `${path}.country`,
    label: 'COMMON_ADDRESS_BLOCK.COUNTRY',
    control: 'search',
    required,
    options: ({ enterpriseId }) => inject(RegistrationData).lookups(enterpriseId as number, 'COUNTRIES'),
    clears: [`${path}.state`],
  },
  {
    name: `${path}.state`,
    label: 'COMMON_ADDRESS_BLOCK.STATE',
    control: 'search',
    dependsOn: [`${path}.country`],
    options: async (values) => {
      const country = (values[path] as { country?: LookupRef } | undefined)?.country;
      if (!country) return [];
      const { rows } = await inject(RegistrationLookups).getRegistrationStatesList(country.lookup_id);
      return rows.map((state) => ({ ID: state._id ?? state.ID, NAME: String(state['state_name'] ?? state.NAME) }));
    },
    store: ({ ID, NAME }) => ({ state_id: ID, state_name: NAME }),
  },
  { name: `${path}.city`, label: 'COMMON_ADDRESS_BLOCK.CITY', control: 'text', required, max: 80 },
  { name: `${path}.ZIP`, label: 'COMMON_ADDRESS_BLOCK.ZIP_CODE', control: 'text', required, max: 12 },
];

/** What people are asked for once their code is accepted: visitors who register, and members who ask for one more type. */
export const detailsFields: Readonly<Record<DetailedKind, Readonly<Record<'visitor' | 'member', readonly FormField[]>>>> = {
  ATHLETES: { visitor: [sports, ...body, ...addressFields('addressDetails', false)], member: [sports, ...body] },
  COACHES: { visitor: [sports], member: [sports] },
};
