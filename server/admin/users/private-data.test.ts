import { join } from 'node:path';
import { beforeAll, expect, it } from 'vitest';
import type { RoleRights } from '../../../domain/admin/users/role-rights.ts';
import type { ManagedProfile } from '../../../domain/admin/users/user-profile.ts';
import type { PeopleReply } from '../../../domain/social/groups/person-row.ts';
import { loadAreas, servedCollections } from '../../engine/areas.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
const [admin, member, fan, coach, harbour, platform, office] = (await Promise.all(
  ['ridge.admin', 'ridge.athlete', 'ridge.fan', 'ridge.coach', 'harbour.admin', 'super.admin', 'ridge.office'].map(
    (account) => server.signIn(account),
  ),
)) as [Visitor, Visitor, Visitor, Visitor, Visitor, Visitor, Visitor];
const AT_RIDGE = 'enterprise.enterprise_id=1';

/** What the coach has entered, in texts that occur nowhere else. */
const SECRETS = {
  street: '17 Quiet Lane',
  house: 'Door 3, Hidden Court',
  postcode: '987123',
  phone: '8005550142',
  email: 'clara.home@example.org',
  mobile: '8005550177',
  other: '8005550199',
  born: '1981-03-29',
};
const secretsIn = (reply: unknown) => {
  const text = JSON.stringify(reply) ?? '';
  return Object.entries(SECRETS).flatMap(([name, secret]) => (text.includes(secret) ? name : []));
};
let clara: ManagedProfile;

beforeAll(async () => {
  const found = await admin.list<ManagedProfile>('userprofiles?mobileStatus=true&search=ridge.coach');
  const { _id } = found.rows[0]!;
  const { street: address_line1, house: address_line2, postcode: ZIP, phone, email } = SECRETS;
  const home = {
    address_label: 'Home',
    address_line1,
    address_line2,
    ZIP,
    phone,
    email,
    city: 'Mysuru',
    primary: true,
  };
  clara = await admin.put(`userprofiles/${_id}`, { address: [home], alternative_phone: SECRETS.other });
  const [account] = (await coach.list('users')).rows;
  await coach.put(`users/${account!._id}`, { mobile_number: SECRETS.mobile, date_of_birth: SECRETS.born });
});

it('tells members the town, and street and phone to those alone who see the profile or locate people', async () => {
  const seen = async (who: Visitor) => {
    const path = `people?_id=${clara._id}&${AT_RIDGE}`;
    const { status, body } = await who.ask('GET', path);
    if (status !== 200) return status;
    const [row] = (body as PeopleReply).result.result.rows;
    return [row!.primary_city, ...secretsIn(row)];
  };
  const contact = ['Mysuru', 'street', 'house', 'postcode', 'mobile'];
  expect(await Promise.all([coach, admin, platform, member, fan, harbour].map(seen))).toEqual([
    contact,
    contact,
    contact,
    ['Mysuru'],
    403,
    403,
  ]);

  const { rows } = await admin.list<RoleRights>(`rolerightsbypage?type=list&${AT_RIDGE}`);
  const { _id } = rows.find((one) => one.user_role.lookup_name === 'ENTERPRISE_END_USER' && !one.user_type_id)!;
  const { role_rights } = await admin.get<RoleRights>(`rolerightsbypage/${_id}?${AT_RIDGE}`);
  const give = async (is_enabled: boolean) => {
    const fields = role_rights
      .find(({ page_name }) => page_name === 'PEOPLE')!
      .children.flatMap((child) => child.setting_fields ?? []);
    for (const field of fields) if (/locate/i.test(JSON.stringify(field))) field.is_enabled = is_enabled;
    await admin.put(`rolerightsbypage/${_id}`, { enterprise: { enterprise_id: 1 }, role_rights });
  };
  await give(true);
  expect(await seen(member)).toEqual(contact);
  await give(false);
  expect(await seen(member)).toEqual(['Mysuru']);

  // An administrator has them by the rights, not by the role.
  expect(await seen(office)).toEqual(contact);
  await setRights(admin, 'ADMIN', { 'PEOPLE/actions/locate': false });
  expect(await seen(office)).toEqual(contact);
  // Whoever decides about user types sees how old somebody is.
  await setRights(admin, 'ADMIN', { USERS: false, USERTYPE_REGISTRATION_APPROVALS: false });
  expect(await seen(office)).toEqual(['Mysuru']);
});

it('finds nobody by the user name that they sign in with', async () => {
  const found = async (who: Visitor, path: string, search: string) => {
    const { status, body } = await who.ask('GET', `${path}&search=${search}`);
    return status === 200 ? JSON.stringify(body).includes('Bennett') : status;
  };
  for (const path of ['people?', 'peoplenames?', 'events?type=coordinators'])
    expect([await found(member, path, 'ridge.coach'), await found(member, path, 'Bennett,%20Cl')]).toEqual([
      false,
      true,
    ]);
});

it('sends them with no list, pick list, read or record of any collection', async () => {
  const areas = await loadAreas(join(import.meta.dirname, '..', '..'), []);
  const leaks: string[] = [];
  const read = async (who: Visitor, path: string) => {
    const { status, body } = await who.ask('GET', path);
    if (status === 200) leaks.push(...secretsIn(body).map((secret) => `${path}: ${secret}`));
    // Turned away for other reasons than rights, it would say nothing.
    else if (status > 422) leaks.push(`${path}: ${status}`);
    return status === 200 ? body : undefined;
  };
  // One collection at a time: the server turns crowds of requests away.
  for (const who of [member, fan, office])
    for (const { servedAs, core, reads = {} } of servedCollections(areas)) {
      const path = servedAs ?? core.path;
      const types = ['list', 'drop', ...Object.keys(reads)];
      const [listed] = await Promise.all(types.map((type) => read(who, `${path}?type=${type}&${AT_RIDGE}&rows=200`)));
      const [first] = (listed as { rows?: { _id: number }[] } | undefined)?.rows ?? [];
      if (first) await read(who, `${path}/${first._id}`);
    }
  expect(leaks).toEqual([]);
  // The same search finds them where they are meant to be.
  await read(admin, `groupmembers?type=list&${AT_RIDGE}&rows=200`);
  expect(leaks).toHaveLength(4);
});
