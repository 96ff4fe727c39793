import { isOpenEvent, type EventDisplayStatus } from '../../events/event-rules.ts';
import { MOST_TICKETS, type Event } from '../../events/event.ts';
import { addressSpecs } from '../../records/contact-specs.ts';
import { future, past } from '../../records/criteria.ts';
import {
  datetime,
  flag,
  image,
  list,
  lookup,
  number,
  object,
  reference,
  text,
  unstored,
} from '../../records/fields.ts';
import { endsAfter } from '../../records/period-rules.ts';
import { core, coreFor } from '../../records/record-core.ts';
import type { LookupRef } from '../../records/references.ts';
import type { SocialScripts } from '../teams/social-scripts.ts';
import type { SportRef } from '../teams/sport.ts';
import { SPORT_TEXTS } from '../teams/sport.ts';

/** A match: an event that belongs to a tournament and to a sport. It is stored among the events. */
export interface TournamentEvent extends Omit<Event, 'sport_id'> {
  tournament: { tournament_id: number; tournament_name: string };
  iot_event_name: string;
  sport_id: SportRef;
  time_zone?: LookupRef;
  /** By the lookup's name in lower case. */
  social_medias?: SocialScripts;
  /** In replies. `status` is ACTIVE or INACTIVE here, and follows `is_enabled`. */
  statusDisplay?: EventDisplayStatus;
  iot_event_display_name?: string;
  iot_event_image_path?: string;
  iot_event_image_name?: string;
}

/** The refusal of a new match whose facility is taken. */
export const FACILITY_RESERVED = 2027;

const liveevents = { start_datetime: { not: future }, end_datetime: future, is_canceled: false };
const futureevents = { start_datetime: future, is_canceled: false };
const closedevents = [{ end_datetime: past }, { is_canceled: true }];

/** Its replies carry the sport in place of the stored id. */
type Stored = Omit<TournamentEvent, 'sport_id'> & Pick<Event, 'sport_id'>;

export const tournamentEvent = coreFor<TournamentEvent>(
  core<Stored>({
    path: 'tournamentevents',
    display: 'iot_event_name',
    page: 'TOURNAMENT_EVENTS',
    json: 'eventsData',
    fields: {
      tournament: reference('tournaments', { id: 'tournament_id', copy: ['tournament_name'], required: true }),
      iot_event_name: text({ required: true, min: 3, max: 50 }),
      description: text({ max: 5000 }),
      sport_id: reference('sports', {
        texts: SPORT_TEXTS,
        flat: true,
        required: true,
        copy: { sport_name: 'display_name' },
      }),
      start_datetime: datetime({ required: true }),
      end_datetime: datetime({ required: true }),
      time_zone: lookup('TIME_ZONES'),
      facility: reference('facilities', { id: 'facility_id', copy: ['facility_name'] }),
      'address.venue': text({ max: 120 }),
      ...addressSpecs('address'),
      'ticket_configuration.max_ticket_limit': number({ min: 0, max: MOST_TICKETS }),
      'ticket_configuration.allow_ticket_transfer': flag(false),
      'ticket_configuration.prior_registration_period': number({ min: 0 }),
      'ticket_configuration.ticket_cancellation_period': number({ min: 0 }),
      social_medias: object(),
      event_image_path: image('eventImage', 'event_image_name', { public: true }),
      attributes: list(),
      is_enabled: flag(true),
      is_canceled: flag(false, { owned: true }),
      status: unstored(),
    },
    rules: [endsAfter('start_datetime', 'end_datetime')],
    tabs: { liveevents, futureevents, closedevents },
    tiles: {
      TOTAL_IOTEVENTS: {},
      TOTAL_IOTEVENTS_CLOSED: closedevents,
      TOTAL_IOTEVENTS_ONGOING: liveevents,
      TOTAL_IOTEVENTS_FUTURE: futureevents,
    },
    period: { start: 'start_datetime', end: 'end_datetime' },
    actions: {
      EDIT: { when: (one, { now }) => isOpenEvent(one, now) },
      ACTIVATE: { right: 'ACTIVATE' },
      INACTIVATE: { right: 'INACTIVATE' },
      invite: { right: 'EDIT', when: (one, { now }) => isOpenEvent(one, now) },
      cancel: { right: 'CANCEL', when: (one, { now }) => isOpenEvent(one, now) },
    },
  }),
);
