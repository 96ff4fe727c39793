import { afterAll, expect, test } from 'vitest';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { StatDefinition } from '../../../domain/reports/statistics/stat-definition.ts';
import type { Provided } from '../../engine/areas.ts';
import { collection } from '../../engine/records/collection.ts';
import { startServer } from '../../engine/start-server.ts';
import { boat, type Boat } from '../../engine/testing/boat.ts';
import { newSettings } from '../../engine/testing/first-data.ts';
import { Visitor } from '../../engine/testing/visitor.ts';
import { runQuery, type RunOptions } from './run-query.ts';

const boats = collection(boat, {
  access: { read: 'members', write: 'own', fields: ['name'] },
  visible: ({ work: { caller } }) => ({
    any: [{ not: { path: 'tags', is: 'private' } }, { path: 'created_by._id', is: caller.profileId }],
  }),
  hidden: ({ work: { caller }, record: one }) =>
    one?.created_by?._id === caller.profileId ? [] : one ? ['length_m', 'notes'] : ['notes'],
});
const running = await startServer(await newSettings(), [boats as unknown as Provided]);
afterAll(() => running.close());
const { server } = running;
const signIn = (account: string) => new Visitor(running.address).signIn(account, 'secret');
const [admin, member, harbour] = [
  await signIn('ridge.admin'),
  await signIn('ridge.member'),
  await signIn('harbour.admin'),
];

const statuses = await admin.get<{ ID: number; NAME: string }[]>(
  'queryvalues?tablename=LOOKUP_CODES&column=USER_STATUSES',
);
const status = { lookup_id: statuses.find(({ NAME }) => NAME === 'Active')!.ID, lookup_name: 'ACTIVE' };
const repairs = (...costs: number[]) => costs.map((cost, i) => ({ work: `Work ${i}`, cost }));
const FLEET = [
  {
    name: 'Aurora',
    places: 4,
    length_m: 9,
    status,
    repairs: repairs(0.1, 0.2),
    launched_on: '2020-05-01',
    radio_key: 'k',
  },
  { name: 'borealis', places: 12, length_m: 12.5, status, is_afloat: true, launched_on: '2020-05-31' },
  // Already the 2nd of October at Ridge, which is five and a half hours ahead.
  { name: 'Cirrus', places: 100, length_m: 30, laid_up_at: '2021-10-01T20:00:00.000Z', tags: ['private'] },
];
const stored: Boat[] = [];
for (const one of FLEET) stored.push(await admin.post<Boat>('boats', one));
await admin.put(`boats/${stored[1]!._id}`, { mother_ship: stored[0]!._id });
await harbour.post('boats', { name: 'Tug' });

async function rows(who: Visitor, query: object, options: RunOptions = {}) {
  const caller = (await server.sessions.caller(server.database, who.token!, new Date()))!;
  const script = `const dynamicParams = ['a', 'b'];\n${JSON.stringify({ tablename: 'boats', columns: ['name'], ...query })}`;
  return (await server.read(caller, (work) => runQuery(work, script, options))).rows.map(Object.values);
}

test.each([
  [{ length_m: { from: 9, to: '$a' } }, { a: '12.5' }, 'Aurora borealis'],
  [{ places: { from: '$a' } }, {}, 'Aurora borealis Cirrus'],
  [{ name: { not: '$a' } }, { a: '' }, 'Aurora borealis Cirrus'],
  [{ name: '$a' }, { a: "' or 1=1 --" }, ''],
  [{ name: '$a' }, { a: 'aurora' }, 'Aurora'],
  [{ status: 'ACTIVE', is_afloat: false }, {}, 'Aurora'],
  [{ status: { not: '$a' } }, { a: String(status.lookup_id) }, 'Cirrus'],
  [{ mother_ship: stored[0]!._id }, {}, 'borealis'],
  [{ launched_on: { to: '2020-05-31' } }, {}, 'Aurora borealis'],
  [{ laid_up_at: '2021-10-02' }, {}, 'Cirrus'],
  [{ laid_up_at: { to: '2021-10-01' } }, {}, ''],
  [{ any: [{ name: { contains: 'REAL' } }, { launched_on: { set: false } }] }, {}, 'borealis Cirrus'],
  [{ created_by: { mine: true }, launched_on: { time: 'past' } }, {}, 'Aurora borealis'],
])('%j with %j matches "%s"', async (match, values, names) => {
  expect((await rows(admin, { match }, { values })).join(' ')).toBe(names);
});

test('groups, totals, names and order', async () => {
  const totals = { All: { count: true }, Cost: { sum: 'repairs.cost' }, Places: { average: 'places' } };
  expect(await rows(admin, { columns: { Status: 'status', ...totals }, group: ['Status'], sort: ['-All'] })).toEqual([
    ['Active', 2, 0.3, 8],
    [null, 1, 0, 100],
  ]);
  expect(await rows(admin, { columns: totals, match: { name: 'none' } })).toEqual([[0, 0, null]]);
  const columns = { Name: 'name', On: 'mother_ship', Month: { month: 'launched_on' }, Day: { day: 'laid_up_at' } };
  expect(await rows(admin, { columns, sort: ['-Name'], limit: 2 })).toEqual([
    ['Cirrus', null, null, '2021-10-02'],
    ['borealis', 'Aurora', '2020-05', null],
  ]);
});

test("a query sees what its caller's list shows, and nothing more", async () => {
  expect(await rows(member, { columns: ['name', 'length_m'] })).toEqual([
    ['Aurora', null],
    ['borealis', null],
  ]);
  expect(await rows(member, { columns: { All: { count: true } } })).toEqual([[2]]);
  expect(await rows(member, { columns: { Length: { sum: 'length_m' } } })).toEqual([[0]]);
  expect(await rows(member, { columns: { All: { count: true } }, match: { length_m: { from: 10 } } })).toEqual([[0]]);
  expect(await rows(harbour, { match: { any: [{ enterprise: 1 }, { name: 'Tug' }] } })).toEqual([['Tug']]);
  await expect(rows(harbour, {}, { enterpriseId: 1 })).rejects.toThrow('Not allowed');
  await expect(rows(member, { tablename: 'financeglaccttrx', columns: ['je_date'] })).rejects.toThrow('Not allowed');

  const values = 'queryvalues?tablename=boats&column=_id&displaycolumn=name&search=R';
  expect((await member.get<{ NAME: string }[]>(values)).map(({ NAME }) => NAME)).toEqual(['Aurora', 'borealis']);
  expect((await harbour.ask('GET', `${values}&enterprise.enterprise_id=1`)).status).toBe(403);
  expect((await admin.ask('GET', 'queryvalues?tablename=boats&column=radio_key')).status).toBe(409);
});

test("an administrator at home can't test the private fields of people where they are a plain member", async () => {
  const own = await member.list<UserProfile>('userprofiles?enterprise.enterprise_id=3');
  const role = (await harbour.list<UserProfile>('userprofiles')).rows[0]!.user_role;
  await server.write(server.itself, ({ records }) =>
    records.update(userProfile, own.rows[0]!._id, { user_role: role }),
  );
  const visiting = await new Visitor(running.address).signIn('ridge.member', 'secret', 3);
  const atRidge = (path: string) => visiting.ask('GET', `${path}&enterprise.enterprise_id=1`);
  const [model] = (await visiting.list<StatDefinition>('statdefinations')).rows;
  const probe = { tablename: 'athletes', columns: { All: { count: true } }, match: { 'address.city': { set: false } } };
  await visiting.put(`statdefinations/${model!._id}`, { stats_query: JSON.stringify(probe) });

  expect((await atRidge('athletes?search=Arjun')).body).toMatchObject({ totalCount: 1 });
  expect((await atRidge('athletes?search=ridge.athlete')).body).toMatchObject({ totalCount: 0 });
  for (const query of [
    'address.city=Bengaluru',
    'sort=alternative_phone$1',
    `condition={"statdefinations":${model!._id}}`,
  ])
    expect((await atRidge(`athletes?${query}`)).status, query).toBe(400);
  await expect(rows(visiting, probe, { enterpriseId: 1 })).rejects.toThrow('Not a field');
  // A list of profiles may be asked about anything, as it holds only those that the caller sees whole.
  expect((await atRidge('userprofiles?mobileStatus=true&sort=alternative_phone$1')).body).toMatchObject({
    totalCount: 1,
  });
  expect((await atRidge('userprofiles?type=drop&sort=alternative_phone$1')).status).toBe(400);
});

test('reports show and test what the accounts of people keep', async () => {
  const born = { tablename: 'athletes', columns: ['email', 'date_of_birth'] };
  const [[email, day] = []] = await rows(admin, { ...born, match: { date_of_birth: { set: true } }, limit: 1 });
  expect([email, day]).toEqual([expect.stringContaining('@'), expect.stringMatching(/^\d{4}-\d\d-\d\d/)]);
  const on = { ...born, match: { email, date_of_birth: String(day).slice(0, 10) } };
  expect(await rows(admin, on)).toEqual([[email, day]]);
  await expect(rows(member, on)).rejects.toThrow('no column');
});

test("the ledger's lines are told apart by the type of their entry", async () => {
  const lines = {
    tablename: 'financeglaccttrx',
    columns: { Type: 'je_type', Lines: { count: true } },
    group: ['Type'],
  };
  expect(await rows(admin, { ...lines, match: { je_type: 'ACCRUAL' } })).toEqual([['Accrual', 3]]);
});

test('a choice that is copied from another record can be tested, too', async () => {
  const type = 'gl_account_class.gl_account_class_type';
  const codes = {
    tablename: 'financeglaccountcodes',
    columns: { Type: type, Codes: { count: true } },
    group: ['Type'],
  };
  expect(await rows(admin, { ...codes, match: { [type]: 'ASSETS' } })).toEqual([['Assets', 4]]);
});

test.each([
  ['financeglaccountcodes', 'gl_account_class.gl_account_class_type'],
  ['userprofiles', 'address.state'],
  ['userprofiles', 'user_types'],
  ['emails', 'email_status'],
])('a parameter of %s can take what is offered of %s', async (tablename, column) => {
  const [first] = await admin.get<{ ID: number; NAME: string }[]>(
    `queryvalues?tablename=${tablename}&column=${column}`,
  );
  const chosen = { tablename, columns: { Choice: column }, group: ['Choice'], match: { [column]: '$a' } };
  expect(await rows(admin, chosen, { values: { a: String(first!.ID) } })).toEqual([[first!.NAME]]);
});

test('of people who play several sports, each sport is offered by itself, and found', async () => {
  const offered = await admin.get<{ ID: number }[]>('queryvalues?tablename=athletes&column=sports');
  const players = { tablename: 'athletes', columns: { Players: { count: true } }, match: { sports: '$a' } };
  for (const { ID } of offered) expect(await rows(admin, players, { values: { a: String(ID) } })).not.toEqual([[0]]);
});

test('people whom a reply carries whole are still told apart, and chosen, by their ids', async () => {
  const events = { tablename: 'events', columns: { Who: 'organizer', All: { count: true } }, group: ['Who'] };
  const organizers = await rows(admin, events);
  expect(await rows(admin, { tablename: 'events', columns: { N: { distinct: 'organizer' } } })).toEqual([
    [organizers.length],
  ]);
  const [first] = await admin.get<{ ID: number; NAME: string }[]>('queryvalues?tablename=events&column=organizer');
  const chosen = await rows(admin, { ...events, match: { organizer: '$a' } }, { values: { a: first!.ID } });
  expect(chosen).toEqual([organizers.find(([name]) => name === first!.NAME)]);
});

test.each([
  [{ tablename: 'credentials' }, 'tablename'],
  [{ columns: { Key: 'radio_key' } }, 'columns.Key'],
  [{ match: { radio_key: { contains: 'k' } } }, 'match.radio_key'],
  [{ match: { notes: { contains: 'k' } } }, 'match.notes'],
  [{ columns: { Pass: 'papers.file_path' } }, 'columns.Pass'],
  [{ columns: { Name: 'nmae' } }, 'columns.Name'],
  [{ columns: { Name: 'mother_ship.places' } }, 'columns.Name'],
  [{ columns: { Sum: { sum: 'status' } } }, 'columns.Sum'],
  [{ match: { launched_on: { from: '1 May' } } }, 'match.launched_on'],
])('%j is refused at %s', async (query, place) => {
  await expect(rows(admin, query)).rejects.toThrow(`&&${place}:`);
});

test('records that share a name are added up apart, and told apart by their ids', async () => {
  const twins = [await admin.post<Boat>('boats', { name: 'Twin' }), await admin.post<Boat>('boats', { name: 'Twin' })];
  for (const place of [0, 0, 1]) await admin.post('boats', { name: 'Dinghy', mother_ship: twins[place]!._id });
  const grouped = { columns: { On: 'mother_ship', All: { count: true } }, group: ['On'], sort: ['-All'] };
  expect(await rows(admin, { ...grouped, match: { name: 'Dinghy' } })).toEqual([
    [`Twin (${twins[0]!._id})`, 2],
    [`Twin (${twins[1]!._id})`, 1],
  ]);
  expect(await rows(admin, { ...grouped, match: { mother_ship: twins[0]!._id } })).toEqual([['Twin', 2]]);
});
