/*
 * Tests against a running server that report definitions are checked when listed and that an
 * enterprise's first reports are translated and still valid.
 */
import { afterAll, expect, test } from 'vitest';
import { enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import { reportDefinition, type ReportDefinition } from '../../../domain/reports/report-definition.ts';
import { listRecords } from '../../engine/records/read-records.ts';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';
import { addFirstDefinitions } from './first-definitions.ts';

/**
 * Both tests share this server and its data. They do not disturb each other, as the first changes
 * enterprise 1 and the second enterprise 2.
 */
const { server, close } = await startServer(await newSettings());
afterAll(close);

test('the list of definitions names those that no longer fit their tables', async () => {
  const broken = await server.write(server.itself, async ({ records }) => {
    const first = (await records.first(reportDefinition, { path: 'enterprise.enterprise_id', is: 1 }))!;
    // The column "titel" does not exist in events; the rest of the query is well formed, so this
    // is the one fault to report.
    const report_query = '{ "tablename": "events", "columns": { "Name": "titel" } }';
    return records.update(reportDefinition, first._id, { report_query });
  });
  const { rows } = await server.read(server.itself, (work) =>
    listRecords(server.collection('reportdefinitions')!, { type: 'list', 'enterprise.enterprise_id': '1' }, work),
  );
  const faults = (rows as ReportDefinition[]).flatMap(({ _id, query_fault }) =>
    query_fault ? [[_id, query_fault]] : [],
  );
  // Comparing the whole list also proves that the other definitions of the enterprise show no
  // fault.
  expect(faults).toEqual([[broken._id, 'columns.Name: events has no column "titel"']]);
});

test('the first reports of an enterprise are in its language, and can be run', async () => {
  const preferences = { default_language: { language_id: 4, language_name: 'TELUGU', language_code: 'te' } };
  await server.write(server.itself, async (work) => {
    // The language has to be stored first, since addFirstDefinitions reads the preferences from
    // the records and not from its argument.
    const { enterprise: own } = await work.records.update(enterprise, 2, { preferences });
    await addFirstDefinitions({ enterprise: own, work });
  });
  const { rows } = await server.read(server.itself, (work) =>
    listRecords(server.collection('reportdefinitions')!, { type: 'list', 'enterprise.enterprise_id': '2' }, work),
  );
  // For arrays toMatchObject also compares the length, so there must be exactly these two reports.
  expect(rows).toMatchObject([{ report_name: 'ఈవెంట్‌లు, నమోదులు' }, { report_name: 'సభ్యుల జాబితా' }]);
  for (const { report_query, query_fault } of rows as ReportDefinition[]) {
    expect(query_fault).toBeUndefined();
    // Table and column names begin in lower case, so a capital Latin letter after a quote would be
    // a heading left in English.
    expect(report_query).not.toMatch(/"[A-Z]/);
  }
});
