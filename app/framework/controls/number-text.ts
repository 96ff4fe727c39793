import { NOT_A_PHONE, plainPhone } from '../../../domain/records/phone-number.ts';
import { NOT_WHOLE } from '../../../domain/records/rules.ts';
import { readTypedNumber, separatorsOf, shownNumber, shownPlainly } from '../../../domain/records/written-number.ts';
import type { FieldMessage } from './field-control.ts';

export const ONLY_NUMBERS: FieldMessage = { text: 'COMMON_VALIDATION_MESSAGES.VALID_ENTER_ONLY_NUMERIC_VALUE' };

export interface NumberForm {
  /** Whether one decimal point may stand in the number. */
  readonly dot: boolean;
  /** A sample of the thousands and decimal separators, like "123.456,00"; empty for a plain number. */
  readonly pattern?: string;
  /** Its thousands are not parted. */
  readonly plain?: boolean;
  readonly mostDecimals?: number;
  /** Whether a minus may lead the number. */
  readonly signed?: boolean;
  /** A plus may lead it, and it keeps all its zeros. */
  readonly phone?: boolean;
}

export interface TypedNumber {
  /** The number as forms keep it: digits, and a dot where one is allowed. */
  readonly text: string;
  /** As the field shows it. */
  readonly shown: string;
  /** Where the caret belongs in what is shown. */
  readonly caret: number;
}

/** What people put between the digits of a number, and between those of a phone number, such as "(987) 654-3210". */
const BETWEEN_DIGITS = /\s/g;
const BETWEEN_PHONE_DIGITS = /[\s()]|(?<=\d{3}[\s)]*)[-\u2010-\u2015]/g;

/**
 * Parses a number field after a key press or paste, and returns the value, the display text and the caret. Nothing for a
 * text that is no such number: dropping what doesn't fit would make another number of it.
 */
export function typedNumber(typed: string, caret: number, form: NumberForm): TypedNumber | undefined {
  const { dot, pattern, plain, mostDecimals = Infinity, signed, phone } = form;
  const { thousands, decimals } = separatorsOf(pattern);
  const marked = typed.replaceAll('\u2212', '-');
  const written = phone ? plainPhone(typed) : thousands ? marked.replaceAll(thousands, '') : marked;
  const digits = written.replace(phone ? BETWEEN_PHONE_DIGITS : BETWEEN_DIGITS, '');
  const [whole = '', ...fraction] = dot ? digits.split(decimals) : [digits];
  const isNumber = (phone ? /^\+?\d*$/ : signed ? /^-?\d*$/ : /^\d*$/).test(whole);
  const isFraction = fraction.every((part) => /^\d*$/.test(part) && part.length <= mostDecimals);
  if (!isNumber || !isFraction || fraction.length > 1) return undefined;
  const text = [phone ? whole : whole.replace(/^0+(?=0)/, ''), ...fraction].join('.');
  const shown = plain ? shownPlainly(text, pattern) : shownNumber(text, pattern);
  const behind = Array.from(typed.slice(caret)).filter((sign) => /\d/.test(sign) || sign === decimals).length;
  return { text, shown, caret: placeBefore(shown, behind, thousands) };
}

/** Why a text is not the number that a field takes; `least` where its value counts. */
export function numberFault(typed: string, form: NumberForm, least?: number): FieldMessage {
  const { dot, pattern = '', mostDecimals, signed, phone } = form;
  if (phone) return { text: NOT_A_PHONE };
  const number = readTypedNumber(typed, pattern);
  if (Number(number) < 0 && !signed)
    return least === undefined
      ? ONLY_NUMBERS
      : { text: 'COMMON_VALIDATION_MESSAGES.VALID_MIN_VALUE', values: { value: least } };
  if (number?.includes('.') && !dot) return { text: NOT_WHOLE };
  if (number && mostDecimals) return { text: 'FORMS.MOST_DECIMALS', values: { count: mostDecimals } };
  if (/[^\d\s.,'\u2019\u2212-]/.test(typed) || !/\d/.test(typed)) return ONLY_NUMBERS;
  return { text: 'FORMS.WRITE_LIKE', values: { sample: pattern || (dot ? '1234.5' : '1234') } };
}

/** The caret position that follows this many characters of the number. */
function placeBefore(shown: string, behind: number, thousands: string): number {
  let place = shown.length;
  for (let left = behind; place > 0 && left > 0; place--) if (shown[place - 1] !== thousands) left--;
  return place;
}
