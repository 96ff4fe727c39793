import { inject } from '@angular/core';
import { registrationKindsEnum } from '../../../domain/constants/vocabulary.ts';
import type { FormField } from '../../framework/forms/form-field.ts';
import { RegistrationData } from './registration-data.ts';
import { address } from './registration-fields.ts';

/** Who has a second step, in which the referral code decides the enterprise. */
export type DetailedKind = typeof registrationKindsEnum.ATHLETES | typeof registrationKindsEnum.COACHES;
export const hasDetails = (kind: string): kind is DetailedKind =>
  kind === registrationKindsEnum.ATHLETES || kind === registrationKindsEnum.COACHES;

const sports: FormField = {
  name: 'sports',
  label: 'COMMON_PAGE_TITLES.SPORTS',
  control: 'multi',
  options: ({ values: { enterpriseId } }) => inject(RegistrationData).sports(enterpriseId as number),
  store: 'whole',
};

const body: readonly FormField[] = [
  { name: 'height', label: 'REGISTRATION.HEIGHT', control: 'number', decimals: true, min: 30, max: 300 },
  { name: 'weight', label: 'REGISTRATION.WEIGHT', control: 'number', decimals: true, min: 1, max: 500 },
];

/** What people are asked for once their code is accepted: visitors who register, and members who ask for one more type. */
export const detailsFields: Readonly<
  Record<DetailedKind, Readonly<Record<'visitor' | 'member', readonly FormField[]>>>
> = {
  ATHLETES: { visitor: [sports, ...body, ...address('addressDetails')], member: [sports, ...body] },
  COACHES: { visitor: [sports], member: [sports] },
};
