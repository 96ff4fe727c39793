import { Readable } from 'node:stream';
import { badRequest } from '../http/refusal.ts';

export type Cell = string | number | boolean | Date | undefined;
export interface Sheet {
  readonly header: readonly string[];
  readonly rows: readonly (readonly Cell[])[];
}

const MOST_ROWS = 20_000;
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
  const { stream } = await load();
  const rows: Cell[][] = [];
  try {
    // Streamed, so that a zip bomb stops at the limit.
    const reader = new stream.xlsx.WorkbookReader(Readable.from([data]), {
      worksheets: 'emit',
      sharedStrings: 'cache',
      styles: 'cache',
      hyperlinks: 'ignore',
      entries: 'ignore',
    });
    for await (const sheet of reader) {
      for await (const row of sheet) {
        const cells = Array.from((row.values as unknown[]).slice(1), plainValue);
        if (cells.some((cell) => cell !== undefined)) rows.push(cells);
        if (rows.length > MOST_ROWS) break;
      }
      break;
    }
  } catch {
    throw badRequest('The workbook can not be read');
  }
  if (rows.length > MOST_ROWS) throw badRequest(`More than ${MOST_ROWS} rows: import them in parts`);
  const [header = [], ...rest] = rows;
  return { header: header.map((name) => String(name ?? '')), rows: rest };
}

export async function writeWorkbook(name: string, { header, rows }: Sheet): Promise<Buffer> {
  const { Workbook } = await load();
  const workbook = new Workbook();
  const sheet = workbook.addWorksheet(name.replace(/[\\/*?:[\]]/g, ' ').slice(0, 31), {
    views: [{ state: 'frozen', ySplit: 1 }],
  });
  sheet.columns = header.map((title) => ({ header: title, width: Math.max(14, Math.min(40, title.length + 4)) }));
  sheet.getRow(1).font = { bold: true };
  sheet.addRows(rows as Cell[][]);
  return Buffer.from(await workbook.xlsx.writeBuffer());
}
