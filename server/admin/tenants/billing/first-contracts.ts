/*
 * Seeds six contracts for enterprises 1 to 4, with the bills of their latest periods. Each row
 * goes through `sampleContract` for the contract and `sampleBills` for the bills, and this code
 * adds what those leave out: the enterprise and the licensing mode.
 */
import { enterpriseBill } from '../../../../domain/admin/tenants/billing/bill.ts';
import { enterpriseContract } from '../../../../domain/admin/tenants/billing/contract.ts';
import { seed } from '../../../engine/seeds/seed.ts';
import { sampleBills, type SampleContract, sampleContract } from './sample-billing.ts';

/**
 * `with` is the enterprise's id. The order of the rows matters, since the invoice series is
 * counted from it: a row put in the middle renumbers the bills of all rows after it.
 */
const CONTRACTS: readonly (SampleContract & { readonly with: number; readonly licence: string })[] = [
  {
    with: 1,
    name: 'School subscription',
    about: 'All community and sports pages for pupils, staff and fans.',
    type: 'SUBSCRIPTION',
    licence: 'PER_ENTERPRISE',
    terms: 'QUARTERLY',
    amount: 84000,
    currency: 'INR',
    days: [-330, 400],
    lastBill: 'DUE',
  },
  {
    with: 1,
    name: 'Trial for the sports department',
    about: 'Teams and tournaments for one term.',
    type: 'TRIAL',
    licence: 'PER_USER',
    terms: 'MONTHLY',
    amount: 2500,
    currency: 'INR',
    days: [-420, -331],
    isOff: true,
  },
  {
    with: 1,
    name: 'Entrance kiosks',
    about: 'Two kiosks that show the campus map.',
    type: 'FIXED_PRICE',
    licence: 'PER_DEVICE',
    terms: 'MONTHLY',
    amount: 3200.5,
    currency: 'INR',
    days: [-45, 320],
  },
  {
    with: 2,
    name: 'Sister school subscription',
    about: 'On the terms agreed with Ridge School.',
    type: 'SUBSCRIPTION',
    licence: 'PER_ENTERPRISE',
    terms: 'QUARTERLY',
    amount: 42000,
    currency: 'INR',
    days: [-110, 255],
    lastBill: 'PARTLY_PAID',
  },
  {
    with: 3,
    name: 'Workforce and projects',
    about: 'Projects, effort logs and finance for the whole yard.',
    type: 'SUBSCRIPTION',
    licence: 'PER_USER',
    terms: 'MONTHLY',
    amount: 1480,
    currency: 'EUR',
    days: [-200, 530],
    lastBill: 'OVERDUE',
  },
  {
    with: 4,
    name: 'Getting started',
    about: 'Three months to try the app with one class.',
    type: 'TRIAL',
    licence: 'UNLIMITED',
    terms: 'MONTHLY',
    amount: 49,
    currency: 'CAD',
    days: [-12, 78],
    lastBill: 'DUE',
  },
];

export default seed('enterprise contracts and bills', 30, async (work) => {
  for (const [place, sample] of CONTRACTS.entries()) {
    const enterprise = work.enterprise(sample.with);
    const licensing_mode = work.lookup('LICENSING_MODES', sample.licence);
    // The contract arrives with its periods already counted as billed. Otherwise the job that
    // raises bills would make them a second time beside the sample ones.
    await work.add(enterpriseContract, { ...sampleContract(sample, work), enterprise, licensing_mode });
    // The fifth row has place 4 and gets the series INV-105, so its seventh period is billed as
    // INV-105-007.
    const bills = sampleBills(sample, `INV-${101 + place}`, work);
    await work.addAll(
      enterpriseBill,
      bills.map((bill) => ({ ...bill, enterprise })),
    );
  }
});
