import {
  figuresIn,
  isFigure,
  type FigurePlace,
  type Figures,
} from '../../../domain/sports/statistics/figure-values.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { isObject } from '../../engine/records/clean-body.ts';

/** Drops unknown fields, and refuses a value that is no figure, unless it is stored already. */
export function checkedFigures(
  sent: unknown,
  fields: readonly string[],
  placeOf: (field: string) => FigurePlace,
  stored: Figures = {},
): Figures {
  const figures = figuresIn(isObject(sent) ? sent : {}, fields);
  for (const [field, value] of Object.entries(figures))
    if (value !== stored[field] && !isFigure(value, field, placeOf(field))) throw notValid(field);
  return figures;
}
