import { inject } from '@angular/core';
import type { LookupOption } from '../../core/configuration/configuration-service.ts';
import { enterpriseTypesEnum } from '../../../domain/constants/vocabulary.ts';
import { enterpriseRegistration } from '../../../domain/admin/tenants/enterprise-registration.ts';
import { addressFields } from '../../framework/field-groups/address-fields.ts';
import { fieldList } from '../../framework/field-groups/field-group.ts';
import { phoneFields } from '../../framework/field-groups/phone-fields.ts';
import type { KindLayout } from '../../framework/forms/form-declaration.ts';
import type { FormField } from '../../framework/forms/form-field.ts';
import { RegistrationData } from './registration-data.ts';
import { lookups } from './registration-fields.ts';

export type SectionName = 'school' | 'address' | 'registrant' | 'contact';

/** One step of an organisation's registration. */
export interface Section {
  readonly name: SectionName;
  readonly step: string;
  readonly title: string;
  readonly fields: readonly FormField[];
}

const LARGEST_PICTURE = 5 * 1024 * 1024;

const fields = (layout: KindLayout) => fieldList(layout, enterpriseRegistration.fields);

const reachedAt = (at: string): KindLayout => ({
  ...phoneFields(at, { lookups }),
  [`${at}.email`]: { label: 'COMMON_FIELDS.EMAIL', control: 'email' },
});
const person = (at: string): KindLayout => ({
  [`${at}.fname`]: { label: 'COMMON_FIELDS.FIRST_NAME', control: 'text' },
  [`${at}.lname`]: { label: 'COMMON_FIELDS.LAST_NAME', control: 'text' },
  ...reachedAt(at),
  [`${at}.phone_extn`]: { label: 'COMMON_FIELDS.EXTENSION', control: 'digits' },
});

/** Schools first, which most of them are. Countries don't apply. */
const typesOffered: FormField['options'] = async ({ values }) => {
  const types = await inject(RegistrationData).lookups(values['enterpriseId'] as number, 'ENTERPRISE_TYPES');
  const place = ({ lookup_name }: LookupOption) => Number(lookup_name !== enterpriseTypesEnum.SCHOOLS);
  return types.filter(({ lookup_name }) => lookup_name !== 'COUNTRIES').toSorted((a, b) => place(a) - place(b));
};

export const SECTIONS: readonly Section[] = [
  {
    name: 'school',
    step: 'form-step-1',
    title: 'COMMON_PAGE_TITLES.SCHOOL',
    fields: fields({
      enterprise_type: {
        label: 'COMMON_FIELDS.TYPE',
        control: 'select',
        options: typesOffered,
        pick: 0,
        required: true,
      },
      enterprise_name: { label: 'ENTERPRISES.SCHOOL_NAME', control: 'text' },
      short_name: { label: 'ENTERPRISES.SCHOOL_SHORTNAME', control: 'text' },
      display_name: { label: 'REGISTRATION.DISPLAY_NAME', control: 'text' },
      website_URL: { label: 'COMMON_FIELDS.WEBSITE', control: 'url' },
      description: { label: 'COMMON_FIELDS.DESCRIPTION', control: 'textarea' },
      picture: { label: 'REGISTRATION.LOGO', control: 'file', accept: 'image/*', maxSize: LARGEST_PICTURE },
    }),
  },
  {
    name: 'address',
    step: 'form-step-2',
    title: 'COMMON_ADDRESS_BLOCK.ADDRESS',
    fields: fields({ ...addressFields('address', { lookups }), ...reachedAt('address') }),
  },
  {
    name: 'registrant',
    step: 'form-step-3',
    title: 'REGISTRATION.REGISTRANT',
    fields: fields({
      ...person('registrant'),
      'registrant.relationship': {
        label: 'REGISTRATION.RELATIONSHIP',
        control: 'select',
        options: lookups('RELATIONSHIP_TYPES'),
      },
    }),
  },
  {
    name: 'contact',
    step: 'form-step-4',
    title: 'REGISTRATION.CONTACT',
    fields: fields(person('contact_details')),
  },
];

/** What must be right before a step opens: all that comes before it, and the organisation itself in any case. */
export const neededFor = (step: number): readonly Section[] => SECTIONS.slice(0, Math.max(step, 1));
