import { lookupCode } from '../../../domain/admin/config/lookup-code.ts';
import type { InvitedEnterprise } from '../../../domain/admin/tenants/enterprise-invitation.ts';
import { endAfter, minutesBetween } from '../../../domain/dates/time-window.ts';
import { displayStatusOf, EVENT_REFUSALS } from '../../../domain/events/event-rules.ts';
import { event, MOST_TICKETS, type Event, type TicketConfiguration } from '../../../domain/events/event.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import { team } from '../../../domain/sports/teams/team.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { invitedEnterprise } from '../../../domain/sports/tournaments/invited-enterprise.ts';
import {
  FACILITY_RESERVED,
  tournamentEvent,
  type TournamentEvent,
} from '../../../domain/sports/tournaments/tournament-event.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { inviteEnterprises } from '../../admin/tenants/invitations/invite-enterprises.ts';
import { inUse, Refusal, ruleBroken } from '../../engine/http/refusal.ts';
import type { Action } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import type { BeforeWrite, Filter, Present } from '../../engine/records/hooks.ts';
import { view } from '../../engine/records/view.ts';
import type { Work } from '../../engine/work.ts';
import { checkFacility, codesOf, events, tellOfChange, timesOf } from '../../events/index.ts';
import { moveRooms } from '../../facilities/index.ts';
import { checkSocialScripts } from '../teams/social-scripts.ts';
import { cancelMatch } from './cancel-match.ts';
import { visibleMatches } from './hidden-matches.ts';
import { playersOf } from './match-notices.ts';
import { refuseCancelled } from './refuse-cancelled.ts';

/** All that is taken from a body; the event's other fields follow from these. */
const TAKEN = new Set([
  ...Object.keys(tournamentEvent.fields!).map((path) => path.split('.')[0]),
  'enterprise',
  'sport_name',
  'event_image_name',
]);

const asStored = (match: Partial<TournamentEvent>) => match as unknown as Event;

/** A match is a free, public event that its creator runs. */
async function asNewEvent(work: Work): Promise<Partial<Event>> {
  const { user_profile_id, f_name, l_name } = work.caller.person;
  return {
    organizer: { user_profile_id, f_name, l_name },
    privacy_type: await lookupRef(work, 'EVENT_TYPES', 'PUBLIC'),
    period: await lookupRef(work, 'EVENT_PERIOD', 'ONCE'),
    invite_all: false,
    registration_fee: '0',
  };
}

/** The seats and the close of registration are the event's: its own form and extensions set them, too. */
function ticketsOf(match: TournamentEvent): TicketConfiguration {
  const { ticket_configuration: tickets, start_datetime: start, registration_close_datetime: close } = match;
  const seats = Math.min(match.seat_limit, MOST_TICKETS);
  return {
    ...tickets,
    // A limit that was left empty stays so.
    ...(seats !== (tickets?.max_ticket_limit || MOST_TICKETS) && { max_ticket_limit: seats }),
    // Without a period, people register until the end.
    prior_registration_period: close > start ? undefined : (minutesBetween(close, start) ?? 1),
  };
}

function registrationEndOf(match: TournamentEvent, before?: TournamentEvent): string {
  const minutes = match.ticket_configuration?.prior_registration_period || undefined;
  // Its event can also close it at the start or during the match, which no period says.
  if (before && !hasMoved(match, before) && minutes === ticketsOf(before).prior_registration_period)
    return before.registration_close_datetime;
  return minutes ? endAfter(match.start_datetime, -minutes)! : match.end_datetime;
}

async function completeMatch({ draft, work, before }: BeforeWrite<TournamentEvent>): Promise<void> {
  if (draft.status) draft.is_enabled = draft.status.lookup_name === 'ACTIVE';
  for (const name of Object.keys(draft)) if (!TAKEN.has(name)) delete draft[name as keyof typeof draft];
  if (before && Object.keys(draft).every((name) => name === 'is_enabled')) return;
  checkSocialScripts(draft);
  // The description holds the zone's offset.
  if (draft.time_zone)
    draft.time_zone.description = (await work.records.get(lookupCode, Number(draft.time_zone.lookup_id)))?.description;
  const match = { ...before, ticket_configuration: before && ticketsOf(before), ...draft } as TournamentEvent;
  const minutes = minutesBetween(match.start_datetime, match.end_datetime)!;
  if (match.tournament.tournament_id !== before?.tournament.tournament_id)
    await refuseCancelled(match.tournament, work);
  const isRefiled =
    before &&
    (match.sport_id !== before.sport_id || match.tournament.tournament_id !== before.tournament.tournament_id);
  if (isRefiled && (await work.records.first(eventParticipant, { path: 'iot_event.iot_event_id', is: before._id })))
    throw inUse('A match with participants keeps its sport and its tournament', 'REFUSALS.MATCH_KEEPS_SPORT');
  const seats = match.ticket_configuration?.max_ticket_limit || MOST_TICKETS;
  Object.assign(draft, before ? {} : await asNewEvent(work), timesOf(match.start_datetime, minutes, work.now), {
    event_name: match.iot_event_name,
    event_location_type: await lookupRef(work, 'EVENT_LOCATIONS', match.facility ? 'INTERNAL' : 'EXTERNAL'),
    address: { ...match.address, ...(match.facility && { venue: match.facility.facility_name }) },
    registration_close_datetime: registrationEndOf(match, before),
    // The event's own form can give it more seats than this one can say.
    seat_limit: seats < MOST_TICKETS ? seats : Math.max(MOST_TICKETS, before?.seat_limit ?? 0),
  });
  const wanted = asStored({ ...match, ...draft });
  if (!before) await checkFacility(work, wanted).catch(asReserved);
  else if (hasMoved(match, before)) await checkFacility(work, wanted);
}

/** The create form knows a taken facility by another code than the edit form. */
function asReserved(error: unknown): never {
  const isTaken = error instanceof Refusal && error.body.code === String(EVENT_REFUSALS.PLACE_TAKEN);
  throw isTaken ? ruleBroken(FACILITY_RESERVED, 'The facility is reserved') : error;
}

const hasMoved = (after: TournamentEvent, before: TournamentEvent) =>
  after.start_datetime !== before.start_datetime ||
  after.end_datetime !== before.end_datetime ||
  after.facility?.facility_id !== before.facility?.facility_id;

async function presentMatches({ records: matches, work }: Present<TournamentEvent>): Promise<void> {
  const idOf = (match: TournamentEvent) => asStored(match).sport_id ?? 0;
  const sports = await work.records.find(sport, { path: '_id', is: matches.map(idOf) });
  const code = await codesOf(work, 'TEAM_STATUSES');
  for (const match of matches) {
    const { _id, sport_name, display_name } = sports.find((one) => one._id === idOf(match)) ?? {};
    Object.assign(match, {
      sport_id: { _id, sport_name, display_name },
      status: code(match.is_enabled ? 'ACTIVE' : 'INACTIVE'),
      statusDisplay: displayStatusOf(match, work.now),
      iot_event_display_name: match.iot_event_name,
      ticket_configuration: ticketsOf(match),
      iot_event_image_path: match.event_image_path,
      iot_event_image_name: match.event_image_name,
    });
  }
}

/** Each invitation is a record too, for which the host can enter a team. */
async function recordInvitations(entries: readonly InvitedEnterprise[], match: Event, { records }: Work) {
  for (const { enterprise, is_nonregistered_enterprise } of entries)
    await records.insert(invitedEnterprise, {
      enterprise: match.enterprise,
      tournament: match.tournament,
      iot_event: { iot_event_id: match._id, iot_event_name: match.iot_event_name!, sport_id: match.sport_id! },
      invited_enterprise_id: enterprise.enterprise_id,
      invited_enterprise_name: enterprise.enterprise_name,
      is_nonregistered_enterprise,
    });
}

/** The matches that have an enabled participant with this value. */
const entered =
  (path: string) =>
  async ({ value: is, work: { records } }: Pick<Filter, 'work'> & { value: string | number[] }): Promise<Condition> => {
    const entries = await records.find(eventParticipant, {
      all: [
        { path, is },
        { path: 'is_enabled', is: true },
      ],
    });
    return { path: '_id', is: entries.map(({ iot_event }) => iot_event.iot_event_id) };
  };

/** A coach is seldom named in a line-up, so the matches of the coach's teams count too. */
async function coachedBy({ value: id, work }: Filter): Promise<Condition> {
  const teams = await work.records.find(team, { path: 'team_members.star_profile_id', is: id });
  const teamIds = teams.map(({ _id }) => _id);
  return {
    any: [
      await entered('stars.star_profile_id')({ value: id, work }),
      await entered('team.team_id')({ value: teamIds, work }),
    ],
  };
}

export default view(tournamentEvent, events, {
  where: { path: 'tournament.tournament_name', contains: '' },
  access: { remove: 'nobody' },
  follows: [eventParticipant],
  sortAs: { statusDisplay: 'list_order', iot_event_name: 'event_name' },
  filters: { team_id: entered('team.team_id'), user_profile_id: entered('stars.star_profile_id'), coach_id: coachedBy },
  pick: { fields: ['tournament', 'sport_id', 'start_datetime'] },
  visible: visibleMatches,
  present: presentMatches,
  writes: {
    attributes: [{ changed: 'eventAttributes', added: 'newEventAttributes' }],
    beforeWrite: completeMatch,
    async afterWrite({ record: match, work, before }) {
      if (!before) return;
      const [now, earlier, isMoved] = [asStored(match), asStored(before), hasMoved(match, before)];
      if (isMoved) await moveRooms(work, now, earlier);
      if (isMoved || now.is_enabled !== earlier.is_enabled)
        await tellOfChange(work, now, earlier, isMoved, await playersOf(work, now));
    },
    actions: {
      invite: inviteEnterprises(event, { invited: recordInvitations }) as Action<never>,
      cancel: {
        async run({ work, record }) {
          await cancelMatch(work, asStored(record!));
          return { _id: record!._id, is_canceled: true };
        },
      },
    },
  },
});
