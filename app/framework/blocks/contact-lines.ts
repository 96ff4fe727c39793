import { phoneSpecs } from '../../../domain/records/contact-specs.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { fieldList } from '../field-groups/field-group.ts';
import { phoneFields } from '../field-groups/phone-fields.ts';
import type { FormField, Options, Values } from '../forms/form-field.ts';
import type { LineTable } from '../lines/line-table.ts';
import { phoneText } from './phone-text.ts';

export interface ContactEntry {
  readonly contact_type?: LookupRef | null;
  readonly fname?: string;
  readonly lname?: string;
  readonly phone_country_code?: LookupRef | null;
  readonly phone?: string;
  readonly phone_extn?: string;
  readonly email?: string;
  /** Both say that this is the primary contact. */
  readonly is_enabled?: boolean;
  readonly primary?: boolean;
}

export interface LineTexts {
  /** The options of a lookup type. */
  readonly options: (type: string) => () => Promise<Options>;
  readonly nameOf: (lookup: LookupRef | null | undefined) => string;
}

const isPrimary = ({ primary, is_enabled }: ContactEntry) => !!(primary || is_enabled);
const column = (header: string, field: string, className = '') => ({
  header,
  field,
  headersort: 'disableth',
  class: className,
});

const fields = ({ options }: LineTexts): FormField[] => [
  {
    name: 'contact_type',
    label: 'COMMON_ADDRESS_BLOCK.CONTACT_TYPE',
    control: 'select',
    options: options('CONTACT_TYPES'),
    pick: 0,
  },
  { name: 'fname', label: 'COMMON_FIELDS.FIRST_NAME', control: 'text', required: true, max: 80 },
  { name: 'lname', label: 'COMMON_FIELDS.LAST_NAME', control: 'text', required: true, max: 80 },
  { name: 'email', label: 'COMMON_FIELDS.EMAIL', control: 'email', required: true, max: 200 },
  ...fieldList(phoneFields('', { lookups: options, together: true }), phoneSpecs('')),
  { name: 'phone_extn', label: 'COMMON_FIELDS.EXTENSION', control: 'digits', max: 10 },
  { name: 'primary', label: 'COMMON_FIELDS.PRIMARY', control: 'check' },
];
const CHECKED = ['fname', 'lname', 'email', 'phone_country_code', 'phone'];

/** The contact persons of a record, one of whom can be the primary one. */
export const contactLines = (texts: LineTexts, objectType: string): LineTable<ContactEntry> => {
  const buttons = { submit: `tournamet-${objectType}-create-update`, cancel: `tournamet-${objectType}-create-close` };
  return {
    name: 'COMMON_FIELDS.CONTACT',
    columns: [
      column('COMMON_ADDRESS_BLOCK.CONTACT_TYPE', 'defaultContactTypename'),
      column('COMMON_FIELDS.FIRST_NAME', 'fname'),
      column('COMMON_FIELDS.LAST_NAME', 'lname'),
      column('COMMON_FIELDS.EMAIL', 'email'),
      column('COMMON_FIELDS.PHONE_NUMBER', 'phone_number', 'text-end'),
      column('COMMON_FIELDS.PRIMARY', 'isEnabled'),
    ],
    phone: [
      ['COMMON_ADDRESS_BLOCK.CONTACT_TYPE', 'defaultContactTypename'],
      ['COMMON_FIELDS.FULL_NAME', 'full_name'],
      ['COMMON_FIELDS.EMAIL', 'email'],
      ['COMMON_FIELDS.PHONE_NUMBER', 'phone_number'],
      ['COMMON_FIELDS.PRIMARY', 'isEnabled'],
    ],
    row: (contact) => ({
      defaultContactTypename: texts.nameOf(contact.contact_type),
      full_name: [contact.fname, contact.lname].filter(Boolean).join(' '),
      phone_number: phoneText(contact.phone_country_code, contact.phone, contact.phone_extn),
      isEnabled: isPrimary(contact),
    }),
    fields: fields(texts),
    order: (action) => (action === 'ADD' ? [...CHECKED, 'phone_extn'] : CHECKED),
    values: (contact) => ({ ...contact, primary: contact?.primary ?? contact?.is_enabled ?? false }) as Values,
    entry: (values) => ({ ...(values as ContactEntry), is_enabled: !!values['primary'], primary: !!values['primary'] }),
    primary: {
      field: 'primary',
      question: 'COMMON_TOAST_MESSAGES.DO_YOU_WANT_ADDRESS_PRIMARY',
      is: isPrimary,
      without: (contact) => ({ ...contact, is_enabled: false, primary: false }),
    },
    ids: {
      ADD: { dialog: 'contactAddModal' },
      EDIT: { dialog: 'contactUpdateModal' },
      DELETE: { dialog: 'contactDeleteModal', ...buttons },
      VIEW: { dialog: 'contactDeleteModal', cancel: buttons.cancel },
    },
  };
};
