import { expect, test } from 'vitest';
import type { Boat } from '../testing/boat.ts';
import { startTestServer } from '../testing/test-server.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const harbour = await server.signIn('harbour.admin');

type Person = { ID: number; f_name: string; l_name: string };
const [kim] = (await admin.get<Person[]>('userprofiles?type=drop')) as [Person];
const [stranger] = (await harbour.get<Person[]>('userprofiles?type=drop')) as [Person];
const boat = (body: object) => admin.post<Boat>('boats', { name: 'Dinghy', ...body });
const status = async (method: string, id: number | '', body?: object) =>
  (await admin.ask(method, `boats/${id}`, body)).status;

const foreign = await harbour.post<Boat>('boats', { name: 'Foreigner' });
const [atlas, zeus] = [await boat({ name: 'Atlas' }), await boat({ name: 'Zeus' })];
const launch = await boat({ name: 'Launch', mother_ship: atlas._id });
await boat({ name: 'Twin' });
await boat({ name: 'Twin' });

test('copies come from the named record, never from the body', async () => {
  const made = await boat({
    mother_ship: { _id: String(atlas._id), name: 'Forged', junk: 1 },
    tender_id: launch._id,
    tender_name: 'Forged',
    owners: [{ user_profile_id: kim.ID, f_name: 'Forged' }, kim.ID],
  });
  expect(made.mother_ship).toEqual({ _id: atlas._id, name: 'Atlas' });
  expect(made).toMatchObject({ tender_id: launch._id, tender_name: 'Launch' });
  expect(made.owners).toEqual([{ user_profile_id: kim.ID, f_name: kim.f_name, l_name: kim.l_name }]);
  expect(await admin.put(`boats/${made._id}`, { tender_name: 'Forged' })).toMatchObject({ tender_name: 'Launch' });
  expect(await admin.put(`boats/${made._id}`, { tender_id: '' })).toMatchObject({ tender_id: null, tender_name: null });
  expect((await boat({ mother_ship: { name: 'zeus' } })).mother_ship).toEqual({ _id: zeus._id, name: 'Zeus' });
});

test.each<[string, object, number]>([
  ['an unknown id', { mother_ship: 987654 }, 400],
  ['an id that is no number', { mother_ship: { _id: { toString: 1 } } }, 400],
  ["another enterprise's record", { mother_ship: foreign._id }, 400],
  ["another enterprise's person", { owners: [kim.ID, stranger.ID] }, 400],
  ["another enterprise's person in a line", { repairs: [{ work: 'Mast', done_by: stranger.ID }] }, 400],
  ['a record of another collection', { mother_ship: kim.ID }, 400],
  ['a name that two records have', { mother_ship: { name: 'Twin' } }, 400],
  ['a record outside the cascade', { mother_ship: zeus._id, tender_id: launch._id }, 400],
  ['a line that is no object', { repairs: ['Mast'] }, 400],
  ['a line without a required field', { repairs: [{ cost: 1 }] }, 400],
  ['a negative amount', { repairs: [{ work: 'Mast', cost: -1 }] }, 400],
  ['a line that breaks a rule', { repairs: [{ work: 'Mast', is_paid: true }] }, 400],
  ['the same line twice', { repairs: [{ work: 'Mast' }, { work: 'mast' }] }, 409],
])('%s is refused', async (_, body, expected) => {
  expect(await status('POST', '', { name: 'Dinghy', ...body })).toBe(expected);
});

test('a pick list is narrowed by what a cascade names', async () => {
  const options = await admin.get<{ NAME: string }[]>(`boats?type=drop&mother_ship._id=${atlas._id}&search=laun`);
  expect(options.map(({ NAME }) => NAME)).toEqual(['Launch']);
});

test('changing what a cascade starts from checks the choice below it again', async () => {
  const { _id } = await boat({ mother_ship: atlas._id, tender_id: launch._id });
  expect(await status('PUT', _id, { mother_ship: zeus._id })).toBe(400);
  expect(await status('PUT', _id, { mother_ship: zeus._id, tender_id: null })).toBe(200);
});

test('copies follow the named record, which stays while a field or a line names it', async () => {
  const named = await boat({ name: 'Old' });
  const user = await boat({ tender_id: named._id, repairs: [{ work: 'Mast', spare_from: named._id }] });
  await admin.put(`boats/${named._id}`, { name: 'New', mother_ship: named._id });
  expect(await admin.get(`boats/${user._id}`)).toMatchObject({
    tender_name: 'New',
    repairs: [{ spare_from: { name: 'New' } }],
  });
  await admin.put(`boats/${user._id}`, { tender_id: null });
  expect(await status('DELETE', named._id)).toBe(412);
  await admin.put(`boats/${user._id}`, { repairs: [] });
  expect(await status('DELETE', named._id)).toBe(200);
});

test('lines keep their ids and their declared fields; fixed ones can be neither changed nor removed', async () => {
  const { _id, repairs } = await boat({
    repairs: [
      { _id: 5, work: 'Mast', cost: '10.12349', junk: 1 },
      { work: 'Hull', cost: 20, is_paid: true },
    ],
  });
  const [mast, hull] = repairs!;
  expect(mast).toEqual({ _id: expect.any(Number), work: 'Mast', cost: 10.123, is_paid: false });
  expect(mast!._id).not.toBe(5);
  const changed = await admin.put<Boat>(`boats/${_id}`, { repairs: [hull, { ...mast, cost: 11 }, { work: 'Keel' }] });
  expect(changed.repairs).toMatchObject([hull, { _id: mast!._id, cost: 11 }, { work: 'Keel' }]);
  expect(await status('PUT', _id, { repairs: [{ ...hull, cost: 1 }] })).toBe(403);
  expect(await status('PUT', _id, { repairs: [mast] })).toBe(403);
  const shorter = await admin.put<Boat>(`boats/${_id}`, { removed_repair_ids: [mast!._id] });
  expect(shorter.repairs!.map(({ work }) => work)).toEqual(['Hull', 'Keel']);
  expect(shorter).not.toHaveProperty('removed_repair_ids');
});
