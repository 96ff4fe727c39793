import { describe, expect, it } from 'vitest';
import type { ConfigOption } from '../../../domain/admin/config/config-option.ts';
import type { Notification } from '../../../domain/notifications/notification.ts';
import type { GroupMember } from '../../../domain/social/groups/group-member.ts';
import type { Group } from '../../../domain/social/groups/group.ts';
import type { PeopleReply } from '../../../domain/social/groups/person-row.ts';
import { readWorkbook, writeWorkbook, type Cell } from '../../engine/reports/workbooks.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
const [admin, maya, arjun, clara, fan, harbour] = await Promise.all([
  server.signIn('ridge.admin'),
  server.signIn('ridge.member'),
  server.signIn('ridge.athlete'),
  server.signIn('ridge.coach'),
  server.signIn('ridge.fan'),
  server.signIn('harbour.admin'),
]);

const people = async (who: Visitor, query = '') => (await who.get<PeopleReply>(`people?${query}`)).result.result.rows;
const ids = Object.fromEntries((await people(admin)).map(({ f_name, _id }) => [f_name, _id]));
const names = async (who: Visitor, query = '') =>
  (await who.list<Group>(`groups?type=list&${query}`)).rows.map(({ group_name }) => group_name);
const groupNamed = async (name: string) => (await admin.list<Group>(`groups?search=${name}`)).rows[0]!;
const [open, closed] = [(await groupNamed('Choir')).privacy_type, (await groupNamed('Staff Room')).privacy_type];

const create = (who: Visitor, group_name: string, organizer: string, more: object = {}) =>
  who.post<Group>('groups', { group_name, privacy_type: open, organizer: ids[organizer], ...more });
const act = async (who: Visitor, { _id }: Group, action: string, body: object = {}) =>
  (await who.ask('PATCH', `groups/${_id}?action=${action}`, body)) as { status: number; body: { code?: string } };
/** The refusal's code, or "done". */
const change = async (who: Visitor, of: Group, currentStatus: string, person?: string) => {
  const user_profile = person ? { user_profile_id: ids[person] } : null;
  const { status, body } = await act(who, of, 'membership', { currentStatus, user_profile });
  return status === 200 ? (body.code ?? 'done') : status;
};
const invite = async (who: Visitor, into: Group, ...invited: string[]) =>
  (await act(who, into, 'invite', { user_profile_ids: invited.map((name) => ids[name]) })).body.code ?? 'done';
const members = async (who: Visitor, { _id }: Group, status: string) =>
  (await who.list<GroupMember>(`groupmembers?groupId=${_id}&membership_status.lookup_name=${status}`)).rows.map(
    ({ user_profile }) => user_profile.f_name,
  );

describe('who sees what', () => {
  it("sorts groups into the caller's tabs, and keeps private and inactive ones from outsiders", async () => {
    expect(await names(maya, 'statusMobile=ACTIVE')).toEqual(['All', 'Basketball', 'Class of 2027', 'Science Club']);
    expect(await names(maya, 'statusMobile=REQUESTED')).toEqual(['Chess Club', 'Drama Society']);
    expect(await names(maya, 'statusMobile=OTHERS')).toEqual(['Alumni', 'Choir', "Parents' Circle"]);
    expect(await names(maya, `myProfile=${ids['Clara']}`)).toEqual(['All', 'Alumni', 'Basketball']);
    expect(await names(fan)).toEqual(['All']);
  });

  it('shows requests and blocks to managers only, and no members of a private group to outsiders', async () => {
    const [basketball, staff] = [await groupNamed('Basketball'), await groupNamed('Staff Room')];
    expect(await members(arjun, basketball, 'BLOCKED')).toEqual(['Jonas']);
    expect(await members(maya, basketball, 'BLOCKED')).toEqual([]);
    expect(await members(maya, basketball, 'ACTIVE')).toContain('Leo');
    expect(await members(maya, staff, 'ACTIVE')).toEqual([]);
    expect((await maya.ask('GET', `people?groupIds=${staff._id}`)).status).toBe(404);
    expect(await people(maya, 'search=grace')).toMatchObject([{ primaryGroup: 'Science Club', secondaryGroup: null }]);
  });

  it('keeps private groups from an administrator without the page, who still chooses them in forms', async () => {
    const office = await server.signIn('ridge.office');
    const { _id } = await create(maya, 'Counselling', 'Maya', { privacy_type: closed });
    const profile = `userprofiles/${ids['Maya']}`;
    const seen = async () => [
      (await names(office)).includes('Counselling'),
      (await office.ask('GET', `groups/${_id}`)).status,
      (await office.ask('GET', `people?groupIds=${_id}`)).status,
      (await office.ask('GET', `groupmembers?groupId=${_id}`)).status,
      JSON.stringify((await office.get<{ participant_groups?: unknown }>(profile)).participant_groups ?? '').includes(
        String(_id),
      ),
      (await office.ask('GET', `groups?type=drop&search=Counselling`)).body,
    ];
    const option = [expect.objectContaining({ NAME: 'Counselling' })];
    expect(await seen()).toEqual([true, 200, 200, 200, true, option]);
    const giveBack = await setRights(admin, 'ADMIN', { 'GROUP/actions/edit': false });
    expect(await seen()).toEqual([false, 404, 404, 200, false, option]);
    // Nor is it offered where mails and notes choose what they are about.
    expect(await office.get(`groups?type=drop&search=Counselling&openable=true`)).toEqual([]);
    // Open ones stay the office's, also those that are switched off.
    const band = await create(maya, 'Band', 'Maya');
    await change(arjun, band, 'is_requested');
    await act(admin, band, 'inactivate');
    expect([(await names(office)).includes('Band'), await members(office, band, 'REQUESTED')]).toEqual([
      true,
      ['Arjun'],
    ]);
    await giveBack();
    const restore = await setRights(admin, 'ADMIN', { GROUP: false });
    expect(await seen()).toEqual([false, 404, 404, 403, false, option]);
    // Whoever makes polls only doesn't choose among its people.
    await setRights(admin, 'ADMIN', { 'EVENTS/actions/create': false, DONATE_PROJECTS: false });
    expect(await office.get(`events?type=coordinators&groupIds=${_id}`)).toEqual([]);
    expect(await office.get(`groups?type=drop&search=Counselling&myProfile=${ids['Maya']}`)).toEqual([]);
    await setRights(admin, 'ADMIN', { EVENTS: false, SURVEYS: false, POLL: false, DONATE_PROJECTS: false });
    expect((await seen()).at(-1)).toEqual([]);
    await restore();
  });

  it("shows people's distinctions, and none of their other attributes", async () => {
    const shown = (await people(maya)).flatMap(({ userAttributeValues = [] }) => userAttributeValues);
    expect(new Set(shown.map(({ userAttributes }) => userAttributes.attribute_name))).toEqual(new Set(['DISTINCTION']));
  });

  it('lists people to members of their enterprise only, with their types in the language asked for', async () => {
    expect(await people(maya, 'search=bennett&language=sp')).toMatchObject([{ secondLine: 'Entrenadores' }]);
    expect((await fan.ask('GET', 'people')).status).toBe(403);
    expect((await harbour.ask('GET', 'people?enterprise.enterprise_id=1')).status).toBe(403);
    const { _id } = await groupNamed('Choir');
    const query = `groupIds=${_id}&search=$undefined$&organizer_id=${ids['Miriam']}&limit=2`;
    expect((await people(maya, `${query}&skip=2`)).map(({ f_name }) => f_name)).toEqual(['Paula']);
  });
});

describe('memberships', () => {
  it('go through the transitions, each taken by the right person only', async () => {
    const club = await create(maya, 'Film Club', 'Maya');
    const steps: [Visitor, to: string, of: string | undefined, expected: string][] = [
      [arjun, 'is_active', undefined, '2028'],
      [maya, 'is_requested', 'Arjun', '2028'],
      [arjun, 'is_requested', undefined, 'done'],
      [arjun, 'is_requested', undefined, '2028'],
      [arjun, 'is_active', undefined, '2028'],
      [admin, 'is_active', 'Arjun', '2028'],
      [maya, 'is_rejected', 'Arjun', 'done'],
      [maya, 'is_invited', 'Arjun', 'done'],
      [maya, 'is_active', 'Arjun', '2028'],
      [arjun, 'is_active', undefined, 'done'],
      [arjun, 'is_blocked', 'Maya', '2028'],
      [maya, 'is_blocked', 'Arjun', 'done'],
      [arjun, 'is_requested', undefined, '2028'],
      [arjun, 'is_active', undefined, '2028'],
      [maya, 'is_active', 'Arjun', 'done'],
      [maya, 'is_self_rejected', undefined, '2028'],
      [arjun, 'is_self_rejected', undefined, 'done'],
      [arjun, 'is_requested', undefined, 'done'],
    ];
    for (const [i, [who, to, of, expected]] of steps.entries())
      expect(await change(who, club, to, of), `step ${i}`).toBe(expected);
    expect(await groupNamed('Film Club')).toMatchObject({ count_active_members: 1, count_requested_members: 1 });
    expect(await change(fan, club, 'is_requested')).toBe(404);
    expect(await change(maya, await groupNamed('Class of 2027'), 'is_self_rejected')).toBe('2028');
  });

  it('let coordinators manage, but not put the organizer out, and only while they are members', async () => {
    const club = await create(maya, 'Debating', 'Maya', { coordinators: [ids['Arjun']], privacy_type: closed });
    expect(await change(clara, club, 'is_requested')).toBe(404);
    expect(await invite(arjun, club, 'Clara')).toBe('done');
    expect(await change(clara, club, 'is_active')).toBe('done');
    const promote = { is_coordinator: true, user_profile: { user_profile_id: ids['Clara'] } };
    expect((await act(clara, club, 'coordinator', promote)).status).toBe(403);
    expect((await clara.ask('PUT', `groups/${club._id}`, { organizer: ids['Clara'] })).status).toBe(409);
    expect(await change(arjun, club, 'is_self_rejected', 'Maya')).toBe('2028');
    expect((await act(arjun, club, 'coordinator', promote)).status).toBe(200);
    expect(await change(maya, club, 'is_blocked', 'Clara')).toBe('2028');
    const organizer = { is_coordinator: true, user_profile: { user_profile_id: ids['Maya'] } };
    expect((await act(arjun, club, 'coordinator', organizer)).status).toBe(409);
    expect(await change(clara, club, 'is_self_rejected', 'Arjun')).toBe('done');
    expect((await groupNamed('Debating')).coordinators).toMatchObject([{ f_name: 'Clara' }]);
  });

  it('wait for an answer of whoever manages the group now', async () => {
    const club = await create(maya, 'Rowing', 'Maya', { coordinators: [ids['Arjun']] });
    const waits = async () =>
      Promise.all(
        [maya, arjun, clara].map(
          async (who) =>
            (await who.list<Notification>('notifications?type=list')).rows.filter(
              ({ notification_message }) => notification_message === 'Rita Vance asked to join Rowing',
            ).length,
        ),
      );
    const appoint = async (name: string, is_coordinator: boolean) =>
      (await act(maya, club, 'coordinator', { is_coordinator, user_profile: { user_profile_id: ids[name] } })).status;
    expect([await invite(maya, club, 'Clara'), await change(clara, club, 'is_active')]).toEqual(['done', 'done']);
    expect([await change(admin, club, 'is_requested'), await waits()]).toEqual(['done', [1, 1, 0]]);
    expect([await appoint('Arjun', false), await appoint('Clara', true), await waits()]).toEqual([200, 200, [1, 0, 1]]);
    expect([await change(clara, club, 'is_active', 'Rita'), await waits()]).toEqual(['done', [0, 0, 0]]);
  });

  it('invite all of the chosen people or none, and tell them', async () => {
    const club = await create(maya, 'Robotics', 'Maya');
    expect(await invite(maya, club, 'Arjun', 'Felix')).toBe('2028');
    expect(await invite(clara, club, 'Arjun')).toBe('2028');
    expect(await members(maya, club, 'INVITED')).toEqual([]);
    expect(await invite(maya, club, 'Arjun', 'Leo')).toBe('done');
    const candidates = (await people(maya, `invitableTo=${club._id}`)).map(({ f_name }) => f_name);
    expect(candidates).toContain('Clara');
    expect(candidates.filter((name) => ['Maya', 'Arjun', 'Felix'].includes(name))).toEqual([]);
    expect(JSON.stringify(await arjun.list('notifications?type=list'))).toContain('invited you to Robotics');
  });
});

it('lets only the organizer or an administrator change a group, switch it off or delete it', async () => {
  const club = await create(maya, 'Origami', 'Maya', { coordinators: [ids['Arjun']] });
  expect((await arjun.ask('PUT', `groups/${club._id}`, { organizer: ids['Arjun'] })).status).toBe(409);
  expect((await act(arjun, club, 'inactivate')).status).toBe(409);
  expect((await arjun.ask('DELETE', `groups/${club._id}`)).status).toBe(409);
  expect((await act(maya, club, 'inactivate')).status).toBe(200);
  expect(await names(clara)).not.toContain('Origami');
  expect((await admin.ask('DELETE', `groups/${(await groupNamed('Everybody at'))._id}`)).status).toBe(409);
  expect((await admin.ask('DELETE', `groups/${club._id}`)).status).toBe(200);
  expect(await members(admin, club, 'ACTIVE')).toEqual([]);
});

it('takes a notice back with the invitation or the request that it is about', async () => {
  const club = await create(clara, 'Fencing', 'Clara');
  const told = async (who: Visitor) =>
    (await who.list<Notification>('notifications?type=list')).rows
      .filter(({ object }) => object?.object_id === club._id)
      .map((one) => one.notification_message);
  await invite(clara, club, 'Maya');
  expect(await told(maya)).toEqual(['Clara Bennett invited you to Fencing']);
  expect(await change(clara, club, 'is_canceled', 'Maya')).toBe('done');
  expect(await told(maya)).toEqual([]);
  expect(await change(arjun, club, 'is_requested')).toBe('done');
  expect(await told(clara)).toEqual(['Arjun Nair asked to join Fencing']);
  expect(await change(arjun, club, 'is_canceled')).toBe('done');
  expect(await told(clara)).toEqual([]);
  await change(arjun, club, 'is_requested');
  expect(await change(clara, club, 'is_active', 'Arjun')).toBe('done');
  expect([await told(clara), await told(arjun)]).toEqual([[], ['You are now a member of Fencing']]);
  expect(await change(clara, club, 'is_self_rejected', 'Arjun')).toBe('done');
  expect(await told(arjun)).toEqual([]);
  await invite(clara, club, 'Arjun');
  expect(await change(arjun, club, 'is_active')).toBe('done');
  expect(await told(arjun)).toEqual([]);
});

it('goes on without whoever leaves the enterprise or becomes an external user, and lets them in by no way', async () => {
  const [own, leaderless, other] = [
    await create(clara, 'Clara’s club', 'Clara', { privacy_type: closed }),
    await create(clara, 'Clara’s lab', 'Clara', { privacy_type: closed }),
    await create(maya, 'Maya’s club', 'Maya', { privacy_type: closed }),
  ];
  await invite(clara, own, 'Arjun', 'Maya');
  for (const who of [arjun, maya]) await change(who, own, 'is_active');
  await act(clara, own, 'coordinator', { is_coordinator: true, user_profile: { user_profile_id: ids['Maya'] } });
  await invite(maya, other, 'Clara');
  const profile = `userprofiles/${ids['Clara']}`;
  const turnInto = (lookup_name: string) => admin.put(profile, { user_role: { lookup_id: -1, lookup_name } });
  await turnInto('ENTERPRISE_EXTERNAL_USER');
  const readable = async (who: Visitor) =>
    Promise.all([own, leaderless, other].map(async ({ _id }) => (await who.ask('GET', `groups/${_id}`)).status));
  expect(await readable(await server.signIn('ridge.coach'))).toEqual([404, 404, 404]);
  const organizers = [own, leaderless].map(
    async ({ _id }) => (await admin.get<Group>(`groups/${_id}`)).organizer.f_name,
  );
  expect([await Promise.all(organizers), await members(maya, other, 'INVITED')]).toEqual([['Maya', 'Rita'], []]);
  const told = (await maya.list<Notification>('notifications?type=list')).rows.map((one) => one.notification_message);
  expect(told).toContain('You now organize Clara’s club');
  // Who has been in a group is known there, and still no member of the enterprise.
  expect([await invite(maya, own, 'Clara'), await members(maya, own, 'INVITED')]).toEqual(['2028', []]);
  await turnInto('ENTERPRISE_END_USER');
  expect(await invite(maya, own, 'Clara')).toBe('done');
});

it('neither shows nor counts members who are switched off, until they are back', async () => {
  const count = async () => (await groupNamed('Basketball')).count_active_members;
  const shown = async () => members(maya, await groupNamed('Basketball'), 'ACTIVE');
  const switched = (is_enabled: boolean) => admin.put(`userprofiles/${ids['Leo']}`, { is_enabled });
  const before = (await count())!;
  const { _id } = await create(admin, 'Debate', 'Maya', { coordinators: [{ user_profile_id: ids['Leo'] }] });
  await switched(false);
  // Nobody finds them among the members to take the role from them.
  expect((await admin.get<Group>(`groups/${_id}`)).coordinators).toEqual([]);
  expect([await count(), await shown()]).toEqual([before - 1, expect.not.arrayContaining(['Leo'])]);
  await switched(true);
  expect([await count(), await shown()]).toEqual([before, expect.arrayContaining(['Leo'])]);
});

it('lets no external user lead a group', async () => {
  expect((await people(maya, 'membersOnly=true')).map(({ f_name }) => f_name)).not.toContain('Felix');
  await expect(create(maya, 'Fan Club', 'Felix')).rejects.toThrow('Only a member');
  await expect(create(maya, 'Fan Club', 'Maya', { coordinators: [ids['Felix']] })).rejects.toThrow('Only a member');
  const { _id } = await groupNamed('Science Club');
  expect((await maya.ask('PUT', `groups/${_id}`, { organizer: ids['Felix'] })).status).toBe(400);
});

it('finds a member by the full name', async () => {
  const { _id } = await groupNamed('Basketball');
  const { rows } = await maya.list<GroupMember>(`groupmembers?groupId=${_id}&search=leo mart`);
  expect(rows.map(({ user_profile }) => user_profile.l_name)).toEqual(['Martins']);
});

it("puts whoever registers into the enterprise's own group", async () => {
  const types = await (
    await server.signIn('super.admin')
  ).get<{ _id: number; user_type_name: string }[]>('usertypes?type=drop');
  const { status } = await server.visitor.ask('POST', 'users?action=Register', {
    user_account: 'zara.quinn',
    f_name: 'Zara',
    l_name: 'Quinn',
    email: 'zara.quinn@example.org',
    date_of_birth: '2008-03-14',
    mobile_number: '9876543210',
    registeredAs: { user_type_id: types.find(({ user_type_name }) => user_type_name === 'ATHLETES')!._id },
    referral_code: 'ridge-ath',
  });
  expect(status).toBe(200);
  expect(await members(maya, await groupNamed('Everybody at'), 'ACTIVE')).toContain('Zara');
});

it('imports groups and members, and says which rows it refused', async () => {
  const imported = async (pageName: string, header: string[], ...rows: Cell[][]) =>
    importing({ pageName }, header, rows);
  const importing = async (asked: object, header: string[], rows: Cell[][]) => {
    const file = Uint8Array.from(await writeWorkbook('Sheet', { header, rows }));
    const form = admin.form(['importsData', { enterpriseId: 1, ...asked }], ['excelFile', 'a.xlsx', file]);
    const { fileName } = await admin.post<{ fileName: string }>('importsdataapi', form);
    const report = await fetch(`${server.address}static/${fileName}`, { headers: { token: admin.token! } });
    return (await readWorkbook(Buffer.from(await report.arrayBuffer()))).rows.map((row) => row.at(-1));
  };
  expect(
    await imported(
      'groups',
      ['group_name', 'privacy_type', 'organizer.user_account'],
      ['Hockey', 'Public', 'ridge.coach'],
      ['Rowing', 'Public', 'harbour.admin'],
    ),
  ).toEqual(['Created', 'Refused: No member has the account harbour.admin']);
  expect(
    await imported(
      'groupmembers',
      ['group.group_name', 'user_account', 'is_coordinator'],
      ['Hockey', 'leo.martins', 'Sí'],
      ['Hockey', 'ridge.coach'],
      ['Basketball', 'jonas.weber'],
      ['Hockey', 'ridge.fan'],
    ),
  ).toEqual([
    'Created',
    'Refused: Already a member',
    'Refused: Blocked in this group',
    'Refused: Only members can be imported: ridge.fan',
  ]);
  const about = { pageName: 'groups', type: 'update', updateColums: ['description'] };
  expect(await importing(about, ['group_name', 'description'], [['Hockey', 'On grass']])).toEqual(['Changed']);
  expect(await groupNamed('Hockey')).toMatchObject({
    description: 'On grass',
    organizer: { f_name: 'Clara' },
    count_active_members: 2,
    coordinators: [{ f_name: 'Leo' }],
  });
  const { _id } = await groupNamed('Staff Room');
  expect((await maya.ask('POST', 'groupmembers', { group: _id, user_profile: ids['Maya'] })).status).toBe(403);
});

it('gives the last place to one of two who accept at once', async () => {
  const [general] = (await admin.list<ConfigOption>('configoptions?search=generalSettings')).rows;
  await admin.put(`configoptions/${general!._id}`, {
    configoption_json: { generalConfigOptions: { max_group_members: 2 } },
  });
  const pair = await create(maya, 'Tandem', 'Maya');
  await invite(maya, pair, 'Arjun', 'Clara');
  const answers = await Promise.all([arjun, clara].map((who) => change(who, pair, 'is_active')));
  expect(answers.sort()).toEqual(['2028', 'done']);
  expect(await groupNamed('Tandem')).toMatchObject({ count_active_members: 2, count_invited_members: 1 });
  expect(await invite(maya, pair, 'Leo')).toBe('2028');
});

it('has another organizer, who can sign in, once its own has closed their account', async () => {
  const clubs = [await create(arjun, 'Sailing', 'Arjun'), await create(arjun, 'Canoe Polo', 'Arjun')] as const;
  for (const [i, [who, name]] of (
    [
      [maya, 'Maya'],
      [clara, 'Clara'],
    ] as const
  ).entries()) {
    await invite(arjun, clubs[i]!, name);
    await change(who, clubs[i]!, 'is_active');
  }
  const platform = await server.signIn('super.admin');
  await platform.put(`userprofiles/${ids['Clara']}`, { expiry_date: '2020-01-01T00:00:00.000Z' });
  const status = { lookup_id: 1, lookup_name: 'DEACTIVATE' };
  expect((await arjun.ask('PATCH', `userprofiles/${ids['Arjun']}`, { status })).status).toBe(200);
  const organizers = clubs.map(async ({ _id }) => (await admin.get<Group>(`groups/${_id}`)).organizer.f_name);
  expect(await Promise.all(organizers)).toEqual(['Maya', 'Rita']);
});
