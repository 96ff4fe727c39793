import { valueAt } from '../../../domain/records/paths.ts';
import { isFigure } from '../../../domain/sports/statistics/figure-values.ts';
import {
  categoryOf,
  FIGURE_LENGTH,
  needsSigns,
  type SportFigures,
} from '../../../domain/sports/statistics/sport-figures.ts';
import { statsColumnsOf } from '../../../domain/sports/statistics/stats-tab-column-header.ts';
import type { GridColumn } from '../../framework/grid/grid.ts';

export const IN_STATS = 'stats.';

/** A category's columns, for rows that hold their figures in `stats`. */
export const gridColumnsOf = (figures: SportFigures, category: string): GridColumn<object>[] =>
  (statsColumnsOf(figures.sport, category) ?? []).map(({ field, header, sortfield, columnclass }) => ({
    field: IN_STATS + field,
    header,
    class: columnclass,
    sortable: !!sortfield,
    leading: categoryOf(figures, category)!.leading.includes(field),
    inputMode: needsSigns(field) ? 'text' : 'decimal',
    maxLength: FIGURE_LENGTH,
    isFaulty: (row) => !isFigure(valueAt(row, IN_STATS + field) ?? '', field),
  }));
