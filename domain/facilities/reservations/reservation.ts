import { datetime, flag, lookup, number, person, reference, text } from '../../records/fields.ts';
import { END_BEFORE_START, endsAfter } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { NOT_VALID } from '../../records/rules.ts';
import { workflow } from '../../records/workflow.ts';
import { branchReference, type BranchRef } from '../sites/branch.ts';
import { facilityTypeReference, type FacilityTypeRef } from '../sites/facility-type.ts';
import type { Facility } from '../sites/facility.ts';
import { hasReserved, holdsReservation, isBeforeEnd, isOpen } from './reservation-rules.ts';

export type ReservationState = 'RESERVED' | 'CHECKED_IN' | 'CLOSED' | 'CANCELLED';

/** One facility, booked for one person over a span of time. */
export interface FacilityReservation extends TenantRecord {
  facility: { facility_id: number; facility_name: string };
  /** These three follow the facility. */
  branch: BranchRef;
  facility_type: FacilityTypeRef;
  is_transactable?: boolean;
  /** What it serves, if anything: one of the two at most. */
  event?: { event_id: number; event_name: string } | null;
  iot_event?: { iot_event_id: number; iot_event_name: string } | null;
  reserved_by: { user_profile_id: number; f_name: string; l_name: string };

  start_datetime: string;
  end_datetime: string;
  /** The end that all rules go by. */
  extended_end_datetime: string;
  duration_in_mins: number;
  days: number;
  hours: number;
  minutes: number;
  extended_duration_in_mins: string;
  /** From check-in to check-out. */
  usage_in_mins: number;
  check_in_datetime?: string;
  check_out_datetime?: string;

  notes?: string;
  reservation_status: LookupRef;
  is_canceled?: boolean;
  is_closed?: boolean;
  reason_cancel?: LookupRef;
  reason_extend?: LookupRef;
  /** The minutes that extensions have added. */
  extend_time?: number;
  registration_close_datetime?: string;
  is_enabled: boolean;
}

/** The codes of the server's refusals, each with a text. */
export const RESERVATION_REFUSALS = {
  PLACE_TAKEN: 2014,
  TOO_FAR_AHEAD: 2023,
  TOO_LONG: 2024,
  TOO_MANY: 2035,
  TOO_EARLY: 2036,
  IN_THE_PAST: 2037,
  NOT_LATER: 2038,
  NOT_RESERVABLE: 2039,
} as const;

/** The states in which a reservation keeps others out. */
export const OPEN_STATES: readonly ReservationState[] = ['RESERVED', 'CHECKED_IN'];

export const isReservable = ({ settings, status, is_closed }: Facility): boolean =>
  settings?.is_transactable === true && status.lookup_name === 'ACTIVE' && !is_closed;

export const reservation = core<FacilityReservation>({
  path: 'facilityreservations',
  page: 'RESERVATIONS',
  display: 'facility.facility_name',
  search: [
    'facility.facility_name',
    'reserved_by.f_name',
    'reserved_by.l_name',
    'event.event_name',
    'iot_event.iot_event_name',
  ],
  fields: {
    branch: branchReference({ fixed: 'kept' }),
    facility_type: facilityTypeReference({ fixed: 'kept' }),
    facility: reference('facilities', {
      fixed: 'kept',
      id: 'facility_id',
      copy: ['facility_name'],
      required: true,
      within: {
        'branch.branch_id': 'branch.branch_id',
        'facility_type.facility_type_id': 'facility_type.facility_type_id',
      },
      strict: false,
    }),
    is_transactable: flag(false, { owned: true }),
    event: reference('events', { fixed: 'kept', id: 'event_id', copy: ['event_name'] }),
    iot_event: reference('events', {
      fixed: 'kept',
      view: 'tournamentevents',
      id: 'iot_event_id',
      copy: ['iot_event_name'],
    }),
    reserved_by: person({ required: true, fixed: 'kept' }),
    start_datetime: datetime({ required: true }),
    end_datetime: datetime({ required: true }),
    extended_end_datetime: datetime({ owned: true }),
    duration_in_mins: number({ min: 0 }),
    days: number({ decimals: true }),
    hours: number({ decimals: true }),
    minutes: number(),
    check_in_datetime: datetime(),
    check_out_datetime: datetime(),
    notes: text({ max: 2000 }),
    reservation_status: lookup('RESERVATION_STATUSES'),
    reason_cancel: lookup('REASONS_RESERVATION_CANCEL', { owned: true }),
    reason_extend: lookup('REASONS_RESERVATION_EXTEND', { owned: true }),
    is_enabled: flag(true),
    extended_duration_in_mins: text({ owned: true }),
    usage_in_mins: number({ owned: true }),
    extend_time: number({ owned: true }),
    registration_close_datetime: datetime({ owned: true }),
  },
  rules: [
    endsAfter('start_datetime', 'end_datetime', { text: END_BEFORE_START }),
    // It serves one event at most, which is settled when it is made.
    ({ event, iot_event }, { before }) =>
      !before && event && iot_event ? { text: NOT_VALID, field: 'iot_event' } : undefined,
  ],
  owners: ['reserved_by.user_profile_id', 'created_by._id'],
  // Each page offers editing and extending in only one of the two open states; the server takes them in both.
  actions: {
    EDIT: { right: 'EDIT', who: hasReserved, when: isOpen },
    extend: { right: 'EXTEND', when: (one, actor) => hasReserved(one, actor) && isOpen(one, actor) },
    DELETE: { right: 'DELETE', who: hasReserved },
  },
  workflow: workflow<FacilityReservation, ReservationState>({
    field: 'reservation_status',
    lookup: 'RESERVATION_STATUSES',
    flags: { CLOSED: 'is_closed', CANCELLED: 'is_canceled' },
    start: 'RESERVED',
    transitions: {
      checkin: {
        from: ['RESERVED'],
        to: 'CHECKED_IN',
        who: [(one, actor) => actor.can('CHECKIN') && holdsReservation(one, actor)],
        when: isBeforeEnd,
        stamp: 'check_in_datetime',
        body: { status: 'CHECKED_IN' },
      },
      checkout: {
        from: ['CHECKED_IN'],
        to: 'CLOSED',
        who: [(one, actor) => actor.can('CHECKOUT') && holdsReservation(one, actor)],
        when: isBeforeEnd,
        stamp: 'check_out_datetime',
        body: { status: 'CLOSED' },
      },
      cancel: {
        from: ['RESERVED'],
        to: 'CANCELLED',
        who: [(one, actor) => actor.can('CANCEL') && hasReserved(one, actor)],
        when: isBeforeEnd,
        takes: ['reason_cancel'],
        body: { status: 'CANCELLED' },
      },
    },
  }),
  indexed: [
    'facility.facility_id',
    'facility.facility_name',
    'event.event_id',
    'reserved_by.user_profile_id',
    'reservation_status.lookup_name',
    'start_datetime',
    'end_datetime',
  ],
  tabs: {
    RESERVED: { 'reservation_status.lookup_name': 'RESERVED' },
    CHECKED_IN: { 'reservation_status.lookup_name': 'CHECKED_IN' },
    CLOSED: { 'reservation_status.lookup_name': ['CLOSED', 'CANCELLED'] },
    OPEN: { 'reservation_status.lookup_name': OPEN_STATES },
  },
  period: { start: 'start_datetime', end: 'end_datetime' },
});
