import { expect, test } from 'vitest';
import type { LookupCode } from '../../../domain/admin/config/lookup-code.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import type { Boat } from '../testing/boat.ts';
import { startTestServer } from '../testing/test-server.ts';

const server = await startTestServer();
const [admin, owner] = await Promise.all(['ridge.admin', 'ridge.athlete'].map((account) => server.signIn(account)));
const { rows } = await admin!.list<LookupCode>('lookupcodes?type=list&lookupType.lookup_type_name=USER_STATUSES');
const status = (name: string) => ({
  lookup_id: rows.find((code) => code.lookup_name === name)!._id,
  lookup_name: name,
});

test.each([
  ['PUT', '', { name: 'Renamed' }],
  ['PATCH', '?action=Sail', {}],
  ['DELETE', '', undefined],
])('%s%s is refused where the rule of the record kind forbids it, whoever asks', async (method, query, body) => {
  const [free, seized] = [
    await admin!.post('boats', { name: 'Free' }),
    await admin!.post('boats', { name: 'Seized', tags: ['seized'] }),
  ];
  expect(await admin!.ask(method, `boats/${seized._id}${query}`, body)).toMatchObject({
    status: 409,
    body: { code: 'NOT_POSSIBLE' },
  });
  expect((await admin!.ask(method, `boats/${free._id}${query}`, body)).status).toBe(200);
});

test('a rule says whose an action is, by what replies add for it, besides the right that it takes', async () => {
  const [theirs, own] = [
    await owner!.post<Boat>('boats', { name: 'Theirs' }),
    await admin!.post<Boat>('boats', { name: 'Own' }),
  ];
  const paint = async (who: typeof owner, { _id }: Boat) =>
    (await who!.ask('PATCH', `boats/${_id}?action=Paint`, {})).status;
  expect(own.is_own).toBe(true);
  expect([await paint(admin, own), await paint(admin, theirs), await paint(owner, theirs)]).toEqual([200, 403, 403]);
});

test('who may edit a record can’t switch it on or off along the way, whatever name the status is given', async () => {
  const { _id } = await owner!.post<Boat>('boats', { name: 'Laid up', status: status('INACTIVE') });
  const change = async (who: typeof owner, to: string, called = to) =>
    (await who!.ask('PUT', `boats/${_id}`, { places: 2, status: { ...status(to), lookup_name: called } })).status;
  expect(await change(owner, 'INACTIVE')).toBe(200);
  expect([await change(owner, 'ACTIVE'), await change(owner, 'ACTIVE', 'INACTIVE')]).toEqual([403, 403]);
  expect(await change(admin, 'ACTIVE')).toBe(200);
  expect([await change(owner, 'INACTIVE'), await change(owner, 'INACTIVE', 'ACTIVE')]).toEqual([403, 403]);
});

test('a right that an action needs counts in the record’s enterprise, not at home', async () => {
  const platform = await server.signIn('super.admin');
  const { rows: roles } = await admin!.list<LookupCode>('lookupcodes?type=list&lookupType.lookup_type_name=USER_ROLES');
  const code = roles.find(({ lookup_name }) => lookup_name === 'ENTERPRISE_END_USER')!;
  const { rows } = await admin!.list<UserProfile>('userprofiles?type=list&search=Rita');
  const { f_name, l_name, user_id } = rows[0]!;
  const enterprise = { enterprise_id: 3 };
  const email = 'rita@harbour.example';
  const user_role = { lookup_id: code._id, lookup_name: code.lookup_name };
  await platform.post('userprofiles', {
    user_account: 'rita.there',
    f_name,
    l_name,
    email,
    user_id,
    user_role,
    enterprise,
  });
  const visiting = await server.signIn('ridge.admin');
  const [here, there] = [undefined, enterprise].map((where) =>
    visiting.post<Boat>('boats', { name: 'Ferry', status: status('INACTIVE'), enterprise: where }),
  );
  const activate = async (boat: Promise<Boat>) =>
    (await visiting.ask('PUT', `boats/${(await boat)._id}`, { status: status('ACTIVE') })).status;
  expect([await activate(here!), await activate(there!)]).toEqual([200, 403]);
});
