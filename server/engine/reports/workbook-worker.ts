import { badRequest } from '../http/refusal.ts';
import { answerTasks } from '../threads/answer-tasks.ts';
import { addRow, addSheet, cellsOf, loadExcel, type Cell, type Sheet } from './sheet-rows.ts';
import { rowsOfWorkbook } from './workbook-rows.ts';

type NamedSheet = readonly [name: string, sheet: Sheet];
export type WorkbookTask = { readonly read: Uint8Array } | { readonly write: readonly NamedSheet[] };

const MOST_ROWS = 20_000;
const MOST_COLUMNS = 500;
const MOST_CELLS = 1_000_000;
const MOST_CHARACTERS = 20_000_000;
const TOO_LARGE = 'REFUSALS.WORKBOOK_TOO_LARGE';

/** The first sheet of a workbook, without its empty rows. */
async function read(data: Uint8Array): Promise<Sheet> {
  const rows: Cell[][] = [];
  let [count, characters] = [0, 0];
  for await (const row of rowsOfWorkbook(Buffer.from(data))) {
    const cells = cellsOf(row, 1, MOST_COLUMNS);
    if (!cells.length) continue;
    // What stands behind the last column's name belongs to no column.
    if (!rows.length && cellsOf(row, MOST_COLUMNS + 1, Infinity).length)
      throw badRequest(`More than ${MOST_COLUMNS} columns`, { text: TOO_LARGE });
    rows.push(cells);
    count += cells.length;
    for (const cell of cells) if (typeof cell === 'string') characters += cell.length;
    if (rows.length > MOST_ROWS)
      throw badRequest(`More than ${MOST_ROWS} rows: import them in parts`, { text: TOO_LARGE });
    if (count > MOST_CELLS || characters > MOST_CHARACTERS)
      throw badRequest('The sheet is too large: import it in parts', { text: TOO_LARGE });
  }
  const [header = [], ...rest] = rows;
  return { header: header.map((name) => String(name ?? '')), rows: rest };
}

async function write(sheets: readonly NamedSheet[]): Promise<Uint8Array> {
  const workbook = new (await loadExcel()).Workbook();
  for (const [name, { header, rows }] of sheets) {
    const sheet = addSheet(workbook, name, header);
    for (const cells of rows) addRow(sheet, cells);
  }
  return new Uint8Array(await workbook.xlsx.writeBuffer());
}

answerTasks((task: WorkbookTask) => ('read' in task ? read(task.read) : write(task.write)));
