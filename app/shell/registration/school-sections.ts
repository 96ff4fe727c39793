import type { FormField } from '../../framework/forms/form-field.ts';
import { address, lookups, phone } from './registration-fields.ts';

export type SectionName = 'school' | 'address' | 'registrant' | 'contact';

/** One step of a school's registration. */
export interface Section {
  readonly name: SectionName;
  readonly step: string;
  readonly title: string;
  readonly fields: readonly FormField[];
}

const LARGEST_PICTURE = 5 * 1024 * 1024;

const email = (path: string): FormField => ({
  name: `${path}.email`,
  label: 'COMMON_FIELDS.EMAIL',
  control: 'email',
  required: true,
  max: 120,
});

const person = (path: string): readonly FormField[] => [
  { name: `${path}.fname`, label: 'COMMON_FIELDS.FIRST_NAME', control: 'text', required: true, max: 60 },
  { name: `${path}.lname`, label: 'COMMON_FIELDS.LAST_NAME', control: 'text', required: true, max: 60 },
  ...phone(path),
  { name: `${path}.phone_extn`, label: 'COMMON_FIELDS.EXTENSION', control: 'digits', max: 6 },
  email(path),
];

export const SECTIONS: readonly Section[] = [
  {
    name: 'school',
    step: 'form-step-1',
    title: 'COMMON_PAGE_TITLES.SCHOOL',
    fields: [
      { name: 'enterprise_name', label: 'ENTERPRISES.SCHOOL_NAME', control: 'text', required: true, max: 120 },
      { name: 'short_name', label: 'ENTERPRISES.SCHOOL_SHORTNAME', control: 'text', required: true, max: 15 },
      { name: 'display_name', label: 'REGISTRATION.DISPLAY_NAME', control: 'text', max: 120 },
      { name: 'website_URL', label: 'COMMON_FIELDS.WEBSITE', control: 'url', max: 400 },
      { name: 'description', label: 'COMMON_FIELDS.DESCRIPTION', control: 'textarea', max: 2000 },
      { name: 'picture', label: 'REGISTRATION.LOGO', control: 'file', accept: 'image/*', maxSize: LARGEST_PICTURE },
    ],
  },
  {
    name: 'address',
    step: 'form-step-2',
    title: 'COMMON_ADDRESS_BLOCK.ADDRESS',
    fields: [...address('address', true), ...phone('address'), email('address')],
  },
  {
    name: 'registrant',
    step: 'form-step-3',
    title: 'REGISTRATION.REGISTRANT',
    fields: [
      ...person('registrant'),
      {
        name: 'registrant.relationship',
        label: 'REGISTRATION.RELATIONSHIP',
        control: 'select',
        required: true,
        options: lookups('RELATIONSHIP_TYPES'),
      },
    ],
  },
  { name: 'contact', step: 'form-step-4', title: 'REGISTRATION.CONTACT', fields: person('contact_details') },
];

/** What must be right before a step opens: all that comes before it, and the school itself in any case. */
export const neededFor = (step: number): readonly Section[] => SECTIONS.slice(0, Math.max(step, 1));
