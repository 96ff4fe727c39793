import { expect, test } from 'vitest';
import { laidOver } from '../../domain/admin/users/rights-matrix.ts';
import type { RoleRights } from '../../domain/admin/users/role-rights.ts';
import type { GlAccountClass } from '../../domain/finance/gl-account-class.ts';
import type { GlAccountCode } from '../../domain/finance/gl-account-code.ts';
import type { GlAccountGroup } from '../../domain/finance/gl-account-group.ts';
import type { GlAccountSetup } from '../../domain/finance/gl-account-setup.ts';
import { startTestServer } from '../engine/testing/test-server.ts';

const server = await startTestServer();
const admin = await server.signIn('ridge.admin');
const codes = (await admin.list<GlAccountCode>('financeglaccountcodes?type=list&limit=50')).rows;
const [cash, bank] = codes as [GlAccountCode, GlAccountCode];
const rent = codes.find(({ gl_account_name }) => gl_account_name === 'Rent')!;
const { business_entity_name } = cash;
const otherEntity = { ...business_entity_name, lookup_id: business_entity_name.lookup_id + 1 };
const statusOf = async (method: string, path: string, body: object) => (await admin.ask(method, path, body)).status;

test('a group names its parent by id, is read with its name, and keeps it', async () => {
  const group = await admin.post<GlAccountGroup>('financeglaccountgroups', {
    business_entity_name,
    gl_account_group_num: '1130',
    gl_account_group_name: 'Deposits',
    gl_account_parent_group_id: cash.gl_account_group.gl_account_group_id,
    gl_account_class: { gl_account_class_id: cash.gl_account_class.gl_account_class_id },
  });
  expect(group.gl_account_class).toEqual(cash.gl_account_class);
  await admin.put(`financeglaccountgroups/${group._id}`, { gl_account_parent_group_id: group._id });
  const options = await admin.get<GlAccountGroup[]>('financeglaccountgroups?type=drop&search=Deposits');
  expect(options).toMatchObject([{ gl_account_parent_group_id: { gl_account_group_name: 'Cash and bank' } }]);
});

test('a code may change its class, but neither its group nor its entity, and is unique in its entity', async () => {
  const { gl_account_class, gl_account_group } = rent;
  const changes = { gl_account_class, gl_account_group, business_entity_name: otherEntity };
  expect(await admin.put(`financeglaccountcodes/${bank._id}`, changes)).toMatchObject({
    gl_account_class,
    gl_account_group: bank.gl_account_group,
    business_entity_name,
  });
  const twin = { ...changes, business_entity_name, gl_account_code: cash.gl_account_code, gl_account_name: 'Till' };
  expect(await statusOf('POST', 'financeglaccountcodes', twin)).toBe(409);
  expect(await statusOf('POST', 'financeglaccountcodes', { ...twin, gl_account_group: null })).toBe(400);
});

test('a setup account leads to one code of its own business entity', async () => {
  const [setup] = (await admin.list<GlAccountSetup>('financeglaccountsetups')).rows as [GlAccountSetup];
  const toRent = { gl_account_code_object: { gl_account_code_id: rent._id } };
  const path = `financeglaccountsetups/${setup._id}`;
  expect(await admin.put(path, toRent)).toMatchObject({ gl_account_code_object: { gl_account_name: 'Rent' } });
  const again = { ...toRent, business_entity_name, gl_account_setup_name: setup.gl_account_setup_name };
  expect(await statusOf('POST', 'financeglaccountsetups', again)).toBe(409);
  expect(await statusOf('POST', 'financeglaccountsetups', { ...again, business_entity_name: otherEntity })).toBe(400);
  const { status, body } = await admin.ask('PUT', path, { business_entity_name: otherEntity });
  expect([status, (body as { field: string }).field]).toEqual([400, 'business_entity_name']);
});

test('the platform sees the groups of all enterprises, but its own codes are offered none of them', async () => {
  const platform = await server.signIn('super.admin');
  const path = 'financeglaccountgroups?type=drop&enterprise.enterprise_id=0';
  expect(await platform.get(path)).not.toEqual([]);
  expect(await platform.get(`${path}&only_own=true`)).toEqual([]);
});

test('who has the right to create finance settings, which offers new classes, can store them', async () => {
  const member = await server.signIn('ridge.member');
  const [known] = (await admin.list<GlAccountClass>('financeglaccountclasses')).rows;
  const add = async () =>
    (await member.ask('POST', 'financeglaccountclasses', { ...known, gl_account_class_num: '6000' })).status;
  expect(await add()).toBe(403);

  const roles = (await admin.list<RoleRights>('rolerightsbypage')).rows;
  const role = roles.find((one) => one.user_role.lookup_name === 'ENTERPRISE_END_USER' && !one.user_type_id)!;
  const path = `rolerightsbypage/${role._id}`;
  const keys = ['GL_ACCOUNT_CLASSES/actions/view', 'FINANCE_SETTINGS/actions/create'].flatMap((key) =>
    key.split('/').map((_, i, parts) => parts.slice(0, i + 1).join('/')),
  );
  const flags = new Map(keys.map((key) => [key, true]));
  const { role_rights } = await admin.get<RoleRights>(path);
  await admin.put(path, { role_rights: laidOver(role_rights, flags) });
  expect(await add()).toBe(200);
});
