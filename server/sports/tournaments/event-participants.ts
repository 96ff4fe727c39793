import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { eventStatsOf } from '../../../domain/sports/statistics/event-stats.ts';
import { SPORT_FIGURES } from '../../../domain/sports/statistics/sport-figures.ts';
import type { SquadMember } from '../../../domain/sports/teams/squad-member.ts';
import { team } from '../../../domain/sports/teams/team.ts';
import { eventParticipant, type EventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { invitedEnterprise } from '../../../domain/sports/tournaments/invited-enterprise.ts';
import { tournamentParticipant } from '../../../domain/sports/tournaments/tournament-participant.ts';
import { isDefaultTournament } from '../../../domain/sports/tournaments/tournament.ts';
import { inUse, notValid } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { BeforeRemove, BeforeWrite } from '../../engine/records/hooks.ts';
import type { Work } from '../../engine/work.ts';
import { ofShownMatches } from './hidden-matches.ts';
import { ENTRY_ATTRIBUTES, isInvitedBy, matchToEnter } from './match-entries.ts';
import { checkChosenFrom, presentEntries } from './squads.ts';

/** Who may play: the squad registered for the tournament, or in the default tournament any team's member of that sport. */
async function squadOf(entry: EventParticipant, { records }: Work): Promise<SquadMember[] | undefined> {
  if (isDefaultTournament(entry.tournament)) {
    const teams = await records.find(team, {
      all: [
        { path: 'enterprise.enterprise_id', is: entry.team.enterprise.enterprise_id },
        { path: 'sport_id._id', is: entry.team.sport_id },
      ],
    });
    return teams.flatMap(({ team_members = [] }) => team_members);
  }
  const registered = await records.first(tournamentParticipant, {
    all: [
      { path: 'tournament.tournament_id', is: entry.tournament.tournament_id },
      { path: 'team.team_id', is: entry.team.team_id },
      { path: 'is_enabled', is: true },
    ],
  });
  return registered && (registered.stars ?? []);
}

async function checkOrganizer({ organizer, team }: EventParticipant, { records }: Work): Promise<void> {
  const profile = organizer && (await records.get(userProfile, organizer.user_profile_id));
  if (!profile) return;
  const isTheirs = profile.enterprise.enterprise_id === team.enterprise.enterprise_id;
  if (!isTheirs || profile.user_role.lookup_name !== 'ENTERPRISE_ADMIN') throw notValid('organizer');
}

async function checkEntry({ draft, work, before }: BeforeWrite<EventParticipant>): Promise<void> {
  if (before) {
    // Recorded statistics belong to this team in this match.
    for (const name of ['iot_event', 'team'] as const) delete draft[name];
  } else draft.tournament = (await matchToEnter(draft.iot_event!, work)).tournament;
  const entry = { ...before, ...draft } as EventParticipant;
  const squad = await squadOf(entry, work);
  if (!before && !squad) throw notValid('team');
  if (!before && entry.team.sport_id !== entry.iot_event.sport_id) throw notValid('team');
  checkChosenFrom(entry.stars, squad ?? [], before?.stars ?? []);
  if (entry.organizer?.user_profile_id !== before?.organizer?.user_profile_id) await checkOrganizer(entry, work);
}

async function refuseWithFigures({
  record: { _id, iot_event },
  work: { records },
}: BeforeRemove<EventParticipant>): Promise<void> {
  for (const figures of SPORT_FIGURES) {
    const stored = await records.find(eventStatsOf(figures), {
      path: 'tournament_event_id',
      is: iot_event.iot_event_id,
    });
    const rows = stored.flatMap((one) => one.tournament_event_stats);
    if (rows.some((row) => row.tournament_event_team_id === _id))
      throw inUse('The team has statistics in this match', 'REFUSALS.TEAM_HAS_STATISTICS');
  }
}

const invitationsTo = (is: readonly number[], { records }: Work) =>
  records.find(invitedEnterprise, { path: 'iot_event.iot_event_id', is });

export default collection<EventParticipant>(eventParticipant, {
  attributes: ENTRY_ATTRIBUTES,
  follows: [invitedEnterprise],
  visible: ofShownMatches('iot_event.iot_event_id'),
  sort: '_id$1',
  sortAs: { 'enterprise.short_name': 'team.enterprise.short_name', 'team.is_enabled': 'is_enabled' },
  pick: { fields: ['team'] },
  filters: {
    /** Leaves out the teams of the enterprises that are invited to this match. */
    async uninvited_in({ value: matchId, work }) {
      const invitations = await invitationsTo([Number(matchId) || 0], work);
      const is = invitations.flatMap(({ invited_enterprise_id }) => invited_enterprise_id ?? []);
      return { not: { path: 'team.enterprise.enterprise_id', is } };
    },
  },
  beforeWrite: checkEntry,
  beforeRemove: refuseWithFigures,
  async present({ records: entries, work }) {
    await presentEntries(entries, work);
    const invitations = await invitationsTo(
      entries.flatMap(({ iot_event }) => iot_event?.iot_event_id ?? []),
      work,
    );
    for (const entry of entries) {
      const invitation = invitations.find((one) => isInvitedBy(entry, one));
      entry.tournament_event_invited_enterprise_id = invitation && {
        _id: invitation._id,
        enterprise: entry.enterprise,
      };
    }
  },
});
