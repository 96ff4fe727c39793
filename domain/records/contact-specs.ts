import type { AddressEntry, ContactLine } from '../admin/tenants/enterprise.ts';
import { digits, type FieldSpec, flag, lines, lookup, number, phone, text } from './fields.ts';

type Inside<At extends string, Specs> = {
  [name in keyof Specs & string as At extends '' ? name : `${At}.${name}`]: Specs[name];
};

/** A field's path inside the object `at`; an empty `at` is the record itself. */
export const pathIn = (at: string, name: string): string => (at ? `${at}.${name}` : name);

export const specsIn = <At extends string, Specs extends object>(at: At, specs: Specs) =>
  Object.fromEntries(Object.entries(specs).map(([name, spec]) => [pathIn(at, name), spec])) as Inside<At, Specs>;

type Requiring = Partial<Pick<FieldSpec, 'required'>>;

/** A postal address, for a core's `fields`. The second line and the state are always optional. */
export const addressSpecs = <At extends string>(at: At, { required = false }: Requiring = {}) =>
  specsIn(at, {
    address_line1: text({ required, max: 200 }),
    address_line2: text({ max: 200 }),
    city: text({ required, max: 80 }),
    country: lookup('COUNTRIES', { required }),
    ZIP: text({ required, max: 12 }),
    'state.state_id': number(),
    'state.state_name': text({ max: 120 }),
  });

/** A phone number with its country's code, for a core's `fields`. */
export const phoneSpecs = <At extends string>(at: At, { required }: Requiring = {}) =>
  specsIn(at, { phone_country_code: lookup('COUNTRY_CODES', { required }), phone: phone({ required, local: true }) });

/** Several addresses, one of which is the primary one. */
export const addressList = ({ required = false } = {}) =>
  lines<AddressEntry>({
    max: 50,
    primary: ['primary'],
    fields: {
      address_label: text({ max: 120 }),
      ...addressSpecs('', { required }),
      email: text({ max: 200, format: 'email' }),
      ...phoneSpecs(''),
      primary: flag(false),
    },
  });

/** Contact persons, one of whom is the primary one. */
export const contactList = ({ min = 0 } = {}) =>
  lines<ContactLine>({
    min,
    primary: ['primary', 'is_enabled'],
    fields: {
      contact_type: lookup('CONTACT_TYPES'),
      fname: text({ required: true, max: 80 }),
      lname: text({ required: true, max: 80 }),
      email: text({ required: true, format: 'email', max: 200 }),
      ...phoneSpecs(''),
      phone_extn: digits({ max: 10 }),
      primary: flag(),
      is_enabled: flag(),
    },
  });
