import { expect, it } from 'vitest';
import { withoutCode } from './phone-text.ts';

const codes = [
  ['+1-UNITED STATES', 'US'],
  ['+1-CANADA', 'CA'],
  ['+1-242-BAHAMAS', 'BS'],
  ['+91-INDIA', 'IN'],
  ['+44-JERSEY', 'JE'],
  ['+44-UNITED KINGDOM', 'GB'],
  ['+670-TIMOR-LESTE', 'TL'],
].map(([lookup_name = '', description], ID) => ({ ID, NAME: lookup_name, lookup_name, description }));

it.each([
  // typed, chosen -> code, number
  ['+919876543210', undefined, '+91-INDIA', '9876543210'],
  ['00919876543210', 0, '+91-INDIA', '9876543210'],
  ['+14165550100', 1, '+1-CANADA', '4165550100'],
  ['+14165550100', 3, '+1-UNITED STATES', '4165550100'],
  ['+442079460018', 3, '+44-UNITED KINGDOM', '2079460018'],
  ['+12423025550', 0, '+1-242-BAHAMAS', '3025550'],
  ['+67077234567', 0, '+670-TIMOR-LESTE', '77234567'],
  // A number in India that begins with the country's own code.
  ['9198765432', 3, undefined, undefined],
  ['+998901234567', 3, undefined, undefined],
] as const)('parts %s from its code', (typed, chosen, code, number) => {
  const parted = withoutCode(typed, codes, chosen === undefined ? undefined : codes[chosen]);
  expect([parted?.code.lookup_name, parted?.number]).toEqual([code, number]);
});
