import { readFile } from 'node:fs/promises';
import { afterAll, expect, test } from 'vitest';
import { laidOver } from '../../../domain/admin/users/rights-matrix.ts';
import type { RoleRights } from '../../../domain/admin/users/role-rights.ts';
import type { ReportDefinition } from '../../../domain/reports/report-definition.ts';
import { reportSubmission, type Report, type ReportSubmission } from '../../../domain/reports/report-submission.ts';
import type { Provided } from '../../engine/areas.ts';
import { collection } from '../../engine/records/collection.ts';
import { inState } from '../../engine/records/transitions.ts';
import { readWorkbook } from '../../engine/reports/workbooks.ts';
import { startServer } from '../../engine/start-server.ts';
import { boat } from '../../engine/testing/boat.ts';
import { eventually } from '../../engine/testing/eventually.ts';
import { newSettings } from '../../engine/testing/first-data.ts';
import { Visitor } from '../../engine/testing/visitor.ts';
import { dumpOf } from './run-submission.ts';

/** Reading boats waits at this gate, which keeps a run under way. */
const [reached, gate] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
const boats = collection(boat, {
  async present({ request }) {
    if (!request) return;
    reached.resolve();
    await gate.promise;
  },
});
const running = await startServer(await newSettings(), [boats as unknown as Provided]);
afterAll(() => running.close());
const { server, address } = running;
const signIn = (account: string) => new Visitor(address).signIn(account, 'secret');
const [admin, member, harbour] = [
  await signIn('ridge.admin'),
  await signIn('ridge.member'),
  await signIn('harbour.admin'),
];

const definitions = async (who: Visitor) => (await who.list<ReportDefinition>('reportdefinitions')).rows;
const [events, people] = (await definitions(admin)) as [ReportDefinition, ReportDefinition];
const code = async (type: string, place: number) => ({
  lookup_id: (await admin.get<{ ID: number }[]>(`queryvalues?tablename=LOOKUP_CODES&column=${type}`))[place]!.ID,
});
const define = (report_query: string, more = {}) =>
  admin.ask('POST', 'reportdefinitions', { ...people, _id: undefined, parameters: [], report_query, ...more });
const submit = (who: Visitor, { _id }: ReportDefinition, more = {}) =>
  who.post<ReportSubmission>('reportsubmissions', { report_id: _id, ...more });
const finished = (who: Visitor, { _id }: ReportSubmission) =>
  eventually(async () => {
    const run = await who.get<ReportSubmission>(`reportsubmissions/${_id}`);
    expect(run.submission_end_date).toBeDefined();
    return run;
  });
const download = (who: Visitor, run: ReportSubmission) =>
  fetch(`${address}/${run.report_dump_path}/${encodeURIComponent(run.report_dump_name!)}`, {
    headers: { token: who.token! },
  });
const inHours = (hours: number) => new Date(Date.now() + hours * 3_600_000).toISOString();

test('a member runs a report with a value, and alone gets its workbook', async () => {
  const me = (await submit(member, people, { parameters: [{ parameter_name: 'name', param_value: 'no such name' }] }))
    .run_by;
  const parameters = [{ parameter_name: 'name', param_value: me.l_name }];
  const run = await finished(member, await submit(member, people, { parameters, status: 'COMPLETED', recCount: 99 }));
  const sheet = await readWorkbook(Buffer.from(await (await download(member, run)).arrayBuffer()));
  expect(sheet.header).toEqual(['Last name', 'First name', 'Role', 'Status']);
  expect(sheet.rows.map((row) => row.slice(0, 2))).toContainEqual([me.l_name, me.f_name]);
  expect(sheet.rows.every(([name]) => String(name).includes(me.l_name))).toBe(true);
  expect(await member.get<Report>(`reports/${people._id}`)).toMatchObject({
    status: run.status,
    recCount: sheet.rows.length,
  });
  expect([(await download(admin, run)).status, (await download(harbour, run)).status]).toEqual([404, 404]);

  const other = await signIn('ridge.athlete');
  expect((await other.list(`reportsubmissions?report.report_id=${people._id}`)).rows).toEqual([]);
  expect((await other.get<Report>(`reports/${people._id}`)).status).toBe('');
});

test("administrators see others' runs as long as they see the definitions", async () => {
  const office = await signIn('ridge.office');
  const { _id } = await finished(member, await submit(member, people));
  const isSeen = () =>
    Promise.all([office, admin].map(async (who) => (await who.ask('GET', `reportsubmissions/${_id}`)).status));
  expect(await isSeen()).toEqual([200, 200]);
  const { rows } = await admin.list<RoleRights>('rolerightsbypage?type=list');
  const place = `rolerightsbypage/${rows.find((one) => one.user_role.lookup_name === 'ADMIN')!._id}`;
  const { role_rights } = await admin.get<RoleRights>(place);
  await admin.put(place, { role_rights: laidOver(role_rights, new Map([['REPORT_DEFINITIONS', false]])) });
  expect(await isSeen()).toEqual([404, 200]);
  expect((await office.get<Report>(`reports/${people._id}`)).status).toBe('');
});

test('the sample definitions find records, and are the examples of the guide', async () => {
  const guide = await readFile(new URL('../../../docs/queries.md', import.meta.url), 'utf8');
  for (const definition of await definitions(harbour)) {
    expect(guide).toContain(definition.report_query);
    expect((await finished(harbour, await submit(harbour, definition))).recCount).toBeGreaterThan(1);
  }
});

test('a faulty definition is refused when it is saved', async () => {
  expect((await define('{ "tablename": "events", "columns": { "Name": "titel" } }')).body).toMatchObject({
    code: 'QUERY_FAULT',
    moreInfo: 'columns.Name: events has no column "titel"',
  });
  expect((await define('', { parameters: people.parameters })).status).toBe(400);
  const comments = '{ "tablename": "postcomments", "columns": { "Comments": { "count": true } } }';
  expect((await define(comments)).body).toMatchObject({ code: 'QUERY_FAULT' });
});

test.each([
  ['a mandatory value left empty', { parameters: [{ parameter_name: 'since', param_value: '' }] }, 400],
  ['a day that there is not', { parameters: [{ parameter_name: 'until', param_value: '2027-02-30' }] }, 400],
  ['a schedule without a period', { scheduled: true }, 400],
  ['an end before the start', { schedule_start_date: inHours(2), schedule_end_date: inHours(1) }, 400],
  ["another enterprise's report", { report_id: (await definitions(harbour))[0]!._id }, 404],
])('a submission with %s is refused', async (_what, more, status) => {
  expect((await member.ask('POST', 'reportsubmissions', { report_id: events._id, ...more })).status).toBe(status);
});

test("a run has its submitter's rights, and says so when they don't suffice", async () => {
  const ledger = (await define('{ "tablename": "financeglaccttrx", "columns": ["debit_amount"] }'))
    .body as ReportDefinition;
  const isOffered = async (who: Visitor) =>
    (await who.list<Report>('reports?type=list')).rows.some(({ _id }) => _id === ledger._id);
  expect([await isOffered(member), await isOffered(admin)]).toEqual([false, true]);
  expect(await finished(member, await submit(member, ledger))).toMatchObject({
    status: { lookup_name: 'FAILED' },
    failure: { reason: 'RIGHTS' },
  });
  expect((await finished(admin, await submit(admin, ledger))).status.lookup_name).toBe('COMPLETED');
});

test('a schedule queues its next run with the dates moved on, until that is cancelled', async () => {
  const first = await submit(member, events, {
    parameters: [{ parameter_name: 'since', param_value: '2026-01-31' }],
    scheduled: true,
    periodicity_count: 2,
    periodicity_type: await code('REPORT_SUB_PERIODICITY_TYPES', 1),
    interval_application: await code('REPORT_SUB_INTERVAL_APPLICATION', 1),
    schedule_end_date: inHours(100),
    increment_date_param: true,
  });
  await finished(member, first);
  const [next] = (await member.list<ReportSubmission>(`reportsubmissions?report.report_id=${events._id}`)).rows;
  expect([next!.status.lookup_name, next!.parameters[0]!.param_value]).toEqual(['PENDING', '2026-02-02']);
  expect(Date.parse(next!.due_at) - Date.parse(first.due_at)).toBe(48 * 3_600_000);
  const cancel = async ({ _id }: ReportSubmission) =>
    (await member.ask('PATCH', `reportsubmissions/${_id}`, { status: 'CANCELLED' })).status;
  expect([await cancel(next!), await cancel(next!), await cancel(first)]).toEqual([200, 409, 409]);
});

test('a schedule outlasts the days on which its submitter is inactive', async () => {
  const other = await signIn('ridge.athlete');
  const { _id, run_by } = await submit(other, events, {
    parameters: [{ parameter_name: 'since', param_value: '2026-01-31' }],
    scheduled: true,
    periodicity_count: 1,
    periodicity_type: await code('REPORT_SUB_PERIODICITY_TYPES', 1),
    interval_application: await code('REPORT_SUB_INTERVAL_APPLICATION', 1),
    schedule_start_date: inHours(1),
    schedule_end_date: inHours(100),
  });
  const turn = (lookup_name: string) =>
    admin.put(`userprofiles/${run_by.user_profile_id}`, { status: { lookup_id: -1, lookup_name } });
  await turn('INACTIVE');
  const due_at = inHours(0);
  await server.write(server.itself, ({ records }) => records.update(reportSubmission, _id, { due_at }));
  await eventually(async () => {
    const run = await admin.get<ReportSubmission>(`reportsubmissions/${_id}`);
    expect([run.status.lookup_name, run.due_at > due_at]).toEqual(['PENDING', true]);
  });
  await turn('ACTIVE');
});

test.each([
  [1, 'COMPLETED'],
  [3, 'FAILED'],
])('a run that restarts have cut off %i times is %s', async (attempts, status) => {
  const { _id, submission_end_date, ...model } = await finished(admin, await submit(admin, people));
  const cutOff = await server.write(server.itself, async (work) =>
    work.records.insert(reportSubmission, {
      ...model,
      ...(await inState(work, reportSubmission, 'RUNNING')),
      attempts,
    }),
  );
  expect((await finished(admin, cutOff)).status.lookup_name).toBe(status);
});

test('a run that is cancelled stays so, and leaves no file; then others have their turn first', async () => {
  await admin.post('boats', { name: 'Aurora' });
  const run = await submit(
    admin,
    (await define('{ "tablename": "boats", "columns": ["name"] }')).body as ReportDefinition,
  );
  const status = async () => (await admin.get<ReportSubmission>(`reportsubmissions/${run._id}`)).status.lookup_name;
  await reached.promise;
  expect(await status()).toBe('RUNNING');
  await admin.ask('PATCH', `reportsubmissions/${run._id}`, { status: 'CANCELLED' });
  const next = await submit(admin, people);
  const others = await submit(member, people);
  gate.resolve();
  // Runs take turns: once the next one is over, so is this.
  const [own, first] = [await finished(admin, next), await finished(member, others)];
  expect(first.submission_start_date! < own.submission_start_date!).toBe(true);
  expect([await status(), await server.privateFiles.read(dumpOf(run))]).toEqual(['CANCELLED', undefined]);
});
