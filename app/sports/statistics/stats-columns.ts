import { valueAt } from '../../../domain/records/paths.ts';
import {
  type Figures,
  OF_ONE_MATCH,
  readFigure,
  shownFigure,
} from '../../../domain/sports/statistics/figure-values.ts';
import { categoryOf, isCount, needsSigns, type SportFigures } from '../../../domain/sports/statistics/sport-figures.ts';
import { statsColumnsOf } from '../../../domain/sports/statistics/stats-tab-column-header.ts';
import { amountSample } from '../../core/amounts.ts';
import type { GridColumn } from '../../framework/grid/grid.ts';

export const IN_STATS = 'stats.';

/** Rows whose figures read as the person writes numbers. */
export function shownRows<Row extends { readonly stats: Figures }>(rows: readonly Row[]): Row[] {
  const sample = amountSample();
  const shown = (stats: Figures) =>
    Object.fromEntries(Object.entries(stats).map(([field, figure]) => [field, shownFigure(figure, sample)]));
  return rows.map((row) => ({ ...row, stats: shown(row.stats) }));
}

/** What was typed, as it is stored. */
export function typedFigures(stats: Figures): Figures {
  const sample = amountSample();
  return Object.fromEntries(
    Object.entries(stats).map(([field, figure]) => [
      field,
      readFigure(figure ?? '', field, sample, OF_ONE_MATCH) ?? figure,
    ]),
  );
}

/** A category's columns, for rows that hold their figures in `stats`. */
export const gridColumnsOf = (figures: SportFigures, category: string): GridColumn<object>[] =>
  (statsColumnsOf(figures.sport, category) ?? []).map(({ field, header, sortfield, columnclass }) => ({
    field: IN_STATS + field,
    header,
    class: columnclass,
    sortable: !!sortfield,
    leading: categoryOf(figures, category)!.leading.includes(field),
    inputMode: needsSigns(field) ? 'text' : isCount(field, 'match') ? 'numeric' : 'decimal',
    isFaulty: (row) =>
      readFigure(String(valueAt(row, IN_STATS + field) ?? ''), field, amountSample(), OF_ONE_MATCH) === undefined,
  }));
