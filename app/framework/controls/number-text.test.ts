import { describe, expect, it } from 'vitest';
import { typedNumber } from './number-text.ts';

describe('a number field', () => {
  it.each([
    // typed, caret, form -> text, shown, caret, refused
    ['12a', 3, { dot: false }, '12', '12', 2, true],
    ['1a2', 2, { dot: false }, '12', '12', 1, true],
    ['-5', 1, { dot: false }, '5', '5', 0, true],
    ['12.5', 4, { dot: false }, '125', '125', 3, true],
    ['12.5', 4, { dot: true }, '12.5', '12.5', 4, false],
    ['12.5.', 5, { dot: true }, '12.5', '12.5', 4, true],
    ['00', 2, { dot: false }, '0', '0', 1, false],
    ['0400', 4, { dot: false }, '0400', '0400', 4, false],
    ['1234', 4, { dot: false, pattern: '123,456.00' }, '1234', '1,234', 5, false],
    ['1,2349', 2, { dot: false, pattern: '123,456.00' }, '12349', '12,349', 1, false],
    ['1.234.567,8', 11, { dot: true, pattern: '123.456,00' }, '1234567.8', '1.234.567,8', 11, false],
    ['1234,5', 6, { dot: true, plain: true, pattern: '123.456,00' }, '1234.5', '1234,5', 6, false],
    ['98765 43210', 11, { dot: false }, '9876543210', '9876543210', 10, false],
    ['(987) 654-3210', 14, { dot: false }, '9876543210', '9876543210', 10, false],
    ['+91 98765', 9, { dot: false }, '9198765', '9198765', 7, true],
    ['+44 (0)20 7946-0018', 19, { dot: false, phone: true }, '+442079460018', '+442079460018', 13, false],
    ['0049 30 123', 11, { dot: false, phone: true }, '004930123', '004930123', 9, false],
    ['1.2345', 6, { dot: true, mostDecimals: 3 }, '1.234', '1.234', 5, false],
    ['\u2212450', 4, { dot: false, signed: true }, '-450', '-450', 4, false],
    ['-1234', 5, { dot: true, signed: true, pattern: '123,456.00' }, '-1234', '-1,234', 6, false],
  ] as const)('reads "%s" with the caret at %i (%o)', (typed, caret, form, text, shown, place, refused) => {
    expect(typedNumber(typed, caret, form)).toEqual({ text, shown, caret: place, refused });
  });
});
