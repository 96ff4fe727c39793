import { readFile } from 'node:fs/promises';
import { languageOfCaller } from '../admin/users/people-preferences.ts';
import { badRequest, notFound } from '../engine/http/refusal.ts';
import { route, type Route } from '../engine/http/route.ts';
import { checkRight } from '../engine/records/access.ts';
import type { AnyCollection } from '../engine/records/collection.ts';
import { enterpriseOf } from '../engine/records/read-records.ts';
import type { Work } from '../engine/work.ts';
import { exampleRow } from './import-example.ts';
import { importRows } from './import-rows.ts';
import { keepReport } from '../engine/reports/kept-reports.ts';
import { readWorkbook, writeWorkbook } from '../engine/reports/workbooks.ts';

/** Pages that call their records otherwise than the collection is called. */
const COLLECTIONS: Readonly<Record<string, string>> = { users: 'userprofiles' };

/** The collection that a page imports into, when the caller may do so. */
async function importable(page: unknown, enterpriseId: number, work: Work): Promise<AnyCollection> {
  const name = String(page ?? '');
  const found = work.server.collection(Object.hasOwn(COLLECTIONS, name) ? COLLECTIONS[name]! : name);
  if (!found) throw notFound();
  await checkRight(found, work, 'IMPORT', enterpriseId);
  if (!found.import) throw badRequest('Nothing can be imported here');
  return found;
}

const enterpriseIdFrom = (value: unknown, work: Work): number => {
  const id = Number(value ?? work.caller.enterprise.enterprise_id);
  if (!Number.isSafeInteger(id)) throw badRequest('Not an enterprise');
  return id;
};

/** Takes {enterpriseId, pageName, page, type, updateColums, leaveOut} and a workbook whose first row names the fields. */
const importInto = (path: string, into?: string): Route =>
  route('POST', path, {
    ownTransactions: true,
    async handle(work, { body, files }) {
      const enterpriseId = enterpriseIdFrom(body['enterpriseId'], work);
      const collection = await importable(into ?? body['pageName'], enterpriseId, work);
      const file = files.find(({ part, size }) => part === 'excelFile' && size);
      if (!file) throw badRequest('No workbook came with the request');
      const change = body['type'] === 'update' ? [body['updateColums'] ?? []].flat().map(String) : undefined;
      const page = body['page'] ? String(body['page']) : undefined;
      const { mailer } = work.server;
      const unsentBefore = mailer.unsentOf(work.caller.profileId);
      const { report, refused, created, changed } = await importRows(
        await readWorkbook(await readFile(file.path)),
        {
          collection,
          enterpriseId,
          change,
          language: await languageOfCaller(work),
          page,
          leavesOut: body['leaveOut'] === true,
        },
        work,
      );
      const time = work.now.toISOString().slice(0, 19).replace(/\D/g, '-');
      const name = `${collection.core.path}-import-${time}.xlsx`;
      const kept = await keepReport(work, name, await writeWorkbook('Import', report));
      const mails = mailer.waitingOf(work.caller.profileId);
      const unsent = mailer.unsentOf(work.caller.profileId) - unsentBefore;
      return { ...kept, rows: report.rows.length, refused, created, changed, mails, unsent };
    },
  });

export default [
  importInto('api/v1/importsdataapi'),
  importInto('api/v1/userattributes/import', 'userattributes'),
  importInto('api/v1/userprofiles/importdata', 'userprofiles'),
  importInto('api/v1/groups/importdata', 'groups'),
  route('GET', 'api/v1/importdatasheets', {
    async handle(work, { query }) {
      const enterpriseId = enterpriseIdFrom(query['enterprise_id'], work);
      const page = query['pagename'] ?? '';
      const collection = await importable(page, enterpriseId, work);
      const { enterprise_name } = await enterpriseOf(work, enterpriseId);
      const name = `Tavrin-${enterprise_name}-${page.charAt(0).toUpperCase()}${page.slice(1)}DataForLoad-Template.xlsx`;
      const header = collection.import!.columns;
      const example = {
        header,
        rows: [await exampleRow(collection, enterpriseId, await languageOfCaller(work), work)],
      };
      return keepReport(work, name, await writeWorkbook(page, { header, rows: [] }, { Example: example }));
    },
  }),
];
