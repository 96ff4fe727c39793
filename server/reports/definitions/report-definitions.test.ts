import { afterAll, expect, test } from 'vitest';
import { reportDefinition, type ReportDefinition } from '../../../domain/reports/report-definition.ts';
import { listRecords } from '../../engine/records/read-records.ts';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';

const { server, close } = await startServer(await newSettings());
afterAll(close);

test('the list of definitions names those that no longer fit their tables', async () => {
  const broken = await server.write(server.itself, async ({ records }) => {
    const first = (await records.first(reportDefinition, { path: 'enterprise.enterprise_id', is: 1 }))!;
    const report_query = '{ "tablename": "events", "columns": { "Name": "titel" } }';
    return records.update(reportDefinition, first._id, { report_query });
  });
  const { rows } = await server.read(server.itself, (work) =>
    listRecords(server.collection('reportdefinitions')!, { type: 'list', 'enterprise.enterprise_id': '1' }, work),
  );
  const faults = (rows as ReportDefinition[]).flatMap(({ _id, query_fault }) =>
    query_fault ? [[_id, query_fault]] : [],
  );
  expect(faults).toEqual([[broken._id, 'columns.Name: events has no column "titel"']]);
});
