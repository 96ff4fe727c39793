/*
 * Tests the raising of bills for enterprises, clients and sponsors alike. It adds contracts that
 * lie wholly in the past, runs the jobs, deletes a bill, restarts the server on the same settings
 * and runs the jobs again.
 */
import { afterAll, expect, test } from 'vitest';
import { type Bill, enterpriseBill } from '../../../../domain/admin/tenants/billing/bill.ts';
import { type Contract, enterpriseContract } from '../../../../domain/admin/tenants/billing/contract.ts';
import { sponsorBill, sponsorContract } from '../../../../domain/commerce/sponsor.ts';
import { clientBill, clientContract } from '../../../../domain/crm/clients/client-billing.ts';
import type { CoreOf } from '../../../../domain/records/record-core.ts';
import { startServer } from '../../../engine/start-server.ts';
import { newSettings } from '../../../engine/testing/first-data.ts';

const settings = await newSettings();
/**
 * Not a constant, because the test replaces it after the restart; the helpers and `afterAll` then
 * use the new server.
 */
let running = await startServer(settings);
afterAll(() => running.close());

const PARTIES = [
  [enterpriseContract, enterpriseBill],
  [clientContract, clientBill],
  [sponsorContract, sponsorBill],
] as unknown as [CoreOf<Contract>, CoreOf<Bill>][];

async function runJobs(): Promise<void> {
  const { server } = running;
  const jobs = server.areas.all('job').filter(({ name }) => name.startsWith('raise '));
  // Each job is started twice at the same time, so that two runs compete for the same contracts.
  await Promise.all([...jobs, ...jobs].map((job) => job.run(server)));
}
/**
 * The search finds bills of the enabled and of the disabled contract, so a wrongly raised
 * PAST-false bill would show up.
 */
const raised = () =>
  running.server.read(running.server.itself, ({ records }) =>
    Promise.all(PARTIES.map(([, bills]) => records.find(bills, { path: 'invoice_number', contains: 'PAST-' }))),
  );

test('each period of an enabled contract is billed once, whatever runs again, restarts or is deleted', async () => {
  const { server } = running;
  await server.write(server.itself, async ({ records }) => {
    for (const [contracts] of PARTIES) {
      // Copying a seeded monthly contract brings a valid party and currency along.
      const like = (await records.first(contracts, { path: 'payment_terms.lookup_name', is: 'MONTHLY' }))!;
      // These dates hold two monthly periods: 15 January to 15 February, and a second one that is
      // cut short by the contract's end on 1 March.
      const past = { ...like, start_date: '2020-01-15T00:00:00.000Z', end_date: '2020-03-01T00:00:00.000Z' };
      for (const is_enabled of [true, false])
        await records.insert(contracts, {
          ...past,
          _id: undefined,
          periods_billed: undefined,
          contract_number: `PAST-${is_enabled}`,
          amount_per_period: 70,
          is_enabled,
        });
    }
  });
  await runJobs();
  const first = await raised();
  // An array must match in length too, so this also proves that the disabled contract raised
  // nothing.
  for (const bills of first)
    expect(bills).toMatchObject([
      { invoice_number: 'PAST-true-001', amount_due: 70, invoice_payment_status: { lookup_name: 'DUE' } },
      { invoice_number: 'PAST-true-002', invoice_period_end_date: '2020-03-01T00:00:00.000Z' },
    ]);
  // Client and sponsor bills must name their party as well, which `party` in the billing settings
  // supplies.
  expect([first[1]![0], first[2]![0]]).toMatchObject([
    { client_id: expect.any(Number) },
    { sponsor_id: expect.any(Number) },
  ]);

  await server.write(server.itself, ({ records }) => records.remove(enterpriseBill, first[0]![1]!._id));
  await running.close();
  running = await startServer(settings);
  await runJobs();
  // The deleted enterprise bill does not come back, because its contract still counts two billed
  // periods.
  expect((await raised()).map(({ length }) => length)).toEqual([1, 2, 2]);
});
