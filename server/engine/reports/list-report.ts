import { valuesAt } from '../../../domain/records/paths.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { notFound, Refusal } from '../http/refusal.ts';
import { checkRight } from '../records/access.ts';
import type { AnyCollection } from '../records/collection.ts';
import type { Query } from '../records/list-request.ts';
import { isLookup, lookupNames } from '../records/lookup-names.ts';
import { noOrYes } from '../records/no-or-yes.ts';
import { eachPiece } from '../records/pieces.ts';
import { findListed, listScope } from '../records/read-records.ts';
import type { Work } from '../work.ts';
import { keepReport } from './kept-reports.ts';
import { type Heading, headingsIn } from './headings.ts';
import { writeWorkbook, type Cell } from './workbooks.ts';

const MOST_ROWS = 20_000;

function cellOf(
  value: unknown,
  isDate: boolean,
  language: string | undefined,
  nameOf: (lookup: LookupRef) => string,
): Cell {
  if (isLookup(value)) return nameOf(value);
  if (typeof value === 'boolean') return noOrYes(value, language);
  if (typeof value === 'object') return undefined;
  return isDate && !Number.isNaN(Date.parse(String(value))) ? new Date(String(value)) : (value as Cell);
}

/** Writes all that the same query would list into a workbook, and names the file. */
export async function reportRecords(
  collection: AnyCollection,
  query: Query,
  work: Work,
): Promise<{ fileName: string }> {
  const { report, core } = collection;
  if (!report) throw notFound('No such report');
  const scope = await listScope(collection, query, work);
  if (report.right) await checkRight(collection, work, report.right, scope.enterprise.enterprise_id);
  const paths = Object.keys(report.columns);
  const values = await findListed(collection, scope, work, { limit: MOST_ROWS + 1 }, (record) =>
    paths.map((path) => valuesAt(record, path)),
  );
  if (!values.length) throw new Refusal(422, 'There is nothing to report');
  if (values.length > MOST_ROWS) throw new Refusal(413, `More than ${MOST_ROWS} records: narrow the list first`);

  const { language } = scope.request;
  const nameOf = await lookupNames(values.flat(2), scope.enterprise, language, work);
  const [title = '', ...header] = await headingsIn(
    language,
    [report.title, ...(Object.values(report.columns) as Heading[])],
    work,
  );
  const areDates = paths.map(
    (path) => /^(created|updated)At$/.test(path) || /^date(time)?$/.test(core.fields?.[path]?.kind ?? ''),
  );
  const cellsOf = (row: readonly unknown[][]) =>
    row.map((found, column) => {
      const all = found.map((value) => cellOf(value, areDates[column]!, language, nameOf));
      return all.length > 1 ? all.map((cell) => (cell instanceof Date ? cell.toISOString() : cell)).join(', ') : all[0];
    });
  const cells: Cell[][] = [];
  await eachPiece(values, (some) => void cells.push(...some.map(cellsOf)));
  const workbook = await writeWorkbook(title, { header, rows: cells });
  return keepReport(work, `${title} ${work.now.toISOString().slice(0, 19).replace(/[T:]/g, '-')}.xlsx`, workbook);
}
