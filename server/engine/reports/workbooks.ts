import { createWriteStream } from 'node:fs';
import { mkdir } from 'node:fs/promises';
import { dirname } from 'node:path';
import { finished } from 'node:stream/promises';
import { setImmediate as nextTurn } from 'node:timers/promises';
import type { Workbook, Worksheet } from 'exceljs';
import { isPlainDay } from '../../../domain/dates/utc-offset.ts';
import { badRequest } from '../http/refusal.ts';
import { rowsOfWorkbook } from './workbook-rows.ts';

export type Cell = string | number | boolean | Date | undefined;
export interface Sheet {
  readonly header: readonly string[];
  readonly rows: readonly (readonly Cell[])[];
}

export const WORKBOOK = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

const MOST_ROWS = 20_000;
const ROWS_AT_ONCE = 200;
const OLD_WORKBOOK = '\xd0\xcf\x11\xe0';

/** Loaded with the first workbook: few people ever need one. */
const load = async () => (await import('exceljs')).default;

/** What a cell shows: formulas give their result, formatted texts and links their text. */
function plainValue(value: unknown): Cell {
  if (value === null || value === undefined) return undefined;
  if (typeof value === 'string') return value.trim() || undefined;
  if (typeof value !== 'object' || value instanceof Date) return value as Cell;
  if ('result' in value) return plainValue(value.result);
  if ('richText' in value) return plainValue((value.richText as { text: string }[]).map(({ text }) => text).join(''));
  return 'text' in value ? plainValue(value.text) : undefined;
}

/** The first sheet of a workbook, without its empty rows. */
export async function readWorkbook(data: Buffer): Promise<Sheet> {
  const start = data.subarray(0, 4).toString('latin1');
  if (start === OLD_WORKBOOK) throw badRequest('This is a workbook of the old kind: save it as .xlsx');
  if (start !== 'PK\x03\x04') throw badRequest('This is no workbook');
  const rows: Cell[][] = [];
  try {
    for await (const row of rowsOfWorkbook(data)) {
      const cells = Array.from((row.values as unknown[]).slice(1), plainValue);
      if (cells.some((cell) => cell !== undefined)) rows.push(cells);
      if (rows.length > MOST_ROWS) break;
    }
  } catch (cause) {
    throw badRequest('The workbook can not be read', { cause });
  }
  if (rows.length > MOST_ROWS) throw badRequest(`More than ${MOST_ROWS} rows: import them in parts`);
  const [header = [], ...rest] = rows;
  return { header: header.map((name) => String(name ?? '')), rows: rest };
}

function addSheet(workbook: Workbook, name: string, header: readonly string[]) {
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
function addRow(sheet: Worksheet, cells: readonly Cell[]) {
  const row = sheet.addRow([...cells]);
  for (const [i, cell] of cells.entries())
    if (cell instanceof Date) row.getCell(i + 1).numFmt = isPlainDay(cell) ? 'yyyy-mm-dd' : 'yyyy-mm-dd hh:mm';
  return row;
}

export async function writeWorkbook(name: string, { header, rows }: Sheet): Promise<Buffer> {
  const workbook = new (await load()).Workbook();
  const sheet = addSheet(workbook, name, header);
  for (const cells of rows) addRow(sheet, cells);
  return Buffer.from(await workbook.xlsx.writeBuffer());
}

export interface LongSheet<Value> {
  readonly header: readonly string[];
  readonly rows: readonly (readonly Value[])[];
  cellOf(value: Value, column: number): Cell;
  /** Called before each piece; what it throws ends the writing, and leaves an incomplete file. */
  between(): Promise<void>;
}

/** Writes a file a few rows at a time, so that other requests are answered meanwhile. */
export async function streamWorkbook<Value>(file: string, name: string, long: LongSheet<Value>): Promise<void> {
  const { header, rows, cellOf, between } = long;
  const { WorkbookWriter } = (await load()).stream.xlsx;
  await mkdir(dirname(file), { recursive: true });
  const stream = createWriteStream(file);
  const written = finished(stream);
  // A full disk is reported below, not as an unhandled rejection.
  written.catch(() => undefined);
  try {
    const workbook = new WorkbookWriter({ stream, useStyles: true });
    const sheet = addSheet(workbook, name, header);
    for (let first = 0; first < rows.length; first += ROWS_AT_ONCE) {
      await between();
      for (const row of rows.slice(first, first + ROWS_AT_ONCE)) addRow(sheet, row.map(cellOf)).commit();
      await nextTurn();
    }
    await Promise.all([workbook.commit(), written]);
  } finally {
    stream.destroy();
  }
}
