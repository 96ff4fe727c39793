import { posix } from 'node:path';
import { Readable } from 'node:stream';
import type { Row } from 'exceljs';
import JSZip from 'jszip';

/** The steps of exceljs's streaming reader. Each reads one part of the file. */
interface PartReader {
  readonly workbookRels: readonly { readonly Id: string; readonly Target: string }[];
  readonly model: { readonly sheets?: readonly { readonly rId: string }[] };
  _parseRels(part: Readable): Promise<void>;
  _parseWorkbook(part: Readable): Promise<void>;
  _parseStyles(part: Readable): Promise<void>;
  /** Yields nothing, as the texts are kept: the first step goes to the end. */
  _parseSharedStrings(part: Readable): AsyncIterator<never>;
  _parseWorksheet(part: Readable, number: string): Iterable<{ readonly value: AsyncIterable<Row> }>;
}

const LARGEST_PART = 256 * 1024 * 1024;

/** Inflates a part as it is read, so that a zip bomb stops at the limit. No letter is cut in two between two pieces. */
async function* inflated(file: JSZip.JSZipObject): AsyncGenerator<string> {
  let size = 0;
  const text: AsyncIterable<string> = new Readable().wrap(file.nodeStream()).setEncoding('utf8');
  for await (const piece of text) {
    if ((size += piece.length) > LARGEST_PART) throw new Error(`${file.name} is too large`);
    yield piece;
  }
}

/**
 * The rows of a workbook's first sheet. exceljs's own loop over a zip file's entries can miss the last of them, and with
 * it all texts of the sheet. So its steps are called here, in the order in which they need each other.
 */
export async function* rowsOfWorkbook(data: Buffer): AsyncGenerator<Row> {
  const { stream } = (await import('exceljs')).default;
  const reader = new stream.xlsx.WorkbookReader(Readable.from([]), {
    worksheets: 'emit',
    sharedStrings: 'cache',
    styles: 'cache',
    hyperlinks: 'ignore',
  }) as unknown as PartReader;
  const zip = await JSZip.loadAsync(data);
  const part = (path: string) => {
    const file = zip.file(path);
    return file ? Readable.from(inflated(file)) : undefined;
  };
  const needed = (path: string) => {
    const found = part(path);
    if (!found) throw new Error(`The workbook has no ${path}`);
    return found;
  };

  await reader._parseRels(needed('xl/_rels/workbook.xml.rels'));
  await reader._parseWorkbook(needed('xl/workbook.xml'));
  const styles = part('xl/styles.xml');
  if (styles) await reader._parseStyles(styles);
  const texts = part('xl/sharedStrings.xml');
  if (texts) await reader._parseSharedStrings(texts).next();
  const targets = (reader.model.sheets ?? []).map(
    ({ rId }) => reader.workbookRels.find(({ Id }) => Id === rId)?.Target,
  );
  const sheets = targets.map((target) => posix.resolve('/xl', target ?? '').slice(1));
  // Charts can be sheets too.
  const first = sheets.find((path) => path.startsWith('xl/worksheets/'));
  if (first) for (const { value: sheet } of reader._parseWorksheet(needed(first), '1')) yield* sheet;
}
