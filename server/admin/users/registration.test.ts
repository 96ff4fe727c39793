import { expect, it } from 'vitest';
import type { LoginReplyBody } from '../../../domain/admin/users/login.ts';
import type { UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { codeIn, mailsTo } from '../../engine/testing/outbox.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const { visitor, dataFolder } = server;
const types = await (
  await server.signIn('super.admin')
).get<{ _id: number; user_type_name: string }[]>('usertypes?type=drop');
const typeId = (name: string) => types.find((type) => type.user_type_name === name)!._id;

const check = (kind: string, referral_code: string, more: object = {}) =>
  visitor.ask('POST', 'enterprises?action=CheckReferral', { user_type_id: typeId(kind), referral_code, ...more });
const register = (kind: string, name: string, more: object = {}) =>
  visitor.ask('POST', 'users?action=Register', {
    user_account: name,
    f_name: 'Noor',
    l_name: 'Haddad',
    email: `${name.trim()}@example.org`,
    date_of_birth: '2008-03-14',
    mobile_number: '9876543210',
    registeredAs: { user_type_id: typeId(kind) },
    ...more,
  });

/** Chooses a first password by the code of the welcome mail, and signs in with it. */
async function firstSignIn(name: string): Promise<LoginReplyBody> {
  const [mail] = await mailsTo(dataFolder, `${name}@example.org`);
  const { body } = await visitor.ask('PATCH', 'users?action=OtpValidation', { login_key: codeIn(mail) });
  const { _id, reset_key } = body as { _id: number; reset_key: string };
  await visitor.ask('PATCH', `users/${_id}?action=ResetPassword`, {
    newPassword: 'first',
    confirmnewPassword: 'first',
    reset_key,
  });
  return (await visitor.ask('POST', 'users?action=Login', { user_account: name, password: 'first' }))
    .body as LoginReplyBody;
}

it('tells which enterprise a referral code belongs to', async () => {
  expect(await check('ATHLETES', 'ridge-ath')).toMatchObject({
    status: 200,
    body: { _id: 1, enterprise_name: 'Ridge School', short_name: 'Ridge' },
  });
  for (const [kind, code, more] of [
    ['COACHES', 'RIDGE-ATH', {}],
    ['ATHLETES', '', {}],
    ['ATHLETES', 'RIDGE-ATH', { enterpriseId: 2 }],
  ] as const)
    expect(await check(kind, code, more)).toMatchObject({ status: 409, body: { code: '2105' } });

  // Nor is a code good for a user type that its enterprise has switched off.
  const admin = await server.signIn('ridge.admin');
  const codeWhile = async (is_enabled: boolean) => {
    await admin.ask('PATCH', `usertypes/${typeId('COACHES')}`, { is_enabled });
    return (await check('COACHES', 'RIDGE-COA')).status;
  };
  expect([await codeWhile(false), await codeWhile(true)]).toEqual([409, 200]);
});

it('makes an athlete a member of the enterprise whose code was given, and of no other', async () => {
  const details = {
    referral_code: 'LAKE-ATH',
    enterprise: { enterprise_id: 3 },
    user_role: { lookup_name: 'SUPER_ADMIN' },
    is_demo: true,
    height: 172,
    sports: [{ sport_id: 7, sport_name: 'Golf' }],
    addressDetails: { address_line1: '', city: 'Nashik' },
  };
  expect(await register('ATHLETES', 'noor', details)).toMatchObject({
    status: 200,
    body: { enterprise_name: 'Lakeside School' },
  });
  const { user } = await firstSignIn('noor');
  expect(user).toMatchObject({
    enterprise: { enterprise_id: 2 },
    user_role: { lookup_name: 'ENTERPRISE_END_USER' },
    user_types: [{ user_type_id: typeId('ATHLETES') }],
  });
  expect(user.last_active).toBe(user.createdAt);
  const noor = await visitor.signIn('noor', 'first');
  expect(await noor.get<UserProfile>(`userprofiles/${user.user_profile_id}`)).toMatchObject({
    height: 172,
    sports: [{ sport_id: 7 }],
    address: [{ city: 'Nashik', primary: true }],
  });
  const { body } = await noor.ask('PATCH', `users/${user.user_id}`, { nick_name: 'No' });
  expect(body).toMatchObject({ nick_name: 'No', date_of_birth: expect.stringContaining('2008-03-14') as string });
  expect(body).not.toHaveProperty('is_demo');
});

it('lets fans join where they are, without a code', async () => {
  expect((await register('FAN', 'fan.of.harbour', { enterprise: { enterprise_id: 3 } })).status).toBe(200);
  expect((await firstSignIn('fan.of.harbour')).user).toMatchObject({
    enterprise: { enterprise_id: 3 },
    user_role: { lookup_name: 'ENTERPRISE_EXTERNAL_USER' },
  });
});

it('puts nothing into a mail by which a stranger could lead people elsewhere', async () => {
  await register('FAN', 'See www.lure.example', {
    enterprise: { enterprise_id: 1 },
    f_name: 'lure.example/win',
    email: 'aim@example.org',
  });
  const [mail] = await mailsTo(dataFolder, 'aim@example.org');
  expect(codeIn(mail)).toMatch(/^\w{8}$/);
  expect(mail).not.toContain('lure');
});

it('refuses registrations that are not in order', async () => {
  const fan = { enterprise: { enterprise_id: 1 } };
  expect(await register('COACHES', 'late.coach', { referral_code: 'RIDGE-ATH' })).toMatchObject({
    status: 409,
    body: { code: '2105' },
  });
  expect((await register('EMPLOYEE', 'employee', fan)).status).toBe(409);
  expect(await register('FAN', ' RIDGE.admin ', fan)).toMatchObject({
    status: 409,
    body: { code: '2104', message: expect.stringContaining('&&RIDGE.admin&&') as string },
  });
  for (const more of [
    { email: 'no address' },
    { f_name: ' ' },
    { enterprise: {} },
    { registeredAs: { user_type_id: 1 } },
  ])
    expect((await register('FAN', 'odd.fan', { ...fan, ...more })).status).toBe(400);
});
