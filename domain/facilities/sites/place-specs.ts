import { addressSpecs, phoneSpecs } from '../../records/contact-specs.ts';
import { digits, lookup, object, text } from '../../records/fields.ts';

/** The address, the contact and the status reasons, which branches and facilities keep alike. */
export const placeSpecs = ({ needsAddress }: { needsAddress: boolean }) => ({
  reason_activate: lookup('REASONS_PLACE_ACTIVATE'),
  reason_inactivate: lookup('REASONS_PLACE_INACTIVATE'),
  address: object({ required: needsAddress }),
  'address.address_label': text({ max: 40 }),
  ...addressSpecs('address', { required: needsAddress }),
  'address.email': text({ format: 'email', max: 200 }),
  ...phoneSpecs('address'),
  contact_details: object(),
  'contact_details.contact_type': lookup('CONTACT_TYPES'),
  'contact_details.fname': text({ max: 40 }),
  'contact_details.lname': text({ max: 40 }),
  'contact_details.email': text({ format: 'email', max: 200 }),
  ...phoneSpecs('contact_details'),
  'contact_details.phone_extn': digits({ max: 6 }),
});
