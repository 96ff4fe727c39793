import { expect, it } from 'vitest';
import { CHANGED_MEANWHILE } from '../../../domain/records/rules.ts';
import type { Boat } from '../testing/boat.ts';
import { BOAT_IS_FULL, type CrewPlace } from '../testing/crews.ts';
import { startTestServer } from '../testing/test-server.ts';
import type { Visitor } from '../testing/visitor.ts';

const server = await startTestServer();
const skipper = await server.signIn('ridge.member');
const sailor = await server.signIn('ridge.athlete');
const bystander = await server.signIn('ridge.coach');
const admin = await server.signIn('ridge.admin');
const stranger = await server.signIn('harbour.admin');
const sailorId = (await sailor.post<Boat>('boats', { name: 'Dinghy' })).created_by!._id;

const launch = (more: Partial<Boat> = {}, by = skipper) =>
  by.post<Boat>('boats', { name: 'Tern', places: 2, is_afloat: true, ...more });
const book = ({ _id }: Boat, more: object = {}, by = admin) =>
  by.post<CrewPlace>('crewplaces', { boat_id: _id, sailor: { user_profile_id: sailorId }, ...more });
const take = (who: Visitor, name: string, { _id }: CrewPlace, body: object = {}) =>
  who.ask('PATCH', `crewplaces/${_id}?action=${name}`, body);
const now = ({ _id }: Boat) => admin.get<Boat>(`boats/${_id}`);

it('lets a transition be taken only from its states, and only by those whom it names', async () => {
  const ship = await launch({ places: 20 });
  const cases: [who: Visitor, name: string, aboard: boolean, status: number][] = [
    [skipper, 'board', false, 200],
    [admin, 'board', false, 200],
    [sailor, 'board', false, 403],
    [stranger, 'board', false, 404],
    [server.visitor, 'board', false, 401],
    [skipper, 'board', true, 409],
    [bystander, 'board', true, 403],
    [sailor, 'leave', false, 200],
    [skipper, 'leave', false, 403],
    [sailor, 'leave', true, 403],
    [skipper, 'leave', true, 200],
    [admin, 'sink', false, 400],
  ];
  const statuses: number[] = [];
  for (const [who, name, aboard] of cases) {
    const place = await book(ship);
    if (aboard) await take(admin, 'board', place);
    statuses.push((await take(who, name, place)).status);
  }
  expect(statuses).toEqual(cases.map(([, , , status]) => status));
  expect((await take(skipper, 'board', await book(await launch({ is_afloat: false })))).status).toBe(409);
});

it('writes state, stamp, history, number and counters itself, whatever a body says', async () => {
  const ship = await launch({ count_aboard: 9 });
  expect(ship.count_aboard).toBe(0);
  const forged = {
    status: { lookup_id: 1, lookup_name: 'ACTIVE' },
    is_aboard: true,
    boarded_at: '2001-01-01',
    log: [{}],
    ticket: 'X',
  };
  const place = await book(ship, forged);
  const edited = await admin.put<CrewPlace>(`crewplaces/${place._id}`, forged);
  expect(edited).toMatchObject({ status: { lookup_name: 'INACTIVE' }, is_aboard: false, ticket: place.ticket });
  expect([edited.boarded_at, edited.log]).toEqual([undefined, undefined]);

  await take(skipper, 'board', place, { ...forged, luggage_kg: 5, action_comment: 'Welcome' });
  const leave = (reason: string) => skipper.ask('PUT', `crewplaces/${place._id}`, { status: 'LEFT', reason });
  expect((await leave('far too long to be a reason')).status).toBe(400);
  const left = (await leave('seasick')).body as CrewPlace;
  expect(left).toMatchObject({ status: { lookup_name: 'DEACTIVATE' }, is_aboard: false, reason: 'seasick' });
  expect(left.luggage_kg).toBeUndefined();
  expect(left.log).toMatchObject([
    { action: 'board', from: 'INACTIVE', to: 'ACTIVE', action_date: left.boarded_at, action_comment: 'Welcome' },
    { action: 'leave', from: 'ACTIVE', to: 'DEACTIVATE', acted_by: { f_name: 'Maya' } },
  ]);
});

it('refuses a transition or a removal of a record that has changed since it was seen, when the sender names the version', async () => {
  const place = await book(await launch());
  await admin.put(`crewplaces/${place._id}`, { luggage_kg: 40 });
  const ask = (query: string, body: object, { updatedAt }: CrewPlace) =>
    skipper.ask('PATCH', `crewplaces/${place._id}${query}`, body, { 'if-match': `"${updatedAt}"` });
  const seen = async () => skipper.get<CrewPlace>(`crewplaces/${place._id}`);
  expect((await ask('?action=board', {}, place)).body).toMatchObject({ statusCode: 409, text: CHANGED_MEANWHILE });
  expect((await ask('?action=board', {}, await seen())).status).toBe(200);
  expect((await ask('', { status: 'LEFT' }, place)).status).toBe(409);
  expect((await ask('', { status: 'LEFT' }, await seen())).status).toBe(200);
  const remove = ({ updatedAt }: CrewPlace) =>
    sailor.ask('DELETE', `crewplaces/${place._id}`, undefined, { 'if-match': `"${updatedAt}"` });
  expect((await remove(place)).body).toMatchObject({ statusCode: 409, text: CHANGED_MEANWHILE });
  expect((await remove(await seen())).status).toBe(200);
});

it('fills a boat exactly when more board at once than it has places', async () => {
  const ship = await launch();
  const { updatedAt } = await now(ship);
  const places = await Promise.all([1, 2, 3, 4, 5, 6].map(() => book(ship)));
  const answers = await Promise.all([...places, ...places].map((place) => take(admin, 'board', place)));
  expect(answers.filter(({ status }) => status === 200)).toHaveLength(2);
  const codes = answers.map(({ body }) => (body as { code?: string }).code);
  expect(codes.filter((code) => code === String(BOAT_IS_FULL))).toHaveLength(8);
  expect(await now(ship)).toMatchObject({ count_aboard: 2, updatedAt, updated_by: { f_name: 'Maya' } });
});

it('keeps the counters when children are made, changed, moved and removed', async () => {
  const [one, other] = [await launch(), await launch()];
  const [place] = await Promise.all([0.1, 0.2, 0.4].map((luggage_kg) => book(one, { luggage_kg })));
  await take(admin, 'board', place!);
  expect(await now(one)).toMatchObject({ count_aboard: 1, luggage_kg: 0.7 });
  await admin.put(`crewplaces/${place!._id}`, { boat_id: other._id, luggage_kg: 3 });
  expect(await now(one)).toMatchObject({ count_aboard: 0, luggage_kg: 0.6 });
  expect(await now(other)).toMatchObject({ count_aboard: 1, luggage_kg: 3 });
  // The sailor owns the place, although the administrator made it.
  expect((await bystander.ask('DELETE', `crewplaces/${place!._id}`)).status).toBe(403);
  const removed = await sailor.ask('DELETE', `crewplaces/${place!._id}`);
  expect(await now(other)).toMatchObject({ count_aboard: 0, luggage_kg: 0 });
  expect(removed.headers.get('stale')!.split(',').sort()).toEqual(['boats', 'crewplaces', 'floatingboats']);
});

it('numbers each enterprise’s records without gaps or repeats', async () => {
  const ship = await launch({}, stranger);
  const places = await Promise.all([1, 2, 3, 4].map(() => book(ship, {}, stranger)));
  places.push(await book(ship, {}, stranger));
  expect(places.map(({ ticket }) => ticket).sort()).toEqual(['T-001', 'T-002', 'T-003', 'T-004', 'T-005']);
});

it('shows some records of a collection in a view, through which nothing is written', async () => {
  const [afloat, ashore] = [
    await launch({ name: 'Skua', radio_key: 'x' }),
    await launch({ name: 'Skua', is_afloat: false }),
  ];
  const { rows } = await admin.list<Boat>('floatingboats?type=list&search=skua');
  expect(rows).toMatchObject([{ _id: afloat._id, radio_key: 'set' }]);
  expect((await admin.ask('GET', `floatingboats/${ashore._id}`)).status).toBe(404);
  expect((await stranger.ask('GET', `floatingboats/${afloat._id}`)).status).toBe(404);
  for (const method of ['POST', 'PUT', 'DELETE'])
    expect((await admin.ask(method, `floatingboats/${afloat._id}`, { name: 'Gull' })).status).toBe(403);
});

it('keeps one record for each key and enterprise, also when several are posted at once', async () => {
  const post = (who: Visitor, n: number, more = {}) =>
    who.ask('POST', 'configoptions', { configoption_name: 'tides', configoption_json: { n }, ...more });
  const answers = await Promise.all([post(admin, 1), post(admin, 2), post(admin, 3), post(stranger, 4)]);
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200, 200]);
  expect(new Set(answers.map(({ body }) => (body as Boat)._id)).size).toBe(2);
  await post(admin, 5);
  expect((await post(sailor, 6)).status).toBeGreaterThanOrEqual(403);
  // Who has found none doesn't replace what somebody else has made meanwhile.
  expect((await post(admin, 7, { updatedAt: null })).body).toMatchObject({ statusCode: 409, text: CHANGED_MEANWHILE });
  const { rows } = await admin.list('configoptions?type=list&configoption_name=tides');
  expect(rows).toMatchObject([{ configoption_json: { n: 5 } }]);
});

it('lays sent attribute values over the stored ones', async () => {
  const platform = await server.signIn('super.admin');
  const value = (attribute_name: string, one: string, _id?: number) => ({
    _id,
    attribute_name,
    attribute_values: [one],
  });
  const put = async (body: object) =>
    (await platform.put<{ attributes: ReturnType<typeof value>[] }>('enterprises/4', body)).attributes.slice(-3);
  const [, motto, mascot] = await put({
    newEnterpriseAttributes: [value('Hall', 'A'), value('Motto', 'Onward'), value('Mascot', 'Owl')],
  });
  expect(
    await put({
      enterpriseAttributes: [value('Motto', '', motto!._id)],
      newEnterpriseAttributes: [value('Mascot', 'Fox')],
    }),
  ).toMatchObject([{ attribute_values: ['A'] }, value('Motto', '', motto!._id), value('Mascot', 'Fox', mascot!._id)]);
  expect((await platform.ask('PUT', 'enterprises/4', { enterpriseAttributes: 'none' })).status).toBe(400);
});
