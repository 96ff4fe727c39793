import { expect, it } from 'vitest';
import type { LoginReplyBody } from '../../../domain/admin/users/login.ts';
import { codeIn, mailsTo } from '../../engine/testing/outbox.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer({ PUBLIC_URL: 'https://app.example.org/community', TRUST_PROXY: 'loopback' });
const { visitor, dataFolder } = server;

const patch = (path: string, body: object, who = visitor) => who.ask('PATCH', path, body);
const forgot = (email: string, more: object = {}) => patch('users?action=ForgotPassword', { email, ...more });
const validate = (login_key: string) => patch('users?action=OtpValidation', { login_key });
const reset = (id: number, password: string, reset_key: string) =>
  patch(`users/${id}?action=ResetPassword`, { newPassword: password, confirmnewPassword: password, reset_key });
const login = (user_account: string, password: string) =>
  visitor.ask('POST', 'users?action=Login', { user_account, password });

it('lets people choose a new password with the code from their mailbox, once', async () => {
  const fan = await server.signIn('ridge.fan');
  for (let i = 0; i < 5; i++) await login('ridge.fan ', 'guess');
  expect(await login('ridge.fan', 'secret')).toMatchObject({ status: 401, body: { code: '2034' } });

  expect(await forgot('ridge.fan@example.org')).toMatchObject({ status: 200, body: {} });
  const [mail] = await mailsTo(dataFolder, 'ridge.fan@example.org');
  expect(mail).toContain('https://app.example.org/community/forgotpassword/otpconfirm');
  expect(mail).toContain('ridge.fan');

  const { body } = await validate(` ${codeIn(mail).toLowerCase()} `);
  const { _id, reset_key } = body as { _id: number; reset_key: string };
  expect(await validate(codeIn(mail))).toMatchObject({ status: 409, body: { code: '2101' } });
  for (const password of ['four', 'sixteen-letters!']) expect((await reset(_id, password, reset_key)).status).toBe(400);
  expect(await reset(_id, 'new-secret', 'guess')).toMatchObject({ status: 409, body: { code: '2103' } });
  expect((await reset(_id + 1, 'new-secret', reset_key)).status).toBe(409);
  expect((await reset(_id, 'new-secret', reset_key)).status).toBe(200);
  expect((await reset(_id, 'other-secret', reset_key)).status).toBe(409);

  // The sessions of the old password have ended, and the lock is gone.
  expect((await fan.ask('GET', 'usertypes?type=drop')).status).toBe(401);
  expect((await login('ridge.fan', 'secret')).status).toBe(401);
  expect((await login('ridge.fan', 'new-secret')).status).toBe(200);
});

const types = await (
  await server.signIn('ridge.admin')
).get<{ _id: number; user_type_name: string }[]>('usertypes?type=drop');
const registeredAs = { user_type_id: types.find(({ user_type_name }) => user_type_name === 'FAN')!._id };
/** Registers a fan from a network of their own, as a stranger can do with anybody's address. */
const register = (user_account: string, email: string, network: number) =>
  visitor.ask(
    'POST',
    'users?action=Register',
    { user_account, email, f_name: 'Noor', l_name: 'Haddad', enterprise: { enterprise_id: 1 }, registeredAs },
    { 'x-forwarded-for': `203.0.113.${network}` },
  );
const choosePassword = async (code: string, password: string) => {
  const { status, body } = await validate(code);
  const { _id, reset_key } = body as { _id: number; reset_key: string };
  return status === 200 ? (await reset(_id, password, reset_key)).status : status;
};

it('keeps a first code until its owner has chosen a password, whoever asks for another', async () => {
  await register('noor', 'noor@example.org', 1);
  await forgot('noor@example.org');
  const [first, second] = (await mailsTo(dataFolder, 'noor@example.org', 2)).map(codeIn);
  expect(await choosePassword(first!, 'chosen')).toBe(200);
  expect((await login('noor', 'chosen')).status).toBe(200);
  expect(await choosePassword(second!, 'stolen')).toBe(409);
});

it('writes to the owner of an address first, however many accounts others have made with it', async () => {
  const email = 'popular@example.org';
  for (let i = 0; i < 11; i++) expect((await register(`popular${i}`, email, i)).status).toBe(200);
  const last = (await mailsTo(dataFolder, email, 11)).find((mail) => mail.includes('popular10'));
  expect(await choosePassword(codeIn(last), 'chosen')).toBe(200);
  await forgot(email);
  const mails = (await mailsTo(dataFolder, email, 21)).slice(11);
  expect([mails.length, mails.filter((mail) => mail.includes('popular10')).length]).toEqual([10, 1]);
});

it('does not tell who has an account, and floods nobody’s mailbox', async () => {
  expect(await forgot('nobody@example.org')).toMatchObject({ status: 200, body: {} });
  for (let i = 0; i < 8; i++) expect((await forgot('Harbour.Admin@example.org')).status).toBe(200);
  await forgot('harbour.employee@example.org');
  await mailsTo(dataFolder, 'harbour.employee@example.org');
  expect(await mailsTo(dataFolder, 'harbour.admin@example.org', 5)).toHaveLength(5);
});

it('puts only an own enterprise’s picture into the mail', async () => {
  const member = (await login('ridge.member', 'secret')).body as LoginReplyBody;
  const { enterprise_icon, enterprise_icon_file_path } = member.user.enterprise;
  const foreign = enterprise_icon_file_path!.replace('enterprises/1', 'enterprises/2');
  for (const enterpriseIconPath of [
    'https://evil.example.org',
    `${enterprise_icon_file_path}/../..`,
    foreign,
    enterprise_icon_file_path,
  ])
    await forgot('ridge.member@example.org', { enterpriseIcon: enterprise_icon, enterpriseIconPath });
  const mails = await mailsTo(dataFolder, 'ridge.member@example.org', 4);
  expect(mails.map((mail) => mail.includes('<img'))).toEqual([false, false, false, true]);
});

it('stops those who try one code after another', async () => {
  // Two wrong codes were given above. A whole school may be behind the address.
  for (let i = 0; i < 298; i++) expect((await validate('GUESSING')).body).toMatchObject({ code: '2101' });
  await forgot('ridge.office@example.org');
  const [mail] = await mailsTo(dataFolder, 'ridge.office@example.org');
  expect(await validate(codeIn(mail))).toMatchObject({ status: 409, body: { code: '2102' } });
});

it('lets people change their own password and alias, and nobody else’s', async () => {
  const [coach, elsewhere] = [await server.signIn('ridge.coach'), await server.signIn('ridge.coach')];
  const { user } = (await login('ridge.coach', 'secret')).body as LoginReplyBody;
  const other = ((await login('ridge.athlete', 'secret')).body as LoginReplyBody).user.user_id;
  const alias = (id: number, user_alias_name: string, currentPassword = 'secret') =>
    patch(`users/${id}`, { user_alias_name, currentPassword, is_demo: false, last_active: '' }, coach);
  expect((await alias(other, 'coach')).status).toBe(404);
  expect(await alias(user.user_id, 'RIDGE.athlete')).toMatchObject({ status: 409, body: { code: '2104' } });
  expect(await alias(user.user_id, 'Coach Clara', 'guess')).toMatchObject({ status: 409, body: { code: '2108' } });
  const { body } = await alias(user.user_id, 'Coach Clara');
  expect(body).toMatchObject({ user_alias_name: 'Coach Clara' });
  expect(body).not.toHaveProperty('currentPassword');
  expect((await login('coach clara', 'secret')).status).toBe(200);

  const change = { currentPassword: 'secret', newPassword: 'whistle', confirmnewPassword: 'whistle' };
  expect((await patch(`users/${other}?action=ChangePassword`, change, coach)).status).toBe(403);
  expect((await patch(`users/${user.user_id}?action=ChangePassword`, change)).status).toBe(401);
  expect(
    (await patch(`users/${user.user_id}?action=ChangePassword`, { ...change, confirmnewPassword: 'other' }, coach))
      .status,
  ).toBe(400);
  expect((await patch(`users/${user.user_id}?action=ChangePassword`, change, coach)).status).toBe(200);
  expect((await elsewhere.ask('GET', 'usertypes?type=drop')).status).toBe(401);
  expect((await patch(`users/${user.user_id}?action=Logout`, {}, coach)).status).toBe(200);
  expect((await login('coach clara', 'whistle')).status).toBe(200);
});

it('asks for the present password before what opens an account changes, a few times only', async () => {
  const { user } = (await login('harbour.employee', 'secret')).body as LoginReplyBody;
  const borrowed = await server.signIn('harbour.employee');
  const account = `users/${user.user_id}`;
  const news = { newPassword: 'stolen', confirmnewPassword: 'stolen' };
  const profile = `userprofiles/${user.user_profile_id}`;
  expect((await patch(account, { email: 'thief@example.org' }, borrowed)).status).toBe(409);
  expect(
    (await patch(account, { nick_name: 'Emmi', email: user.user_account + '@example.org' }, borrowed)).status,
  ).toBe(200);
  await patch(profile, { user_alias_name: 'thief' }, borrowed);
  expect((await login('thief', 'secret')).status).toBe(401);
  const guesses = await Promise.all(
    Array.from({ length: 20 }, (_, i) =>
      patch(`${account}?action=ChangePassword`, { ...news, currentPassword: `guess ${i}` }, borrowed),
    ),
  );
  const codes = guesses.map(({ body }) => (body as { code: string }).code);
  expect(codes.filter((code) => code === '2108').length).toBeLessThanOrEqual(4);
  expect(new Set(codes)).toEqual(new Set(['2108', '2102']));
  expect((await login('harbour.employee', 'secret')).status).toBe(200);
});
