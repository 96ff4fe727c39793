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
