import { figuresIn, isFigure, type Figures } from '../../../domain/sports/statistics/figure-values.ts';
import { FIGURE_LENGTH } from '../../../domain/sports/statistics/sport-figures.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { isObject } from '../../engine/records/clean-body.ts';

/** Drops unknown fields, and refuses a value that is no figure. */
export function checkedFigures(
  sent: unknown,
  fields: readonly string[],
  maxLengthOf: (field: string) => number = () => FIGURE_LENGTH,
): Figures {
  const figures = figuresIn(isObject(sent) ? sent : {}, fields);
  for (const [field, value] of Object.entries(figures))
    if (!isFigure(value, field, maxLengthOf(field))) throw notValid(field);
  return figures;
}
