import { expect, test } from 'vitest';
import { laidOver } from '../../../domain/admin/users/rights-matrix.ts';
import type { RoleRights } from '../../../domain/admin/users/role-rights.ts';
import type { WorkInfraElement } from '../../../domain/work/projects/infra-element.ts';
import type { WorkTask, WorkTicket } from '../../../domain/work/projects/work-item.ts';
import type { WorkProject } from '../../../domain/work/projects/work-project.ts';
import type { WorkResource } from '../../../domain/work/workforce/work-resource.ts';
import { type Cell, readWorkbook, writeWorkbook } from '../../engine/reports/workbooks.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [admin, employee, stranger] = await Promise.all([
  server.signIn('harbour.admin'),
  server.signIn('harbour.employee'),
  server.signIn('ridge.admin'),
]);

const rowsOf = async <T>(path: string, query: string) => (await admin.list<T>(`${path}?type=list&${query}`)).rows;
const find = async <T>(path: string, search: string) => (await rowsOf<T>(path, `search=${search}`))[0]!;
const idOf = async (name: string) => (await find<{ _id: number }>('workresources', name))._id;
const statusOf = async (path: string, body: object, method = 'PUT') => (await admin.ask(method, path, body)).status;
const code = (lookup_name: string) => ({ lookup_id: -1, lookup_name });
const [emil, kofi, yusuf] = await Promise.all([idOf('Torres'), idOf('Mensah'), idOf('Demir')]);

async function imported(pageName: string, updateColums: string | undefined, [header, ...rows]: readonly Cell[][]) {
  const file = Uint8Array.from(await writeWorkbook('Rows', { header: header as string[], rows }));
  const description = { enterpriseId: 3, pageName, ...(updateColums && { type: 'update', updateColums }) };
  const { fileName } = await admin.post<{ fileName: string }>(
    'importsdataapi',
    admin.form(['importsData', description], ['excelFile', 'rows.xlsx', file]),
  );
  const report = await fetch(`${server.address}static/${encodeURIComponent(fileName)}`, {
    headers: { token: admin.token! },
  });
  return (await readWorkbook(Buffer.from(await report.arrayBuffer()))).rows.map((row) => row.at(-1));
}

test("a project's history and totals are the server's", async () => {
  const sample = await find<WorkProject>('workprojects', 'P-102');
  const made = await admin.post<WorkProject>('workprojects', {
    ...sample,
    project_number: 'P-900',
    total_billed_hours: 99,
    project_leaders: [],
  });
  expect(made).toMatchObject({
    total_billed_hours: 0,
    project_status: [{ lookup_name: 'IN_PROGRESS', end_date: null }],
  });

  const path = `workprojects/${made._id}`;
  await admin.put(path, { project_status: [], current_status: made.current_status });
  const { project_status, current_status } = await admin.put<WorkProject>(path, { project_status: code('ON_HOLD') });
  expect(current_status.lookup_name).toBe('ON_HOLD');
  expect(project_status).toMatchObject([{ end_date: project_status[1]!.start_date }, { lookup_name: 'ON_HOLD' }]);
  expect(await statusOf('workprojects', sample, 'POST')).toBe(409);
});

test('a project keeps its client, lies in no circle, and has leaders in date order', async () => {
  const [parent, child, other] = await Promise.all(
    ['P-103', 'P-104', 'P-102'].map((number) => find<WorkProject>('workprojects', number)),
  );
  const leader = { work_resource_id: emil, start_date: '2026-03-02', end_date: '2026-03-01' };
  for (const body of [
    { parent_project: child!._id },
    { parent_project: parent!._id },
    { client: other!.client },
    { project_leaders: [leader] },
  ])
    expect(await statusOf(`workprojects/${parent!._id}`, body), JSON.stringify(body)).toBe(400);
});

test("a project is changed with Edit on projects; that on the single project's page is nothing without it", async () => {
  const members = (await rowsOf<RoleRights>('rolerightsbypage', 'limit=50')).find(
    ({ user_role, user_type_id }) => user_role.lookup_name === 'ENTERPRISE_END_USER' && !user_type_id,
  )!;
  const rights = `rolerightsbypage/${members._id}`;
  const { role_rights } = await admin.get<RoleRights>(rights);
  const path = `workprojects/${(await find<WorkProject>('workprojects', 'P-104'))._id}`;
  const change = async () => (await employee.ask('PUT', path, { percentage_completed: 7 })).status;
  expect(await change()).toBe(403);
  for (const [page, status] of [
    ['WORK_PROJECT', 403],
    ['WORK_PROJECTS', 200],
  ] as const) {
    const granted = new Map([page, `${page}/actions`, `${page}/actions/edit`].map((key) => [key, true]));
    await admin.put(rights, { role_rights: laidOver(role_rights, granted) });
    expect(await change(), page).toBe(status);
  }
  expect(await admin.get(path)).toMatchObject({ percentage_completed: 7 });
  await admin.put(rights, { role_rights });
  expect(await change()).toBe(403);
});

test('lists are narrowed to a person, a client or a project', async () => {
  const { _id, client } = await find<WorkProject>('workprojects', 'P-103');
  const numbers = async (path: string, query: string) =>
    (await rowsOf<Record<string, string>>(path, query)).map((row) => row[`${path.slice(4, -1)}_number`]).toSorted();
  expect(await numbers('workprojects', `work_resource_id=${await idOf('Solberg')}`)).toEqual(['P-102', 'P-104']);
  expect(await numbers('workprojects', `work_resource_id=${kofi}`)).toEqual(['P-102']);
  expect(await numbers('worktasks', `work_resource_id=${emil}`)).toEqual(['T-1011', 'T-1021', 'T-1031']);
  expect(await numbers('worktasks', `project.project_id=${_id}`)).toEqual(['T-1031', 'T-1032']);
  expect(await numbers('worktickets', `client.client_id=${client.client_id}`)).toEqual(['TK-2003']);
});

test('an assignment takes its role and pay type from the person, and a closed one keeps its end', async () => {
  const path = `worktasks/${(await find<WorkTask>('worktasks', 'T-1041'))._id}`;
  const save = async (...resource_assignments: object[]) =>
    (await admin.put<WorkTask>(path, { resource_assignments })).resource_assignments;
  const refusal = (...resource_assignments: object[]) => statusOf(path, { resource_assignments });
  const line = { work_resource_id: emil, effective_start_date: '2026-03-01T09:00:00.000Z' };

  expect(await refusal({ ...line, pay_type: { pay_setting_id: 987_654 } })).toBe(400);
  expect(await refusal(line, line)).toBe(409);
  const [open] = await save({ ...line, percentage_contribution: 60, employment_role: code('HR_MANAGER') });
  expect(open).toMatchObject({
    work_resource_name: 'Emil Torres',
    enabled: true,
    employment_role: { lookup_name: 'EMPLOYEE' },
    pay_type: { pay_type_name: 'Salary' },
  });

  const [closed] = await save({ ...open, percentage_contribution: '', effective_end_date: '2026-03-10T17:00:00.000Z' });
  expect(closed!.percentage_contribution).toBe(60);
  expect(await refusal({ ...closed, effective_end_date: '' })).toBe(400);
  const [same, added] = await save(closed!, { ...line, effective_start_date: '2026-03-11T09:00:00.000Z' });
  expect(same!.last_updatedAt).toBe(closed!.last_updatedAt);
  expect(added).not.toHaveProperty('percentage_contribution');
});

test('pay types are told, by name only, to those who assign people', async () => {
  const path = `worktasks?type=paytypes&work_resource_id=${kofi}`;
  expect(await admin.get(path)).toEqual({
    rows: [{ pay_type: { pay_setting_id: expect.any(Number), pay_type_name: 'Salary' } }],
  });
  expect((await employee.ask('GET', path)).status).toBe(403);
  expect((await stranger.ask('GET', path)).status).toBe(404);
});

test("an import changes and adds a task's lines, keeps the others, and says why rows fail", async () => {
  const header = [
    'work_resource_name',
    'percentage_contribution',
    'effective_start_date',
    'effective_end_date',
    'task_role',
  ];
  expect(
    await imported('workTasks', 'resource_assignments', [
      ['task_number', ...header.map((name) => `resource_assignments.${name}`)],
      ['T-1021', 'Yusuf Demir', 35],
      ['T-1021', 'Kofi Mensah', 15, '2026-05-04', undefined, 'Tester'],
      ['T-1021', 'Kofi Mensah', '1,250', '2026-05-04'],
      ['T-1022', 'Kofi Mensah', 10, '2199-01-01'],
      ['T-1023', 'Nobody Known'],
      ['T-1024', 'Kofi Mensah', 10, '2026-05-04', '2026-05-03'],
      ['T-011', 'Kofi Mensah'],
    ]),
  ).toEqual([
    'Changed',
    'Changed',
    'Refused: Not a clear number: 1,250. Write it like 1234.5',
    'Refused: Kofi Mensah has a line for that time already',
    'Refused: There is no work resource called Nobody Known',
    'Refused: The line of Kofi Mensah ends before it starts',
    'Refused: There is no such record',
  ]);
  expect((await find<WorkTask>('worktasks', 'T-1021')).resource_assignments).toMatchObject([
    { work_resource_id: emil, percentage_contribution: 50 },
    { work_resource_id: yusuf, percentage_contribution: 35 },
    // At midnight in Hamburg.
    {
      work_resource_id: kofi,
      enabled: true,
      task_role: { lookup_name: 'TESTER' },
      effective_start_date: '2026-05-03T23:00:00.000Z',
    },
  ]);
});

test('projects and tickets are imported by the names of what they refer to', async () => {
  const sheet = (...records: Record<string, Cell>[]) => [
    Object.keys(records[0]!),
    ...records.map((one) => Object.values(one)),
  ];
  const shared = (word: string, type: string, category: string) => ({
    [`${word}_name`]: 'Dry dock gate',
    [`${word}_short_name`]: 'Gate',
    [`${word}_description`]: 'New seals',
    [`${word}_type`]: type,
    [`${word}_category`]: category,
    [`${word}_priority`]: 'Low',
    [`${word}_severity`]: 'Minor',
    [`${word}_on_track_status`]: 'On track',
    department: 'Operations',
    currency: 'EUR',
    percentage_completed: 0,
  });
  const project = {
    project_number: 'P-901',
    ...shared('project', 'Retainer', 'Maintenance'),
    current_status: 'New',
    'client.client_name': 'Elbe Ferries',
    'project_leaders.work_resource_name': 'Stefan Vogel',
    'project_leaders.start_date': '2026-05-04',
  };
  expect(
    await imported(
      'workProjects',
      undefined,
      sheet(project, { ...project, project_number: 'P-902', 'client.client_name': 'Hillside Cricket Academy' }),
    ),
  ).toEqual(['Created', 'Refused: There is no such record']);

  const ticket = {
    ticket_number: 'TK-901',
    ...shared('ticket', 'Incident', 'Hardware'),
    ticket_status: 'New',
    'project.project_number': 'P-901',
    'resource_assignments.work_resource_name': 'Nadia Brandt',
  };
  expect(await imported('workTickets', undefined, sheet(ticket, { ...ticket, ticket_number: 'TK-2001' }))).toEqual([
    'Created',
    'Refused: The record exists already',
  ]);
  expect(await find<WorkTicket>('worktickets', 'TK-901')).toMatchObject({
    client: { client_name: 'Elbe Ferries' },
    resource_assignments: [{ work_resource_name: 'Nadia Brandt' }],
  });
  const lines = ['Approver', 'Juggler'].map((role) => ({
    ...ticket,
    ticket_number: 'TK-902',
    'resource_assignments.task_role': role,
  }));
  expect(await imported('workTickets', undefined, sheet(...lines))).toEqual([
    'Refused, because row 3 is',
    expect.stringMatching(/^Refused: Not a value of [\w.]+: Juggler/),
  ]);
});

test('a device has one number, one open line per person, and a history that stays', async () => {
  const device = async () => (await rowsOf<WorkInfraElement>('workinfraelements', 'device_number=HW-0012'))[0]!;
  const { _id, statuses, infra_assignments, ...rest } = await device();
  const path = `workinfraelements/${_id}`;
  const line = { effective_start_date: '2199-01-01' };
  expect(await statusOf('workinfraelements', rest, 'POST')).toBe(409);
  expect(await statusOf(path, { infra_assignments: [...infra_assignments, { ...line, assigned_to: emil }] })).toBe(409);
  expect(await statusOf(path, { statuses: statuses.slice(1) })).toBe(403);
  await admin.put(path, { statuses: [...statuses, { ...line, status: code('RETIRED') }] });

  expect(
    await imported('infraElements', 'infra_assignments', [
      ['device_number', 'infra_assignments.assigned_to.work_resource_name', 'infra_assignments.effective_end_date'],
      ['HW-0012', 'Emil Torres', '2199-01-01'],
      ['HW-0012', 'Kofi Mensah'],
      ['RS-004', 'Kofi Mensah'],
    ]),
  ).toEqual(['Changed', 'Changed', 'Refused: There is no such record']);
  expect(await device()).toMatchObject({
    status: { lookup_name: 'RETIRED' },
    infra_assignments: [
      infra_assignments[0]!,
      { effective_end_date: '2199-01-01T00:00:00.000Z' },
      { assigned_to: { work_resource_id: kofi } },
    ],
  });
  const again = { effective_start_date: '2199-02-01', assigned_to: emil };
  const lines = [...(await device()).infra_assignments, again];
  expect([
    await statusOf(path, { infra_assignments: lines }),
    await statusOf(path, { infra_assignments: [...lines, again] }),
  ]).toEqual([200, 409]);

  const heldByKofi = async () =>
    (await admin.get<WorkResource>(`workresources/${kofi}`)).devices!.map(({ device_number }) => device_number);
  expect(await heldByKofi()).toContain('HW-0012');
  const returned = lines.map((line) => ({ ...line, effective_end_date: line.effective_start_date }));
  await admin.put(path, { infra_assignments: returned });
  expect(await heldByKofi()).not.toContain('HW-0012');
  // The form sends these lines back, also that of somebody who doesn't see the inventory.
  expect(await statusOf(`workresources/${kofi}`, { devices: [{ device_id: 1 }] })).toBe(200);
});
