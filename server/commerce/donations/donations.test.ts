import { afterAll, afterEach, expect, it, vi } from 'vitest';
import { configOption } from '../../../domain/admin/config/config-option.ts';
import type { Candidate, DonateProject } from '../../../domain/commerce/donations/donate-project.ts';
import type { Donation } from '../../../domain/commerce/donations/donation.ts';
import type { Notification } from '../../../domain/notifications/notification.ts';
import type { GatewayForm, GatewayOrder } from '../../../domain/commerce/payment-order.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';
import { startJsonService } from '../../engine/testing/json-service.ts';
import { setRights } from '../../engine/testing/set-rights.ts';
import { Visitor } from '../../engine/testing/visitor.ts';
import { demoCommunity } from '../../social/index.ts';
import { gatewayOption } from '../payments/merchant.ts';
import { askForLostAnswers } from '../payments/payment-orders.ts';

let txnAmount = '4.00';
const gateway = await startJsonService((_path, { body }: { body: object }) => ({
  body: { ...body, txnAmount, resultInfo: { resultStatus: 'TXN_SUCCESS' } },
}));
const running = await startServer(await newSettings({ DEMO_PASSWORD: 'secret', PAYMENT_ORIGINS: gateway }));
afterAll(() => running.close());
afterEach(() => vi.restoreAllMocks());
const { server, address } = running;
const signIn = (account: string, enterpriseId = 1) => new Visitor(address).signIn(account, 'secret', enterpriseId);
const [maya, admin, outsider, stranger] = await Promise.all([
  signIn('ridge.member'),
  signIn('ridge.admin'),
  signIn('ridge.athlete'),
  signIn('harbour.admin', 3),
]);
const ridge = await server.read(server.itself, (work) => demoCommunity(work, 1));
const code = (type: string, name: string) => server.read(server.itself, (work) => lookupRef(work, type, name));
const [USD, EUR] = [await code('CURRENCIES', 'USD'), await code('CURRENCIES', 'EUR')];
const science = ridge.group('Science Club')._id;

let made = 0;
const create = async (more: object = {}) =>
  maya.ask('POST', 'donateprojects', {
    donate_project_name: `Telescope ${++made}`,
    purpose: 'To see Saturn',
    donate_project_type: await code('DONATE_PROJECT_TYPES', 'EDUCATION'),
    donate_project_status: await code('DONATE_PROJECT_STATUSES', 'ACTIVE'),
    groups: [{ group_id: science }],
    organizer: ridge.named('ridge.member'),
    coordinators: [ridge.named('grace.liu')],
    target_amount: 500,
    currency: USD,
    start_date: '2030-01-01',
    target_date: '2030-03-01',
    ...more,
  });
const newProject = async (more?: object) => ((await create(more)).body as DonateProject)._id;
const read = (id: number) => maya.get<DonateProject>(`donateprojects/${id}`);
const given = async (id: number) =>
  (await outsider.list<Donation>(`donations?type=list&donate_project.donate_project_id=${id}`)).rows;
const donate = async (who: Visitor, donate_project_id: number, type: string, details: object) =>
  who.ask('POST', 'donations?action=generateCheckSum', {
    transaction_type: await code('TRANSACTION_TYPES', type),
    donate_project: { donate_project_id },
    ...details,
  });
const cash = (cash_amount: unknown, cash_currency = USD) => ({ cash_details: { cash_amount, cash_currency } });
const order = async (id: number) =>
  (await donate(outsider, id, 'PAYMENT', { payment_gateway_details: { TXNAMOUNT: '40' } })).body as GatewayOrder;
const switchOff = async (who: Visitor, id: number) =>
  who.ask('PATCH', `donateprojects/${id}`, {
    donate_project_status: await code('DONATE_PROJECT_STATUSES', 'INACTIVE'),
    reason_inactivate: await code('REASONS_DONATE_PROJECT_INACTIVATE', 'OTHER'),
  });
const postForm = (url: string, fields: Record<string, string>) =>
  fetch(new URL(url, address), { method: 'POST', body: new URLSearchParams(fields), redirect: 'manual' });

it('takes its people from its groups, within the limit, and keeps its terms', async () => {
  const classmates = ridge.members('Class of 2027').filter((account) => account !== 'ridge.member');
  const groups = [{ group_id: ridge.group('Class of 2027')._id }];
  for (const [more, status] of [
    [{ organizer: ridge.named('hana.sato') }, 403],
    [{ coordinators: [ridge.named('ridge.coach')] }, 400],
    [{ coordinators: [ridge.named('ridge.member')] }, 400],
    [{ groups, coordinators: classmates.slice(0, 6).map(ridge.named) }, 409],
    [{ target_amount: 0 }, 400],
    [{ target_date: '2029-12-31' }, 400],
  ] as const)
    expect((await create(more)).status, JSON.stringify(more)).toBe(status);

  const id = await newProject({ amount_donated: 900 });
  await maya.ask('PUT', `donateprojects/${id}`, { purpose: 'Jupiter', currency: EUR, amount_donated: 900 });
  const project = await read(id);
  expect([project.purpose, project.currency.lookup_name, project.amount_donated ?? 0]).toEqual(['Jupiter', 'USD', 0]);
  const idsOn = async (who: Visitor, tab: string) =>
    (await who.list(`donateprojects?type=list&tab=${tab}`)).rows.map(({ _id }) => _id);
  expect(await idsOn(maya, 'MINE')).toContain(id);
  expect(await idsOn(maya, 'OTHERS')).not.toContain(id);
  expect(await idsOn(outsider, 'OTHERS')).toContain(id);
});

it("offers the people of one's own groups, without their addresses; administrators of donations all groups'", async () => {
  const of = (group: number) => maya.get<Candidate[]>(`donateprojects?type=coordinators&group_ids=${group}`);
  const [own, ...others] = await of(science);
  expect([own!.NAME, others.length, others.flatMap((one) => one.address)]).toEqual(['Maya Fernandes', 5, []]);
  expect(await of(ridge.group('Staff Room')._id)).toEqual([]);
  const office = await signIn('ridge.office');
  const seen = async () =>
    (await office.get<Candidate[]>(`donateprojects?type=coordinators&group_ids=${science}`)).length;
  expect(await seen()).toBe(6);
  const restore = await setRights(admin, 'ADMIN', { DONATE_PROJECTS: false });
  expect(await seen()).toBe(0);
  await restore();
});

it('records checks and cash from its own people only, once, and adds up its own currency', async () => {
  const id = await newProject();
  expect((await donate(outsider, id, 'CASH', cash('5'))).status).toBe(403);
  expect((await donate(stranger, id, 'CASH', cash('5'))).status).toBe(404);
  for (const amount of ['0', '', '-5', '1.5', '1e3', '12345678'])
    expect((await donate(maya, id, 'CASH', cash(amount))).status, amount).toBe(400);

  await Promise.all([1, 2, 3].map(() => donate(maya, id, 'CASH', { ...cash('20'), request_key: 'one' })));
  await donate(maya, id, 'CASH', { ...cash('20'), request_key: 'two' });
  await donate(maya, id, 'CASH', cash('7', EUR));
  await donate(maya, id, 'CASH', { ...cash('3'), user_profile: ridge.named('ridge.coach') });
  await donate(admin, id, 'CHECK', { check_details: { check_amount: '100', check_currency: USD } });
  expect(await read(id)).toMatchObject({
    amount_donated: 143,
    other_amounts: [{ currency: 'EUR', amount: 7 }],
    projectmembers: [
      { member_name: 'Maya Fernandes', is_coordinator: false, donation_amount: 40 },
      { member_name: 'Grace Liu', is_coordinator: true, donation_amount: 0 },
    ],
  });
  expect((await maya.ask('DELETE', `donateprojects/${id}`)).status).toBe(409);
});

it('lets administrators take back what was recorded wrongly', async () => {
  const id = await newProject();
  for (const amount of ['5', '50']) await donate(maya, id, 'CASH', cash(amount));
  const wrong = (await given(id)).find((one) => one.payment_gateway_details.TXNAMOUNT === 50)!;
  const statuses = [];
  for (const who of [maya, stranger, admin]) statuses.push((await who.ask('DELETE', `donations/${wrong._id}`)).status);
  expect(statuses).toEqual([403, 404, 200]);
  expect(await read(id)).toMatchObject({ amount_donated: 5, count_donations: 1 });
});

it('tells the groups of a new project, its leaders of donations, and who has paid online', async () => {
  const clara = await signIn('ridge.coach');
  const groups = [{ group_id: ridge.group('Basketball')._id }];
  const id = await newProject({ groups, coordinators: [ridge.named('ridge.coach')] });
  await donate(maya, id, 'CASH', cash('5'));
  const { orderId } = await order(id);
  const { url, fields } = (await outsider.ask('POST', 'paymentorders?action=start', { orderId })).body as GatewayForm;
  const [form] = (await (await postForm(url, fields)).text()).split('<form').slice(1);
  const values = [...form!.matchAll(/name="(\w+)" value="([^"]*)"/g)].map(([, key, value]) => [key!, value!]);
  await postForm('api/v1/payments', Object.fromEntries(values));
  const toldOf = async (who: Visitor) =>
    (await who.list<Notification>('notifications?type=list&limit=100')).rows
      .filter(({ object }) => object.object_id === id)
      .map((one) => one.notification_message.replace(/Telescope \d+/, 'it'))
      .sort();
  expect(await toldOf(clara)).toEqual([
    'Arjun Nair has donated to it',
    'Maya Fernandes has donated to it',
    'Maya Fernandes made you responsible for it',
  ]);
  expect(await toldOf(maya)).toEqual(['Arjun Nair has donated to it']);
  expect(await toldOf(outsider)).toEqual([
    'Maya Fernandes is collecting for it',
    'Your donation to it has arrived. Thank you!',
  ]);
  const giveBack = await setRights(admin, 'ENTERPRISE_END_USER', { DONATE_PROJECTS: false });
  await donate(admin, id, 'CASH', cash('5'));
  expect(await toldOf(clara)).toHaveLength(3);
  await giveBack();
});

it('tells the groups of a project once it collects, not before and not again', async () => {
  const status = (name: string) => code('DONATE_PROJECT_STATUSES', name);
  const id = await newProject({
    donate_project_status: await status('INACTIVE'),
    groups: [{ group_id: ridge.group('Basketball')._id }, { group_id: science }],
  });
  const counts = [];
  for (const name of ['INACTIVE', 'ACTIVE', 'INACTIVE', 'ACTIVE']) {
    await maya.ask('PATCH', `donateprojects/${id}`, { donate_project_status: await status(name) });
    const { rows } = await outsider.list<Notification>('notifications?type=list&limit=100');
    counts.push(rows.filter(({ object }) => object.object_id === id).length);
  }
  expect(counts).toEqual([0, 1, 1, 1]);
});

it('shows a check only on its receipt, to the donor and to administrators', async () => {
  const id = await newProject();
  await donate(maya, id, 'CHECK', {
    check_details: { check_amount: '9', check_currency: USD, check_number: 'N-4711' },
  });
  const [row] = await given(id);
  expect(JSON.stringify(row)).not.toContain('N-4711');
  const receipts = [maya, admin, outsider, stranger].map((who) => who.ask('GET', `donations/${row!._id}?type=receipt`));
  const replies = await Promise.all(receipts);
  expect(replies.map(({ status }) => status)).toEqual([200, 200, 403, 404]);
  expect(replies[0]!.body).toMatchObject({ receipt: { proof: { check_number: 'N-4711' } } });
});

it('counts an online payment once, even if the project was closed meanwhile', async () => {
  const id = await newProject();
  const { orderId } = await order(id);
  expect((await order(id)).orderId).toBe(orderId);
  const { url, fields } = (await outsider.ask('POST', 'paymentorders?action=start', { orderId })).body as GatewayForm;
  const [pay, fail] = (await (await postForm(url, fields)).text())
    .split('<form')
    .slice(1)
    .map((form) => Object.fromEntries([...form.matchAll(/name="(\w+)" value="([^"]*)"/g)].map(([, k, v]) => [k!, v!])));
  await postForm('api/v1/payments', fail!);
  await postForm('api/v1/payments', { ...pay, TXNAMOUNT: '4000.00' });
  expect(await given(id)).toEqual([]);
  expect((await maya.ask('DELETE', `donateprojects/${id}`)).status).toBe(412);

  expect([(await switchOff(outsider, id)).status, (await switchOff(maya, id)).status]).toEqual([409, 200]);
  expect((await donate(maya, id, 'CASH', cash('5'))).status).toBe(409);
  await Promise.all([1, 2].map(() => postForm('api/v1/payments', pay!)));
  const [paid] = await given(id);
  expect(paid).toMatchObject({ user_profile: ridge.named('ridge.athlete') });
  expect((await admin.ask('DELETE', `donations/${paid!._id}`)).status).toBe(403);
  expect((await read(id)).amount_donated).toBe(40);
});

it('asks the gateway about a payment whose callback never came', async () => {
  await server.write(server.itself, async (work) => {
    const { _id, configoption_json } = (await gatewayOption(work, 1))!;
    const entry = { ...(configoption_json as object[])[0], transaction_status_url: `${gateway}/status` };
    await work.records.update(configOption, _id, { configoption_json: [entry] });
  });
  const id = await newProject();
  await order(id);
  const inAnHour = Date.now() + 60 * 60_000;
  await askForLostAnswers(server, inAnHour);
  expect(await given(id)).toEqual([]);
  txnAmount = '40.00';
  await Promise.all([1, 2].map(() => askForLostAnswers(server, inAnHour)));
  expect((await read(id)).amount_donated).toBe(40);
});

it('lets who has become a fan give like one', async () => {
  const id = await newProject();
  const give = async () => (await donate(maya, id, 'CASH', cash('20'))).status;
  expect(await give()).toBe(200);
  const user_role = { lookup_id: -1, lookup_name: 'ENTERPRISE_EXTERNAL_USER' };
  await admin.put(`userprofiles/${ridge.named('ridge.member').user_profile_id}`, { user_role });
  expect(await give()).toBe(403);
});
