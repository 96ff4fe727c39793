import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { LoginReplyBody } from '../domain/admin/users/login.ts';
import { codeIn, mailsTo } from '../server/engine/testing/outbox.ts';
import { startApp } from './app.ts';

const app = await startApp();
const { server } = app;

const soon = (check: () => Promise<unknown>) => expect.poll(check).toBeTruthy();
const fill = async (page: Page, fields: Readonly<Record<string, string>>) => {
  for (const [label, text] of Object.entries(fields)) await page.getByLabel(label, { exact: true }).fill(text);
};
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const pick = async (page: Page, label: string, text: string, option = text) => {
  await page.getByLabel(label).pressSequentially(text);
  await page.getByRole('option', { name: option }).first().click();
};
/** The list of several choices opens again for the next one. */
const pickOne = async (page: Page, label: string, text: string, option = text) => {
  await pick(page, label, text, option);
  await page.getByRole('listbox').waitFor();
  await page.keyboard.press('Escape');
};
/** From a short list: phones have a picker of their own for it. */
const choose = async (page: Page, label: string, option: string) => {
  const field = page.getByLabel(label);
  if (await field.evaluate(({ tagName }) => tagName === 'SELECT')) return field.selectOption({ label: option });
  await field.click();
  await page.getByRole('option', { name: option, exact: true }).click();
};
const signIn = async (page: Page, name: string, password: string) => {
  await fill(page, { 'User name': name, Password: password });
  await page.keyboard.press('Enter');
};
/** Agrees to the terms. The sign-in then ends with a reload, which would cut off whatever came next. */
const accept = async (page: Page) => {
  const reloaded = page.waitForEvent('load');
  await press(page, 'Accept');
  await reloaded;
};
const alert = (page: Page) => page.getByRole('alert').filter({ hasText: /./ });
/** Nothing while the page reloads, as it does after each sign-in. */
const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key).catch(() => null);
/** The first page of people differs by enterprise; what counts is that it is theirs. */
const isInside = async (page: Page, account: string) => {
  await page.waitForURL((url) => url.pathname.length > 1 && !url.pathname.startsWith('/login'));
  await soon(
    async () => (await stored(page, 'user'))?.includes(`"user_account":"${account}"`) && (await stored(page, 'token')),
  );
};

test.for(['phone', 'desktop'] as const)(
  'a visitor on a %s chooses an enterprise below another one and looks around',
  async (kind) => {
    const { page, errors } = await app.open(kind);
    await page.getByRole('button', { name: 'Ridge', exact: true }).waitFor();
    await expect
      .poll(() => page.locator('[id^=demoenterpriseid]').allInnerTexts())
      .toEqual(['Harbour', 'Maple', 'Platform', 'Ridge']);
    await press(page, 'Show what belongs to Ridge');
    await press(page, 'Lakeside');
    await isInside(page, 'guest');
    await expect.poll(() => stored(page, 'selected_enterprise')).toBe('2');
    expect(errors).toEqual([]);
  },
);

test('an address enters an enterprise at once and leads to its sign-in, in its colours', async () => {
  const { page } = await app.open('desktop', 'demoenterprises/3/login/true');
  await page.waitForURL('**/login');
  await page.getByText('Harbour Works').waitFor();
  const colour = await page
    .getByRole('button', { name: 'Log in' })
    .evaluate((button) => getComputedStyle(button).backgroundColor);
  expect(colour).toBe('rgb(154, 74, 11)');
});

test('whoever logs in while an enterprise opens for guests is not interrupted', async () => {
  const { page } = await app.open('phone', 'reset-storage');
  const typed = Promise.withResolvers<void>();
  await page.route('**/users?action=GuestLogin', (route) => typed.promise.then(() => route.continue()));
  const entry = page.waitForRequest('**/users?action=GuestLogin');
  await page.goto(new URL('demoenterprises/1', server.address).href);
  await entry;
  await page.getByRole('link', { name: 'Log in' }).click();
  await fill(page, { 'User name': 'ridge.member' });
  typed.resolve();
  await page.getByLabel('Password', { exact: true }).pressSequentially('secret', { delay: 400 });
  await page.keyboard.press('Enter');
  await accept(page);
  await isInside(page, 'ridge.member');
  // The way back would make them a guest again.
  expect(await page.evaluate('navigation.entries().map(({ url }) => url).join()')).not.toContain('demoenterprises');
});

test('an address without an enterprise behind it leads to the choice, with other installations below', async () => {
  const { page } = await app.open('phone', 'reset-storage');
  await page.route('**/externalenterprises.json', (route) =>
    route.fulfill({ json: [{ ID: 'qa', short_name: 'Trial', instance_url: 'https://trial.example.org/' }] }),
  );
  await page.goto(new URL('demoenterprises/77777', server.address).href);
  await expect
    .poll(() => page.getByRole('link', { name: 'Trial' }).getAttribute('href'))
    .toBe('https://trial.example.org/');
  await press(page, 'Show what belongs to Ridge');
  await page.getByRole('button', { name: 'Lakeside' }).waitFor();
  expect(await page.getByRole('link', { name: 'Trial' }).count()).toBe(0);
  await press(page, 'Back');
  await page.getByRole('button', { name: 'Harbour' }).waitFor();
});

test('a visitor learns that the enterprises, or the one that they choose, could not be reached, and tries again', async () => {
  const { page } = await app.open('phone', 'reset-storage');
  const away = { status: 503, json: { statusCode: 503, message: 'The server rests' } };
  await page.route('**/api/v1/enterprises?*', (route) => route.fulfill(away), { times: 1 });
  await page.route('**/users?action=GuestLogin', (route) => route.fulfill(away), { times: 1 });
  await page.goto(server.address);
  await press(page, 'Try again');
  await press(page, 'Harbour');
  await page.getByText('The server rests.').waitFor();
  await press(page, 'Harbour');
  await isInside(page, 'guest');
});

test('the sign-in says what is wrong, and asks for the terms once', async () => {
  const coach = (
    (await server.visitor.ask('POST', 'users?action=Login', { user_account: 'ridge.coach', password: 'secret' }))
      .body as LoginReplyBody
  ).user;
  const codes = await server.visitor.get<Record<string, { lookup_name: string }[]>>(
    '/assets/enterprises/1/lookup_codes/list/en.json',
  );
  const closed = codes['USER_STATUSES']!.find((code) => code.lookup_name === 'DEACTIVATE');
  await (await server.signIn('ridge.coach')).ask('PATCH', `userprofiles/${coach.user_profile_id}`, { status: closed });

  const { page } = await app.open('phone', 'demoenterprises/1/login/true');
  await page.waitForURL('**/login');
  const texts = (await (await fetch(new URL('assets/i18n/en.json', server.address))).json()) as Record<
    string,
    Record<string, string>
  >;
  const text = (key: string) =>
    key.split('.').reduce<unknown>((part, name) => (part as Record<string, unknown>)[name], texts) as string;

  await press(page, 'Log in');
  await expect.poll(() => alert(page).innerText()).toBe(`User name${text('COMMON_VALIDATION_MESSAGES.VALID_NOBLANK')}`);
  for (const [name, password, key] of [
    ['ridge.fan', 'wrong', 'COMMON_VALIDATION_MESSAGES.VALID_USER_ACCOUNT_OR_PASSWORD_IS_INCORRECT'],
    ['ridge.coach', 'secret', 'VALIDATION_MESSAGES.2011'],
  ] as const) {
    await signIn(page, name, password);
    await alert(page)
      .filter({ hasText: text(key) })
      .waitFor();
  }
  for (let i = 0; i < 5; i++)
    await server.visitor.ask('POST', 'users?action=Login', { user_account: 'ridge.office', password: 'guess' });
  await signIn(page, 'ridge.office', 'secret');
  await alert(page)
    .filter({ hasText: text('VALIDATION_MESSAGES.2034') })
    .waitFor();
  await page.context().setOffline(true);
  await signIn(page, 'ridge.member', 'secret');
  await alert(page)
    .filter({ hasText: text('COMMON_VALIDATION_MESSAGES.VALID_INTERNET_CONNECTION_FAILED') })
    .waitFor();
  await page.context().setOffline(false);

  // Declining the terms keeps the previous guest session.
  await signIn(page, 'ridge.member', 'secret');
  await press(page, 'Cancel');
  await expect.poll(() => stored(page, 'login_user_role')).toBe('GUEST_USER');
  await signIn(page, 'ridge.member', 'secret');
  await accept(page);
  await isInside(page, 'ridge.member');
  // The address that has led here would make them a guest again.
  expect(await page.evaluate('navigation.canGoBack')).toBe(false);

  await page.goto(new URL('login', server.address).href);
  await signIn(page, 'ridge.member', 'secret');
  await isInside(page, 'ridge.member');
});

test('a forgotten password is replaced with the code from the mail', async () => {
  const { page } = await app.open('phone', 'login');
  await page.getByRole('link', { name: 'Forgot password' }).click();
  await fill(page, { 'E-mail': 'ridge.athlete@example.org' });
  await press(page, 'Submit');
  await page.waitForURL('**/forgotpassword/otpconfirm');
  await page.getByRole('textbox').fill('WRONGONE');
  await press(page, 'Submit');
  await alert(page).filter({ hasText: 'This code is wrong or too old' }).waitFor();
  await press(page, 'New code');
  await page.waitForURL('**/forgotpassword');
  await page.goBack();
  const [mail] = await mailsTo(server.dataFolder, 'ridge.athlete@example.org');
  await page.getByRole('textbox').fill(codeIn(mail));
  await press(page, 'Submit');

  await page.waitForURL('**/resetpassword/*');
  const inputs = page.locator('input');
  await inputs.nth(0).fill('sprint');
  await press(page, 'Submit');
  await alert(page).filter({ hasText: 'Please enter Confirm Password' }).waitFor();
  await inputs.nth(1).fill('sprint');
  await press(page, 'Submit');
  await page.waitForURL('**/login');
  await signIn(page, 'ridge.athlete', 'sprint');
  await accept(page);
  await isInside(page, 'ridge.athlete');
});

const person = {
  'First name': 'Noor',
  'Last name': 'Haddad',
  'Date of birth': '14-Mar-2008',
  'Phone number': '9876543210',
};

async function introduce(page: Page, name: string): Promise<void> {
  await fill(page, { ...person, 'User name': name, 'E-mail': `${name}@example.org` });
  await pick(page, 'Country code', 'India');
  await choose(page, 'Gender', 'Female');
}

test('an athlete registers with the school’s code', async () => {
  const { page } = await app.open('desktop', 'demoenterprises/registration/1');
  await page.waitForURL('**/register');
  await page.getByRole('heading', { name: 'Athlete Registration' }).waitFor();
  await press(page, 'Next');
  await soon(() => page.getByLabel('First name').evaluate((field) => field === document.activeElement));
  await introduce(page, 'noor');
  await press(page, 'Next');
  const code = page.getByLabel('Referral code');
  await code.pressSequentially('Wrong one, it seems');
  await expect.poll(() => code.inputValue()).toBe('Wrong one, it seems');
  await press(page, 'Validate');
  await alert(page).filter({ hasText: "We don't know this referral code" }).waitFor();
  await code.fill('LAKE-ATH');
  await press(page, 'Validate');
  await page.getByText('Lakeside School').waitFor();
  await expect.poll(() => code.isDisabled()).toBe(true);
  await fill(page, { 'Height (cm)': '172' });
  await pickOne(page, 'Sports', 'Cri', 'Cricket');
  await press(page, 'Submit');
  await page.getByRole('heading', { name: 'Welcome to Lakeside School!' }).waitFor();
  expect(codeIn((await mailsTo(server.dataFolder, 'noor@example.org'))[0])).toHaveLength(8);
});

test.for([
  ['no enterprise', 'login?enterprise=any', 0],
  ['another enterprise', 'demoenterprises/3/login/true', 1],
] as const)('an athlete who has chosen %s joins that of the code, which can be corrected', async ([, path, fans]) => {
  const { page } = await app.open('phone', path);
  await page.getByRole('link', { name: 'Register', exact: true }).click();
  await page.getByLabel('Athlete').waitFor();
  expect(await page.getByLabel('Fan').count()).toBe(fans);
  await introduce(page, 'nila');
  await press(page, 'Next');
  for (const [code, name] of [
    ['RIDGE-ATH', 'Ridge School'],
    ['LAKE-ATH', 'Lakeside School'],
  ] as const) {
    await page.getByLabel('Referral code').fill(code);
    await press(page, 'Validate');
    await page.getByText(name).waitFor();
    await press(page, 'Back');
    await press(page, 'Next');
  }
});

test('a fan registers in one step, unless the name is taken', async () => {
  const { page } = await app.open('phone', 'demoenterprises/registration/3');
  await page.waitForURL('**/register');
  await page.getByLabel('Fan').check();
  await introduce(page, 'harbour.admin');
  await press(page, 'Submit');
  await alert(page).filter({ hasText: 'The name harbour.admin is taken' }).waitFor();
  await fill(page, { 'User name': 'idiot' });
  await alert(page).filter({ hasText: 'You cannot use this word idiot for User Name' }).waitFor();
  await fill(page, { 'User name': 'harbour.friend' });
  await press(page, 'Submit');
  await page.getByRole('heading', { name: 'Welcome to Harbour Works!' }).waitFor();
});

test('a school applies step by step', async () => {
  const { page } = await app.open('desktop', 'demoenterprises/1/school/true');
  await page.waitForURL('**/enterpriseregister');
  const step = (name: string) => page.locator(`#${name}`);
  const personal = async (name: string) => {
    await step(name).getByLabel('First name').fill('Lena');
    await step(name).getByLabel('Last name').fill('Ford');
    await step(name).getByLabel('Phone number').fill('2025550111');
    await step(name).getByLabel('E-mail').fill('lena@hill.example.org');
    await step(name).getByLabel('Country code').pressSequentially('Germany');
    await page.getByRole('option', { name: /Germany/ }).click();
  };
  await step('form-step-1').getByLabel('Name', { exact: true }).fill('Hill School');
  // The short name is missing.
  await press(page, 'Next');
  await expect.poll(() => step('form-step-1').isVisible()).toBe(true);
  await step('form-step-1').getByLabel('Short name').fill('Hill');
  await press(page, 'Next');
  await step('form-step-2').getByLabel('Address line 1').fill('1 Hill');
  await step('form-step-2').getByLabel('Country', { exact: true }).pressSequentially('Germany');
  await page.getByRole('option', { name: 'Germany' }).click();
  await step('form-step-2').getByLabel('City').fill('Hamburg');
  await step('form-step-2').getByLabel('ZIP code').fill('20457');
  await step('form-step-2').getByLabel('Phone number').fill('4055550107');
  await step('form-step-2').getByLabel('E-mail').fill('office@hill.example.org');
  await step('form-step-2').getByLabel('Country code').pressSequentially('Germany');
  await page.getByRole('option', { name: /Germany/ }).click();
  await page.getByRole('button', { name: /Contact/ }).click();
  await expect.poll(() => step('form-step-2').isVisible()).toBe(true);
  await press(page, 'Next');
  await personal('form-step-3');
  await choose(page, 'You and the organisation', 'Parent');
  await press(page, 'Next');
  await page.getByLabel('Primary contact').check();
  await expect.poll(() => step('form-step-4').getByLabel('E-mail').inputValue()).toBe('lena@hill.example.org');
  await press(page, 'Submit');
  await page.getByText('Your School registration request submitted successfully, our team will reach you.').waitFor();
  const { rows } = await (
    await server.signIn('super.admin')
  ).list<{ enterprise_name: string; apk_types: object[] }>('enterpriseregistrations?type=list&search=Hill');
  expect(rows).toMatchObject([
    {
      enterprise_name: 'Hill School',
      enterprise_type: { lookup_name: 'SCHOOLS' },
      contact_details: { fname: 'Lena' },
      apk_types: [{ lookup_name: 'ENTERPRISE_SPECIFIC' }],
    },
  ]);
});

test('a new password and a new alias count from the next sign-in on', async () => {
  const { page } = await app.open('desktop', 'login');
  await signIn(page, 'harbour.employee', 'secret');
  await accept(page);
  await isInside(page, 'harbour.employee');
  await page.goto(new URL('changealias', server.address).href);
  await fill(page, { 'New alias': 'emil', 'Current password': 'secret' });
  await press(page, 'Cancel');
  await press(page, 'No');
  await press(page, 'Update');
  await page.getByLabel('Repeat the new alias').fill('emil');
  await press(page, 'Update');
  await page.waitForURL('**/login');
  await page.goto(new URL('changepassword', server.address).href);
  const inputs = page.locator('app-change-password input');
  await inputs.nth(0).fill('secrets');
  await inputs.nth(1).fill('anchor');
  await inputs.nth(2).fill('anchor');
  await press(page, 'Submit');
  await alert(page).filter({ hasText: 'This is not your current password' }).waitFor();
  await inputs.nth(0).fill('secret');
  await press(page, 'Submit');
  await page.waitForURL('**/login');
  expect(await stored(page, 'token')).toBeNull();
  await signIn(page, 'emil', 'anchor');
  await accept(page);
  await isInside(page, 'harbour.employee');
});

test('a member asks to be a coach, too', async () => {
  const { page } = await app.open('phone', 'login');
  await signIn(page, 'demo.user', 'secret');
  await accept(page);
  await isInside(page, 'demo.user');
  await page.getByRole('button', { name: 'Ridge School' }).click();
  await page.getByRole('button', { name: /^Account of/ }).click();
  await page.getByRole('button', { name: 'Register as Coaches' }).click();
  await fill(page, { 'Referral code': 'LAKE-COA' });
  await press(page, 'Validate');
  // The code is good, but for another enterprise than the one that the person is in.
  await alert(page).filter({ hasText: "We don't know this referral code" }).waitFor();
  await page.getByLabel('Referral code').fill('RIDGE-COA');
  await press(page, 'Validate');
  await pickOne(page, 'Sports', 'Golf');
  await press(page, 'Submit');
  await page.getByText('Your request is on its way').waitFor();
});

test('a private enterprise lets nobody look around: its tile leads to the sign-in, and fans need a code, too', async () => {
  const admin = await server.signIn('super.admin');
  await admin.post('enterprises', { enterprise_name: 'Closed School', short_name: 'Closed', is_predefined: true });
  const { page } = await app.open('phone', 'demoenterprises/1');
  await isInside(page, 'guest');
  await page.goto(server.address);
  await press(page, 'Closed');
  await page.waitForURL('**/login');
  await page.getByText('Closed School').waitFor();
  expect(await stored(page, 'token')).toBeNull();
  await page.getByRole('link', { name: 'Register', exact: true }).click();
  await page.getByText('Fan', { exact: true }).click();
  await page.getByLabel('Referral code').waitFor();
});
