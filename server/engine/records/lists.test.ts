import { expect, test } from 'vitest';
import type { LookupCode } from '../../../domain/admin/config/lookup-code.ts';
import { dayIn } from '../../../domain/dates/utc-offset.ts';
import { fullName } from '../../../domain/records/person.ts';
import type { PersonRef } from '../../../domain/records/references.ts';
import { readWorkbook } from '../reports/workbooks.ts';
import type { Boat } from '../testing/boat.ts';
import { startTestServer } from '../testing/test-server.ts';
import type { Visitor } from '../testing/visitor.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const member = await server.signIn('ridge.athlete');

const [anyStatus] = (await admin.list<LookupCode>('lookupcodes?lookupType.lookup_type_name=USER_STATUSES')).rows;
await admin.post('lookupcodes', { lookupType: anyStatus!.lookupType, lookup_display_name: 'Retired' });

const RIDGE_OFFSET = 330;

const status = (lookup_id: number, lookup_name: string) => ({ lookup_id, lookup_name });
const FLEET: readonly Partial<Boat>[] = [
  {
    name: 'Aurora',
    registration: '100',
    length_m: 9,
    places: 4,
    is_afloat: true,
    launched_on: '2020-05-01',
    laid_up_at: '2020-10-01T12:00:00.000Z',
    status: status(1, 'ACTIVE'),
    skipper: { _id: 7, name: 'Zoe' },
    berth: { pier: 'B', number: '10' },
    tags: ['fast', 'old'],
  },
  {
    name: 'borealis',
    registration: '20',
    length_m: 12.5,
    places: 12,
    is_afloat: false,
    launched_on: '2021-06-30',
    status: status(2, 'RETIRED'),
    skipper: { _id: 8, name: 'adam' },
    berth: { pier: 'A', number: '9' },
    crew: [
      { name: 'Kim', role: 'cook' },
      { name: 'Lee', role: 'mate' },
    ],
  },
  {
    name: 'Corona 100%',
    length_m: 30,
    places: 100,
    launched_on: '2022-01-15',
    status: status(1, 'ACTIVE'),
    skipper: { _id: 9, name: '7' },
    berth: { pier: 'A', number: '100' },
  },
  { name: 'Delta_1', length_m: 7, is_afloat: true, status: status(3, 'INACTIVE') },
  { name: "O'Hara \\ Sons", length_m: 8, places: 4, berth: { number: 'x' }, tags: ['old'] },
];
for (const boat of FLEET) await (boat.name === 'Aurora' ? member : admin).post('boats', boat);

const search = (fields: object) => `advSearchString=${encodeURIComponent(JSON.stringify(fields))}`;
const today = new Date().toISOString();

// Each letter is a boat's initial, in list order.
test.for([
  ['newest first', '', 'ODCbA'],
  ['a first page', 'skip=1&limit=2', 'OD'],
  ['a second page', 'skip=2&limit=2', 'Cb'],
  ['page 0 is the first', 'skip=0&limit=2', 'OD'],
  ['a page after the last', 'skip=9&limit=2', ''],
  ['a page beyond all numbers', 'skip=9007199254740991&limit=5000', ''],
  ['sorted by a text, whatever its case', 'sort=name$1', 'AbCDO'],
  ['sorted down', 'sort=name$-1', 'ODCbA'],
  ['sorted by a number that is indexed', 'sort=places$-1', 'CbOAD'],
  ['sorted by a number that is not', 'sort=length_m$1', 'DOAbC'],
  ['sorted by a path, numbers in texts as numbers', 'sort=berth.number$1', 'DObAC'],
  ['sorted by an object, that is by its name, which is a text', 'sort=skipper$1', 'DOCbA'],
  ['sorted by a field of the objects in a list', 'sort=crew.role$-1', 'bODCA'],
  ['sorted by date', 'sort=launched_on$-1', 'CbAOD'],
  ['a text anywhere, whatever its case', 'search=OR&sort=name$1', 'AbC'],
  ['a text in a list of the record', 'search=kim', 'b'],
  ['a percent sign is no wildcard', `search=${encodeURIComponent('0%')}`, 'C'],
  ['nor is an underscore', 'search=a_', 'D'],
  ['nor a backslash', `search=${encodeURIComponent('\\ s')}`, 'O'],
  ['an apostrophe', `search=${encodeURIComponent("o'h")}`, 'O'],
  ['no match spans two fields', 'search=aurora 1', ''],
  ['a field of the query', 'skipper._id=8', 'b'],
  ['a flag of the query', 'is_afloat=true', 'DA'],
  ['off is also what was never set', 'is_afloat=false', 'OCb'],
  ['a key that names no field', 'colour=red', 'ODCbA'],
  ['a key without a value', 'skipper._id=&is_afloat=undefined', 'ODCbA'],
  ['fields of an advanced search, all of them', search({ name: 'o', 'status.lookup_name': 'ACTIVE' }), 'CA'],
  ['an exact number', search({ places: 4 }), 'OA'],
  ['any of a list', search({ 'status.lookup_name': ['RETIRED', 'INACTIVE'] }), 'Db'],
  ['a value in a list of texts', search({ tags: 'ol' }), 'OA'],
  ['a field of the objects in a list', search({ 'crew.$.role': 'mate' }), 'b'],
  [
    'a range of days, the last one included',
    search({ launched_on: { start_date: '2020-05-01', end_date: '2021-06-30' } }),
    'bA',
  ],
  ['a range without an end', search({ launched_on: { start_date: '2021-06-30' } }), 'Cb'],
  ['a tile', 'condition=afloat', 'DA'],
  ['a tile of what is off', 'condition=ashore', 'OCb'],
  ['a status', 'condition=INACTIVE', 'D'],
  ['an advanced search as condition', `condition=${encodeURIComponent('{"places":12}')}`, 'b'],
  ['those that have a value of a tile that counts values', 'condition=piers', 'CbA'],
  ["a tab of the caller's records", 'tab=MINE', 'ODCb'],
  ['a tab with alternatives', 'tab=NOTABLE', 'CA'],
  ['a period, from its first day up to its end', 'period_from=2021-06-30&period_to=2022-01-15', 'b'],
  ['a period that a record reaches into', 'period_from=2020-06-01&period_to=2020-07-01', 'A'],
  ['my own', 'filtertype=MINE', 'ODCb'],
  ['of the last days', 'filtertype=LAST_7', 'ODCbA'],
  ['since a moment', search({ createdAt: { start_date: today, is_time: true } }), 'ODCbA'.slice(0, 0)],
  ['everything together', 'search=o&condition=afloat&sort=name$1&limit=1&skip=1', 'A'],
] as const)('a list gives %s', async ([, query, expected]) => {
  const { rows } = await admin.list<Boat>(`boats?${query}`);
  expect(rows.map((boat) => boat.name[0]).join('')).toBe(expected);
});

test('a list tells how many there are, and on its first page what the tiles count within its search', async () => {
  const first = await admin.list('boats?search=or&limit=2&skip=1');
  expect(first).toMatchObject({ totalCount: 3, pages: 2, stats: { afloat: 1, ashore: 2, retired: 1 } });
  expect((await admin.list('boats?condition=retired')).stats).toEqual({
    afloat: 2,
    ashore: 3,
    retired: 1,
    piers: 2,
    statuses: 3,
  });
  const second = await admin.list('boats?search=or&limit=2&skip=2');
  expect(second).toMatchObject({ totalCount: 3, pages: 2 });
  expect(second).not.toHaveProperty('stats');
  expect((await admin.list('boats?search=or&limit=2&skip=2&recount=true')).stats).toEqual(first.stats);
  expect(await admin.list('boats?search=nothing&limit=2')).toMatchObject({ rows: [], totalCount: 0, pages: 1 });
});

const tabs = (...queries: unknown[]) => `tabs=${encodeURIComponent(JSON.stringify(queries))}`;

test('every tab is counted as it would be listed, whichever is open and whatever is searched', async () => {
  const all = tabs('is_afloat=true', 'is_afloat=false', 'tab=MINE');
  expect(await admin.list(`boats?is_afloat=true&search=delta&${all}`)).toMatchObject({
    totalCount: 1,
    tabCounts: [2, 3, 4],
  });
  expect((await member.list(`boats?tab=MINE&${all}`)).tabCounts).toEqual([2, 3, 1]);
  expect((await admin.list(`boats?skipper._id=8&${all}`)).tabCounts).toEqual([0, 1, 1]);
});

test.for([
  ['an unknown tab', 'tab=toString'],
  ['tabs that are no list', 'tabs=5'],
  ['too many tabs', tabs(...'123456789')],
  ['a tab that asks for a secret', tabs(search({ radio_key: 'a' }))],
  ['a secret behind a position', search({ '0.radio_key': 'a' })],
  ['an order by a secret behind positions', 'sort=0.00.radio_key$1'],
  ['a period that is none', 'period_from=soon'],
])('a list refuses %s', async ([, query]) => expect((await admin.ask('GET', `boats?${query}`)).status).toBe(400));

test('a date is neither past nor future during its own day; a moment is exact', async () => {
  const inDays = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString();
  const made: Boat[] = [];
  for (const days of [-8, -7, 0, 7, 8])
    made.push(
      await admin.post<Boat>('boats', {
        name: `day ${days}`,
        launched_on: dayIn(new Date(inDays(days)), RIDGE_OFFSET),
        laid_up_at: inDays(days === -8 ? -0.01 : 0.01),
      }),
    );
  const daysOn = async (tab: string) =>
    (await admin.list<Boat>(`boats?search=day&sort=_id$1&tab=${tab}`)).rows.map(({ name }) => Number(name.slice(4)));
  const expected = { LAUNCHED: [-8, -7], PLANNED: [7, 8], NEW: [-7, 0], SOON: [0, 7], IN_SERVICE: [-7, 0] };
  for (const [tab, days] of Object.entries(expected)) expect(await daysOn(tab), tab).toEqual(days);
  for (const { _id } of made) await admin.ask('DELETE', `boats/${_id}`);
});

test("a day that is searched for is the caller's, and a birthday's own", async () => {
  // Half past two in the morning of the 8th at Ridge.
  const boat = await admin.post<Boat>('boats', {
    name: 'Night',
    launched_on: '2026-01-08',
    laid_up_at: '2026-01-07T21:00:00.000Z',
  });
  const found = async (field: string, day: string) => {
    const range = { start_date: `${day}T00:00:00.000Z`, end_date: `${day}T00:00:00.000Z` };
    return (await admin.list(`boats?${search({ [field]: range })}`)).totalCount;
  };
  for (const field of ['launched_on', 'laid_up_at'])
    expect([await found(field, '2026-01-07'), await found(field, '2026-01-08')], field).toEqual([0, 1]);
  await admin.ask('DELETE', `boats/${boat._id}`);
});

test('the tiles and tabs of a calendar count what those of the list count', async () => {
  const counts = async (query: string) => {
    const { stats, tabCounts } = await admin.list(`boats?${tabs('is_afloat=true')}&${query}`);
    return { stats, tabCounts };
  };
  expect(await counts('period_from=2021-06-30&period_to=2022-01-15')).toEqual(await counts(''));
});

test("a phone list has the lines that the enterprise has laid out, with lookups in the caller's language", async () => {
  const harbour = await server.signIn('harbour.admin');
  const { rows } = await harbour.list<LookupCode>(
    'lookupcodes?lookupType.lookup_type_name=USER_STATUSES&search=inactive',
  );
  await harbour.post('boats', { ...FLEET[0], status: status(rows[0]!._id, rows[0]!.lookup_name) });
  const rowsOf = async (visitor: Visitor) =>
    (await visitor.list('boats?search=aurora&mobileview=true&language=sp')).rows;
  expect((await rowsOf(admin))[0]).not.toHaveProperty('mobile_display_data');
  expect(await rowsOf(harbour)).toMatchObject([
    { mobile_display_data: ['Aurora (100)', '1 may 2020(~)Harbour', 'Inactivo'], listViewAlignmentSeperator: '(~)' },
  ]);
});

test('a list in a language that the app does not speak is in English', async () => {
  const lines = async (language: string) =>
    (await admin.list(`teachers?mobileview=true&language=${language}`)).rows.map((row) => JSON.stringify(row));
  for (const language of ['toString', 'x', '%00']) expect(await lines(language)).toEqual(await lines('en'));
});

test('a report holds all pages of what the list would show, for the one who asked', async () => {
  const { fileName } = await admin.get<{ fileName: string }>('boats?type=report&search=or&sort=name$1&limit=1');
  const download = await fetch(`${server.address}static/${encodeURIComponent(fileName)}`, {
    headers: { token: admin.token! },
  });
  const sheet = await readWorkbook(Buffer.from(await download.arrayBuffer()));
  expect(sheet.header).toEqual(['Name', 'Status', 'Afloat', 'Launched', 'Crew', 'Key']);
  expect(sheet.rows.map(([name]) => name)).toEqual(['Aurora', 'borealis', 'Corona 100%']);
  expect(sheet.rows[1]!.slice(0, 5)).toEqual(['borealis', 'Retired', 'No', new Date('2021-06-30'), 'Kim, Lee']);
  const status = async (visitor: Visitor, path: string) => (await visitor.ask('GET', path)).status;
  expect(await status(member, `/static/${encodeURIComponent(fileName)}`)).toBe(404);
  expect(await status(admin, 'boats?type=report&search=nothing')).toBe(422);
  expect(await status(admin, 'lookuptypes?type=report')).toBe(404);
  expect(await status(server.visitor, 'boats?type=report')).toBe(401);
});

test('a pick list offers names and what pickers read, of records in use only', async () => {
  const picks = await member.get<Partial<Boat>[]>('boats?type=drop');
  expect(picks.map((boat) => boat.name)).toEqual(['Aurora', 'borealis', 'Corona 100%', "O'Hara \\ Sons"]);
  expect(Object.keys(picks[0]!).sort()).toEqual(['ID', 'NAME', '_id', 'name', 'registration']);
  expect(await member.get('boats?type=drop&search=cor')).toMatchObject([{ NAME: 'Corona 100%' }]);
  expect(await member.get(`boats/${picks[0]!._id}?type=drop`)).toMatchObject([{ name: 'Aurora' }]);
  // What people may not read whole, they can still pick.
  expect(await member.get('enterprises/3?type=drop')).toMatchObject([{ NAME: 'Harbour' }]);
});

test('only the signed-in enterprise shows, and all of them to the platform', async () => {
  const [harbour, platform] = await Promise.all([server.signIn('harbour.admin'), server.signIn('super.admin')]);
  expect((await admin.list('boats')).totalCount).toBe(5);
  expect((await harbour.list('boats')).totalCount).toBe(1);
  expect((await platform.list('boats')).totalCount).toBe(6);
  expect((await platform.list('boats?enterprise.enterprise_id=3')).rows).toMatchObject([{ name: 'Aurora' }]);
});

test('people who share a first name are sorted by their last name, and the other way round', async () => {
  const people = [
    ['Noor', 'Zander'],
    ['Noor', 'Abbas'],
    ['Abel', 'Abbas'],
  ];
  for (const [f_name, l_name] of people)
    await admin.post('boats', { name: `Noor ${l_name}`, skipper: { f_name, l_name } });
  const skippers = async (sort: string) =>
    (await admin.list<{ skipper: PersonRef }>(`boats?search=Noor&sort=${sort}`)).rows.map(({ skipper }) =>
      fullName(skipper),
    );
  const byFirst = ['Abel Abbas', 'Noor Abbas', 'Noor Zander'];
  for (const path of ['skipper.f_name', 'skipper.l_name', 'skipper'])
    expect(await skippers(`${path}$1`)).toEqual(byFirst);
  expect(await skippers('skipper.f_name$-1')).toEqual(byFirst.toReversed());
});

test('names with accents sort among the others, and are found with and without them', async () => {
  for (const name of ['Zoya', 'Zz', 'Zoë', 'Étoile', 'Fram'])
    await admin.post('boats', { name, berth: { pier: `${name} pier` } });
  const names = async (query: string) => (await admin.list<Boat>(`boats?${query}`)).rows.map(({ name }) => name);
  const sorted = ['Étoile', 'Fram', 'Zoë', 'Zoya', 'Zz'];
  // The name is indexed, the pier is not.
  for (const path of ['name', 'berth.pier'])
    expect((await names(`sort=${path}$1`)).filter((name) => sorted.includes(name))).toEqual(sorted);
  expect(await names(search({ name: 'zoë' }))).toEqual(['Zoë']);
  expect(await names(search({ name: ['Zoë'] }))).toEqual(['Zoë']);
  for (const name of ['Siân O’Brien', 'अनन्या', 'రెడ్డి']) await admin.post('boats', { name, berth: { pier: name } });
  for (const [typed, found] of [
    ['zoë', 'Zoë'],
    ['ZOE', 'Zoë'],
    ["sian o'b", 'Siân O’Brien'],
    ['O’Brien', 'Siân O’Brien'],
    ['अनन्या', 'अनन्या'],
    ['రెడ్డి', 'రెడ్డి'],
  ])
    for (const query of [
      `search=${encodeURIComponent(typed!)}`,
      search({ name: typed }),
      search({ 'berth.pier': typed }),
    ])
      expect(await names(query)).toEqual([found]);
  await admin.post('boats', { name: 'Salt &amp; Pepper' });
  expect(await names(`search=${encodeURIComponent('salt & p')}`)).toEqual(['Salt &amp; Pepper']);
  // Their vowels tell words apart.
  expect(await names(`search=${encodeURIComponent('रड')}`)).toEqual([]);
  expect(await names(`search=${encodeURIComponent('రడ')}`)).toEqual([]);
});
