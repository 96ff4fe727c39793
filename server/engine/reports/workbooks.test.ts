import exceljs from 'exceljs';
import JSZip from 'jszip';
import { expect, it } from 'vitest';
import { readWorkbook, writeWorkbook, type Cell, type Sheet } from './workbooks.ts';

const people: Sheet = {
  header: ['Name', 'Born'],
  rows: Array.from({ length: 2000 }, (_, i): Cell[] => [`रीता ${i}`, new Date(i * 86_400_000)]),
};

it('reads a workbook whole, in whatever order its parts come', async () => {
  const written = await JSZip.loadAsync(await writeWorkbook('People', people));
  const parts = Object.values(written.files).filter(({ dir }) => !dir);
  for (const last of [[], ['sheet1', 'workbook'], ['sheet1', 'sharedStrings'], ['sheet1', 'styles']]) {
    const zip = new JSZip();
    const place = ({ name }: { name: string }) => last.findIndex((part) => name.endsWith(`/${part}.xml`));
    for (const part of parts.toSorted((a, b) => place(a) - place(b))) zip.file(part.name, part.async('nodebuffer'));
    expect(await readWorkbook(await zip.generateAsync({ type: 'nodebuffer' })), last.join()).toEqual(people);
  }
});

it('reads a number as its cell shows it, with the decimals that the format hides', async () => {
  const workbook = new exceljs.Workbook();
  const sheet = workbook.addWorksheet('Formats');
  const cells: [value: exceljs.CellValue, format: string, read: Cell][] = [
    ['Column', '', 'Column'],
    [0.5, '0%', '50%'],
    [0.07, '0%;[Red]-0%', '7%'],
    [0.12345, '0.0%', '12.345%'],
    [50, '0"%"', 50],
    [{ formula: 'A2/2', result: 0.25 }, '0%', '25%'],
    [1067, '00000', '01067'],
    [1067, '[$-407]00000', '01067'],
    [-5, '000', -5],
    [12.3456, '0.00', 12.3456],
    [1234567.891, '#,##0 "€"', 1234567.891],
    [1500, '0,', 1500],
    [{ formula: 'A2*90', result: 45 }, '[Red]0.00\\ [$USD]', 45],
    [{ formula: 'A2*15', result: 7.5 }, '0.0\\ \\h', 7.5],
    ['+49 351 123', '@', '+49 351 123'],
    [new Date('2026-03-31T14:30Z'), 'dd.mm.yyyy', new Date('2026-03-31T14:30Z')],
    [{ formula: 'DATE(2026,3,31)', result: 46112 }, '[$-407]d/ mmmm yyyy', new Date('2026-03-31')],
    [{ formula: 'VLOOKUP(1,B:B,1)', result: { error: '#N/A' } }, '', '#N/A'],
    [{ error: '#REF!' }, '', '#REF!'],
  ];
  for (const [value, numFmt] of cells) Object.assign(sheet.addRow([value]).getCell(1), numFmt && { numFmt });
  const { rows } = await readWorkbook(Buffer.from(await workbook.xlsx.writeBuffer()));
  expect(rows.flat()).toEqual(cells.slice(1).map(([, , read]) => read));
});
