import { date, datetime, lookup, person, reference, text } from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';
import type { GroupRef } from '../social/groups/group-member.ts';
import type { MembershipStatus } from '../social/groups/membership-statuses.ts';
import { event, type Event, type EventPerson } from './event.ts';
import { getcoordinatorStatus, isTakingPart, toremovecoordinatorStatus } from './member-rules.ts';
import { registrationWorkflow } from './registration-transitions.ts';

export type EventMemberStatus = MembershipStatus;

/** How a fee is being paid. Checks and cash are PENDING until a manager accepts the registration. */
export interface FeePayment {
  transaction_type: LookupRef;
  amount: number;
  currency?: LookupRef;
  status: 'PENDING' | 'PAID';
  paid_at?: string;
  bank_name?: string;
  check_number?: string;
  check_date?: string;
}

/** A person's one relation to an event. */
export interface EventRegistration extends TenantRecord {
  event: { event_id: number; event_name: string };
  user_profile: EventPerson;
  registration_status_field: EventMemberStatus;
  /** Whether a manager turned down a request, or the person an invitation. */
  rejected_from?: EventMemberStatus;
  check_in_datetime?: string;
  check_out_datetime?: string;
  /** Shown to the person and to those who run the event. */
  payment?: FeePayment;

  /** In replies. */
  registration_status?: Record<EventMemberStatus, boolean> & LookupRef;
  eventdata?: Pick<
    Event,
    '_id' | 'event_name' | 'start_datetime' | 'end_datetime' | 'duration' | 'privacy_type' | 'is_canceled' | 'address'
  >;
  event_start_date?: string;
  event_end_date?: string;
  duration?: number;
  event_group?: GroupRef;
}

const being = (status: EventMemberStatus) => (one: EventRegistration) => one.registration_status_field === status;

export const eventRegistration = core<EventRegistration>({
  path: 'eventregistrations',
  display: 'user_profile.f_name',
  search: ['user_profile.f_name', 'user_profile.l_name'],
  page: 'EVENTS',
  fields: {
    event: reference('events', { id: 'event_id', copy: ['event_name'], required: true }),
    user_profile: person({ required: true }),
    check_in_datetime: datetime(),
    check_out_datetime: datetime(),
    'payment.transaction_type': lookup('TRANSACTION_TYPES'),
    'payment.bank_name': text({ max: 200 }),
    'payment.check_number': text({ max: 20 }),
    'payment.check_date': date(),
  },
  owners: ['user_profile.user_profile_id'],
  parent: { core: event, by: 'event.event_id' },
  unique: [['event.event_id', 'user_profile.user_profile_id']],
  indexed: ['registration_status_field', 'user_profile.f_name'],
  actions: {
    APPOINT: { who: (one, actor, of?: Event) => isTakingPart(one) && getcoordinatorStatus(one, actor, of) },
    DISMISS: { who: toremovecoordinatorStatus },
  },
  workflow: registrationWorkflow,
  counters: [
    {
      on: event,
      by: 'event.event_id',
      count: {
        count_active_registrations: being('is_active'),
        count_cancelled_registrations: being('is_canceled'),
        count_invited_registrations: being('is_invited'),
        count_rejected_registrations: being('is_rejected'),
        count_requested_registrations: being('is_requested'),
      },
    },
  ],
});
