import { expect, it } from 'vitest';
import type { RoleRights } from '../../../domain/admin/users/role-rights.ts';
import type { ManagedProfile } from '../../../domain/admin/users/user-profile.ts';
import type { UserTypeRegistration } from '../../../domain/admin/users/user-type-registration.ts';
import type { UserType } from '../../../domain/admin/users/user-type.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { writeWorkbook } from '../../engine/reports/workbooks.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';
import type { Visitor } from '../../engine/testing/visitor.ts';

const server = await startTestServer();
const signIn = async (...accounts: string[]) =>
  (await Promise.all(accounts.map((account) => server.signIn(account)))) as [Visitor, Visitor, Visitor];
const [platform, setup, admin] = await signIn('super.admin', 'sub.admin', 'ridge.admin');
const [office, help, member] = await signIn('ridge.office', 'tech.help', 'ridge.member');

const codes = await server.visitor.get<Record<string, LookupRef[]>>('/assets/enterprises/1/lookup_codes/list/en.json');
const code = (type: string, name: string) => codes[type]!.find(({ lookup_name }) => lookup_name === name)!;
const role = (name: string) => code('USER_ROLES', name);
const [TOP, ADMIN, MEMBER] = ['ENTERPRISE_ADMIN', 'ADMIN', 'ENTERPRISE_END_USER'];
const atRidge = { enterprise: { enterprise_id: 1 } };

let count = 0;
const person = (given: string) => {
  const user_account = `standing.${++count}`;
  const names = { user_account, f_name: 'Ines', l_name: 'Roth', email: `${user_account}@example.org` };
  return { ...names, user_role: role(given), ...atRidge };
};
// Platform administrators set up enterprises, with all of their people.
const added = (given: string) => setup.post<ManagedProfile>('userprofiles', person(given));
const type = (given: string) => {
  const user_type_display_name = `Deputies ${++count}`;
  return { ...atRidge, user_role: role(given), user_type_display_name, description: '-' };
};

/** Gives a role all rights on people and their rights, so that only its standing is left to refuse anything. */
async function openPages(given: string, enterprise_id: number) {
  const PAGES = ['USERS', 'USER_TYPES', 'FLAGGED_USERS', 'MENU_SETTINGS_BY_ROLE', 'USERTYPE_REGISTRATION_APPROVALS'];
  const there = `enterprise.enterprise_id=${enterprise_id}`;
  const { rows } = await platform.list<RoleRights>(`rolerightsbypage?type=list&${there}`);
  const { _id } = rows.find((one) => one.user_role.lookup_name === given && !one.user_type_id)!;
  const { role_rights } = await platform.get<RoleRights>(`rolerightsbypage/${_id}?${there}`);
  for (const page of role_rights.filter(({ page_name }) => PAGES.includes(page_name!)))
    for (const one of [page, ...page.children, ...page.children.flatMap((child) => child.setting_fields ?? [])])
      one.is_enabled = true;
  await platform.put(`rolerightsbypage/${_id}`, { enterprise: { enterprise_id }, role_rights });
}
await openPages(MEMBER!, 1);
await openPages('TECH_HELP', 0);

type Way = (who: Visitor) => Promise<{ status: number; body: unknown }>;
const asking =
  (method: string, path: string, body: object): Way =>
  (who) =>
    who.ask(method, path, body);

async function importing(given: string): Promise<Way> {
  const { user_role, enterprise, ...row } = person(given);
  const table = { header: [...Object.keys(row), 'user_role'], rows: [[...Object.values(row), given]] };
  const book = new Uint8Array(await writeWorkbook('Users', table));
  return async (who) => {
    const form = who.form(['importsData', { enterpriseId: 1 }], ['excelFile', 'users.xlsx', book]);
    const { status, body } = await who.ask('POST', 'userprofiles/importdata', form);
    return { status: (body as { refused?: number }).refused ? 403 : status, body };
  };
}
async function moderating(given: string): Promise<Way> {
  const { _id } = await added(given);
  const report = {
    reported_user_profile: { user_profile_id: _id },
    user_flag_reason: { lookup_id: 0, lookup_name: 'SPAM' },
  };
  await platform.post('flaggedusers?action=report', report);
  return asking('PUT', 'flaggedusers', { _id, status: 'INACTIVE' });
}
const changing = async (given: string, body: object) =>
  asking('PATCH', `userprofiles/${(await added(given))._id}`, body);

const EXTERNAL = { user_role: role('ENTERPRISE_EXTERNAL_USER') };
const INACTIVE = { status: code('USER_STATUSES', 'INACTIVE') };

/** From the lowest to the highest. */
const PEOPLE = { MEMBER: member, HELP: help, ADMIN: office, TOP: admin, SETUP: setup };

it.each<[string, (given: string) => Way | Promise<Way>, ofTop: string, ofAdmin: string, ofMember: string]>([
  ['adds such a person', (given) => asking('POST', 'userprofiles', person(given)), 'TOP', 'ADMIN', 'MEMBER'],
  ['imports one', importing, 'TOP', 'ADMIN', 'MEMBER'],
  [
    'gives the role',
    (given) => changing('ENTERPRISE_EXTERNAL_USER', { user_role: role(given) }),
    'TOP',
    'ADMIN',
    'MEMBER',
  ],
  ['takes the role', (given) => changing(given, EXTERNAL), 'TOP', 'ADMIN', 'MEMBER'],
  ['renames one', (given) => changing(given, { f_name: 'Ina' }), 'TOP', 'ADMIN', 'MEMBER'],
  ['switches one off', (given) => changing(given, INACTIVE), 'TOP', 'ADMIN', 'MEMBER'],
  ['bans one', moderating, 'SETUP', 'SETUP', 'MEMBER'],
  ['divides the role', (given) => asking('POST', 'usertypes', type(given)), 'TOP', 'ADMIN', 'MEMBER'],
  [
    'switches off one of its types',
    async (given) => {
      const { _id } = await setup.post<UserType>('usertypes', type(given));
      return asking('PATCH', `usertypes/${_id}`, { is_enabled: false, ...atRidge });
    },
    'TOP',
    'ADMIN',
    'MEMBER',
  ],
  [
    'sets its rights',
    async (given) => {
      const { _id: user_type_id } = await setup.post<UserType>('usertypes', type(given));
      return asking('POST', 'menusettingsbyrole', { ...atRidge, user_role: role(given), user_type_id });
    },
    'TOP',
    'TOP',
    'HELP',
  ],
])('%s: only who does not stand below', async (_name, wayTo, ...expected) => {
  const lowest: string[] = [];
  for (const given of [TOP!, ADMIN!, MEMBER!]) {
    const way = await wayTo(given);
    for (const [name, who] of Object.entries(PEOPLE)) {
      const { status } = await way(who);
      if (status >= 400) continue;
      lowest.push(name);
      break;
    }
  }
  expect(lowest).toEqual(expected);
});

it('leaves the requests and the account of somebody higher alone', async () => {
  const { _id: user_type_id } = await platform.post<UserType>('usertypes', type(TOP!));
  const referral_codes = [{ user_type_id, referral_code: 'HEAD-OFFICE' }];
  await platform.ask('PATCH', 'enterprises/1?action=changeReferralCodes', { referral_codes });
  const request = { user_type_id, referral_code: 'HEAD-OFFICE' };
  const { _id } = await admin.post<UserTypeRegistration>('userrolesandtypeshistory', request);
  const path = `userrolesandtypeshistory/${_id}`;
  const decide = async (who: Visitor, method: string, more = '') =>
    (await who.ask(method, `${path}${more}`, {})).status;
  expect([
    await decide(office, 'PATCH', '?action=approve'),
    await decide(office, 'PATCH', '?action=reject'),
    await decide(office, 'DELETE'),
    await decide(platform, 'PATCH', '?action=approve'),
  ]).toEqual([403, 403, 403, 200]);

  // A member here who heads another enterprise signs in to both with the same alias.
  const { _id: profile, user_id, email } = await added(MEMBER!);
  const there = { ...person(TOP!), user_id, enterprise: { enterprise_id: 3 } };
  const { _id: elsewhere } = await setup.post<ManagedProfile>('userprofiles', there);
  const change = async (who: Visitor, body: object) => (await who.ask('PATCH', `userprofiles/${profile}`, body)).status;
  expect([
    await change(office, { user_alias_name: 'taken.over' }),
    await change(office, { user_alias_name: '', display_name: 'Ines', alternative_email: 'taken@example.org' }),
    await change(admin, { user_alias_name: 'ines' }),
    await change(platform, { user_alias_name: 'ines' }),
  ]).toEqual([403, 200, 403, 200]);
  expect(await platform.get(`userprofiles/${profile}`)).toMatchObject({ email });
  // Who has left the other one is corrected where they still are.
  await platform.put(`userprofiles/${elsewhere}`, { is_enabled: false });
  expect(await change(office, { nick_name: 'Ina' })).toBe(200);
});
