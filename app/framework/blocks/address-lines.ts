import type { AddressEntry as StoredAddress } from '../../../domain/admin/tenants/enterprise.ts';
import { addressList } from '../../../domain/records/contact-specs.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { addressFields } from '../field-groups/address-fields.ts';
import { phoneFields } from '../field-groups/phone-fields.ts';
import type { LinesDeclaration } from '../lines/lines-declaration.ts';
import { phoneColumn, phoneText } from './phone-text.ts';

/** Older entries name their phone number otherwise. */
export type AddressEntry = Partial<StoredAddress> & {
  readonly mobile_country_code?: LookupRef;
  readonly mobile_number?: string;
};

const joined = (...texts: readonly string[]) => texts.filter(Boolean).join(', ');

/** The postal addresses of a record, one of which is the primary one. A new one starts like the `first`. */
export const addressLines = (first: () => AddressEntry | undefined): LinesDeclaration<AddressEntry> => ({
  label: 'COMMON_BLOCK_TITLES.ADDRESS_DETAILS',
  name: 'COMMON_ADDRESS_BLOCK.ADDRESS',
  core: addressList({ required: true }),
  fields: {
    address_label: { label: 'ENTERPRISES.LABEL', max: 40 },
    ...addressFields<AddressEntry>('', {
      fields: { state: { locked: ({ values: { country, state } }) => !country && !state } },
    }),
    email: { label: 'COMMON_FIELDS.EMAIL' },
    ...phoneFields<AddressEntry>('', { together: true, fields: { phone_country_code: { required: false } } }),
    $phone: phoneColumn(({ phone_country_code, mobile_country_code, phone, mobile_number }) =>
      phoneText(phone_country_code ?? mobile_country_code, phone || mobile_number),
    ),
    primary: { label: 'COMMON_FIELDS.PRIMARY' },
  },
  columns: [
    'address_label',
    'address_line1',
    'address_line2',
    'city',
    'country',
    'state',
    'ZIP',
    '$phone',
    'email',
    'primary',
  ],
  phone: (text) =>
    [
      text('address_label'),
      joined(text('address_line1'), text('address_line2')),
      joined(text('city'), text('state'), text('country'), text('ZIP')),
      text('$phone'),
    ].filter(Boolean),
  start: () => first() ?? {},
  /** Of two phone numbers the older one counts when the address is edited, else the newer one. */
  reopened({ phone_country_code: code, phone, mobile_country_code: olderCode, mobile_number: older }, _form, action) {
    const isEdited = action === 'EDIT';
    return {
      phone_country_code: isEdited ? (olderCode ?? code) : (code ?? olderCode),
      phone: isEdited ? older || phone : phone || older,
      mobile_country_code: undefined,
      mobile_number: undefined,
    };
  },
  primary: 'COMMON_CONFIRM_MESSAGES.CONFIRM_ENABLE_ADDRESS_PRIMARY',
  ids: { ADD: { dialog: 'exampleModal1' }, EDIT: { dialog: 'exampleModal5' }, DELETE: { dialog: 'exampleModal3' } },
  bodyClass: 'modale-popup-open',
});
