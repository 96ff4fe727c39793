import type { StoredAttribute } from '../../admin/tenants/enterprise.ts';
import { event, type Event } from '../../events/event.ts';
import type { Actor } from '../../records/actor.ts';
import { flag, lines, list, person, reference, object } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { EnterpriseRef, NamedPerson, TenantRecord } from '../../records/references.ts';
import { squadFields, type SquadMember } from '../teams/squad-member.ts';
import { enteredTeam, type EnteredTeam } from './entered-team.ts';

/** A tournament event as its participants name it. */
export interface MatchRef {
  iot_event_id: number;
  iot_event_name: string;
  sport_id: number;
}

export const matchRef = reference('events', {
  id: 'iot_event_id',
  required: true,
  copy: ['iot_event_name', 'sport_id'],
});

/** A team in a match, with its line-up. The record is the host's; replies name the team's enterprise. */
export interface EventParticipant extends TenantRecord {
  /** The match's, set by the server. */
  tournament: { tournament_id: number; tournament_name: string };
  iot_event: MatchRef;
  team: EnteredTeam;
  organizer?: NamedPerson;
  stars: SquadMember[];
  attributes?: StoredAttribute[];
  is_enabled: boolean;
  /** In replies, when the team's enterprise is invited to the match. */
  tournament_event_invited_enterprise_id?: { _id: number; enterprise: EnterpriseRef };
}

const DAY_MS = 86_400_000;

/** Entries are switched on and off until the match's last day is over, at this offset from UTC. */
export function isEntryOpen(
  { is_canceled, end_datetime }: { is_canceled?: boolean; end_datetime: string },
  now: Date,
  offsetMinutes: number,
): boolean {
  return !is_canceled && dayNumber(now, offsetMinutes) <= dayNumber(end_datetime, offsetMinutes);
}

export const dayNumber = (instant: Date | string, offsetMinutes: number): number =>
  Math.floor((new Date(instant).getTime() + offsetMinutes * 60_000) / DAY_MS);

/** What is over still takes teams, so that its results can be recorded. */
export const unlessCancelled = {
  when: (_entry: object, _actor: Actor, of?: { is_canceled?: boolean }) => !of?.is_canceled,
};
const whileOpen = {
  when: (_entry: EventParticipant, { now, utcOffset = 0 }: Actor, match?: Event) =>
    !!match && isEntryOpen(match, now, utcOffset),
};

export const eventParticipant = core<EventParticipant>({
  path: 'eventparticipants',
  display: 'team.team_name',
  search: ['team.team_name', 'team.team_short_name', 'team.enterprise.short_name'],
  page: 'TOURNAMENT_EVENT_PARTICIPANTS',
  fields: {
    tournament: reference('tournaments', { owned: true, id: 'tournament_id', copy: ['tournament_name'] }),
    iot_event: matchRef,
    team: enteredTeam,
    organizer: person({ anyEnterprise: true }),
    stars: lines<SquadMember>({ max: 200, unique: ['star_profile_id'], fields: squadFields({ anyEnterprise: true }) }),
    attributes: list(),
    is_enabled: flag(true),
    tournament_event_invited_enterprise_id: object({ owned: true }),
  },
  parent: { core: event, by: 'iot_event.iot_event_id' },
  actions: { CREATE: unlessCancelled, ACTIVATE: whileOpen, INACTIVATE: whileOpen },
  unique: [['iot_event.iot_event_id', 'team.team_id']],
  indexed: ['tournament.tournament_id'],
});
