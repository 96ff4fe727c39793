import { FIGURE_LENGTH, needsSigns } from './sport-figures.ts';

/** A figure stays as it was typed: nothing is computed or rounded. */
export type Figure = string | number;
export type Figures = Partial<Record<string, Figure>>;

/** The text for a value that is none. */
export const ONLY_NUMBERS = 'COMMON_VALIDATION_MESSAGES.VALID_ENTER_ONLY_NUMERIC_VALUE';

const NUMBER = /^-?(\d+[.,]?\d*|[.,]\d+)%?$/;
/** "3/24", "2-1", "54*" and "75T". */
const SCORE = /^-?\d[\d/.,-]*[*T]?$/;

/** A field that takes more than a figure's length holds words, such as the year and round of a draft. */
export const isFigure = (value: unknown, field: string, maxLength = FIGURE_LENGTH): value is Figure => {
  if (typeof value !== 'string') return Number.isFinite(value);
  const text = value.trim();
  if (value.length > maxLength) return false;
  return !text || maxLength > FIGURE_LENGTH || (needsSigns(field) ? SCORE : NUMBER).test(text);
};

/** The named fields that have a value, in their order. */
export const figuresIn = (values: object, fields: readonly string[]): Figures =>
  Object.fromEntries(fields.map((field) => [field, (values as Figures)[field]]).filter(([, value]) => value != null));
