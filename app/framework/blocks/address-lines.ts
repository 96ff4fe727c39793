import type { LookupRef } from '../../../domain/records/references.ts';
import type { AddressEntry as StoredAddress } from '../../../domain/admin/tenants/enterprise.ts';
import { addressSpecs, phoneSpecs } from '../../../domain/records/contact-specs.ts';
import { addressFields } from '../field-groups/address-fields.ts';
import { fieldList } from '../field-groups/field-group.ts';
import { phoneFields } from '../field-groups/phone-fields.ts';
import type { FormField, Values } from '../forms/form-field.ts';
import type { LineAction, LineTable } from '../lines/line-table.ts';
import type { LineTexts } from './contact-lines.ts';
import { phoneText } from './phone-text.ts';

/** Older entries name their phone number otherwise. */
export type AddressEntry = Partial<StoredAddress> & {
  readonly mobile_country_code?: LookupRef;
  readonly mobile_number?: string;
};

export interface AddressTexts extends LineTexts {
  /** What the dialog of a new address starts with. */
  readonly first: () => AddressEntry | undefined;
}

const column = (field: string, header: string, className = '') => ({
  field,
  header,
  headersort: 'disableth',
  class: className,
});
const joined = (...texts: readonly unknown[]) => texts.filter(Boolean).join(', ');

const fields = ({ options: lookups }: AddressTexts): FormField[] => [
  { name: 'address_label', label: 'ENTERPRISES.LABEL', control: 'text', max: 40 },
  ...fieldList(
    addressFields('', {
      lookups,
      fields: { state: { locked: ({ values: { country, state } }) => !country && !state } },
    }),
    addressSpecs('', { required: true }),
  ),
  { name: 'email', label: 'COMMON_FIELDS.EMAIL', control: 'email', max: 200 },
  ...fieldList(
    phoneFields('', { lookups, together: true, fields: { phone_country_code: { required: false } } }),
    phoneSpecs(''),
  ),
  { name: 'primary', label: 'COMMON_FIELDS.PRIMARY', control: 'check' },
];

/** The phone of an entry that may have it under both names: the older ones count when it is edited, else the newer ones. */
function dialogValues(address: AddressEntry, action: LineAction): Values {
  const { mobile_country_code, mobile_number, ...entry } = address;
  const older = action === 'EDIT';
  return {
    ...entry,
    phone_country_code: older
      ? (mobile_country_code ?? entry.phone_country_code)
      : (entry.phone_country_code ?? mobile_country_code),
    phone: older ? mobile_number || entry.phone : entry.phone || mobile_number,
    primary: !!entry.primary,
  };
}

/** The postal addresses of a record, one of which is the primary one. */
export const addressLines = (texts: AddressTexts): LineTable<AddressEntry> => ({
  name: 'COMMON_ADDRESS_BLOCK.ADDRESS',
  columns: [
    column('address_label', 'ENTERPRISES.LABEL', 'w-50'),
    column('address_line1', 'COMMON_ADDRESS_BLOCK.ADDRESS_LINE1', 'w-150'),
    column('address_line2', 'COMMON_ADDRESS_BLOCK.ADDRESS_LINE2', 'w-150'),
    column('city', 'COMMON_ADDRESS_BLOCK.CITY'),
    column('country_name', 'COMMON_ADDRESS_BLOCK.COUNTRY', 'w-120'),
    column('state_name', 'COMMON_ADDRESS_BLOCK.STATE', 'w-130'),
    column('ZIP', 'COMMON_ADDRESS_BLOCK.ZIP_CODE', 'w-60'),
    column('phone_number', 'COMMON_FIELDS.PHONE_NUMBER', 'w-130 text-end'),
    column('email', 'COMMON_FIELDS.EMAIL'),
    column('isEnabled', 'COMMON_FIELDS.PRIMARY', 'w-60'),
  ],
  phone: (row) =>
    [
      row.address_label,
      joined(row.address_line1, row.address_line2),
      joined(row.city, row['state_name'], row['country_name'], row.ZIP),
      row['phone_number'] as string,
    ].filter((text): text is string => !!text),
  row: (address) => ({
    country_name: texts.nameOf(address.country),
    state_name: address.state?.state_name ?? '',
    phone_number: phoneText(
      address.phone_country_code ?? address.mobile_country_code,
      address.phone || address.mobile_number,
    ),
    isEnabled: !!address.primary,
  }),
  fields: fields(texts),
  values: (address, action) => (address ? dialogValues(address, action) : { primary: false, ...texts.first() }),
  primary: {
    field: 'primary',
    question: 'COMMON_CONFIRM_MESSAGES.CONFIRM_ENABLE_ADDRESS_PRIMARY',
    is: ({ primary }) => !!primary,
    without: (address) => ({ ...address, primary: false }),
  },
  ids: { ADD: { dialog: 'exampleModal1' }, EDIT: { dialog: 'exampleModal5' }, DELETE: { dialog: 'exampleModal3' } },
  bodyClass: 'modale-popup-open',
});
