import { describe, expect, it } from 'vitest';
import { addressLines, type AddressEntry } from './address-lines.ts';
import { contactLines } from './contact-lines.ts';
import { phoneText } from './phone-text.ts';

const code = (lookup_name: string, lookup_id = 1) => ({ lookup_id, lookup_name });
const texts = {
  options: () => async () => [],
  nameOf: (lookup?: { lookup_name: string } | null) => lookup?.lookup_name ?? '',
};
const addresses = addressLines({ ...texts, first: () => ({ city: 'Pune', primary: true }) });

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

describe('an address', () => {
  const older: AddressEntry = { mobile_country_code: code('+1-CANADA'), mobile_number: '416' };
  const both: AddressEntry = { ...older, phone_country_code: code('+91-INDIA', 2), phone: '987', primary: true };

  it('shows its phone in dialogs, under whichever name it is stored, and keeps it under the newer one', () => {
    expect(addresses.values!(older, 'EDIT')).toEqual({
      phone_country_code: older.mobile_country_code,
      phone: '416',
      primary: false,
    });
    expect(addresses.values!(both, 'EDIT')).toMatchObject({
      phone_country_code: older.mobile_country_code,
      phone: '416',
    });
    expect(addresses.values!(both, 'DELETE')).toMatchObject({
      phone_country_code: both.phone_country_code,
      phone: '987',
    });
    expect(addresses.row!(older)).toMatchObject({ phone_number: '+1-416', isEnabled: false });
  });

  it('starts from the suggested one, when there is any', () => {
    expect(addresses.values!(undefined, 'ADD')).toEqual({ city: 'Pune', primary: true });
    const plain = addressLines({ ...texts, first: () => undefined });
    expect(plain.values!(undefined, 'ADD')).toEqual({ primary: false });
  });

  it('reads on a phone like on an envelope', () => {
    const row = {
      address_label: 'Main',
      address_line1: '1 High Street',
      city: 'Pune',
      ZIP: '411001',
      state_name: 'Maharashtra',
      country_name: 'India',
      phone_number: '',
    };
    expect((addresses.phone as (row: object) => string[])(row)).toEqual([
      'Main',
      '1 High Street',
      'Pune, Maharashtra, India, 411001',
    ]);
  });
});

describe('a contact person', () => {
  const contacts = contactLines(texts, 'sponsors');
  it('is the primary one by either of its two marks, which agree once it is saved', () => {
    expect(contacts.row!({ is_enabled: true })).toMatchObject({ isEnabled: true });
    expect(contacts.values!({ is_enabled: true }, 'EDIT')).toMatchObject({ primary: true });
    expect(contacts.values!({ is_enabled: true, primary: false }, 'EDIT')).toMatchObject({ primary: false });
    expect(contacts.entry!({ fname: 'A', primary: true })).toEqual({ fname: 'A', primary: true, is_enabled: true });
    expect(contacts.primary!.without({ primary: true, is_enabled: true })).toEqual({
      primary: false,
      is_enabled: false,
    });
  });
});
