import { createWriteStream } from 'node:fs';
import { mkdir } from 'node:fs/promises';
import { dirname } from 'node:path';
import { finished } from 'node:stream/promises';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { badRequest } from '../http/refusal.ts';
import { LimitedThreads, TaskFailed } from '../threads/limited-threads.ts';
import { addRow, addSheet, loadExcel, type Cell, type Sheet } from './sheet-rows.ts';
import type { WorkbookTask } from './workbook-worker.ts';

export type { Cell, Sheet };

export const WORKBOOK = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

const ROWS_AT_ONCE = 200;
const OLD_WORKBOOK = '\xd0\xcf\x11\xe0';

/** A few kilobytes can hold a workbook that takes minutes and gigabytes. */
const threads = new LimitedThreads<WorkbookTask, unknown>(new URL('./workbook-worker.ts', import.meta.url), {
  threads: 2,
  longestMs: 10_000,
  memoryMb: 160,
});

/** The first sheet of a workbook, without its empty rows. */
export async function readWorkbook(data: Buffer): Promise<Sheet> {
  const start = data.subarray(0, 4).toString('latin1');
  if (start === OLD_WORKBOOK)
    throw badRequest('This is a workbook of the old kind: save it as .xlsx', { text: 'REFUSALS.OLD_WORKBOOK' });
  if (start !== 'PK\x03\x04') throw badRequest('This is no workbook', { text: 'REFUSALS.NO_WORKBOOK' });
  try {
    return (await threads.run({ read: data })) as Sheet;
  } catch (cause) {
    throw cause instanceof TaskFailed
      ? badRequest('The workbook can not be read', { cause, text: 'REFUSALS.WORKBOOK_UNREADABLE' })
      : cause;
  }
}

/** `more` are the sheets behind the first, by their names. */
export const writeWorkbook = async (
  name: string,
  sheet: Sheet,
  more: Readonly<Record<string, Sheet>> = {},
): Promise<Buffer> =>
  Buffer.from((await threads.run({ write: [[name, sheet], ...Object.entries(more)] })) as Uint8Array);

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
  const { WorkbookWriter } = (await loadExcel()).stream.xlsx;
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
