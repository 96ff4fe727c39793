/*
 * Runs typedNumber and numberFault over tables of typed texts. The first table gives a text, a
 * caret and a form, and expects the kept text, the shown text and the new caret. The second holds
 * texts that typedNumber must refuse, and checks that numberFault then names the reason.
 */
import { expect, it } from 'vitest';
import { numberFault, typedNumber } from './number-text.ts';

const [ENGLISH, GERMAN] = ['123,456.00', '123.456,00'];

// The caret is kept by counting the digits behind it. In "1,2349" with the caret at 2, four digits
// follow; in "12,349" the same four follow position 1, between the 1 and the 2.
it.each([
  // typed, caret, form -> text, shown, caret
  ['12.5', 4, { dot: true }, '12.5', '12.5', 4],
  ['00', 2, { dot: false }, '0', '0', 1],
  ['0400', 4, { dot: false }, '0400', '0400', 4],
  ['1234', 4, { dot: false, pattern: ENGLISH }, '1234', '1,234', 5],
  ['1,2349', 2, { dot: false, pattern: ENGLISH }, '12349', '12,349', 1],
  ['1.234.567,8', 11, { dot: true, pattern: GERMAN }, '1234567.8', '1.234.567,8', 11],
  ['1234,5', 6, { dot: true, plain: true, pattern: GERMAN }, '1234.5', '1234,5', 6],
  ['98765 43210', 11, { dot: false }, '9876543210', '9876543210', 10],
  ['+44 (0)20 7946-0018', 19, { dot: false, phone: true }, '+442079460018', '+442079460018', 13],
  ['0049 30 123', 11, { dot: false, phone: true }, '004930123', '004930123', 9],
  ['\u2212450', 4, { dot: false, signed: true }, '-450', '-450', 4],
  ['-1234', 5, { dot: true, signed: true, pattern: ENGLISH }, '-1234', '-1,234', 6],
] as const)('reads "%s" with the caret at %i (%o)', (typed, caret, form, text, shown, place) => {
  expect(typedNumber(typed, caret, form)).toEqual({ text, shown, caret: place });
});

it.each([
  // typed, form -> what is told
  ['abc', { dot: true, pattern: ENGLISH }, 'VALID_ENTER_ONLY_NUMERIC_VALUE'],
  ['1e3', { dot: true, pattern: GERMAN }, 'VALID_ENTER_ONLY_NUMERIC_VALUE'],
  ['-', { dot: true }, 'VALID_ENTER_ONLY_NUMERIC_VALUE'],
  ['-5', { dot: true, pattern: ENGLISH }, 'VALID_MIN_VALUE'],
  ['5-3', { dot: true, signed: true }, 'WRITE_LIKE'],
  ['12.5', { dot: false }, 'NOT_WHOLE'],
  ['12.5.', { dot: true }, 'WRITE_LIKE'],
  ['1.2345', { dot: true, mostDecimals: 3 }, 'MOST_DECIMALS'],
  ['98765 ext 12', { dot: false, phone: true }, 'VALID_MOBILE_NUMBER'],
] as const)('makes no other number of "%s" (%o)', (typed, form, told) => {
  expect(typedNumber(typed, typed.length, form)).toBe(undefined);
  // The least value 0 makes "-5" fail with VALID_MIN_VALUE; without it, the answer would be the
  // message for numbers only. The keys carry prefixes, hence toContain.
  expect(numberFault(typed, form, 0).text).toContain(told);
});
