import { cellText } from '../../../domain/reports/filled-markup.ts';
import type { QueryCell } from '../../../domain/reports/query/report-query.ts';
import { figureText } from '../../core/amounts.ts';

/** A cell of a result as the person writes figures. */
export const figureCell = (cell: QueryCell | undefined): string => cellText(cell, figureText);
