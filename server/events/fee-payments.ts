import { object, type ValuesOf } from '../../domain/records/fields.ts';
import { eventRegistration, type FeePayment } from '../../domain/events/event-registration.ts';
import { feeOf, isFree, isOpenEvent } from '../../domain/events/event-rules.ts';
import { event, type Event } from '../../domain/events/event.ts';
import { isPaidOnline, mayPay } from '../../domain/events/member-rules.ts';
import { valueAt } from '../../domain/records/paths.ts';
import { paymentPurpose } from '../commerce/index.ts';
import { changedMeanwhile, missing, notPossible } from '../engine/http/refusal.ts';
import { cleanBody } from '../engine/records/clean-body.ts';
import { resolveRelations } from '../engine/records/relations.ts';
import type { Work } from '../engine/work.ts';
import { answeringIds, memberIdOf, tell } from './event-notices.ts';
import { codesOf } from './event-replies.ts';
import { holdOwnRegistration } from './own-registrations.ts';
import { afterMove } from './registration-effects.ts';
import { EVENT, holdEvent, requestSeat } from './seats.ts';

export const feePayments = paymentPurpose('EVENT_REGISTRATION', {
  /** The money is on record whatever has happened since; it admits only somebody who still waits for their place. */
  async paid(work, { record_id, amount, currency, payer }) {
    const before = await work.records.hold(eventRegistration, record_id);
    if (!before) return;
    const parent = (await work.records.hold(event, before.event.event_id))!;
    // A page whose payment had failed can still be paid after another has been.
    if (before.payment?.status === 'PAID')
      return tell(work, parent, 'paidTwice', [memberIdOf(before), ...(await answeringIds(work, parent))], payer);
    const waits =
      ['is_invited', 'is_requested'].includes(before.registration_status_field) && isOpenEvent(parent, work.now);
    const [way, currencyNamed] = [await codesOf(work, 'TRANSACTION_TYPES'), await codesOf(work, 'CURRENCIES')];
    const stored = await work.records.update(eventRegistration, record_id, {
      // Since the order, the person may have chosen another way of paying, and the organizer another currency.
      payment: {
        transaction_type: way('PAYMENT'),
        amount,
        currency: currencyNamed(currency),
        status: 'PAID',
        paid_at: work.now.toISOString(),
      },
      ...(waits && { registration_status_field: 'is_active' }),
    });
    await (waits ? afterMove(stored, work, before) : tell(work, parent, 'paid', [memberIdOf(stored)]));
  },
});

/** Nobody owes a fee that they haven't seen: the organizer may have changed it since. */
const agreesTo = ({ registration_fee, currency }: Event, sent: unknown) =>
  Number(valueAt(sent, 'amount')) === feeOf({ registration_fee }) &&
  valueAt(sent, 'currency.lookup_name') === currency?.lookup_name;

async function paymentIn(sent: unknown, of: Event, work: Work): Promise<FeePayment> {
  const draft = await cleanBody(eventRegistration, { payment: sent }, [], false);
  await resolveRelations(eventRegistration, draft, of.enterprise.enterprise_id, work, {});
  const { transaction_type, bank_name, check_number, check_date } = (draft['payment'] ?? {}) as Partial<FeePayment>;
  if (!transaction_type) throw missing('payment.transaction_type');
  const isCheck = transaction_type.lookup_name === 'CHECK';
  const absent = Object.entries({ bank_name, check_number, check_date }).find(([, value]) => !value);
  if (isCheck && absent) throw missing(`payment.${absent[0]}`);
  return {
    transaction_type,
    amount: feeOf(of),
    currency: of.currency,
    status: 'PENDING',
    ...(isCheck && { bank_name, check_number, check_date }),
  };
}

export const FEE = { ...EVENT, payment: object() };

/** Asks for a place or accepts one by paying. The reply is the gateway's order, or empty for a check and for cash. */
export async function payFee(work: Work, { event: of, payment: sent }: ValuesOf<typeof FEE>): Promise<object> {
  const own = await holdOwnRegistration(work, of!.event_id!);
  const held = await holdEvent(work, of!.event_id!);
  if (!agreesTo(held, sent)) throw changedMeanwhile();
  if (isFree(held) || (own && !mayPay(held, own, work.now))) throw notPossible('There is nothing to pay');
  const payment = await paymentIn(sent, held, work);
  const registration = { ...(own ?? (await requestSeat(work, held))), payment };
  if (!isPaidOnline(registration)) {
    await work.records.update(eventRegistration, registration._id, {
      payment,
      registration_status_field: 'is_requested',
    });
    await tell(work, held, 'requested', await answeringIds(work, held));
    return {};
  }
  await work.records.update(eventRegistration, registration._id, { payment });
  return feePayments.order(work, {
    enterprise: held.enterprise,
    record_id: registration._id,
    amount: payment.amount,
    currency: held.currency?.lookup_name ?? '',
    title: held.event_name,
    return_route: `/events/events/${held._id}/view`,
  });
}
