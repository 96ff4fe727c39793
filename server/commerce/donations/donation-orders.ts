import {
  donateProject,
  mayChooseTransaction,
  PROJECTS_BASE,
  type DonateProject,
} from '../../../domain/commerce/donations/donate-project.ts';
import {
  amountFault,
  channelOf,
  donation,
  type Donation,
  type DonationOrder,
} from '../../../domain/commerce/donations/donation.ts';
import { json, lookup, person, text } from '../../../domain/records/fields.ts';
import { core } from '../../../domain/records/record-core.ts';
import type { LookupRef } from '../../../domain/records/references.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { badRequest, notAllowed, notFound, notValid } from '../../engine/http/refusal.ts';
import { checkRules } from '../../engine/records/action-rules.ts';
import { actorOf } from '../../engine/records/actor.ts';
import { cleanBody } from '../../engine/records/clean-body.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { findReadable } from '../../engine/records/read-records.ts';
import { resolveRelations } from '../../engine/records/relations.ts';
import type { Work } from '../../engine/work.ts';
import { paymentPurpose } from '../payments/payment-purposes.ts';
import { tellOfDonation } from './project-notices.ts';

export const ofProject = (is: number): Condition => ({ path: 'donate_project.donate_project_id', is });

/** Describes the request; nothing is stored under it. */
export const donationOrder = core<DonationOrder>({
  path: donation.path,
  display: 'request_key',
  fields: {
    transaction_type: lookup('TRANSACTION_TYPES', { required: true }),
    'check_details.check_number': text({ max: 20 }),
    'check_details.check_bank': text({ max: 200 }),
    'check_details.check_currency': lookup('CURRENCIES'),
    'check_details.check_amount': json(),
    'cash_details.cash_currency': lookup('CURRENCIES'),
    'cash_details.cash_amount': json(),
    user_profile: person(),
    request_key: text({ max: 60 }),
  },
});

export const donationPayments = paymentPurpose('DONATION', {
  /** The money is on record even if the project has been closed meanwhile. */
  async paid(work, { enterprise, record_id, title, amount, currency, payer, payment_gateway_details }) {
    const project = await work.records.hold(donateProject, record_id);
    await work.records.insert(donation, {
      enterprise,
      donate_project: { donate_project_id: record_id, donate_project_name: project?.donate_project_name ?? title },
      user_profile: payer,
      transaction_type: await lookupRef(work, 'TRANSACTION_TYPES', 'PAYMENT'),
      currency_code: currency,
      is_other_currency: false,
      payment_gateway_details: { TXNAMOUNT: amount, TXNDATE: work.now.toISOString() },
      proof: { TXNID: payment_gateway_details?.TXNID },
    });
    await tellOfDonation(work, record_id, payer);
  },
});

function amountOf(typed: unknown): number {
  if (amountFault(typed)) throw notValid('amount');
  return Number(typed);
}

async function recordInHand(work: Work, project: DonateProject, order: DonationOrder): Promise<object> {
  if (!mayChooseTransaction(project, await actorOf(work, donateProject, project))) throw notAllowed();
  const { transaction_type, check_details: check, cash_details: cash, request_key } = order;
  const isCheck = channelOf(transaction_type) === 'check';
  const amount = amountOf(isCheck ? check?.check_amount : cash?.cash_amount);
  const currency: LookupRef = (isCheck ? check?.check_currency : cash?.cash_currency) || project.currency;
  const { profileId, person: own } = work.caller;
  const donor = order.user_profile ?? { user_profile_id: profileId, f_name: own.f_name, l_name: own.l_name };
  const repeated =
    request_key &&
    (await work.records.first(donation, {
      all: [
        ofProject(project._id),
        { path: 'user_profile.user_profile_id', is: donor.user_profile_id },
        { path: 'proof.request_key', is: request_key },
      ],
    }));
  if (repeated) return { _id: repeated._id, receipt_number: repeated.receipt_number };
  const { _id, receipt_number } = await work.records.insert<Donation>(donation, {
    enterprise: project.enterprise,
    donate_project: { donate_project_id: project._id, donate_project_name: project.donate_project_name },
    user_profile: donor,
    transaction_type: { lookup_id: transaction_type.lookup_id, lookup_name: transaction_type.lookup_name },
    currency_code: currency.lookup_name,
    is_other_currency: currency.lookup_name !== project.currency.lookup_name,
    payment_gateway_details: { TXNAMOUNT: amount, TXNDATE: work.now.toISOString() },
    proof: { request_key, ...(isCheck && { check_bank: check?.check_bank, check_number: check?.check_number }) },
  });
  await tellOfDonation(work, project._id, donor);
  return { _id, receipt_number };
}

/** Records a check or cash, or prepares the gateway's order. Whoever pays online is the donor. */
export async function generateCheckSum(work: Work, body: Record<string, unknown>): Promise<object> {
  const order = (await cleanBody(donationOrder, body, [], true)) as unknown as DonationOrder;
  const id = Number(order.donate_project?.donate_project_id);
  if (!Number.isSafeInteger(id)) throw badRequest('No project is named');
  await findReadable(work.server.collection(donateProject.path)!, id, work);
  // The lock puts simultaneous repeats of one order in a row.
  const project = await work.records.hold(donateProject, id);
  if (!project) throw notFound();
  await checkRules(donateProject, ['DONATE'], project, work);
  await resolveRelations(donationOrder, order as never, project.enterprise.enterprise_id, work);
  if (channelOf(order.transaction_type) !== 'gateway') return recordInHand(work, project, order);
  return donationPayments.order(work, {
    enterprise: project.enterprise,
    record_id: id,
    title: project.donate_project_name,
    amount: amountOf(order.payment_gateway_details?.TXNAMOUNT),
    currency: project.currency.lookup_name,
    return_route: `${PROJECTS_BASE}/${id}/view`,
  });
}
