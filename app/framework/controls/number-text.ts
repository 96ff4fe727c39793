export interface NumberForm {
  /** Whether one decimal point may stand in the number. */
  readonly dot: boolean;
  /** Shows the signs between thousands and before decimals, like "123.456,00"; nothing for a plain number. */
  readonly pattern?: string;
  /** The most signs that the number may have. */
  readonly most?: number;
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

const separators = (pattern?: string) =>
  pattern ? { thousands: pattern.at(-7) ?? '', decimals: pattern.at(-3) ?? '.' } : { thousands: '', decimals: '.' };

export function shownNumber(text: string, pattern?: string): string {
  if (!pattern) return text;
  const { thousands, decimals } = separators(pattern);
  const [whole = '', ...rest] = text.split('.');
  return [whole.replace(/\B(?=(\d{3})+$)/g, thousands), ...rest].join(decimals);
}

/** Reads what stands in a number field after a key press or a paste, and says what should stand there. */
export function typedNumber(typed: string, caret: number, { dot, pattern, most = Infinity }: NumberForm): TypedNumber {
  const { thousands, decimals } = separators(pattern);
  const signs = [...(thousands ? typed.replaceAll(thousands, '') : typed)];
  const point = dot ? signs.indexOf(decimals) : -1;
  const kept = signs.map((sign, i) => (i === point ? '.' : /\d/.test(sign) ? sign : ''));
  const text = kept.join('').replace(/^0+(?=0)/, '').slice(0, most);
  const shown = shownNumber(text, pattern);
  const behind = [...typed.slice(caret)].filter((sign) => /\d/.test(sign) || sign === decimals).length;
  return { text, shown, caret: placeBefore(shown, behind, thousands), refused: kept.includes('') };
}

/** The place that has so many signs of the number behind it. */
function placeBefore(shown: string, behind: number, thousands: string): number {
  let place = shown.length;
  for (let left = behind; place > 0 && left > 0; place--) if (shown[place - 1] !== thousands) left--;
  return place;
}
