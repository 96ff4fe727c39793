import { readTypedNumber, shownNumber } from '../../records/written-number.ts';
import { type Counted, FIGURE_LENGTH, isCount, mayBeNegative, needsSigns } from './sport-figures.ts';

/** A number as forms keep it, like "1250.5" or "62.5%", or a score or a remark as it was typed. Nothing is rounded. */
export type Figure = string | number;
export type Figures = Partial<Record<string, Figure>>;

export interface FigurePlace {
  /** A field that takes more than a figure's length holds words, such as the year and round of a draft. */
  readonly maxLength?: number;
  /** Where what is counted is whole. A target may be a mean of several matches. */
  readonly countsOf?: Counted;
}
export const OF_ONE_MATCH: FigurePlace = { countsOf: 'match' };

/** The text for a value that is none, a part of what is counted, or a percentage of more than the whole. */
export const ONLY_NUMBERS = 'SPORTS_STATS.ONLY_NUMBERS';

const NUMBER = /^-?(\d+[.,]?\d*|[.,]\d+)%?$/;
const FRACTION = /[.,]\d*[1-9]/;
/** "3/24", "2-1", "54*" and "75T". */
const SCORE = /^-?\d[\d/.,-]*[*T]?$/;

export const isFigure = (
  value: unknown,
  field: string,
  { maxLength = FIGURE_LENGTH, countsOf }: FigurePlace = {},
): value is Figure => {
  if (field.endsWith('_percentage') && Math.abs(parseFloat(String(value)) - 50) > 50) return false;
  if (maxLength <= FIGURE_LENGTH && /^\s*-/.test(String(value)) && !mayBeNegative(field)) return false;
  if (maxLength <= FIGURE_LENGTH && countsOf && isCount(field, countsOf) && FRACTION.test(String(value))) return false;
  if (typeof value !== 'string') return Number.isFinite(value);
  const text = value.trim();
  if (value.length > maxLength) return false;
  return !text || maxLength > FIGURE_LENGTH || (needsSigns(field) ? SCORE : NUMBER).test(text);
};

/** The figure that was typed in the way that the sample shows, or in any other that leaves no doubt. */
export function readFigure(typed: Figure, field: string, sample: string, place: FigurePlace = {}) {
  const { maxLength = FIGURE_LENGTH } = place;
  const text = String(typed).trim();
  if (!text || maxLength > FIGURE_LENGTH) return text.length > maxLength ? undefined : text;
  const [number, percent] = text.endsWith('%') ? [text.slice(0, -1), '%'] : [text, ''];
  const read = readTypedNumber(number, sample)?.replace(/\.$/, '');
  const figure = read === undefined ? text : read + percent;
  return isFigure(figure, field, place) && (read !== undefined || needsSigns(field)) ? figure : undefined;
}

/** A stored figure in the way that the sample shows. */
export const shownFigure = (figure: Figure | undefined, sample: string, maxLength = FIGURE_LENGTH): string => {
  const text = String(figure ?? '');
  return maxLength <= FIGURE_LENGTH && /^-?\d*\.?\d+%?$/.test(text) ? shownNumber(text, sample) : text;
};

/** The named fields that have a value, in their order. */
export const figuresIn = (values: object, fields: readonly string[]): Figures =>
  Object.fromEntries(fields.map((field) => [field, (values as Figures)[field]]).filter(([, value]) => value != null));
