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
  const { dot, pattern, plain, mostDecimals = Infinity, signed } = form;
  const { thousands, decimals } = separatorsOf(pattern);
  const signs = [...(thousands ? typed.replaceAll(thousands, '') : typed).replace(BETWEEN_DIGITS, '')];
  const point = dot ? signs.indexOf(decimals) : -1;
  const isTaken = (sign: string, i: number) => /\d/.test(sign) || (signed && i === 0 && sign === '-');
  const kept = signs.map((sign, i) => (i === point ? '.' : isTaken(sign, i) ? sign : ''));
  const text = kept
    .join('')
    .replace(/^0+(?=0)/, '')
    .replace(/\.\d+/, (fraction) => fraction.slice(0, 1 + mostDecimals));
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
