import type { Inviting } from '../admin/tenants/enterprise-invitation.ts';
import type { AddressEntry } from '../admin/tenants/enterprise.ts';
import type { Facility, ReservationWindows } from '../facilities/sites/facility.ts';
import { phoneSpecs } from '../records/contact-specs.ts';
import {
  date,
  datetime,
  flag,
  image,
  list,
  lookup,
  number,
  person,
  reference,
  text,
  object,
} from '../records/fields.ts';
import { core } from '../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../records/references.ts';
import { NOT_VALID } from '../records/rules.ts';
import type { GroupRef } from '../social/groups/group-member.ts';
import type { EventRegistration } from './event-registration.ts';
import {
  closesInTime,
  feeIsAmount,
  hasFee,
  isElsewhere,
  isInternal,
  isOnline,
  isOpenEvent,
  keepsSeats,
  mayChange,
  mayInvite,
  mayRepeat,
  runsEvent,
} from './event-rules.ts';
import { mayCheckIn, mayCheckOut, mayRequest } from './member-rules.ts';
import { areWeekdays, repeats } from './recurrence.ts';
import { SPORT_TEXTS } from '../sports/teams/sport.ts';

/** What replies show of a person in place of their profile's id. */
export interface PersonCard {
  _id: number;
  f_name: string;
  l_name: string;
  user_image_path?: string;
  user_image_name?: string;
  /** The reader can't open their profile. */
  is_closed?: boolean;
  address?: Partial<AddressEntry>[];
}

export interface EventPerson {
  /** Stored as the id; `profileIdOf` reads both forms. */
  user_profile_id: number | PersonCard;
  f_name: string;
  l_name: string;
}

export interface EventAddress extends Partial<
  Pick<AddressEntry, 'address_line1' | 'address_line2' | 'city' | 'country' | 'state' | 'ZIP'>
> {
  venue?: string;
  /** Longitude, then latitude. */
  geo_coordinates?: number[];
}

/** Of a match, whose own form has no room for more. */
export const MOST_TICKETS = 9999;

export interface TicketConfiguration {
  max_ticket_limit?: number;
  allow_ticket_transfer?: boolean;
  /** Both in minutes before the start: until then people register, and give a ticket back. */
  prior_registration_period?: number;
  ticket_cancellation_period?: number;
}

/** Something that takes place at a time and a place, and that people can join. */
export interface Event extends TenantRecord, Inviting {
  event_name: string;
  description?: string;
  purpose?: string;
  organizer: EventPerson;
  coordinators?: EventPerson[];
  /** Whose members can be invited. */
  group?: GroupRef[];
  /** The event's own group, which holds those who take part. */
  event_group?: GroupRef;
  /** All members of the groups were invited with the creation, and nobody else joins. */
  invite_all: boolean;
  /** "PUBLIC" events are open to people who were not invited. */
  privacy_type: LookupRef;
  event_location_type: LookupRef;
  facility?: { facility_id: number; facility_name: string } | null;
  branch?: Facility['branch'];
  facility_type?: Facility['facility_type'];
  settings?: ReservationWindows;
  event_url?: string;
  address?: EventAddress;
  contact?: { phone_country_code?: LookupRef; phone?: string; email?: string };
  start_datetime: string;
  end_datetime: string;
  /** In minutes, which `days`, `hours` and `minutes` add up to. */
  duration: number;
  days?: number;
  hours?: number;
  minutes?: number;
  registration_close_datetime: string;
  registration_fee: string;
  currency?: LookupRef;
  seat_limit: number;
  seat_limit_buffer_percentage?: number;
  period?: LookupRef;
  /** Sunday is 0. */
  weekdays?: number[];
  repeat_until?: string;
  /** Minutes ahead of UTC of the zone in which the weekdays are meant. */
  utc_offset?: number;
  /** The id of the first of the events that one recurrence has made. */
  series_id?: number;
  count_active_registrations?: number;
  count_cancelled_registrations?: number;
  count_invited_registrations?: number;
  count_rejected_registrations?: number;
  count_requested_registrations?: number;
  is_canceled?: boolean;
  reason_cancel?: LookupRef;
  /** Its people can't open it, and learn of its new time or place once it is switched on. */
  moved_while_off?: boolean;
  /** The profile ids of those who hear of their invitation once the event is on. */
  invited_while_off?: number[];
  /** The profile ids of those who ran a private event and were put out of its groups, until they are back. */
  closed_to?: number[];
  extend_time?: string;
  reason_extend?: LookupRef;
  event_image_path?: string;
  event_image_name?: string;
  attributes?: object[];
  /** These make it a tournament event. */
  tournament?: { tournament_id: number; tournament_name: string };
  iot_event_name?: string;
  sport_id?: number;
  sport_name?: string;
  ticket_configuration?: TicketConfiguration;
  is_enabled: boolean;
  /** Sorts what is to come first, the next one on top, and then what is over, the latest on top. */
  list_order?: string;

  /** Choices of the create form. */
  register_owner?: boolean;
  create_group?: boolean;
  event_group_name?: string;
  invitesObj?: EventPerson[];

  /** In replies: ACTIVE, CLOSED or CANCELLED, and the caller's own registration. */
  status?: LookupRef;
  eventRegistrationData?: EventRegistration;
  eventRegistrations?: EventRegistration[];
  Requested?: boolean;
  /** In replies to those who stand in: nobody who runs the event can open it any more. */
  is_left?: boolean;
}

export const YEAR_IN_MINUTES = 366 * 24 * 60;
const window = number({ min: 0, max: 9999 });

export const event = core<Event>({
  path: 'events',
  display: 'event_name',
  search: ['event_name', 'description', 'address.venue'],
  page: 'EVENTS',
  json: 'eventsData',
  fields: {
    event_name: text({ required: true, max: 120 }),
    description: text({ max: 5000 }),
    purpose: text({ max: 200 }),
    organizer: person({ required: true }),
    coordinators: person({ many: true }),
    invitesObj: person({ fixed: 'kept', many: true }),
    group: reference('groups', {
      fixed: 'kept',
      id: 'group_id',
      copy: ['group_name'],
      many: true,
      required: (_event, { before }) => !before,
    }),
    invite_all: flag(false, { fixed: 'kept' }),
    register_owner: flag(true, { fixed: 'kept' }),
    create_group: flag(false, { fixed: 'kept' }),
    event_group_name: text({ fixed: 'kept', max: 25, required: ({ create_group }: Partial<Event>) => !!create_group }),
    privacy_type: lookup('EVENT_TYPES', { required: true, fixed: 'kept' }),
    event_location_type: lookup('EVENT_LOCATIONS', { required: true }),
    facility: reference('facilities', { id: 'facility_id', copy: ['facility_name'], required: isInternal }),
    'settings.advanced_reservation_window_in_days': window,
    'settings.early_checkin_window_in_mins': window,
    'settings.expiration_grace_period_in_mins': window,
    'settings.max_reservation_window_in_hrs': number({ min: 0, max: 9999, decimals: true }),
    event_url: text({ format: 'url', max: 400, required: isOnline }),
    'address.venue': text({ max: 120, required: isElsewhere }),
    'address.country': lookup('COUNTRIES', { required: isElsewhere }),
    'address.address_line1': text({ max: 200, required: isElsewhere }),
    'address.address_line2': text({ max: 200 }),
    'address.city': text({ max: 80, required: isElsewhere }),
    'address.ZIP': text({ max: 12 }),
    'address.state.state_id': number(),
    'address.state.state_name': text({ max: 120 }),
    ...phoneSpecs('contact'),
    'contact.email': text({ format: 'email', max: 60 }),
    start_datetime: datetime({ required: true }),
    end_datetime: datetime(),
    duration: number({ min: 0, max: YEAR_IN_MINUTES }),
    days: number({ decimals: true }),
    hours: number({ decimals: true }),
    minutes: number(),
    registration_close_datetime: datetime({ required: true }),
    registration_fee: text({ max: 14 }),
    currency: lookup('CURRENCIES', { required: hasFee }),
    seat_limit: number({ required: true, min: 0, max: 999_999 }),
    seat_limit_buffer_percentage: number({ min: 0, max: 100, decimals: true }),
    period: lookup('EVENT_PERIOD', { fixed: 'kept' }),
    weekdays: list({ fixed: 'kept' }),
    repeat_until: date({ fixed: 'kept', required: repeats }),
    utc_offset: number({ fixed: 'kept', min: -840, max: 840 }),
    reason_cancel: lookup('REASONS_EVENT_CANCEL', { owned: true }),
    reason_extend: lookup('REASONS_EVENT_CANCEL', { owned: true }),
    event_image_path: image('eventImage', 'event_image_name', { public: true }),
    attributes: list(),
    tournament: reference('tournaments', { owned: true, id: 'tournament_id', copy: ['tournament_name'] }),
    sport_id: reference('sports', {
      texts: SPORT_TEXTS,
      owned: true,
      flat: true,
      copy: { sport_name: 'display_name' },
    }),
    is_enabled: flag(true),
    is_canceled: flag(false, { owned: true }),
    extend_time: datetime({ owned: true }),
    event_group: object({ owned: true }),
    series_id: number({ owned: true }),
    iot_event_name: text({ owned: true }),
    invited_enterprises: list({ owned: true }),
    list_order: text({ owned: true }),
    branch: object({ owned: true }),
    facility_type: object({ owned: true }),
  },
  rules: [
    closesInTime,
    feeIsAmount,
    keepsSeats,
    ({ weekdays = [] }) => (areWeekdays(weekdays) ? undefined : { text: NOT_VALID, field: 'weekdays' }),
  ],
  owners: ['organizer.user_profile_id', 'coordinators.user_profile_id'],
  indexed: [
    'event_name',
    'start_datetime',
    'end_datetime',
    'list_order',
    'privacy_type.lookup_name',
    'organizer.user_profile_id',
    'facility.facility_id',
    'is_canceled',
  ],
  period: { start: 'start_datetime', end: 'end_datetime' },
  actions: {
    EDIT: { when: mayChange },
    ACTIVATE: { right: 'ACTIVATE', when: runsEvent },
    INACTIVATE: { right: 'INACTIVATE', when: runsEvent },
    REBOOK: { right: 'COPY', when: mayRepeat },
    INVITE: { right: 'INVITE_MEMBERS', when: mayInvite },
    REQUEST: { right: 'REQUEST', when: (one, { now }) => mayRequest(one, one.eventRegistrationData, now) },
    checkin: { right: 'CHECKIN', when: (one, actor) => mayCheckIn(one, one.eventRegistrationData, actor) },
    checkout: { right: 'CHECKOUT', when: ({ eventRegistrationData: own }) => mayCheckOut(own) },
    extend: { right: 'EXTEND', when: mayChange },
    cancel: { right: 'CANCEL', when: (one, actor) => runsEvent(one, actor) && isOpenEvent(one, actor.now) },
  },
});
