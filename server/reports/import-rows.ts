import { textIn, textsOf } from '../../domain/admin/config/languages.ts';
import { lookupCode } from '../../domain/admin/config/lookup-code.ts';
import {
  readDate as readShownDate,
  showDate,
  STANDARD_DATE_PATTERN,
  STORED_LOCALE,
} from '../../domain/dates/date-text.ts';
import { moved } from '../../domain/dates/utc-offset.ts';
import { allSpecs, specAt } from '../../domain/records/field-specs.ts';
import { setAt } from '../../domain/records/paths.ts';
import { copyPathsOf, idPathOf } from '../../domain/records/reference-values.ts';
import { COLUMNS_UNREAD } from '../../domain/records/rules.ts';
import { readNumber } from '../../domain/records/written-number.ts';
import type { LookupRef, StoredRecord } from '../../domain/records/references.ts';
import { attempt } from '../engine/attempt.ts';
import { badRequest, missing, notFound, Refusal, taken } from '../engine/http/refusal.ts';
import { readDate } from '../engine/records/clean-body.ts';
import type { AnyCollection } from '../engine/records/collection.ts';
import type { Condition } from '../engine/records/conditions.ts';
import { readNoOrYes } from '../engine/records/no-or-yes.ts';
import { sharedRecords } from '../engine/records/shared-records.ts';
import { changeRecord, createRecord } from '../engine/records/write-records.ts';
import type { Work } from '../engine/work.ts';
import type { Cell, Sheet } from '../engine/reports/workbooks.ts';
import { ImportReport, type Outcome } from './import-report.ts';

export interface Import {
  readonly collection: AnyCollection;
  readonly enterpriseId: number;
  /** The columns to change in records that are there already; without them each row makes a record. */
  readonly change?: readonly string[];
  /** The one that the report is written in. */
  readonly language: string;
  readonly page?: string;
  /** The importer knows that some of the sheet's columns aren't read. */
  readonly leavesOut?: boolean;
}

/** How long a batch takes; other requests run between batches. */
const BATCH_MS = 100;
/** The report names what a column takes, unless the choice is as long as that of the countries. */
const LONGEST_CHOICE = 20;

/** What a formula shows that has found nothing. */
const FORMULA_ERROR = /^#(N\/A|DIV\/0!|[A-Z]+[!?])$/;

const EXAMPLE = new Date('2026-03-31T14:30Z');

type Column = { readonly path: string; readonly place: number };
type Row = readonly Cell[];

const isAbout = (path: string, name: string) => path === name || path.startsWith(`${name}.`);

/** The sheet's columns that the collection takes, in the sheet's order. */
function columnsOf({ collection, change }: Import, header: readonly string[]): Column[] {
  const { key, columns }: { key: readonly string[]; columns: readonly string[] } = collection.import!;
  const taken = columns.filter((path) => !change || key.includes(path) || change.some((name) => isAbout(path, name)));
  const found = header.map((name, place) => ({ path: name.trim(), place })).filter(({ path }) => taken.includes(path));
  const missing = key.find((path) => !found.some((column) => column.path === path));
  if (missing)
    throw badRequest(`The sheet has no column ${missing}`, {
      text: 'REFUSALS.COLUMN_MISSING',
      values: { name: missing },
    });
  return found;
}

/** The sheet names its columns by their fields, and other records by a name instead of their id. */
function columnOf({ core, import: taken }: AnyCollection, field: string): string {
  const path = field.replace(/\.\d+(?=\.|$)/g, '');
  const names = allSpecs(core.fields).flatMap(([at, spec]) =>
    spec.kind === 'reference' && [at, idPathOf(spec, at)].includes(path)
      ? copyPathsOf(spec, at).map(([copy]) => copy)
      : [],
  );
  return [path, ...names].find((one) => (taken!.columns as readonly string[]).includes(one)) ?? path;
}

/** Spreadsheets write "10 %" as 10%. */
const unspaced = (text: string) => text.replace(/\s/g, '').toLowerCase();

async function lookupsNamed(
  text: string,
  type: string,
  path: string,
  { collection, enterpriseId, language }: Import,
  work: Work,
): Promise<LookupRef[]> {
  const codes = await sharedRecords(work.records, lookupCode, enterpriseId, [
    { path: 'lookupType.lookup_type_name', is: type },
  ]);
  const proposes = (collection.import!.proposes as Record<string, (code: string) => boolean> | undefined)?.[path];
  const proposed = codes.filter(({ lookup_name }) => proposes?.(lookup_name) ?? true);
  const names = proposed.map((one) => textIn(one, 'lookup_display_name', language)).join(', ');
  const isShort = proposed.length <= LONGEST_CHOICE;
  return text.split(',').map((part) => {
    const name = unspaced(part);
    const code = codes.find((one) =>
      [one.lookup_name, ...textsOf(one, 'lookup_display_name')].some((known) => unspaced(known) === name),
    );
    if (!code)
      throw badRequest(`Not a value of ${path}: ${part.trim()}${isShort ? `. Choose from ${names}` : ''}`, {
        text: isShort ? 'IMPORTS.NOT_A_CHOICE' : 'IMPORTS.NOT_A_VALUE',
        values: { field: path, value: part.trim(), names },
      });
    return { lookup_id: code._id, lookup_name: code.lookup_name };
  });
}

/** Besides the usual forms, the importer's own. */
function dateIn(cell: string | boolean | Date, { caller }: Work): string | undefined {
  if (cell instanceof Date) return cell.toISOString();
  const date = readShownDate(String(cell), caller.dateFormat);
  return readDate(cell) ?? (Number.isNaN(date.getTime()) ? undefined : date.toISOString());
}

async function valueOf(path: string, cell: Cell, what: Import, work: Work): Promise<unknown> {
  const spec = specAt(what.collection.core.fields, path);
  if (typeof cell === 'string' && FORMULA_ERROR.test(cell))
    throw badRequest(`Not a value of ${path}: ${cell}`, {
      text: 'IMPORTS.NOT_A_VALUE',
      values: { field: path, value: cell },
    });
  if (spec?.kind === 'number' && typeof cell === 'string') {
    // A percentage comes from the sheet's reader, with a decimal point: 7.125% is not 7,125%.
    const number = /^-?\d+(\.\d+)?%$/.test(cell) ? cell.slice(0, -1) : readNumber(cell.replace(/%$/, ''));
    if (number === undefined)
      throw badRequest(`Not a clear number: ${cell}. Write it like 1234.5`, {
        text: 'IMPORTS.NOT_A_NUMBER',
        values: { value: cell, example: '1234.5' },
      });
    return Number(number);
  }
  if ((spec?.kind === 'date' || spec?.kind === 'datetime') && cell !== undefined) {
    // A number is what a spreadsheet shows of a date whose cell has lost its format.
    const time = typeof cell === 'number' ? undefined : dateIn(cell, work);
    if (!time) {
      const pattern = (work.caller.dateFormat ?? STANDARD_DATE_PATTERN) + (spec.kind === 'date' ? '' : ' HH:mm');
      const example = showDate(EXAMPLE, pattern, STORED_LOCALE);
      throw badRequest(`Not a clear date: ${cell}. Write it like ${example}`, {
        text: 'IMPORTS.NOT_A_DATE',
        values: { value: String(cell), example },
      });
    }
    // Spreadsheets have no time zones: a time is the importer's own.
    return spec.kind === 'date' ? time : moved(new Date(time), -(work.caller.utcOffset ?? 0)).toISOString();
  }
  if (cell instanceof Date) return cell.toISOString();
  if (spec?.kind === 'flag' && typeof cell === 'string') return readNoOrYes(cell);
  if (spec?.kind !== 'lookup' || cell === undefined) return cell;
  const codes = await lookupsNamed(String(cell), spec.type, path, what, work);
  return spec.many ? codes : codes[0];
}

/** Whether a column fills the lines of a list, so that several rows can be about one record. */
const isLine = (path: string, { collection }: Import) =>
  path.includes('.') && ['list', 'lines'].includes(collection.core.fields?.[path.split('.')[0]!]?.kind ?? '');

/** The place of the row that a refusal is about, among the rows of its record. */
const culprits = new WeakMap<object, number>();
const culpritOf = (refusal: Refusal): number | undefined => {
  const line = /^\w+\.(\d+)(\.|$)/.exec(refusal.body.field ?? '')?.[1];
  return culprits.get(refusal) ?? (line === undefined ? undefined : Number(line));
};

/** What the rows say about one record; each row of a list's columns is a line of that list. */
async function draftFrom(
  rows: readonly Row[],
  columns: readonly Column[],
  what: Import,
  work: Work,
): Promise<Record<string, unknown>> {
  const draft: Record<string, unknown> = {};
  const lines = new Map<string, object[]>();
  for (const { path, place } of columns) {
    const [top = '', ...below] = path.split('.');
    const inLines = isLine(path, what);
    for (const [i, row] of (inLines ? rows : rows.slice(0, 1)).entries()) {
      const value = await valueOf(path, row[place], what, work).catch((error: unknown) => {
        if (error instanceof Refusal) culprits.set(error, i);
        throw error;
      });
      if (value === undefined) continue;
      if (!inLines) {
        setAt(draft, path, value);
        continue;
      }
      const list = lines.get(top) ?? rows.map(() => ({}));
      lines.set(top, list);
      setAt(list[i]!, below.join('.'), value);
    }
  }
  for (const [name, list] of lines) draft[name] = list.filter((line) => Object.keys(line).length);
  return { ...draft, enterprise: { enterprise_id: what.enterpriseId } };
}

/** The records that the rows' key names. */
function storedOf([row]: readonly Row[], columns: readonly Column[], what: Import, work: Work) {
  const { collection, enterpriseId } = what;
  const key = collection.import!.key.map((path): Condition => {
    const cell = row![columns.find((column) => column.path === path)!.place];
    return { path, is: cell instanceof Date ? cell.toISOString() : (cell ?? '') };
  });
  const owner: Condition = {
    path: 'enterprise.enterprise_id',
    is: collection.scope === 'shared' ? [0, enterpriseId] : enterpriseId,
  };
  return work.records.find<StoredRecord>(collection.core, { all: [owner, ...key] }, { limit: 2 });
}

async function write(rows: readonly Row[], columns: readonly Column[], what: Import, work: Work): Promise<Outcome> {
  const { collection, change } = what;
  const unnamed = columns.find(
    ({ path, place }) => (collection.import!.key as readonly string[]).includes(path) && (rows[0]![place] ?? '') === '',
  );
  if (change && unnamed) throw missing(unnamed.path);
  const draft = await draftFrom(rows, columns, what, work);
  const row = { draft: draft as never, work, language: what.language, page: what.page };
  await collection.import!.complete?.(row);
  if (!change) {
    const { renew, key } = collection.import!;
    // Where nothing else does, the key keeps a list that is corrected and brought in again from doubling its records.
    const isKnownByKey = renew || !(collection.core.unique ?? collection.upsertBy);
    const [stored] = isKnownByKey ? await storedOf(rows, columns, what, work) : [];
    if (stored && !renew) throw taken(key[0]!);
    const changes = stored && renew!({ draft: draft as never, stored });
    if (changes) {
      if (!Object.keys(changes).length) return { done: 'UNCHANGED' };
      await changeRecord(collection, stored._id, changes, [], work);
      return { done: 'CHANGED' };
    }
    await collection.import!.completeNew?.(row);
    const remark = await collection.import!.remark?.(row);
    await createRecord(collection, draft, [], work);
    return { done: 'CREATED', remark };
  }
  const found = await storedOf(rows, columns, what, work);
  if (!found[0]) throw notFound('There is no such record', 'IMPORTS.UNKNOWN');
  if (found[1]) throw badRequest('Several records are called so', { text: 'IMPORTS.SEVERAL' });
  await changeRecord(collection, found[0]._id, draft, [], work);
  return { done: 'CHANGED' };
}

/** What they hold would be missing for good: a second import leaves alone what is there. */
async function refuseUnread(header: readonly string[], columns: readonly string[], told: ImportReport): Promise<void> {
  const unread: string[] = [];
  for (const name of header)
    if (name && !columns.includes(name.trim()) && !(await told.isTitle(name))) unread.push(name);
  const names = unread.join(', ');
  if (names) throw badRequest(`These columns are not read: ${names}`, { text: COLUMNS_UNREAD, values: { names } });
}

/** Imports the rows under the same rules as a normal write, and reports the outcome of each. */
export async function importRows(
  sheet: Sheet,
  what: Import,
  work: Work,
): Promise<{ readonly report: Sheet; readonly refused: number; readonly created: number; readonly changed: number }> {
  const columns = columnsOf(what, sheet.header);
  if (!sheet.rows.length)
    throw badRequest('The first sheet has no rows below its header', { text: 'REFUSALS.NO_ROWS' });
  const key: readonly string[] = what.collection.import!.key;
  const keys = columns.filter(({ path }) => key.includes(path));
  const belongTogether =
    columns.some(({ path }) => isLine(path, what)) && !(what.change && what.collection.import!.mergesLines);
  const keyOf = (row: Row, i: number) =>
    belongTogether ? JSON.stringify(keys.map(({ place }) => row[place]?.toString() ?? i)) : i;
  const records = [
    ...Map.groupBy(
      sheet.rows.map((row, i) => ({ row, i })),
      ({ row, i }) => keyOf(row, i),
    ).values(),
  ];
  const told = new ImportReport(work.server.settings.clientFolder, what.language, (field) =>
    columnOf(what.collection, field),
  );
  if (!what.leavesOut) await refuseUnread(sheet.header, what.collection.import!.columns, told);
  const results: string[] = [];
  const outcomes: Outcome[] = [];
  for (let next = 0; next < records.length;)
    next = await work.server.write(work.caller, async (turn) => {
      const end = performance.now() + BATCH_MS;
      let place = next;
      do {
        const record = records[place++]!;
        const outcome = await attempt(turn, (part) =>
          write(
            record.map(({ row }) => row),
            columns,
            what,
            part,
          ),
        ).catch((error: unknown) => {
          if (error instanceof Refusal) return error;
          work.server.log(`import into ${what.collection.core.path}`, error);
          return new Refusal(500, 'The server could not do this');
        });
        const wrong = outcome instanceof Refusal ? record[culpritOf(outcome) ?? -1] : undefined;
        for (const one of record) {
          outcomes[one.i] = outcome;
          // The sheet's first row is its header.
          results[one.i] = await (wrong && one !== wrong ? told.tellOther(wrong.i + 2) : told.tell(outcome));
        }
      } while (place < records.length && performance.now() < end);
      return place;
    });
  const header = (await told.isTitle(sheet.header.at(-1))) ? sheet.header.slice(0, -1) : sheet.header;
  const width = header.length;
  const report = {
    header: [...header, await told.title()],
    rows: sheet.rows.map((row, i) => [...Array.from({ length: width }, (_, place) => row[place]), results[i]]),
  };
  const refused = outcomes.filter((one) => one instanceof Refusal).length;
  const count = (done: string) => outcomes.filter((one) => 'done' in one && one.done === done).length;
  return { report, refused, created: count('CREATED'), changed: count('CHANGED') };
}
