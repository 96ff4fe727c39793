import { inject } from '@angular/core';
import { addressSpecs } from '../../../domain/records/contact-specs.ts';
import { addressFields } from '../../framework/field-groups/address-fields.ts';
import { fieldList } from '../../framework/field-groups/field-group.ts';
import { phoneFields } from '../../framework/field-groups/phone-fields.ts';
import type { FormField } from '../../framework/forms/form-field.ts';
import { RegistrationData } from './registration-data.ts';

/** Visitors have no enterprise of their own: they get the lookups of the one that they register with. */
export const lookups =
  (type: string): FormField['options'] =>
  ({ values: { enterpriseId } }) =>
    inject(RegistrationData).lookups(enterpriseId as number, type);

export const address = (at: string): FormField[] => fieldList(addressFields(at, { lookups }), addressSpecs(at));

export const phone = (at: string, names: { code?: string; number?: string } = {}): FormField[] =>
  fieldList(phoneFields(at, { lookups, ...names })).map((field) => ({ ...field, required: true }));
