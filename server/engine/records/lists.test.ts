import { expect, test } from 'vitest';
import type { Boat } from '../testing/boat.ts';
import { startTestServer } from '../testing/test-server.ts';
import type { Visitor } from '../testing/visitor.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const member = await server.signIn('ridge.athlete');

const status = (lookup_id: number, lookup_name: string) => ({ lookup_id, lookup_name });
const FLEET: readonly Partial<Boat>[] = [
  { name: 'Aurora', registration: '100', length_m: 9, places: 4, is_afloat: true, launched_on: '2020-05-01', status: status(1, 'ACTIVE'), skipper: { _id: 7, name: 'Zoe' }, berth: { pier: 'B', number: '10' }, tags: ['fast', 'old'] },
  { name: 'borealis', registration: '20', length_m: 12.5, places: 12, is_afloat: false, launched_on: '2021-06-30', status: status(2, 'RETIRED'), skipper: { _id: 8, name: 'adam' }, berth: { pier: 'A', number: '9' }, crew: [{ name: 'Kim', role: 'cook' }, { name: 'Lee', role: 'mate' }] },
  { name: 'Corona 100%', length_m: 30, places: 100, launched_on: '2022-01-15', status: status(1, 'ACTIVE'), berth: { pier: 'A', number: '100' } },
  { name: 'Delta_1', length_m: 7, is_afloat: true, status: status(3, 'INACTIVE') },
  { name: "O'Hara \\ Sons", length_m: 8, places: 4, berth: { number: 'x' }, tags: ['old'] },
];
for (const boat of FLEET) await (boat.name === 'Aurora' ? member : admin).post('boats', boat);

const search = (fields: object) => `advSearchString=${encodeURIComponent(JSON.stringify(fields))}`;
const today = new Date().toISOString();

// Each letter is the first of a boat's name, in the order of the list.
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
  ['sorted by an object, that is by its name', 'sort=skipper$1', 'CDObA'],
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
  ['any of a list', search({ 'status.lookup_id': [2, 3] }), 'Db'],
  ['a value in a list of texts', search({ tags: 'ol' }), 'OA'],
  ['a field of the objects in a list', search({ 'crew.$.role': 'mate' }), 'b'],
  ['a range of days, the last one included', search({ launched_on: { start_date: '2020-05-01', end_date: '2021-06-30' } }), 'bA'],
  ['a range without an end', search({ launched_on: { start_date: '2021-06-30' } }), 'Cb'],
  ['a tile', 'condition=afloat', 'DA'],
  ['a tile of what is off', 'condition=ashore', 'OCb'],
  ['a status', 'condition=INACTIVE', 'D'],
  ['an advanced search as condition', `condition=${encodeURIComponent('{"places":12}')}`, 'b'],
  ['my own', 'filtertype=MINE', 'ODCb'],
  ['of the last days', 'filtertype=LAST_7', 'ODCbA'],
  ['since a moment', search({ createdAt: { start_date: today } }), 'ODCbA'.slice(0, 0)],
  ['everything together', 'search=o&condition=afloat&sort=name$1&limit=1&skip=1', 'A'],
] as const)('a list gives %s', async ([, query, expected]) => {
  const { rows } = await admin.list<Boat>(`boats?${query}`);
  expect(rows.map((boat) => boat.name[0]).join('')).toBe(expected);
});

test('a list tells how many there are, and on its first page what the tiles count', async () => {
  const first = await admin.list('boats?search=or&limit=2&skip=1');
  expect(first).toMatchObject({ totalCount: 3, pages: 2, stats: { afloat: 2, ashore: 3, retired: 1 } });
  const second = await admin.list('boats?search=or&limit=2&skip=2');
  expect(second).toMatchObject({ totalCount: 3, pages: 2 });
  expect(second).not.toHaveProperty('stats');
  expect(await admin.list('boats?search=nothing&limit=2')).toMatchObject({ rows: [], totalCount: 0, pages: 1 });
});

test('a phone list shows what identifies a record, or the lines that the enterprise has laid out', async () => {
  const harbour = await server.signIn('harbour.admin');
  await harbour.post('boats', FLEET[0]!);
  const rowsOf = async (visitor: Visitor) => (await visitor.list('boats?search=aurora&mobileview=true')).rows;
  expect(await rowsOf(admin)).toMatchObject([{ mobile_display_data: ['Aurora', 'Ridge', 'Active'] }]);
  expect(await rowsOf(harbour)).toMatchObject([
    { mobile_display_data: ['Aurora (100)', '1 May 2020(~)Harbour'], listViewAlignmentSeperator: '(~)' },
  ]);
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
