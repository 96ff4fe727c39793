import { describe, expect, it } from 'vitest';
import type { ShownProfile } from '../../../domain/admin/users/user-profile.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import type { StarProfile } from '../../../domain/social/profiles/star-profile.ts';
import type { StarWithProfile } from '../../../domain/social/profiles/star.ts';
import type { FollowRow } from '../../../domain/sports/teams/follow.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
const [admin, member, athlete, fan, harbour] = await Promise.all([
  server.signIn('ridge.admin'),
  server.signIn('ridge.member'),
  server.signIn('ridge.athlete'),
  server.signIn('ridge.fan'),
  server.signIn('harbour.admin'),
]);
const idOf = async (who: Visitor) => (await who.list('userprofiles?enterprise.enterprise_id=1')).rows[0]!._id;
const [maya, arjun, felix] = await Promise.all([idOf(member), idOf(athlete), idOf(fan)]);
const read = (who: Visitor, id: number) => who.get<ShownProfile>(`userprofiles/${id}`);
const codes = await server.visitor.get<Record<string, LookupRef[]>>('/assets/enterprises/1/lookup_codes/list/en.json');
const code = (type: string, name: string) => codes[type]!.find(({ lookup_name }) => lookup_name === name)!;
const PNG = Uint8Array.from(
  Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
);

describe('a profile', () => {
  it('takes its owner’s details, but never a role, an enterprise or an undefined attribute', async () => {
    const before = await read(member, maya);
    const body = {
      ...before,
      l_name: 'Ferro',
      activity_goals: { steps: 12000, sleep: 7.5 },
      user_role: code('USER_ROLES', 'ENTERPRISE_ADMIN'),
      user_types: [{ user_type_id: 1 }],
      is_enabled: false,
      enterprise: { enterprise_id: 3 },
      userAttributes: [{ attribute_name: 'HOUSE', attribute_values: ['Shivalik'] }],
      newUserAttributes: [{ attribute_name: 'DISTINCTION', attribute_values: ['Self-made'] }],
    };
    await member.put(`userprofiles/${maya}`, member.form(['userProfilesData', body], ['userProfileImage', 'me', PNG]));

    const after = await read(member, maya);
    const { user_role, user_types, enterprise, sports } = before;
    expect(after).toMatchObject({ user_role, user_types, enterprise, sports, is_enabled: true });
    expect(after).toMatchObject({ display_name: 'Maya Ferro', activity_goals: body.activity_goals });
    expect(after.user_image_name).toMatch(/\.png$/);
    expect(after.userAttributes!.map((one) => one.attribute_values[0])).toEqual([2, 'Shivalik']);
    expect((await admin.list('userattributes?attribute_name=RANK_NUMBER&search=Ferro')).totalCount).toBe(1);
  });

  it.each([
    [{ f_name: ' ' }],
    [{ activity_goals: { steps: 30001, sleep: 8 } }],
    [{ sports: [{ sport_id: 0 }] }],
    [{ newUserAttributes: [{ attribute_name: 'HOUSE', attribute_values: [{}] }] }],
  ])('refuses %j', async (body) => {
    expect((await member.ask('PUT', `userprofiles/${maya}`, body)).status).toBe(400);
  });

  it('leaves what is kept for a user type to those who see the users', async () => {
    const { user_types } = await read(admin, arjun);
    await admin.post('attributedefinitions', {
      page_name: { page_name: 'USERS' },
      attribute_name: 'CLEARANCE',
      attribute_display_name: 'Clearance',
      is_mandatory: false,
      attribute_type: code('ATTRIBUTE_TYPES', 'TEXT_FIELD'),
      sequence_order: 1,
      is_field_level_attribute: true,
      table: { name: 'userprofiles' },
      ref_field: 'user_types',
      ref_field_value: user_types![0]!.user_type_id,
    });
    const clearance = (value: string) => [{ attribute_name: 'CLEARANCE', attribute_values: [value] }];
    await admin.put(`userprofiles/${arjun}`, { newUserTypeAttributes: clearance('No') });
    await athlete.put(`userprofiles/${arjun}`, { newUserAttributes: clearance('Yes') });
    expect((await read(admin, arjun)).userTypeAttributes).toMatchObject(clearance('No'));
    expect(JSON.stringify(await read(athlete, arjun))).not.toContain('CLEARANCE');
  });

  it('shows others no private data, and is not theirs to change', async () => {
    const seen = await read(athlete, maya);
    expect(seen).toMatchObject({ f_name: 'Maya', participant_groups: { active: expect.any(Array) } });
    for (const field of [
      'address',
      'user_account',
      'userAttributes',
      'count_posts_drafts',
      'participant_groups.invited',
    ])
      expect(seen).not.toHaveProperty(field);
    expect(await read(admin, maya)).toHaveProperty('address');
    const status = async (who: Visitor, id: number) => (await who.ask('GET', `userprofiles/${id}`)).status;
    expect([await status(fan, arjun), await status(fan, maya), await status(harbour, arjun)]).toEqual([200, 404, 404]);
    expect((await athlete.ask('PUT', `userprofiles/${maya}`, { f_name: 'Nobody' })).status).toBe(403);
  });

  it('is read briefly without what other areas count, and shows no more then', async () => {
    const brief = await athlete.get<ShownProfile>(`userprofiles/${maya}?brief=true`);
    expect(brief).toMatchObject({ f_name: 'Maya', user_image_name: expect.any(String) });
    expect(brief).not.toHaveProperty('count_posts_published');
    expect(await read(athlete, maya)).toMatchObject(brief);
  });

  it('names the home town of a fan, and of nobody else', async () => {
    const seen = await read(member, felix);
    expect(seen.home_town).toEqual({ city: expect.any(String), country: expect.any(Object) });
    expect(seen).not.toHaveProperty('address');
    expect(await read(member, arjun)).not.toHaveProperty('home_town');
  });

  it('counts the active registrations that it lists', async () => {
    const { count_events_active } = await read(member, maya);
    const query = `user_profile.user_profile_id=${maya}&registration_status.lookup_name=ACTIVE`;
    expect(count_events_active).toBeGreaterThan(0);
    expect((await member.list(`eventregistrations?${query}`)).totalCount).toBe(count_events_active);
  });

  it('counts drafts, posts and shares', async () => {
    const before = await read(member, maya);
    const [{ _id: group_id }] = await member.get<[{ _id: number }]>('groups?type=drop&search=Basketball');
    const write = (more: object) => member.post('posts', { post_text: 'Hello', groups: [{ group_id }], ...more });
    await write({ is_published: false });
    const { _id } = await write({ is_published: true });
    await write({ is_published: true, parent_post_id: _id });
    expect(await read(member, maya)).toMatchObject({
      count_posts_drafts: before.count_posts_drafts! + 1,
      count_posts_published: before.count_posts_published! + 2,
      count_posts_shares: before.count_posts_shares! + 1,
    });
  });
});

it('lists whom a fan follows without their private data', async () => {
  const query = `follows?follower.user_profile_id=${felix}&assettype=`;
  const [first] = (await fan.list<FollowRow>(`${query}users`)).rows;
  expect(first!.user_profile_id).toMatchObject({ _id: arjun, f_name: 'Arjun', sports: expect.any(Array) });
  expect(first!.user_profile_id).not.toHaveProperty('address');
  expect((await member.list<FollowRow>(`${query}teams`)).rows[0]!.team_id).toMatchObject({
    team_short_name: 'Falcons',
  });
});

describe('a star', async () => {
  const known = (value: string) => [{ attribute_name: 'KNOWN_FOR', attribute_values: [value] }];
  const send = (body: object, withPicture = false) =>
    admin.form(['starProfilesData', body], ['starProfileImage', 'star', withPicture ? PNG : '']);
  const person = { f_name: 'Tara', l_name: 'Shah', popular_name: 'Flash' };
  const { _id } = await admin.post(
    'stars',
    send({ star: person, starProfile: { starAttributes: known('Sprint') } }, true),
  );
  const starNow = () => admin.get<StarWithProfile & StarProfile>(`stars/${_id}`);
  const profiles = async () => (await admin.list<StarProfile>(`starprofiles?star_id=${_id}`)).rows;

  it('is edited with its first profile; further profiles follow its name and picture', async () => {
    // A new form proposes the star's own name.
    const alike = send({ star_id: _id, display_name: 'Tara Shah' });
    expect(await admin.ask('POST', 'starprofiles/', alike)).toMatchObject({
      status: 409,
      body: { field: 'display_name' },
    });
    await admin.post('starprofiles/', send({ star_id: _id, display_name: 'Tara’s camp' }));
    const { starAttributes, star_image_name: old } = await starNow();
    const starProfile = {
      email: 'tara@example.org',
      status: code('STAR_PROFILE_STATUSES', 'INACTIVE'),
      editedStarAttributes: [{ ...starAttributes![0], attribute_values: ['Hurdles'] }],
    };
    await admin.put(`stars/${_id}`, send({ star: { ...person, l_name: 'Mehta' }, starProfile }, true));

    const { star_image_name, ...star } = await starNow();
    expect(star_image_name).not.toBe(old);
    expect(star).toMatchObject({ email: 'tara@example.org', star_id: { StarAttributes: known('Hurdles') } });
    const common = { full_name: 'Tara Mehta', star_image_name, status: { lookup_name: 'ACTIVE' } };
    expect(await profiles()).toMatchObject([
      { ...common, display_name: 'Tara Mehta' },
      { ...common, display_name: 'Tara’s camp' },
    ]);
  });

  it('shares its status with its first profile, and refuses a change without a status', async () => {
    const reason_inactivate = code('REASONS_STAR_PROFILE_INACTIVATE', 'OTHER');
    const status = (name: string) => code('STAR_PROFILE_STATUSES', name);
    expect((await admin.ask('PATCH', `stars/${_id}`, { reason_inactivate })).status).toBe(400);
    await admin.ask('PATCH', `stars/${_id}`, { reason_inactivate, status: status('INACTIVE') });
    const [first, second] = await profiles();
    expect([first, second].map((one) => one!.status.lookup_name)).toEqual(['INACTIVE', 'ACTIVE']);
    await admin.ask('PATCH', `starprofiles/${first!._id}`, { status: status('ACTIVE') });
    expect((await starNow()).status.lookup_name).toBe('ACTIVE');
  });

  it('refuses a phone number of four digits and keeps another without its blanks', async () => {
    const add = (mobile_number: string) => admin.ask('POST', 'stars', { star: person, starProfile: { mobile_number } });
    const { status, body } = await add('1234');
    expect([status, (body as { field: string }).field]).toEqual([400, 'starProfile.mobile_number']);
    const { _id } = (await add('612 345 678')).body as StarWithProfile;
    expect(await admin.get(`stars/${_id}`)).toMatchObject({ starProfile: { mobile_number: '612345678' } });
  });
});
