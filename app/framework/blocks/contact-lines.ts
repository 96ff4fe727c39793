import { contactList } from '../../../domain/records/contact-specs.ts';
import { primaryIn } from '../../../domain/records/line-rules.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { phoneFields } from '../field-groups/phone-fields.ts';
import type { LinesDeclaration } from '../lines/lines-declaration.ts';
import { phoneColumn, phoneText } from './phone-text.ts';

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

const core = contactList();
const { isPrimary } = primaryIn(core);

/** The contact persons of a record, one of whom can be the primary one. */
export const contactLines = (objectType: string): LinesDeclaration<ContactEntry> => {
  const buttons = { submit: `tournamet-${objectType}-create-update`, cancel: `tournamet-${objectType}-create-close` };
  return {
    label: 'COMMON_BLOCK_TITLES.CONTACT_DETAILS',
    name: 'COMMON_FIELDS.CONTACT',
    core,
    fields: {
      contact_type: { label: 'COMMON_ADDRESS_BLOCK.CONTACT_TYPE', pick: 0 },
      fname: { label: 'COMMON_FIELDS.FIRST_NAME' },
      lname: { label: 'COMMON_FIELDS.LAST_NAME' },
      $name: {
        label: 'COMMON_FIELDS.FULL_NAME',
        in: [],
        view: { text: ({ values: { fname, lname } }) => [fname, lname].filter(Boolean).join(' ') },
      },
      email: { label: 'COMMON_FIELDS.EMAIL' },
      ...phoneFields<ContactEntry>('', { together: true }),
      phone_extn: { label: 'COMMON_FIELDS.EXTENSION' },
      $phone: phoneColumn(({ phone_country_code, phone, phone_extn }) =>
        phoneText(phone_country_code, phone, phone_extn),
      ),
      primary: {
        label: 'COMMON_FIELDS.PRIMARY',
        view: { text: ({ values }) => `COMMON_BUTTONS.BUTTON_${isPrimary(values) ? 'YES' : 'NO'}` },
      },
    },
    columns: ['contact_type', 'fname', 'lname', 'email', '$phone', 'primary'],
    phone: ['contact_type', '$name', 'email', '$phone', 'primary'],
    primary: 'COMMON_TOAST_MESSAGES.DO_YOU_WANT_ADDRESS_PRIMARY',
    ids: {
      ADD: { dialog: 'contactAddModal' },
      EDIT: { dialog: 'contactUpdateModal' },
      DELETE: { dialog: 'contactDeleteModal', ...buttons },
      VIEW: { dialog: 'contactDeleteModal', cancel: buttons.cancel },
    },
  };
};
