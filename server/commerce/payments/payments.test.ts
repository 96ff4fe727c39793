import { createDecipheriv, createHash } from 'node:crypto';
import { afterAll, afterEach, expect, it, vi } from 'vitest';
import { configOption, type ConfigOption } from '../../../domain/admin/config/config-option.ts';
import { gatewayEntryIn } from '../../../domain/commerce/payment-mode-settings.ts';
import type { GatewayForm, GatewayWindow, PaymentOrder } from '../../../domain/commerce/payment-order.ts';
import { PAGE_WINDOW } from '../../../domain/constants/channels.ts';
import { startServer } from '../../engine/start-server.ts';
import { newSettings } from '../../engine/testing/first-data.ts';
import { startJsonService } from '../../engine/testing/json-service.ts';
import { Visitor } from '../../engine/testing/visitor.ts';
import { checksumOf, formText, isChecksumOf } from './checksum.ts';
import type { InitiateRequest } from './gateway.ts';
import { gatewayOption } from './merchant.ts';
import { paymentPurpose } from './payment-purposes.ts';

const KEY = 'kbzk1DSbJiV_O3p5';
const OPTION = 'configoptions?type=list&configoption_name=paygateSettings';

let isUp = false;
const gateway = await startJsonService((path, { head, body }: InitiateRequest) => {
  const isTaken =
    isUp &&
    path.startsWith('/theia/api/v1/initiateTransaction?mid=RIDGE') &&
    isChecksumOf(JSON.stringify(body), KEY, head.signature) &&
    body.txnAmount.value === '25.50';
  return { body: { resultInfo: { resultStatus: isTaken ? 'S' : 'F' }, txnToken: 't' } };
});
const running = await startServer(await newSettings({ DEMO_PASSWORD: 'secret', PAYMENT_ORIGINS: gateway }));
afterAll(() => running.close());
afterEach(() => vi.restoreAllMocks());
const { server, address } = running;
const signIn = (account: string, enterpriseId: number) => new Visitor(address).signIn(account, 'secret', enterpriseId);
const [member, admin] = await Promise.all([signIn('ridge.member', 1), signIn('ridge.admin', 1)]);

const paid: string[] = [];
const tickets = paymentPurpose('TICKET', { paid: (_work, { order_id }) => void paid.push(order_id) });

let lastTicket = 0;

async function order(payer = member, record_id = ++lastTicket, amount = 25.5) {
  const caller = (await server.sessions.caller(server.database, payer.token!, new Date()))!;
  const ticket = {
    enterprise: caller.enterprise,
    record_id,
    title: 'Ticket',
    amount,
    currency: 'INR',
    return_route: '/tickets',
  };
  return (await server.write(caller, (work) => tickets.order(work, ticket))).orderId;
}
const start = (orderId: string, who = member) => who.ask('POST', 'paymentorders?action=start', { orderId });
const statusOf = async (orderId: string) =>
  (await member.list<PaymentOrder>(`paymentorders?type=list&order_id=${orderId}`)).rows[0]!.payment_status;
const postForm = (url: string, fields: Record<string, string>, headers = {}) =>
  fetch(new URL(url, address), { method: 'POST', headers, body: new URLSearchParams(fields), redirect: 'manual' });

async function formsOf(page: Response): Promise<GatewayForm[]> {
  const forms = (await page.text()).split('<form').slice(1);
  return forms.map((form) => ({
    url: /action="([^"]*)"/.exec(form)![1]!.replaceAll('&amp;', '&'),
    fields: Object.fromEntries(
      [...form.matchAll(/name="(\w+)" value="([^"]*)"/g)].map(([, name, value]) => [name!, value!]),
    ),
  }));
}

/** The two answers that the test gateway's page offers. */
async function answersTo(orderId: string) {
  const { url, fields } = (await start(orderId)).body as GatewayForm;
  const [pay, fail] = await formsOf(await postForm(url, fields));
  return { pay: pay!.fields, fail: fail!.fields };
}

it('makes the checksum as the gateway does', () => {
  const checksum = checksumOf(formText({ MID: 'm', AMOUNT: '1', CHECKSUMHASH: 'x', NOTE: null }), KEY, 'salt');
  const decipher = createDecipheriv('aes-128-cbc', KEY, '@@@@&&&&####$$$$');
  const inside = decipher.update(checksum, 'base64', 'utf8') + decipher.final('utf8');
  expect(inside).toBe(`${createHash('sha256').update('1|m||salt').digest('hex')}salt`);
  expect(isChecksumOf('1|m|', 'another-key-0123', checksum)).toBe(false);
});

it('is paid only by the signed answer, and once', async () => {
  const orderId = await order();
  expect((await start(orderId, admin)).status).toBe(404);
  const { pay, fail } = await answersTo(orderId);
  const other = await order();
  for (const forged of [
    { ...fail, STATUS: 'TXN_SUCCESS' },
    { ...pay, CHECKSUMHASH: '' },
    { ...pay, ORDERID: other },
  ])
    expect((await postForm('api/v1/payments', forged)).status).toBe(400);
  await postForm('api/v1/payments', fail);
  expect([await statusOf(orderId), paid]).toEqual(['FAILED', []]);

  const replies = await Promise.all([pay, pay, pay].map((answer) => postForm('api/v1/payments', answer)));
  await postForm('api/v1/payments', fail);
  expect(replies[0]!.headers.get('location')).toBe(`/tickets?payment=${orderId}`);
  expect([await statusOf(orderId), paid]).toEqual(['PAID', [orderId]]);
  expect((await start(orderId)).status).toBe(409);
});

it('is paid in a window of the installed app, which ends on a page that leads nowhere', async () => {
  const orderId = await order();
  const request = { orderId, in_window: true };
  const { page, outcome } = (await member.ask('POST', 'paymentorders?action=start', request)).body as GatewayWindow;
  const [form] = await formsOf(await fetch(new URL(page, address)));
  const [pay] = await formsOf(await postForm(form!.url, form!.fields));
  const end = await postForm(pay!.url, pay!.fields, { 'user-agent': `Phone ${PAGE_WINDOW}` });
  expect([end.status, outcome, await statusOf(orderId)]).toEqual([200, `/tickets?payment=${orderId}`, 'PAID']);
  expect((await fetch(new URL(page.replace(/=.*/, `=${orderId}`), address))).status).toBe(404);
});

it('gives a second window the open order, and a new one after a failure or for another amount', async () => {
  const orderId = await order(member, 900);
  expect(await order(member, 900)).toBe(orderId);
  expect([await order(member, 900, 30), await order(admin, 900)]).not.toContain(orderId);
  await postForm('api/v1/payments', (await answersTo(orderId)).fail);
  expect(await order(member, 900)).not.toBe(orderId);
});

it('refuses an order where there is no gateway, and shows members no key', async () => {
  await expect(order(await signIn('super.admin', 0))).rejects.toMatchObject({ body: { code: '7101' } });
  const [entry] = (await member.list<ConfigOption>(OPTION)).rows[0]!.configoption_json as object[];
  expect(entry).toMatchObject({ merchant_identifier: expect.any(String), secret_key: 'set' });
  // By what they are shown, payers are offered a gateway that is complete, and no other.
  const isOffered = (more: object) => !!gatewayEntryIn([{ ...entry, ...more }]);
  expect([{}, { secret_key: '' }, { gateway_url: '' }].map(isOffered)).toEqual([true, false, false]);
});

it('takes no new order once the gateway is switched off, but the payment that was under way', async () => {
  const orderId = await order();
  const { pay } = await answersTo(orderId);
  const { _id, configoption_json } = (await server.read(server.itself, (work) => gatewayOption(work, 1)))!;
  const store = (configoption_json: object[]) =>
    server.write(server.itself, ({ records }) => records.update(configOption, _id, { configoption_json }));
  await store([{ ...(configoption_json as object[])[0], status: { lookup_name: 'INACTIVE' } }]);
  await expect(order()).rejects.toMatchObject({ body: { code: '7101' } });
  await postForm('api/v1/payments', pay);
  await store(configoption_json as object[]);
  expect(await statusOf(orderId)).toBe('PAID');
});

it('signs the order for a configured gateway, and takes no other amount', async () => {
  const [option] = (await admin.list<ConfigOption>(OPTION)).rows;
  const [demo] = option!.configoption_json as object[];
  const entry = { ...demo, merchant_identifier: 'RIDGE', secret_key: KEY, gateway_url: `${gateway}/` };
  await server.write(server.itself, ({ records }) =>
    records.update(configOption, option!._id, { configoption_json: [demo, entry] }),
  );
  vi.spyOn(server, 'log').mockReturnValue();

  const orderId = await order();
  expect((await start(orderId)).body).toMatchObject({ code: '7102' });
  isUp = true;
  expect((await start(orderId)).body).toMatchObject({ fields: { mid: 'RIDGE', orderId, txnToken: 't' } });
  const answer = async (TXNAMOUNT: string) => {
    const fields = { MID: 'RIDGE', ORDERID: orderId, STATUS: 'TXN_SUCCESS', TXNAMOUNT };
    await postForm('api/v1/payments', { ...fields, CHECKSUMHASH: checksumOf(formText(fields), KEY) });
    return statusOf(orderId);
  };
  expect([await answer('1.00'), await answer('25.5')]).toEqual(['PENDING', 'PAID']);
});

it('takes no gateway inside the network of the server, but saves the rest of what stands there', async () => {
  const [option] = (await admin.list<ConfigOption>(OPTION)).rows;
  const entries = option!.configoption_json as object[];
  const by = { payment_mode: { lookup_id: 1, lookup_name: 'OTHER' }, status: { lookup_id: 1, lookup_name: 'ACTIVE' } };
  const save = async (more: object) =>
    (await admin.ask('PUT', `configoptions/${option!._id}`, { configoption_json: [...entries, { ...by, ...more }] }))
      .status;
  const statuses = [
    await save({ gateway_url: 'https://127.0.0.1:5432' }),
    await save({ transaction_status_url: 'https://localhost/status' }),
    await save({ transaction_status_url: 'http://pay.example.org/status' }),
    await save({ gateway_url: 'https://pay.example.org', transaction_status_url: 'https://pay.example.org/status' }),
  ];
  expect(statuses).toEqual([400, 400, 400, 200]);
});
