import type { LookupRef } from '../../../domain/records/references.ts';
import type { AddressEntry as StoredAddress } from '../../../domain/tenants/enterprise.ts';
import type { FormField, Options, Values } from '../forms/form-field.ts';
import type { LineAction, LineTable } from '../lines/line-table.ts';
import type { LineTexts } from './contact-lines.ts';
import { phoneText } from './phone-text.ts';

/** Older entries name their phone number otherwise. */
export type AddressEntry = Partial<StoredAddress> & {
  readonly mobile_country_code?: LookupRef;
  readonly mobile_number?: string;
};

export interface AddressTexts extends LineTexts {
  readonly states: (country: unknown) => Promise<Options>;
  /** What the dialog of a new address starts with. */
  readonly first: () => AddressEntry | undefined;
}

const column = (field: string, header: string, className = '') => ({ field, header, headersort: 'disableth', class: className });
const joined = (...texts: readonly unknown[]) => texts.filter(Boolean).join(', ');

const fields = ({ options, states }: AddressTexts): FormField[] => [
  { name: 'address_label', label: 'ENTERPRISES.LABEL', control: 'text', max: 40 },
  { name: 'address_line1', label: 'COMMON_ADDRESS_BLOCK.ADDRESS_LINE1', control: 'text', required: true, max: 200 },
  { name: 'address_line2', label: 'COMMON_ADDRESS_BLOCK.ADDRESS_LINE2', control: 'text', max: 200 },
  { name: 'city', label: 'COMMON_ADDRESS_BLOCK.CITY', control: 'text', required: true, max: 80 },
  {
    name: 'country',
    label: 'COMMON_ADDRESS_BLOCK.COUNTRY',
    control: 'search',
    options: options('COUNTRIES'),
    required: true,
    clears: ['state'],
  },
  {
    name: 'state',
    label: 'COMMON_ADDRESS_BLOCK.STATE',
    control: 'search',
    dependsOn: ['country'],
    options: ({ country }) => (country ? states(country) : []),
    locked: ({ country, state }) => !country && !state,
    store: ({ ID, NAME }) => ({ state_id: ID, state_name: NAME }),
  },
  { name: 'ZIP', label: 'COMMON_ADDRESS_BLOCK.ZIP_CODE', control: 'text', required: true, max: 12 },
  { name: 'email', label: 'COMMON_FIELDS.EMAIL', control: 'email', max: 200 },
  { name: 'phone_country_code', label: 'COMMON_ADDRESS_BLOCK.COUNTRY_CODE', control: 'search', options: options('COUNTRY_CODES') },
  { name: 'phone', label: 'COMMON_FIELDS.PHONE_NUMBER', control: 'digits', max: 10, required: ({ phone_country_code: code }) => !!code },
  { name: 'primary', label: 'COMMON_FIELDS.PRIMARY', control: 'check' },
];

/** The phone of an entry that may have it under both names: the older ones count when it is edited, else the newer ones. */
function dialogValues(address: AddressEntry, action: LineAction): Values {
  const { mobile_country_code, mobile_number, ...entry } = address;
  const older = action === 'EDIT';
  return {
    ...entry,
    phone_country_code: older ? (mobile_country_code ?? entry.phone_country_code) : (entry.phone_country_code ?? mobile_country_code),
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
    phone_number: phoneText(address.phone_country_code ?? address.mobile_country_code, address.phone || address.mobile_number),
    isEnabled: address.primary ? 'Yes' : 'No',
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
