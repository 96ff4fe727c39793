import { createHash } from 'node:crypto';
import { readdir } from 'node:fs/promises';
import { expect, test } from 'vitest';
import type { Enterprise } from '../../../domain/admin/tenants/enterprise.ts';
import type { Boat } from '../testing/boat.ts';
import { startTestServer } from '../testing/test-server.ts';
import { Visitor, type Answer, type Part } from '../testing/visitor.ts';

const server = await startTestServer();
const [platform, admin, member, otherAdmin, guest] = await Promise.all([
  server.signIn('super.admin'),
  server.signIn('ridge.admin'),
  server.signIn('ridge.athlete'),
  server.signIn('harbour.admin'),
  server.visitor
    .ask('POST', 'users?action=GuestLogin', { enterprise: { enterprise_id: 1 } })
    .then(({ headers }) => new Visitor(server.address, headers.get('token')!)),
]);
const ended = await server.signIn('ridge.office');
await ended.post('users?action=Logout');

const boat = await admin.post<Boat>('boats', { name: 'Aurora', registration: '7' });
await admin.post('boats', { name: 'Dinghy', mother_ship: { _id: boat._id, name: boat.name } });
const picture = new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 0, 0]);
const withFile = (value: object, ...file: Part) => admin.form(['BoatData', value], file);
const parts = (name: string, value: string) => {
  const form = new FormData();
  form.set(name, value);
  return form;
};
const entries = (text: string) => {
  const form = new FormData();
  for (const entry of ['{"_id":1}', text]) form.append('fileData', entry);
  return form;
};

const flood = Array.from({ length: 1000 }, (_, i) => `is_${i}`);
const textless = { toString: 1 };
const search = (fields: object) =>
  admin.ask('GET', `boats?advSearchString=${encodeURIComponent(JSON.stringify(fields))}`);
const inactive = (await platform.get<Enterprise>('enterprises/5')).status;

/** Everything that a refused request could have changed. */
async function state() {
  const lists = ['boats', 'lookupcodes', 'enterprises', 'configoptions', 'sponsorbanners'];
  const records = await Promise.all(lists.map((name) => platform.list(`${name}?sort=_id$1`)));
  const files = await readdir(server.dataFolder, { recursive: true, withFileTypes: true });
  return {
    records: records.map(({ rows }, i) => [lists[i], createHash('sha256').update(JSON.stringify(rows)).digest('hex')]),
    files: files
      .filter((file) => file.isFile() && !file.parentPath.includes('database'))
      .map(({ name }) => name)
      .sort(),
  };
}

type Request = () => Promise<Answer>;
const cases: readonly [name: string, status: number, request: Request][] = [
  ['no token', 401, () => server.visitor.ask('GET', 'boats')],
  ['a made-up token', 401, () => new Visitor(server.address, 'x'.repeat(43)).ask('GET', 'boats')],
  ['a token that has ended', 401, () => ended.ask('GET', 'boats')],
  ['a write without a token', 401, () => server.visitor.ask('POST', 'boats', { name: 'x' })],
  ['an action on no record', 400, () => admin.ask('PATCH', 'events?action=extend', { duration: 90 })],
  ['checking in nowhere', 400, () => admin.ask('PATCH', 'events?action=checkin', {})],
  ['the list of another tenant', 403, () => otherAdmin.ask('GET', 'boats?enterprise.enterprise_id=1')],
  ['a record of another tenant', 404, () => otherAdmin.ask('GET', `boats/${boat._id}`)],
  ['changing a record of another tenant', 404, () => otherAdmin.ask('PUT', `boats/${boat._id}`, { notes: 'taken' })],
  ['removing a record of another tenant', 404, () => otherAdmin.ask('DELETE', `boats/${boat._id}`)],
  ['an action on a record of another tenant', 404, () => otherAdmin.ask('PUT', `boats/${boat._id}?action=Sail`, {})],
  [
    'a record for another tenant',
    403,
    () => otherAdmin.ask('POST', 'boats', { name: 'x', enterprise: { enterprise_id: 1 } }),
  ],
  ['a right that an enterprise has given itself', 403, () => otherAdmin.ask('GET', 'enterpriseregistrations')],
  ['creating without the right', 403, () => member.ask('POST', 'lookupcodes', { lookup_display_name: 'x' })],
  [
    "changing someone else's record without the right",
    403,
    () => member.ask('PUT', `boats/${boat._id}`, { notes: 'x' }),
  ],
  ["removing someone else's record without the right", 403, () => member.ask('DELETE', `boats/${boat._id}`)],
  ["a guest who reads people's records", 403, () => guest.ask('GET', 'boats')],
  ['a guest who picks one', 403, () => guest.ask('GET', 'boats?type=drop')],
  ['a guest who asks for one', 403, () => guest.ask('GET', `boats/${boat._id}`)],
  ['a guest who writes', 403, () => guest.ask('POST', 'boats', { name: 'x' })],
  ['an operator as a field', 400, () => admin.ask('PUT', `boats/${boat._id}`, { notes: 'x', $set: { a: 1 } })],
  ['an operator further down', 400, () => admin.ask('PUT', `boats/${boat._id}`, { crew: [{ a: { $ne: 1 } }] })],
  [
    '__proto__ as a field',
    400,
    () => admin.ask('PUT', `boats/${boat._id}`, '{"notes":"x","__proto__":{"isAdmin":true}}'),
  ],
  [
    'constructor as a field',
    400,
    () => admin.ask('PUT', `boats/${boat._id}`, '{"a":{"constructor":{"prototype":{}}}}'),
  ],
  ['__proto__ as a part', 400, () => admin.ask('PUT', `boats/${boat._id}`, parts('__proto__', 'x'))],
  ['a sort path that is no path', 400, () => admin.ask('GET', `boats?sort=${encodeURIComponent("a' or 1=1--$1")}`)],
  ['a sort path named like a member', 400, () => admin.ask('GET', 'boats?sort=constructor$1')],
  ['a search path named like a member', 400, () => search({ 'crew.toString': 'x' })],
  [
    'a search path that is no path',
    400,
    () => admin.ask('GET', `boats?advSearchString=${encodeURIComponent('{"a\')":"x"}')}`),
  ],
  ['an advanced search that is no JSON', 400, () => admin.ask('GET', 'boats?advSearchString={a')],
  [
    'a search for a secret',
    400,
    () => admin.ask('GET', `boats?advSearchString=${encodeURIComponent('{"radio_key":"a"}')}`),
  ],
  ['a secret as order', 400, () => admin.ask('GET', 'boats?sort=radio_key$1')],
  [
    'a pick list asked for what it does not show',
    400,
    () => server.visitor.ask('GET', 'enterprises?type=drop&referral_codes.referral_code=x'),
  ],
  ['an enterprise that is none', 400, () => platform.ask('GET', 'lookupcodes?enterprise.enterprise_id=x')],
  [
    'a record for an enterprise that does not exist',
    400,
    () => platform.ask('POST', 'boats', { name: 'x', enterprise: { enterprise_id: 987654 } }),
  ],
  ['a page number that is none', 400, () => admin.ask('GET', 'boats?skip=-1&limit=x')],
  [
    'a published path that leads out',
    404,
    () => server.visitor.ask('GET', 'assetsdata?filepath=assets/enterprises/0/../../../signing-key'),
  ],
  [
    'an encoded path that leads out',
    404,
    () => server.visitor.ask('GET', 'assetsdata?filepath=assets/enterprises/0/%252e%252e/languages.json'),
  ],
  [
    'a media path that leads out',
    403,
    () => server.visitor.ask('GET', '/assets/enterprises/..%2f..%2f..%2fsigning-key'),
  ],
  ['a page path that leads out', 404, () => server.visitor.ask('GET', '/..%2f..%2fpackage.json')],
  ['a flood of filters', 400, () => admin.ask('GET', `boats?${flood.map((key) => `${key}=false`).join('&')}`)],
  ['a flood of searched fields', 400, () => search(Object.fromEntries(flood.slice(0, 100).map((key) => [key, false])))],
  ['a path without an end', 400, () => admin.ask('GET', `boats?${'a.'.repeat(5000)}a=1`)],
  ['a flag that has no text form', 400, () => admin.ask('PUT', `boats/${boat._id}`, { is_afloat: textless })],
  ['a flag named like a member', 400, () => admin.ask('PUT', `boats/${boat._id}`, { is_afloat: 'valueOf' })],
  ['a searched date that has no text form', 400, () => search({ launched_on: { start_date: textless } })],
  ['a search from the last day that there is', 400, () => search({ launched_on: { start_date: '+275760-09-13' } })],
  [
    'a value of an action that has no text form',
    400,
    () => server.visitor.ask('POST', 'users?action=GuestLogin', { enterprise: { enterprise_id: textless } }),
  ],
  [
    'a value of a form that has no text form',
    400,
    () => admin.ask('POST', 'boats', admin.form(['BoatData', { name: 'x', enterprise: { enterprise_id: textless } }])),
  ],
  [
    'a banner from which no files can be made',
    400,
    () => admin.ask('POST', 'sponsorbanners', { banner_name: 'x', device_banners: [{ positions: 1 }] }),
  ],
  ['switching the platform off', 409, () => platform.ask('PATCH', 'enterprises/0', { status: inactive })],
  ['broken JSON', 400, () => admin.ask('POST', 'boats', '{"a":')],
  ['a list in place of a record', 400, () => admin.ask('POST', 'boats', [])],
  ['an unknown content type', 415, () => admin.ask('POST', 'boats', 'a=b', { 'content-type': 'text/csv' })],
  ['a body above the limit', 413, () => admin.ask('POST', 'boats', { name: 'x', notes: 'x'.repeat(6_000_000) })],
  [
    'a broken form',
    400,
    () => admin.ask('POST', 'boats', 'no part at all', { 'content-type': 'multipart/form-data; boundary=x' }),
  ],
  ['a form without a boundary', 400, () => admin.ask('POST', 'boats', 'x', { 'content-type': 'multipart/form-data' })],
  ['a form whose entries are no JSON', 400, () => admin.ask('POST', 'attachments', entries('{'))],
  [
    'an entry that has no text form',
    400,
    () => admin.ask('POST', 'attachments', entries('{"object_type":{"toString":1}}')),
  ],
  ['subscribing to no enterprise', 400, () => member.ask('POST', 'enterprises?action=Subscribe', {})],
  ['a form whose record is no JSON', 400, () => admin.ask('POST', 'boats', parts('BoatData', '{'))],
  [
    'a page in place of a picture',
    400,
    () => admin.ask('POST', 'boats', withFile({ name: 'x' }, 'boatPicture', 'a.png', '<script>1</script>')),
  ],
  [
    'a picture with a record that breaks a rule',
    409,
    () => admin.ask('POST', 'boats', withFile({ name: 'Titanic' }, 'boatPicture', '../../a.png', picture)),
  ],
  ['a required field left out', 400, () => admin.ask('POST', 'boats', { notes: 'x' })],
  ['a required field emptied', 400, () => admin.ask('PUT', `boats/${boat._id}`, { name: ' ' })],
  ['an object in place of a text', 400, () => admin.ask('PUT', `boats/${boat._id}`, { name: { a: 1 } })],
  ['a text above its length', 400, () => admin.ask('PUT', `boats/${boat._id}`, { name: 'x'.repeat(41) })],
  ['a number out of range', 400, () => admin.ask('PUT', `boats/${boat._id}`, { length_m: 1e9 })],
  ['letters in place of digits', 400, () => admin.ask('PUT', `boats/${boat._id}`, { registration: '12a' })],
  ['a flag that is none', 400, () => admin.ask('PUT', `boats/${boat._id}`, { is_afloat: 'perhaps' })],
  ['a lookup that is none', 400, () => admin.ask('PUT', `boats/${boat._id}`, { status: 'ACTIVE' })],
  ['a blank text in place of a lookup', 400, () => admin.ask('PUT', `boats/${boat._id}`, { status: ' ' })],
  ['a date that is none', 400, () => admin.ask('PUT', `boats/${boat._id}`, { launched_on: '31-Foo-2024' })],
  ['a translation that is none', 400, () => admin.ask('PUT', `boats/${boat._id}`, { language_translations: [null] })],
  [
    'a script in place of an address',
    400,
    () => platform.ask('PUT', 'enterprises/4', { website_URL: 'javascript:alert(1)' }),
  ],
  [
    'a name of an account beyond all names',
    400,
    () => server.visitor.ask('POST', 'users?action=Login', { user_account: 'x'.repeat(9000), password: 'x' }),
  ],
  ['a text in place of a list', 400, () => admin.ask('PUT', `boats/${boat._id}`, { crew: 'all' })],
  ['a value that is taken', 409, () => admin.ask('POST', 'boats', { name: 'Other', registration: '7' })],
  ['removing a record that another one names', 412, () => admin.ask('DELETE', `boats/${boat._id}`)],
  [
    'the name of another enterprise',
    409,
    () => platform.ask('POST', 'enterprises', { enterprise_name: 'Another', short_name: 'Ridge' }),
  ],
  ['an unknown collection', 404, () => admin.ask('GET', 'nothings')],
  ['an unknown collection named like a member', 404, () => admin.ask('GET', 'constructor')],
  ['an unknown record', 404, () => admin.ask('GET', 'boats/999999999999')],
  ['an id that is none', 404, () => admin.ask('GET', 'boats/one')],
  ['an unknown action', 400, () => admin.ask('PUT', `boats/${boat._id}?action=Explode`, {})],
  ['an action named like a member', 400, () => admin.ask('POST', 'boats?action=constructor', {})],
  ['a change without a record', 400, () => admin.ask('PUT', 'boats', { notes: 'x' })],
  ['an unknown address', 404, () => server.visitor.ask('GET', '/api/v2/boats')],
  ...(['POST', 'PUT', 'PATCH', 'DELETE'] as const).flatMap((method): typeof cases => [
    [`${method} with JSON to an unknown address`, 404, () => server.visitor.ask(method, '/nothing', { name: 'x' })],
    [`${method} with a form to an unknown address`, 404, () => admin.ask(method, '/api/v2/boats', parts('a', 'x'))],
    [`${method} to a published file`, 404, () => admin.ask(method, '/assets/enterprises/1/languages.json', '{"a"')],
  ]),
  ['a broken address', 400, () => server.visitor.ask('GET', '/%zz')],
];

test('a bad request gets its status, changes nothing and leaves the server answering', async () => {
  const before = await state();
  const answers = await Promise.all(cases.map(async ([name, , request]) => [name, await request()] as const));
  expect(answers.map(([name, { status }]) => [name, status])).toEqual(cases.map(([name, status]) => [name, status]));
  for (const [name, { status, body }] of answers)
    expect(body, name).toMatchObject({ statusCode: status, message: expect.any(String) });
  // The app signs people out at a refusal without a code.
  expect(answers.find(([name]) => name === 'a token that has ended')![1].body).not.toHaveProperty('code');
  expect(await state()).toEqual(before);
  expect(server.log()).not.toMatch(/Error/);
});

test('what only the server writes can not be forged', async () => {
  const forged = {
    name: 'Borealis',
    _id: 5,
    trips: 1000,
    createdAt: '2001-01-01T00:00:00.000Z',
    created_by: { _id: 1, user_profile_id: 1, f_name: 'Someone', l_name: 'Else' },
    updated_by: { _id: 1, f_name: 'Someone' },
    enterprise: { enterprise_id: 1, enterprise_name: 'Another name' },
  };
  const made = await admin.post<Boat>('boats', forged);
  const true_ = {
    trips: 0,
    created_by: { f_name: 'Rita' },
    updated_by: { f_name: 'Rita' },
    enterprise: boat.enterprise,
  };
  expect(made).toMatchObject(true_);
  expect(made._id).toBeGreaterThan(boat._id);
  expect(made.createdAt > boat.createdAt).toBe(true);
  const changed = await admin.put<Boat>(`boats/${made._id}`, {
    ...forged,
    enterprise: { enterprise_id: 3 },
    notes: 'y',
  });
  expect(changed).toMatchObject({ ...true_, _id: made._id, createdAt: made.createdAt, notes: 'y' });
});

test('half a character and a zero do not stop a text from being stored', async () => {
  const odd = await member.post<Boat>('boats', { name: 'Zer\0o \ud83d', crew: [{ name: 'a\0b' }] });
  expect(odd).toMatchObject({ name: 'Zero \ufffd', crew: [{ name: 'ab' }] });
  expect((await member.list('boats?search=zer%00o')).totalCount).toBe(1);
});
