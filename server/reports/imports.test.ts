import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import exceljs from 'exceljs';
import { afterAll, expect, test } from 'vitest';
import type { LookupCode } from '../../domain/admin/config/lookup-code.ts';
import type { ManagedProfile } from '../../domain/admin/users/user-profile.ts';
import type { Boat } from '../engine/testing/boat.ts';
import { startTestServer } from '../engine/testing/test-server.ts';
import type { Visitor } from '../engine/testing/visitor.ts';
import { readWorkbook, writeWorkbook, type Cell, type Sheet } from '../engine/reports/workbooks.ts';

// As much of the built app as the server reads.
const client = await mkdtemp(join(tmpdir(), 'client-'));
afterAll(() => rm(client, { recursive: true }));
await mkdir(join(client, 'assets', 'i18n'), { recursive: true });
const texts = {
  BOATS: { TOO_OLD: 'Boats from before {{year}} are for museums.' },
  COMMON_VALIDATION_MESSAGES: { VALID_REQUIRED: 'must not be blank' },
};
await writeFile(join(client, 'assets', 'i18n', 'en.json'), JSON.stringify(texts));
const spanish = {
  IMPORTS: {
    RESULT: 'Resultado',
    CREATED: 'Creado',
    REFUSED: 'Rechazado: {{reason}}',
    NOT_A_DATE: '«{{value}}» no es una fecha',
  },
  COMMON_FIELDS: { STATUS: 'Estado' },
  SPORTS: { BASKETBALL: 'Baloncesto' },
  COMMON_VALIDATION_MESSAGES: { VALID_MAX_LENGTH: 'Como máximo {{length}} {{length|carácter|caracteres}}' },
};
await writeFile(join(client, 'assets', 'i18n', 'sp.json'), JSON.stringify(spanish));

const server = await startTestServer({ CLIENT_DIR: client });
const [admin, member, harbour] = await Promise.all([
  server.signIn('ridge.admin'),
  server.signIn('ridge.athlete'),
  server.signIn('harbour.admin'),
]);

const form = (visitor: Visitor, description: object, file: Uint8Array<ArrayBuffer>) =>
  visitor.form(['importsData', description], ['excelFile', 'boats.xlsx', file]);
const sheet = async (...[header, ...rows]: readonly (readonly Cell[])[]) =>
  Uint8Array.from(await writeWorkbook('Boats', { header: header as string[], rows }));

const stored = (visitor: Visitor, fileName: string) =>
  fetch(`${server.address}static/${encodeURIComponent(fileName)}`, { headers: { token: visitor.token! } });
async function download(visitor: Visitor, fileName: string) {
  const response = await stored(visitor, fileName);
  return response.ok ? readWorkbook(Buffer.from(await response.arrayBuffer())) : response.status;
}
const importBoats = async (description: object, file: Uint8Array<ArrayBuffer>) => {
  const { fileName } = await admin.post<{ fileName: string }>(
    'importsdataapi',
    form(admin, { enterpriseId: 1, pageName: 'boats', ...description }, file),
  );
  const report = await download(admin, fileName);
  return { fileName, results: typeof report === 'number' ? report : report.rows.map((row) => row.at(-1)) };
};
const boatNamed = async (name: string) => (await admin.list<Boat>(`boats?search=${name}`)).rows[0];

test('what breaks a rule is reported in a sentence', async () => {
  const { results } = await importBoats(
    {},
    await sheet(['name', 'registration', 'launched_on'], ['Victory', 601, '1925-05-07']),
  );
  expect(results).toEqual(['Refused: launched_on: Boats from before 1950 are for museums.']);
});

test('good rows come in, bad ones are reported, and only who asked reads the report', async () => {
  const { fileName, results } = await importBoats(
    {},
    await sheet(
      ['name', 'registration', 'status', 'launched_on', 'is_afloat', 'length_m'],
      ['Aurora', 501, 'active', new Date('2020-05-01T00:00:00Z'), true, 9.5],
      ['Borealis', '502', 'Sunk'],
      ['Titanic', 503],
      [undefined, 504],
      ['Corona', 501],
      ['Delta', 505, undefined, '2021-06-30', 'No', '7.125%'],
      ['Echo', 506, undefined, '30.06.2021'],
      ['Foxglove', 507, undefined, 44377],
    ),
  );
  expect(results).toEqual([
    'Created',
    'Refused: Not a value of status: Sunk. Choose from Active, Inactive, Deactivated',
    'Refused: This boat sinks Titanic',
    'Refused: name: must not be blank',
    'Refused: The record exists already',
    'Created',
    'Refused: Not a clear date: 30.06.2021. Write it like 31-Mar-2026',
    'Refused: Not a clear date: 44377. Write it like 31-Mar-2026',
  ]);
  const aurora = await boatNamed('Aurora');
  expect(aurora).toMatchObject({
    registration: '501',
    status: { lookup_name: 'ACTIVE' },
    launched_on: '2020-05-01T00:00:00.000Z',
    is_afloat: true,
    length_m: 9.5,
    trips: 0,
    enterprise: { enterprise_id: 1 },
    created_by: { f_name: 'Rita' },
  });
  expect((await admin.list('boats')).totalCount).toBe(2);
  expect(await download(member, fileName)).toBe(404);
});

test('columns that nothing reads are named first, and left out when the importer knows', async () => {
  const file = await sheet(['name', 'registration', 'launched on', 'Result'], ['Gannet', 710, '2020-05-01', 'Created']);
  const boats = { enterpriseId: 1, pageName: 'boats' };
  const refusal = { message: 'These columns are not read: launched on', text: 'REFUSALS.COLUMNS_UNREAD' };
  expect(await admin.ask('POST', 'importsdataapi', form(admin, boats, file))).toMatchObject({
    status: 400,
    body: refusal,
  });
  expect(await boatNamed('Gannet')).toBeUndefined();
  expect((await importBoats({ leaveOut: true }, file)).results).toEqual(['Created']);
});

test('an update changes the named columns of records that are there; lines of a list come one a row', async () => {
  await admin.post('boats', { name: 'Elektra', registration: '600', length_m: 10 });
  const { results } = await importBoats(
    { type: 'update', updateColums: 'crew' },
    await sheet(
      ['registration', 'crew.name', 'crew.role', 'length_m'],
      [600, 'Kim', 'cook', 50],
      ['600', 'Lee', 'mate'],
      [999, 'Ann', 'mate'],
    ),
  );
  expect(results).toEqual(['Changed', 'Changed', 'Refused: There is no such record']);
  expect(await boatNamed('Elektra')).toMatchObject({
    length_m: 10,
    crew: [
      { name: 'Kim', role: 'cook' },
      { name: 'Lee', role: 'mate' },
    ],
  });
});

/** The header and the row of a template's second sheet. */
async function exampleIn(visitor: Visitor, fileName: string): Promise<Cell[][]> {
  const workbook = new exceljs.Workbook();
  await workbook.xlsx.load(await (await stored(visitor, fileName)).arrayBuffer());
  const [, example] = workbook.worksheets;
  const width = example!.getRow(1).cellCount;
  return [1, 2].map((place) =>
    Array.from({ length: width }, (_, i) => (example!.getRow(place).getCell(i + 1).value ?? undefined) as Cell),
  );
}

test('a template names the columns that a sheet may have, and has an example that can be imported', async () => {
  const { fileName } = await admin.get<{ fileName: string }>('importdatasheets?enterprise_id=1&pagename=boats');
  expect(fileName).toBe('Tavrin-Ridge School-BoatsDataForLoad-Template.xlsx');
  expect(await download(admin, fileName)).toMatchObject({
    header: ['registration', 'name', 'length_m', 'is_afloat', 'launched_on', 'status', 'crew.name', 'crew.role'],
    rows: [],
  });
  expect((await importBoats({}, await sheet(...(await exampleIn(admin, fileName))))).results).toEqual(['Created']);
});

test('in a new enterprise, each example comes in, or its refusal names the column to fill in', async () => {
  const platform = await server.signIn('super.admin');
  const { _id: enterpriseId } = await platform.post('enterprises', { enterprise_name: 'Mill', short_name: 'Mill' });
  const isBlank = (column: string) => `Refused: ${column}: must not be blank`;
  const expected = {
    users: 'Created',
    groups: 'Refused: The organizer is missing',
    teachers: 'Created',
    userattributes: isBlank('user_account'),
    workResources: 'Created',
    workSkillElements: 'Created',
    crmSalesReps: 'Created',
    crmAccounts: 'Created',
    crmOpportunities: 'Created',
    crmQuotes: 'Created',
    workProjects: isBlank('client.client_name'),
    workTickets: isBlank('project.project_number'),
    workTasks: isBlank('task_number'),
    infraElements: isBlank('device_number'),
  };
  const updates: Record<string, string> = { workTasks: 'resource_assignments', infraElements: 'infra_assignments' };
  const results: Record<string, unknown> = {};
  for (const pageName of Object.keys(expected)) {
    const { fileName } = await platform.get<{ fileName: string }>(
      `importdatasheets?enterprise_id=${enterpriseId}&pagename=${pageName}`,
    );
    const change = updates[pageName] && { type: 'update', updateColums: updates[pageName] };
    const file = await sheet(...(await exampleIn(platform, fileName)));
    const reply = await platform.post<{ fileName: string }>(
      'importsdataapi',
      form(platform, { enterpriseId, pageName, ...change }, file),
    );
    results[pageName] = ((await download(platform, reply.fileName)) as Sheet).rows[0]!.at(-1);
  }
  expect(results).toEqual(expected);
});

test('the report is in the importer’s language, and can be corrected and imported', async () => {
  const [{ _id: me }] = (await admin.list<ManagedProfile>('userprofiles?search=ridge.admin')).rows as [ManagedProfile];
  const speak = (language_id: number, language_code: string) =>
    admin.put(`userprofiles/${me}`, { preferences: { default_language: { language_id, language_code } } });
  await speak(3, 'sp');
  const rows = [
    ['Gadwall', 701, '2021-06-30', 'No', 'Creado'],
    ['Heron', 702, 'soon', 'Sí'],
    ['I'.repeat(41), 703],
  ];
  const { fileName, results } = await importBoats(
    {},
    await sheet(['name', 'registration', 'launched_on', 'is_afloat', 'Result'], ...rows),
  );
  expect(results).toEqual([
    'Creado',
    'Rechazado: «soon» no es una fecha',
    'Rechazado: name: Como máximo 40 caracteres',
  ]);
  expect(await download(admin, fileName)).toMatchObject({
    header: ['name', 'registration', 'launched_on', 'is_afloat', 'Resultado'],
  });
  const flags = await sheet(['name', 'registration', 'is_afloat'], ['Ibis', 704, 'Sí'], ['Jacana', 705, 'కాదు']);
  expect((await importBoats({}, flags)).results).toEqual(['Creado', 'Creado']);
  expect([await boatNamed('Ibis'), await boatNamed('Jacana')]).toMatchObject([
    { is_afloat: true },
    { is_afloat: false },
  ]);
  const person = ['pilot', 'Ivo', 'Rowe', 'ivo@example.org', 'Pilots'];
  const people = await sheet(['user_account', 'f_name', 'l_name', 'email', 'user_type'], person);
  expect((await importBoats({ pageName: 'users' }, people)).results).toEqual([expect.stringContaining('Deportistas')]);

  const template = await admin.get<{ fileName: string }>('importdatasheets?enterprise_id=1&pagename=users');
  expect((await exampleIn(admin, template.fileName))[1]).toContain('Miembro');
  const player = await sheet(
    ['user_account', 'f_name', 'l_name', 'email', 'user_role', 'sport'],
    ['hoops', 'Uma', 'Ek', 'uma@example.org', 'Miembro', 'baloncesto'],
  );
  expect((await importBoats({ pageName: 'users' }, player)).results).toEqual(['Creado']);
  await speak(1, 'en');
});

test('dates are read in the importer’s own form; a shared e-mail address is named, and no obstacle', async () => {
  const formats = await admin.list<LookupCode>('lookupcodes?lookupType.lookup_type_name=DATE_FORMATS');
  const { _id, lookup_name } = formats.rows.find((one) => one.lookup_name === 'DD.MM.YYYY')!;
  const [{ _id: me }] = (await admin.list<ManagedProfile>('userprofiles?search=ridge.admin')).rows as [ManagedProfile];
  await admin.put(`userprofiles/${me}`, { preferences: { default_date_format: { lookup_id: _id, lookup_name } } });
  const person = (name: string) => [`sheet.${name}`, name, 'Rowe', 'rowe@example.org', 'Athletes', '03.04.1985'];
  const { results } = await importBoats(
    { pageName: 'users' },
    await sheet(
      ['user_account', 'f_name', 'l_name', 'email', 'user_type', 'date_of_birth'],
      person('Ada'),
      person('Bo'),
    ),
  );
  expect(results).toEqual(['Created', 'Created · Same e-mail address: Ada Rowe']);
  const { rows } = await admin.list<ManagedProfile>('userprofiles?type=list&mobileStatus=true&search=Rowe');
  const births = await Promise.all(rows.map((one) => admin.get<ManagedProfile>(`userprofiles/${one._id}`)));
  expect(births.map((one) => one.date_of_birth)).toEqual(Array(2).fill('1985-04-03T00:00:00.000Z'));
});

test('what can not be imported is refused as a whole', async () => {
  const good = await sheet(['name', 'registration'], ['Foxtrot', 700]);
  const old = Uint8Array.from('\xd0\xcf\x11\xe0\xa1\xb1\x1a\xe1', (letter) => letter.charCodeAt(0));
  const boats = { enterpriseId: 1, pageName: 'boats' };
  const post = (visitor: Visitor, description: object, file = good) =>
    visitor
      .ask('POST', 'importsdataapi', form(visitor, description, file))
      .then(({ status, body }) => [status, (body as Error).message]);
  expect(
    await Promise.all([
      post(admin, boats, old),
      post(admin, boats, good.slice(0, 200)),
      post(admin, boats, Uint8Array.from([1, 2, 3])),
      sheet(['name'], ['Foxtrot']).then((file) => post(admin, boats, file)),
      sheet(['name', 'registration']).then((file) => post(admin, boats, file)),
      post(admin, { ...boats, pageName: 'lookupcodes' }),
      post(admin, { ...boats, pageName: 'nothings' }),
      post(member, boats),
      post(harbour, boats),
    ]),
  ).toEqual([
    [400, 'This is a workbook of the old kind: save it as .xlsx'],
    [400, 'The workbook can not be read'],
    [400, 'This is no workbook'],
    [400, 'The sheet has no column registration'],
    [400, 'The first sheet has no rows below its header'],
    [400, 'Nothing can be imported here'],
    [404, 'Not found'],
    [403, 'Not allowed'],
    [403, 'Not allowed'],
  ]);
  expect(await boatNamed('Foxtrot')).toBeUndefined();
});

test.for(['..%2f..%2fsigning-key', '.hidden', 'a%5cb', 'other.xlsx'])('no report is called %s', async (name) => {
  expect((await admin.ask('GET', `/static/${name}`)).status).toBe(404);
  expect((await server.visitor.ask('GET', `/static/${name}`)).status).toBeGreaterThanOrEqual(401);
});

test("a list's report is in the language that its reader has the app in", async () => {
  const reported = async (language: string) => {
    const { fileName } = await admin.get<{ fileName: string }>(`boats?type=report&language=${language}`);
    const { header, rows } = (await download(admin, fileName)) as Sheet;
    return [header[1], [...new Set(rows.map((row) => row[2]))].sort()];
  };
  expect(await reported('sp')).toEqual(['Estado', expect.arrayContaining(['Sí'])]);
  expect(await reported('../../sp')).toEqual(['Status', expect.arrayContaining(['Yes'])]);
});
