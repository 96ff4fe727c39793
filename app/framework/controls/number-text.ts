import { plainPhone } from '../../../domain/records/phone-number.ts';
import { separatorsOf, shownNumber, shownPlainly } from '../../../domain/records/written-number.ts';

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
  /** Something that is no part of a number was typed. */
  readonly refused: boolean;
}

/** What people put between the digits of long numbers, such as "(987) 654-3210". */
const BETWEEN_DIGITS = /[\s()]|(?<=\d{3}[\s)]*)[-\u2010-\u2015]/g;

/** Parses a number field after a key press or paste, and returns the value, the display text and the caret. */
export function typedNumber(typed: string, caret: number, form: NumberForm): TypedNumber {
  const { dot, pattern, plain, mostDecimals = Infinity, signed, phone } = form;
  const { thousands, decimals } = separatorsOf(pattern);
  const marked = typed.replaceAll('\u2212', '-');
  const written = phone ? plainPhone(typed) : thousands ? marked.replaceAll(thousands, '') : marked;
  const signs = [...written.replace(BETWEEN_DIGITS, '')];
  const point = dot ? signs.indexOf(decimals) : -1;
  const first = phone ? '+' : signed ? '-' : '';
  const isTaken = (sign: string, i: number) => /\d/.test(sign) || (i === 0 && sign === first);
  const kept = signs.map((sign, i) => (i === point ? '.' : isTaken(sign, i) ? sign : ''));
  const digits = kept.join('');
  const text = (phone ? digits : digits.replace(/^0+(?=0)/, '')).replace(/\.\d+/, (fraction) =>
    fraction.slice(0, 1 + mostDecimals),
  );
  const shown = plain ? shownPlainly(text, pattern) : shownNumber(text, pattern);
  const behind = Array.from(typed.slice(caret)).filter((sign) => /\d/.test(sign) || sign === decimals).length;
  return { text, shown, caret: placeBefore(shown, behind, thousands), refused: kept.includes('') };
}

/** The caret position that follows this many characters of the number. */
function placeBefore(shown: string, behind: number, thousands: string): number {
  let place = shown.length;
  for (let left = behind; place > 0 && left > 0; place--) if (shown[place - 1] !== thousands) left--;
  return place;
}
