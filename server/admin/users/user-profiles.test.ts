import { io } from 'socket.io-client';
import { describe, expect, it } from 'vitest';
import type { OrganizedGroup, Successor } from '../../../domain/admin/users/group-hand-over.ts';
import type { ManagedProfile } from '../../../domain/admin/users/user-profile.ts';
import type { UserTypeRegistration } from '../../../domain/admin/users/user-type-registration.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import type { Group } from '../../../domain/social/groups/group.ts';
import { writeWorkbook } from '../../engine/reports/workbooks.ts';
import { codeIn, mailsTo } from '../../engine/testing/outbox.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
const [admin, member, harbour, platform] = (await Promise.all(
  ['ridge.admin', 'ridge.member', 'harbour.admin', 'super.admin'].map((account) => server.signIn(account)),
)) as [Visitor, Visitor, Visitor, Visitor];
const codes = await server.visitor.get<Record<string, LookupRef[]>>('/assets/enterprises/1/lookup_codes/list/en.json');
const code = (type: string, name: string) => codes[type]!.find(({ lookup_name }) => lookup_name === name)!;
const role = (name: string) => code('USER_ROLES', name);
const types = await admin.get<{ _id: number; user_type_name: string }[]>('usertypes?type=drop');
const type = (name: string) => ({ _id: types.find((one) => one.user_type_name === name)!._id });
const INACTIVE = { status: code('USER_STATUSES', 'INACTIVE') };

const listed = async (who: Visitor, query = '') =>
  (await who.list<ManagedProfile>(`userprofiles?mobileStatus=true&${query}`)).rows;
const profileOf = async (account: string, who = admin) => (await listed(who, `search=${account}`))[0]!;
const person = (user_account: string, more: object = {}) => ({
  user_account,
  f_name: 'Noor',
  l_name: 'Haddad',
  email: `${user_account}@example.org`,
  user_role: role('ENTERPRISE_END_USER'),
  ...more,
});
async function accept(account: string): Promise<Visitor> {
  const login_key = codeIn((await mailsTo(server.dataFolder, `${account}@example.org`))[0]);
  const { _id, reset_key } = await server.visitor.post<{ _id: number; reset_key: string }>(
    'users?action=OtpValidation',
    {
      login_key,
    },
  );
  await server.visitor.ask('PATCH', `users/${_id}?action=ResetPassword`, {
    reset_key,
    newPassword: 'secret',
    confirmnewPassword: 'secret',
  });
  return server.signIn(account);
}

describe('creating', () => {
  it('mails the code for the first password, and keeps the history of the types', async () => {
    const sent = person('noor', { user_types: [type('ATHLETES')], expiry_date: '2030-01-01', is_demo: true });
    const { _id, ...made } = await admin.post<ManagedProfile>('userprofiles', sent);
    expect(made).toMatchObject({ expiry_date: expect.stringMatching(/^2099/), status: { lookup_name: 'ACTIVE' } });
    expect(made).not.toHaveProperty('is_demo');
    expect((await (await accept('noor')).list<Group>('groups?statusMobile=ACTIVE')).rows).toMatchObject([
      { group_name: 'All' },
    ]);

    await admin.put(`userprofiles/${_id}`, {
      user_types: [type('COACHES')],
      nick_name: 'Nunu',
      email: 'x@example.org',
    });
    const history = await admin.list<UserTypeRegistration>(
      `userrolesandtypeshistory?user_profile_id=${_id}&sort=_id$1`,
    );
    expect(history.rows.map((one) => [one.user_type_name, !!one.end_datetime])).toEqual([
      ['ATHLETES', true],
      ['COACHES', false],
    ]);
    const { user_id } = await admin.get<ManagedProfile>(`userprofiles/${_id}`);
    expect(user_id).toMatchObject({ nick_name: 'Nunu', email: 'noor@example.org' });

    await platform.put(`userprofiles/${_id}`, { expiry_date: '2020-01-01' });
    await expect(server.signIn('noor')).rejects.toThrow();
  });

  it.each([
    ['a platform role', { user_role: role('SUPER_ADMIN') }, 403],
    ['one under another name', { user_role: { ...role('SUB_ADMIN'), lookup_name: 'ADMIN' } }, 403],
    ['a type of another role', { user_types: [type('FAN')] }, 400],
    ['a code of another lookup type', { country: role('ADMIN') }, 400],
    ['a name that is taken', { user_account: 'Ridge.Member' }, 409],
    ['no mail address', { email: '' }, 400],
    ['another enterprise', { enterprise: { enterprise_id: 3 } }, 403],
  ])('refuses %s', async (_what, more, status) => {
    expect((await admin.ask('POST', 'userprofiles', person('refused', more))).status).toBe(status);
  });

  it('adds a further profile only for somebody whom the caller manages, and once', async () => {
    const { user_id } = await profileOf('ridge.coach');
    const further = (enterprise_id: number) => person('ignored', { user_id, enterprise: { enterprise_id } });
    expect((await harbour.ask('POST', 'userprofiles', further(3))).status).toBe(404);
    expect((await harbour.ask('GET', `useraccounts/${Number(user_id)}`)).status).toBe(404);
    expect(await admin.post('userprofiles', further(2))).toMatchObject({
      user_account: 'ridge.coach',
      f_name: 'Clara',
    });
    expect((await admin.ask('POST', 'userprofiles', further(2))).status).toBe(409);
    expect(await admin.get(`userprofiles?type=ofAccount&user_id=${Number(user_id)}`)).toHaveLength(2);
  });

  it('finds people by what their account keeps, and nobody by what they may not see', async () => {
    const gender = code('GENDER', 'FEMALE');
    const { _id } = await admin.post<ManagedProfile>(
      'userprofiles',
      person('born', { gender, date_of_birth: '1990-01-08T00:00:00.000Z' }),
    );
    const born = (start: string, end: string) => ({
      date_of_birth: { start_date: `1990-01-${start}T00:00:00.000Z`, end_date: `1990-01-${end}T00:00:00.000Z` },
    });
    const found = async (asked: object) => {
      const rows = await listed(admin, `search=born&condition=${encodeURIComponent(JSON.stringify(asked))}`);
      return rows.map((one) => one.user_account);
    };
    expect(await found({ gender: [gender.lookup_id], email: 'born@' })).toEqual(['born']);
    expect(await Promise.all([born('08', '08'), born('01', '07'), born('09', '31')].map(found))).toEqual([
      ['born'],
      [],
      [],
    ]);
    expect(await found({ nick_name: 'Bee' })).toEqual([]);
    await admin.put(`userprofiles/${_id}`, { nick_name: 'Bee' });
    expect(await found({ nick_name: 'Bee' })).toEqual(['born']);
    const asked = encodeURIComponent(JSON.stringify(born('08', '08')));
    expect((await member.ask('GET', `athletes?type=list&condition=${asked}`)).status).toBe(400);
  });

  it('tells who has a form open that the person has another alias now', async () => {
    const coach = await server.signIn('ridge.coach');
    const { _id, user_id, updatedAt } = await profileOf('ridge.coach');
    const account = typeof user_id === 'object' ? (user_id as { _id: number })._id : user_id;
    const alias = { user_alias_name: 'coach.clara', currentPassword: 'secret' };
    expect((await coach.ask('PATCH', `users/${account}`, alias)).status).toBe(200);
    const form = { nick_name: 'C', user_alias_name: '' };
    expect((await admin.ask('PUT', `userprofiles/${_id}`, form, { 'if-match': `"${updatedAt}"` })).status).toBe(409);
  });

  it('imports the sound rows of a workbook, which names things in any language', async () => {
    const header = ['user_account', 'f_name', 'l_name', 'email', 'user_role', 'user_type'];
    const rows = [
      ['book.ada', 'Ada', 'Rowe', 'book.ada@example.org', undefined, 'Deportistas'],
      ['book.bo', 'Bo', 'Lund', 'book.bo@example.org', 'Super administrator', undefined],
      ['book.cy', 'Cy', 'Amin', 'book.cy@example.org', 'सदस्य', undefined],
      ['book.di', 'Di', 'Moss', 'book.di@example.org', 'External user', undefined],
    ];
    const book = await writeWorkbook('Users', { header, rows });
    const asked = { enterpriseId: 1, page: 'COACHES' };
    const form = admin.form(['importsData', asked], ['excelFile', 'users.xlsx', new Uint8Array(book)]);
    expect(await admin.post('userprofiles/importdata', form)).toMatchObject({ rows: 4, refused: 1, unsent: 3 });
    const accounts = (await listed(admin, 'search=book.')).map((one) => one.user_account);
    expect(accounts).toEqual(['book.ada', 'book.cy', 'book.di']);
    const ofType = (name: string) => listed(admin, `search=book.&usertypeids=[${type(name)._id}]`);
    expect(await ofType('ATHLETES')).toMatchObject([{ user_account: 'book.ada' }]);
    expect(await ofType('COACHES')).toMatchObject([{ user_account: 'book.cy' }]);
    expect(await mailsTo(server.dataFolder, 'book.ada@example.org')).toHaveLength(1);
  });

  it('takes a list of people a second time, which changes their sports alone', async () => {
    const bring = async (...rows: string[][]) => {
      const book = await writeWorkbook('Users', {
        header: ['user_account', 'f_name', 'l_name', 'email', 'sport'],
        rows,
      });
      const form = admin.form(['importsData', { enterpriseId: 1 }], ['excelFile', 'users.xlsx', new Uint8Array(book)]);
      return admin.post('userprofiles/importdata', form);
    };
    const [ada, bo] = ['ada', 'bo'].map((name) => [`twice.${name}`, name, 'Rowe', `${name}@twice.example.org`]);
    expect(await bring([...ada!, 'Soccer'], [...bo!, 'Soccer'])).toMatchObject({ created: 2, refused: 0 });
    const before = await profileOf('twice.bo');
    const moved = [...ada!.slice(0, 3), 'new@twice.example.org', 'Basketball'];
    // A row that was copied for somebody else, and its user name forgotten.
    const other = ['twice.bo', 'Cy', 'Rowe', 'cy@twice.example.org', 'Basketball'];
    expect(await bring(moved, [...bo!, ''], other)).toMatchObject({ created: 0, changed: 1, refused: 1 });
    expect(await profileOf('twice.ada')).toMatchObject({
      email: 'ada@twice.example.org',
      sports: [{ sport_name: 'BASKETBALL' }],
    });
    expect(await profileOf('twice.bo')).toEqual(before);
    await admin.put(`userprofiles/${before._id}`, { is_enabled: false });
    expect(await bring([...bo!, ''])).toMatchObject({ created: 0, refused: 1 });
  });

  it('changes by a workbook what its rows name, and nobody by their sports', async () => {
    const coach = person('import.coach', { user_types: [type('COACHES')] });
    await admin.post('userprofiles', coach);
    const people = [coach.user_account, 'ridge.admin', 'ridge.fan', 'ridge.member'];
    const all = () => Promise.all(people.map((account) => profileOf(account)));
    const update = async (updateColums: string[], header: string[], rows: string[][]) => {
      const book = new Uint8Array(await writeWorkbook('Users', { header, rows }));
      const asked = { enterpriseId: 1, type: 'update', updateColums };
      const form = admin.form(['importsData', asked], ['excelFile', 'users.xlsx', book]);
      return admin.post('userprofiles/importdata', form);
    };
    const before = await all();
    const played = people.map((account) => [account, 'Basketball']);
    expect(await update(['sport'], ['user_account', 'sport'], played)).toMatchObject({ rows: 4, refused: 0 });
    const changed = { updatedAt: expect.anything(), updated_by: expect.anything() };
    const sports = [expect.objectContaining({ sport_name: 'BASKETBALL' })];
    expect(await all()).toEqual(before.map((one) => ({ ...one, ...changed, sports })));

    // A type of another role is no word about the role; nobody gives one above their own.
    const columns = ['user_account', 'user_type', 'user_role'];
    const rows = [
      ['ridge.fan', 'Athletes', ''],
      ['ridge.member', '', 'Super administrator'],
      [coach.user_account, 'Fan', 'External user'],
    ];
    expect(await update(['user_type', 'user_role'], columns, rows)).toMatchObject({ refused: 2 });
    const roles = before.map((one) => one.user_role.lookup_name);
    expect((await all()).map((one) => one.user_role.lookup_name)).toEqual([
      'ENTERPRISE_EXTERNAL_USER',
      ...roles.slice(1),
    ]);
  });
});

describe('changing', () => {
  it("lists other people only for those with the page's right", async () => {
    expect(await listed(member)).toMatchObject([{ user_account: 'ridge.member' }]);
    expect((await harbour.ask('GET', 'userprofiles?mobileStatus=true&enterprise.enterprise_id=1')).status).toBe(403);
  });

  it('reports the people that a filter leaves, to those with that right', async () => {
    const status = async (who: Visitor, filter: string) =>
      (await who.ask('GET', `crmusers?type=report&search=ridge.&${filter}`)).status;
    const coaches = `userType=${type('COACHES')._id}`;
    expect([await status(admin, coaches), await status(member, coaches)]).toEqual([200, 403]);
    expect(await status(admin, `${coaches}&STATUS=INACTIVE`)).toBe(422);
  });

  it('takes a profile back as it was read', async () => {
    const path = `userprofiles/${(await profileOf('ridge.member'))._id}`;
    for (const who of [admin, member])
      expect(await who.ask('PUT', path, await who.get(path))).toMatchObject({ status: 200 });
  });

  it('lets nobody change their own role or status, nor remove the last administrator', async () => {
    const own = await profileOf('ridge.admin');
    for (const body of [{ user_role: role('ENTERPRISE_END_USER') }, INACTIVE])
      expect((await admin.ask('PATCH', `userprofiles/${own._id}`, body)).status).toBe(403);
    const { _id: enterprise_id } = await platform.post('enterprises', {
      enterprise_name: 'Quarry',
      short_name: 'Quarry',
    });
    const sent = person('only', { user_role: role('ENTERPRISE_ADMIN'), enterprise: { enterprise_id } });
    const { _id } = await platform.post('userprofiles', sent);
    for (const body of [{ user_role: role('ENTERPRISE_END_USER') }, INACTIVE])
      expect((await platform.ask('PATCH', `userprofiles/${_id}`, body)).body).toMatchObject({ code: '2107' });
  });

  it('takes a corrected address for the account, and invites there, until somebody has chosen a password', async () => {
    const sent = person('typo', { email: 'tpyo@example.org', alternative_email: 'office@example.org' });
    const { _id } = await admin.post<ManagedProfile>('userprofiles', sent);
    const [astray] = await mailsTo(server.dataFolder, 'tpyo@example.org');
    const correct = async (alternative_email: string) => {
      await admin.put(`userprofiles/${_id}`, { alternative_email });
      return (await admin.get<ManagedProfile>(`userprofiles/${_id}`)).email;
    };
    expect(await correct('office@example.org')).toBe('tpyo@example.org');
    expect(await correct('typo@example.org')).toBe('typo@example.org');
    const login_key = codeIn(astray);
    expect((await server.visitor.ask('POST', 'users?action=OtpValidation', { login_key })).status).toBe(409);
    await accept('typo');
    expect(await correct('other@example.org')).toBe('typo@example.org');
  });

  it('sends an invitation elsewhere only for administrators from whom no page was taken away', async () => {
    const office = await server.signIn('ridge.office');
    const { _id } = await office.post<ManagedProfile>('userprofiles', person('payee'));
    const change = (body: object) => office.ask('PATCH', `userprofiles/${_id}`, body);
    expect((await change({ alternative_email: 'payee.one@example.org' })).status).toBe(200);
    const giveBack = await setRights(admin, 'ADMIN', { WORK_RESOURCE_PAYSLIPS: false });
    expect(await change({ alternative_email: 'payee.two@example.org' })).toMatchObject({
      status: 403,
      body: { text: 'REFUSALS.INVITED_THERE' },
    });
    const unchanged = { alternative_email: 'payee.one@example.org', nick_name: 'Payee' };
    expect((await change(unchanged)).status).toBe(200);
    expect(await mailsTo(server.dataFolder, 'payee.two@example.org')).toEqual([]);
    await giveBack();
  });

  it('inactivates an organizer with all groups handed over, or not at all', async () => {
    const { _id } = await admin.post('userprofiles', person('lead'));
    const lead = await accept('lead');
    const maya = await profileOf('ridge.member');
    const common = { privacy_type: code('GROUP_TYPES', 'PRIVATE'), organizer: { user_profile_id: _id } };
    await lead.post('groups', { ...common, group_name: 'Alone' });
    const pair = await lead.post('groups', {
      ...common,
      group_name: 'Pair',
      coordinators: [{ user_profile_id: maya._id }],
    });
    const organized = () => admin.get<OrganizedGroup[]>(`organizedgroups?user_profile_id=${_id}`);
    const entries = [];
    for (const group of await organized())
      entries.push({ group, organizer: (await admin.get<Successor[]>(`groupsuccessors?group_id=${group._id}`))[0]! });
    expect(entries.map(({ organizer }) => organizer.f_name)).toEqual(['Rita', 'Maya']);
    expect((await member.ask('GET', `organizedgroups?user_profile_id=${_id}`)).status).toBe(404);

    const inactivate = (dependent_groups: object[]) =>
      admin.ask('PATCH', `userprofiles/${_id}`, { ...INACTIVE, enterprise: { enterprise_id: 2 }, dependent_groups });
    const outsider = { ...entries[1], organizer: entries[0]!.organizer };
    for (const wrong of [[entries[0]!], [entries[0]!, outsider]])
      expect((await inactivate(wrong)).body).toMatchObject({ code: '2106' });
    expect(await organized()).toHaveLength(2);

    const socket = io(server.address, { query: { token: lead.token }, transports: ['websocket'], reconnection: false });
    await expect.poll(() => socket.connected).toBe(true);
    expect((await inactivate(entries)).body).toMatchObject({ is_enabled: false, enterprise: { enterprise_id: 1 } });
    expect(await member.get(`groups/${pair._id}`)).toMatchObject({ organizer: { f_name: 'Maya' }, coordinators: [] });
    expect((await lead.ask('GET', `userprofiles/${_id}`)).status).toBe(401);
    await expect.poll(() => socket.connected).toBe(false);
    await admin.ask('PATCH', `userprofiles/${_id}`, { status: code('USER_STATUSES', 'ACTIVE') });
    await server.signIn('lead');
  });
});
