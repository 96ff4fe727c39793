/*
 * Pins down how written numbers are read and shown. With a sample only its own marks count;
 * without one, the common ways of writing must agree. Typed numbers go from the first way to the
 * second, and what is shown must read back as the same number.
 */
import { expect, it } from 'vitest';
import { readNumber, readTypedNumber, shownNumber } from './written-number.ts';

const [ENGLISH, GERMAN, FRENCH, SWISS] = ['123,456.00', '123.456,00', '123 456,00', "123'456.00"];

it.each([
  // written, by the sample, number
  ['450,75', ENGLISH, undefined],
  ['450,75', GERMAN, '450.75'],
  ['1250.50', GERMAN, undefined],
  ['1250.50', ENGLISH, '1250.50'],
  ['1.250', GERMAN, '1250'],
  ['1.250', ENGLISH, '1.250'],
  ['1,250.5', ENGLISH, '1250.5'],
  ['1,2505', ENGLISH, undefined],
  ['12 345,6', FRENCH, '12345.6'],
  ['1250.50', FRENCH, undefined],
  ['-1’250', SWISS, '-1250'],
  ['450,75', '', '450.75'],
  ['1250.50', '', '1250.50'],
  ['1.250,50', '', '1250.50'],
  ['1,250', '', undefined],
  ['1.250', '', undefined],
  ['0.125', '', '0.125'],
  ['1250', '', '1250'],
  ['12 apples', '', undefined],
  ['.', '', undefined],
])('reads %s like "%s" as %s', (written, pattern, number) => {
  expect(readNumber(written, pattern)).toBe(number);
});

it('knows that a count has no decimals', () => {
  // "1,250" could also be 1.25, but a reading with decimals is dropped here, so 1250 is the only
  // one left.
  expect(['1,250', '12.5', '1.250,5'].map((text) => readNumber(text, '', false))).toEqual([
    '1250',
    undefined,
    undefined,
  ]);
});

it('writes what it reads', () => {
  const written = [ENGLISH, GERMAN, FRENCH, SWISS].map((pattern) => shownNumber('1234567.89', pattern));
  expect(written).toEqual(['1,234,567.89', '1.234.567,89', '1 234 567,89', "1'234'567.89"]);
  expect(written.map((text, i) => readNumber(text, [ENGLISH, GERMAN, FRENCH, SWISS][i]))).toEqual(
    Array(4).fill('1234567.89'),
  );
});

it.each([
  ['450,75', ENGLISH, '450.75'],
  ['1,234,56', ENGLISH, '1234.56'],
  ['1.234.5', GERMAN, '1234.5'],
  ["1'234,56", SWISS, '1234.56'],
  ['1,234', ENGLISH, '1234'],
  ['1,23,456', ENGLISH, undefined],
  ['1e3', ENGLISH, undefined],
])('takes %s from a keyboard that has the other decimal mark, in a field like "%s", as %s', (typed, sample, number) => {
  // "1,234,56" fails as a whole by either way, so the last comma is split off as the decimal mark
  // and "1,234" is read by the sample.
  expect(readTypedNumber(typed, sample)).toBe(number);
});

it('reads a count by the person’s own marks first', () => {
  // "12.345" has a valid reading by the sample, with decimals, and that settles it: it is refused,
  // not read again as 12345.
  expect(['12.345', '12,345', '12,34'].map((text) => readTypedNumber(text, ENGLISH, false))).toEqual([
    undefined,
    '12345',
    undefined,
  ]);
});
