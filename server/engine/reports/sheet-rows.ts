import type { Cell as RowCell, Row, Workbook, Worksheet } from 'exceljs';
import { isPlainDay } from '../../../domain/dates/utc-offset.ts';

export type Cell = string | number | boolean | Date | undefined;
export interface Sheet {
  readonly header: readonly string[];
  readonly rows: readonly (readonly Cell[])[];
}

const DAY_MS = 86_400_000;
/** Spreadsheets count from the end of 1899. */
const DAYS_TO_1970 = 25_569;

/** Loaded with the first workbook: few people ever need one. */
export const loadExcel = async () => (await import('exceljs')).default;

/** What a cell shows: formulas give their result, formatted texts and links their text. */
function plainValue(value: unknown): Cell {
  if (value === null || value === undefined) return undefined;
  if (typeof value === 'string') return value.trim() || undefined;
  if (typeof value !== 'object' || value instanceof Date) return value as Cell;
  if ('result' in value) return plainValue(value.result);
  if ('error' in value) return String(value.error);
  if ('richText' in value) return plainValue((value.richText as { text: string }[]).map(({ text }) => text).join(''));
  return 'text' in value ? plainValue(value.text) : undefined;
}

/** Spreadsheets keep 50% as 0.5, and 01067 as 1067. Decimals that a format hides stay. */
function shownValue(cell: RowCell | undefined): Cell {
  // The reader keeps what a formula has not found as NaN.
  if (Number.isNaN(cell?.result)) return '#N/A';
  const value = plainValue(cell?.value);
  if (typeof value !== 'number') return value;
  // What stands in quotes is only written; brackets hold a colour, a currency or a language.
  const format = (cell?.numFmt ?? '').replace(/"[^"]*"|\[[^\]]*\]/g, '');
  // The reader leaves a formula's date as the number of days. Letters behind digits are a unit.
  if (/^[^0#]*[dmyhs]/i.test(format)) return new Date(Math.round((value - DAYS_TO_1970) * DAY_MS));
  if (format.includes('%')) return `${Number((value * 100).toPrecision(15))}%`;
  return /^0{2,}$/.test(format) && value >= 0 ? String(value).padStart(format.length, '0') : value;
}

/** The cells of a row from one column to another, up to the last that has a value. Columns count from 1. */
export function cellsOf(row: Row, first: number, last: number): Cell[] {
  const cells: Cell[] = [];
  for (let column = first; column <= Math.min(last, row.cellCount); column++)
    cells.push(shownValue(row.findCell(column)));
  return cells.slice(0, cells.findLastIndex((cell) => cell !== undefined) + 1);
}

export function addSheet(workbook: Workbook, name: string, header: readonly string[]) {
  const title = name
    .replace(/[\\/*?:[\]']/g, ' ')
    .trim()
    .slice(0, 31);
  // The format keeps the name "History" for itself.
  const sheet = workbook.addWorksheet(/^(history)?$/i.test(title) ? 'Report' : title, {
    views: [{ state: 'frozen', ySplit: 1 }],
  });
  sheet.columns = header.map((title) => ({ header: title, width: Math.max(18, Math.min(40, title.length + 4)) }));
  sheet.getRow(1).font = { bold: true };
  return sheet;
}

/** A date's own format would hide its time. */
export function addRow(sheet: Worksheet, cells: readonly Cell[]) {
  const row = sheet.addRow([...cells]);
  for (const [i, cell] of cells.entries())
    if (cell instanceof Date) row.getCell(i + 1).numFmt = isPlainDay(cell) ? 'yyyy-mm-dd' : 'yyyy-mm-dd hh:mm';
  return row;
}
