import { expect, it } from 'vitest';
import type { Bill } from '../../../domain/admin/tenants/billing/bill.ts';
import type { EnterpriseContract } from '../../../domain/admin/tenants/billing/contract.ts';
import type { ClientBill, ClientContract } from '../../../domain/crm/clients/client-billing.ts';
import type { WorkClient } from '../../../domain/crm/clients/work-client.ts';
import { startTestServer } from '../../engine/testing/test-server.ts';

const server = await startTestServer();
const [harbour, ridge, platform] = await Promise.all(
  ['harbour.admin', 'ridge.admin', 'super.admin'].map((account) => server.signIn(account)),
);
const named = async (search: string, who = harbour!) =>
  (await who.list<WorkClient>(`clients?type=list&search=${search}`)).rows[0]!;
const [elbe, seagull, hillside] = [await named('Elbe'), await named('Seagull'), await named('Hillside', ridge)];
const contracts = `clientcontracts?&enterprise.enterprise_id=3&client.client_id=${elbe._id}&type=list`;

it('numbers a client’s contract, counts it, and changes only its end and its switch', async () => {
  const before = await harbour!.list<ClientContract>(contracts);
  expect(before.stats).toEqual({
    TOTAL_CONTRACTS: 2,
    TOTAL_CONTRACTS_ACTIVE: 1,
    TOTAL_CONTRACTS_CLOSED: 1,
    TOTAL_CONTRACTS_IN_LAST_60_DAYS: 0,
    TOTAL_CONTRACTS_IN_LAST_120_DAYS: 1,
    TOTAL_CONTRACTS_IN_LAST_365_DAYS: 1,
  });
  const day = '2091-05-10T00:00:00.000Z';
  const { _id: _, ...like } = before.rows[0]!;
  const sent = { ...like, contract_number: 'MINE', start_date: day, end_date: day };
  for (const wrong of [{ end_date: '2091-05-09T00:00:00.000Z' }, { client: { client_id: hillside._id } }])
    expect((await harbour!.ask('POST', 'clientcontracts/', { ...sent, ...wrong })).status).toBe(400);
  const made = await harbour!.post<ClientContract>('clientcontracts/', sent);
  expect(made.contract_number).toBe('CC-0005');

  const path = `clientcontracts/${made._id}`;
  expect((await harbour!.ask('PUT', path, { end_date: '2091-05-09T00:00:00.000Z' })).status).toBe(400);
  const changes = { end_date: '2092-01-01T00:00:00.000Z', is_enabled: false };
  expect(
    await harbour!.put(path, { ...changes, amount_per_period: 1, client: { client_id: seagull._id } }),
  ).toMatchObject({
    ...changes,
    amount_per_period: made.amount_per_period,
    client: made.client,
  });
});

it('takes the payment of a whole bill, which sets its status, and keeps what was invoiced', async () => {
  const { rows } = await harbour!.list<ClientBill>(
    `clientbillsandpayments?type=list&client_id=${elbe._id}&condition=TOTAL_BILLS_AND_PAYMENTS_ACTIVE`,
  );
  expect(rows.map((bill) => bill.invoice_payment_status.lookup_name)).toEqual(['DUE']);
  const { client_id: _, ...bill } = rows[0]!;
  expect(
    await harbour!.put(`clientbillsandpayments/${bill._id}`, {
      ...bill,
      amount_due: 1,
      invoice_number: 'X',
      txn_amount: 8250,
    }),
  ).toMatchObject({
    invoice_payment_status: { lookup_name: 'PAID' },
    txn_amount: 8250,
    amount_due: 8250,
    invoice_number: bill.invoice_number,
    client_id: elbe._id,
  });
});

it('lets an enterprise read its contracts and bills with the platform, but not settle them itself', async () => {
  const [contract] = (await ridge!.list<EnterpriseContract>('contracts?type=list')).rows;
  const [bill] = (await ridge!.list<Bill>('billsandpayments?type=list&invoice_payment_status.lookup_name=DUE')).rows;
  for (const path of [`contracts/${contract!._id}`, `billsandpayments/${bill!._id}`]) {
    expect((await ridge!.ask('PUT', path, { is_enabled: false, txn_amount: 1 })).status).toBe(403);
    expect((await harbour!.ask('GET', path)).status).toBe(404);
  }
  await platform!.remove(`billsandpayments/${bill!._id}`);
});

it('keeps the rest of a client’s address when a part of it changes', async () => {
  const { address } = await harbour!.put<WorkClient>(`clients/${elbe._id}`, { address: { city: 'Wedel' } });
  expect(address).toEqual({ ...elbe.address, city: 'Wedel' });
});

it.each([
  [{ addresses: [1] }],
  [{ addresses: [{ city: ['Wedel'] }] }],
  [{ addresses: [{ email: 'nobody' }] }],
  [{ attributes: [{}] }],
])('refuses %j', async (body) => {
  expect((await harbour!.ask('PUT', `clients/${elbe._id}`, body)).status).toBe(400);
});
