import { describe, expect, it, test } from 'vitest';
import type { FormContext } from '../forms/form-context.ts';
import type { KindField } from '../forms/form-declaration.ts';
import type { LineAction, LinesDeclaration } from '../lines/lines-declaration.ts';
import { addressLines, type AddressEntry } from './address-lines.ts';
import { type ContactEntry, contactLines } from './contact-lines.ts';
import { phoneText } from './phone-text.ts';

const code = (lookup_name: string, lookup_id = 1) => ({ lookup_id, lookup_name });
const addresses = addressLines(() => undefined);

describe('a phone number in a list', () => {
  it.each([
    ['+91-INDIA', '9876', '', '+91-9876'],
    ['+1-242 -BAHAMAS', '555', '12', '+1-242-555 12'],
    ['', '555', '', '555'],
    ['+91-INDIA', '', '12', ''],
  ])('with the code "%s", number "%s" and extension "%s" reads "%s"', (name, number, extension, shown) => {
    expect(phoneText(name ? code(name) : null, number, extension)).toBe(shown);
  });
});

const viewed = <L>({ fields }: LinesDeclaration<L>, name: '$phone' | 'primary', values: L) =>
  (fields as Record<string, KindField<L>>)[name]!.view!.text!({ values } as unknown as FormContext<L>);

describe('an address', () => {
  const older: AddressEntry = { mobile_country_code: code('+1-CANADA'), mobile_number: '416' };
  const both: AddressEntry = { ...older, phone_country_code: code('+91-INDIA', 2), phone: '987', primary: true };
  const opened = (address: AddressEntry, action: LineAction) => addresses.reopened!(address, {} as FormContext, action);

  it('shows its phone in dialogs, under whichever name it is stored, and keeps it under the newer one', () => {
    const shown = { phone_country_code: older.mobile_country_code, phone: '416' };
    expect(opened(older, 'EDIT')).toEqual(shown);
    expect(opened(both, 'EDIT')).toEqual(shown);
    expect(opened(both, 'DELETE')).toEqual({ phone_country_code: both.phone_country_code, phone: '987' });
    expect(viewed(addresses, '$phone', older)).toBe('+1-416');
  });

  it('reads on a phone like on an envelope', () => {
    const texts: Record<string, string> = {
      address_label: 'Main',
      address_line1: '1 High Street',
      city: 'Pune',
      ZIP: '411001',
      state: 'Maharashtra',
      country: 'India',
    };
    const { phone } = addresses;
    expect((phone as (text: (field: string) => string) => string[])((field) => texts[field] ?? '')).toEqual([
      'Main',
      '1 High Street',
      'Pune, Maharashtra, India, 411001',
    ]);
  });
});

test('a contact person is the primary one by either of the two marks', () => {
  const contacts = contactLines('sponsors');
  const isPrimary = (contact: ContactEntry) => viewed(contacts, 'primary', contact)!.endsWith('YES');
  expect([{ is_enabled: true }, { primary: true }, { primary: false }].map(isPrimary)).toEqual([true, true, false]);
});
