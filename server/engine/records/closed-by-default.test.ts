import { expect, test } from 'vitest';
import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import type { LookupCode } from '../../../domain/admin/config/lookup-code.ts';
import type { Boat } from '../testing/boat.ts';
import type { Logbook } from '../testing/logbooks.ts';
import { startTestServer } from '../testing/test-server.ts';
import { Visitor } from '../testing/visitor.ts';

const server = await startTestServer();
const [platform, admin, coach, athlete, fan, harbour] = (await Promise.all(
  ['super.admin', 'ridge.admin', 'ridge.coach', 'ridge.athlete', 'ridge.fan', 'harbour.admin'].map((account) =>
    server.signIn(account),
  ),
)) as [Visitor, Visitor, Visitor, Visitor, Visitor, Visitor];
const entry = await server.visitor.ask('POST', 'users?action=GuestLogin', { enterprise: { enterprise_id: 1 } });
const guest = new Visitor(server.address, entry.headers.get('token')!);
const people = { platform, admin, coach, athlete, fan, harbour, guest };

const profileOf = async (who: Visitor) => (await who.list('userprofiles?type=list')).rows[0]!._id;
const readers = [await profileOf(fan), await profileOf(athlete)];
const book = await coach.post<Logbook>('logbooks', { title: 'Crossing', cost: 4711, readers });
const BOOK = `logbooks/${book._id}`;
await coach.post('boats', { name: 'Aurora', registration: '77', crew: [{ name: 'Stowaway', role: 'cook' }] });
const childBoat = await admin.post<Boat>('boats', { name: 'Dinghy', enterprise: { enterprise_id: 2 } });
const CHILD = 'enterprise.enterprise_id=2';
const [account, userType] = await Promise.all(
  ['financeglaccountcodes', 'usertypes'].map(async (path) => (await admin.get<Boat[]>(`${path}?type=drop`))[0]!._id),
);

test.for<[string, keyof typeof people, string, string, object | undefined, number]>([
  ['a fan is no member', 'fan', 'GET', 'boats?type=list', undefined, 403],
  ['nor writes as one', 'fan', 'POST', 'boats', { name: 'Mine' }, 403],
  ['a member reads nothing of a child', 'coach', 'GET', `posts?type=list&${CHILD}`, undefined, 403],
  ['nor one of its records', 'coach', 'GET', `boats/${childBoat._id}`, undefined, 404],
  ['nor writes there', 'coach', 'POST', 'boats', { name: 'Mine', enterprise: { enterprise_id: 2 } }, 403],
  ['but picks where that is declared', 'coach', 'GET', `boats?type=drop&${CHILD}`, undefined, 200],
  ['as far as that is open at home', 'fan', 'GET', `boats?type=drop&${CHILD}`, undefined, 403],
  ['the parent’s administrator reads it', 'admin', 'GET', `boats/${childBoat._id}`, undefined, 200],
  ['a pick list of attachments', 'guest', 'GET', 'attachments?type=drop', undefined, 403],
  ['a pick list of registrations', 'guest', 'GET', 'enterpriseregistrations?type=drop', undefined, 403],
  ['a pick list filtered by what it shows', 'coach', 'GET', 'userprofiles?type=drop&sort=l_name$1', undefined, 200],
  ['and by what it does not', 'coach', 'GET', 'userprofiles?type=drop&sync_calendar.mail=a', undefined, 400],
  ['a hidden record is not read', 'platform', 'GET', BOOK, undefined, 404],
  ['nor changed', 'admin', 'PUT', BOOK, {}, 404],
  ['nor deleted', 'admin', 'DELETE', BOOK, undefined, 404],
  ['nor acted on with the right', 'admin', 'PATCH', `${BOOK}?action=approve`, {}, 404],
  ['nor without', 'admin', 'PATCH', `${BOOK}?action=touch`, {}, 404],
  ['a reader does not change it', 'athlete', 'PUT', BOOK, { title: 'Mine' }, 403],
  ['its owner does not approve it', 'coach', 'PATCH', `${BOOK}?action=approve`, {}, 403],
  ['a hidden field is no filter', 'fan', 'GET', 'logbooks?advSearchString={"cost":4711}', undefined, 400],
  ['nor are settings', 'fan', 'GET', 'configoptions?type=list&configoption_json.api_key=a', undefined, 400],
  ['a reference copies what its writer may read', 'admin', 'POST', 'logbooks', { booked_to: account }, 200],
  ['and nothing else', 'coach', 'POST', 'logbooks', { booked_to: account }, 403],
  ['nor more than a pick list shows', 'coach', 'POST', 'logbooks', { kept_by: userType }, 403],
  ['a guest leaves a greeting', 'guest', 'POST', 'guestbook', { greeting: 'Ahoy' }, 200],
  ['but stores no junk', 'guest', 'POST', 'guestbook', { greeting: 'x'.repeat(9000) }, 413],
])('%s', async ([, who, method, path, body, status]) => {
  expect((await people[who].ask(method, path, body)).status).toBe(status);
});

test('who writes without the right writes the declared fields only', async () => {
  const made = await coach.post<Logbook>('logbooks', { title: 'Mine', status: 'APPROVED', junk: 1 });
  const changed = await coach.put<Logbook>(`logbooks/${made._id}`, { title: 'Still mine', status: 'APPROVED' });
  expect([made.status, 'junk' in made, changed.title, changed.status]).toEqual([
    undefined,
    false,
    'Still mine',
    undefined,
  ]);
  expect(await admin.post('logbooks', { title: 'Office', status: 'APPROVED' })).toMatchObject({ status: 'APPROVED' });
});

test('hidden fields leave records, lists and the replies of actions', async () => {
  const replies = async (who: Visitor) => [
    await who.get<Logbook>(BOOK),
    (await who.list<Logbook>('logbooks?search=crossing')).rows[0]!,
    (await who.ask('PATCH', `${BOOK}?action=touch`, {})).body as Logbook,
  ];
  expect((await replies(athlete)).map(({ cost }) => cost)).toEqual([4711, 4711, 4711]);
  expect((await replies(fan)).map(({ title, cost }) => title + (cost ?? ''))).toEqual(Array(3).fill('Crossing'));
});

test.for<[string, keyof typeof people, string, number]>([
  ['a list finds by the crew', 'coach', 'boats?type=list&search=stowaway', 1],
  ['a pick list does not', 'coach', 'boats?type=drop&search=stowaway', 0],
  ['but by what it shows', 'coach', 'boats?type=drop&search=77', 1],
  ['who is shown a field finds by it', 'athlete', 'logbooks?type=list&search=4711', 1],
  ['others do not', 'fan', 'logbooks?type=list&search=4711', 0],
  ['a fan is offered nobody else', 'fan', 'userprofiles?type=drop', 1],
])('searching: %s', async ([, who, path, count]) => {
  const reply = await people[who].get<object[] | { rows: object[] }>(path);
  expect('rows' in reply ? reply.rows : reply).toHaveLength(count);
});

test('a shared record shows an enterprise’s settings, and who changed them, to that enterprise only', async () => {
  const { rows } = await admin.list<LookupCode>(
    'lookupcodes?type=list&limit=1&non_zero_enterprise_settings.can_edit_description=true',
  );
  const path = `lookupcodes/${rows[0]!._id}`;
  await platform.put(path, { description: 'For all' });
  await harbour.put(path, { description: 'Ours' });
  const seen = async (who: Visitor, query = '') => {
    const { description, updated_by } = await who.get<LookupCode>(path + query);
    return [description, updated_by?.f_name];
  };
  expect(await seen(harbour)).toEqual(['Ours', 'Hanna']);
  expect(await seen(platform, '?enterprise.enterprise_id=3')).toEqual(['Ours', 'Hanna']);
  expect(await seen(platform)).toEqual(['For all', 'Sofia']);
  expect(await seen(fan)).toEqual(['For all', undefined]);
  expect((await admin.ask('GET', `${path}?enterprise.enterprise_id=3`)).status).toBe(403);
});

test('options are closed unless declared open, and so are the members of the published one', async () => {
  const options = async (who: Visitor) => (await who.list<ConfigOption>('configoptions?type=list')).rows;
  const general = (await options(admin)).find((one) => one.configoption_name === 'generalSettings')!;
  const generalConfigOptions = { max_group_members: 7, api_key: 'hush', jaas_private_key: 'hush' };
  await admin.put(`configoptions/${general._id}`, { configoption_json: { generalConfigOptions, token: 'hush' } });
  const open = { generalConfigOptions: { max_group_members: 7, jaas_private_key: 'set' } };
  const published = await server.visitor.get('/assets/enterprises/1/enterprise_settings/enterprise_settings.json');
  expect(published).toEqual(open);
  const seen = Object.fromEntries((await options(fan)).map((one) => [one.configoption_name, one.configoption_json]));
  expect(seen['generalSettings']).toEqual(open);
  // Anyone can become a fan: whoever opens a further option to them says so here.
  expect(Object.keys(seen).sort()).toEqual([
    'confighighlights',
    'dashboardSettings',
    'estoreSettings',
    'generalSettings',
    'lumoraSettings',
    'paygateSettings',
  ]);
  expect(
    Object.keys((seen['paygateSettings'] as object[])[0]!)
      .sort()
      .join(),
  ).toBe('channel_id,gateway_url,industry_type,merchant_identifier,payment_mode,secret_key,status,web_site');
  const login = await server.visitor.ask('POST', 'users?action=Login', {
    user_account: 'ridge.fan',
    password: 'secret',
  });
  expect(JSON.stringify(login.body)).not.toContain('hush');
});
