import type { Inviting } from '../../admin/tenants/enterprise-invitation.ts';
import type { AddressEntry, ContactLine, StoredAttribute } from '../../admin/tenants/enterprise.ts';
import { tournamentDefaultsEnum } from '../../constants/vocabulary.ts';
import { dayIn } from '../../dates/utc-offset.ts';
import type { EventDisplayStatus } from '../../events/event-rules.ts';
import type { Actor } from '../../records/actor.ts';
import { addressSpecs } from '../../records/contact-specs.ts';
import { future, past } from '../../records/criteria.ts';
import { date, digits, flag, lines, list, lookup, text } from '../../records/fields.ts';
import { endsAfter } from '../../records/period-rules.ts';
import { core } from '../../records/record-core.ts';
import type { LookupRef, TenantRecord } from '../../records/references.ts';
import { enteredTeam, type EnteredTeam } from './entered-team.ts';

export interface ParticipantRow {
  team: EnteredTeam;
  is_enabled: boolean;
}

/** A contest that one enterprise hosts. */
export interface Tournament extends TenantRecord, Inviting {
  tournament_name: string;
  tournament_type: LookupRef;
  tournament_subtype: LookupRef;
  organizer: string;
  contact_details?: ContactLine[];
  address?: Partial<AddressEntry> & { address_type?: LookupRef };
  start_date: string;
  end_date: string;
  is_canceled?: boolean;
  attributes?: StoredAttribute[];
  /** Stored as records of their own: sending them adds, switches and removes those. Read with a single tournament. */
  participants?: ParticipantRow[];
  /** In replies. */
  statusDisplay?: EventDisplayStatus;
}

type Clock = Pick<Actor, 'now' | 'utcOffset'>;

/** By whole days in the person's time zone, the first and the last included. */
export function tournamentStatusOf(
  { start_date, end_date, is_canceled }: Pick<Tournament, 'start_date' | 'end_date' | 'is_canceled'>,
  { now, utcOffset }: Clock,
): EventDisplayStatus {
  const today = dayIn(now, utcOffset);
  if (is_canceled) return 'CANCELED';
  if (end_date.slice(0, 10) < today) return 'CLOSED';
  return start_date.slice(0, 10) <= today ? 'IN_PROGRESS' : 'YET_TO_START';
}

/** It holds an enterprise's single matches, and is known by its name. */
export const isDefaultTournament = ({ tournament_name }: Pick<Tournament, 'tournament_name'>): boolean =>
  tournament_name === tournamentDefaultsEnum.NAME;

const isOpen = (one: Tournament, clock: Clock) =>
  ['IN_PROGRESS', 'YET_TO_START'].includes(tournamentStatusOf(one, clock));

const ACTIVE = { start_date: { not: future }, end_date: { not: past }, is_canceled: false };
const FUTURE = { start_date: future, is_canceled: false };
const CLOSED = [{ end_date: past }, { is_canceled: true }];

export const tournament = core<Tournament>({
  path: 'tournaments',
  display: 'tournament_name',
  search: ['tournament_name', 'organizer', 'address.city'],
  page: 'TOURNAMENTS',
  fields: {
    tournament_name: text({ required: true, max: 120 }),
    tournament_type: lookup('TOURNAMENT_TYPES', { required: true }),
    tournament_subtype: lookup('TOURNAMENT_SUBTYPES', { required: true }),
    organizer: text({ required: true, max: 120 }),
    contact_details: lines<ContactLine>({
      max: 50,
      primary: ['primary', 'is_enabled'],
      fields: {
        contact_type: lookup('CONTACT_TYPES'),
        fname: text({ required: true, max: 80 }),
        lname: text({ required: true, max: 80 }),
        email: text({ format: 'email', max: 200 }),
        phone_country_code: lookup('COUNTRY_CODES'),
        phone: digits({ max: 15 }),
        phone_extn: digits({ max: 10 }),
        primary: flag(),
        is_enabled: flag(),
      },
    }),
    'address.address_type': lookup('ADDRESS_TYPES'),
    ...addressSpecs('address'),
    start_date: date({ required: true }),
    end_date: date({ required: true }),
    is_canceled: flag(false, { owned: true }),
    attributes: list(),
    participants: lines<ParticipantRow>({
      max: 200,
      unique: ['team.team_id'],
      fields: { team: enteredTeam, is_enabled: flag(true) },
    }),
    invited_enterprises: list({ owned: true }),
  },
  rules: [endsAfter('start_date', 'end_date', { or: 'sameDay' })],
  indexed: ['tournament_name', 'start_date', 'end_date', 'is_canceled'],
  tabs: { ACTIVE, FUTURE, CLOSED },
  tiles: {
    TOTAL_TOURNAMENTS: {},
    TOTAL_TOURNAMENTS_CLOSED: CLOSED,
    TOTAL_TOURNAMENTS_ONGOING: ACTIVE,
    TOTAL_TOURNAMENTS_FUTURE: FUTURE,
  },
  actions: {
    EDIT: { when: isOpen },
    invite: { right: 'EDIT', when: isOpen },
    cancel: { right: 'CANCELLED', when: (one, actor) => isOpen(one, actor) && !isDefaultTournament(one) },
  },
});
