import { flag, lines, reference } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import type { TenantRecord } from '../../records/references.ts';
import { squadFields, type SquadMember } from '../teams/squad-member.ts';
import { enteredTeam, type EnteredTeam } from './entered-team.ts';
import { unlessCancelled } from './event-participant.ts';
import { tournament } from './tournament.ts';

/** A team in a tournament, with its squad. The record is the host's; replies name the team's enterprise. */
export interface TournamentParticipant extends TenantRecord {
  tournament: { tournament_id: number; tournament_name: string };
  team: EnteredTeam;
  stars: SquadMember[];
  is_enabled: boolean;
  is_won: boolean;
  is_lost: boolean;
}

export const tournamentParticipant = core<TournamentParticipant>({
  path: 'tournamentparticipants',
  display: 'team.team_short_name',
  search: ['team.team_name', 'team.team_short_name', 'team.enterprise.short_name'],
  page: 'TOURNAMENT_PARTICIPANTS',
  fields: {
    tournament: reference('tournaments', { id: 'tournament_id', copy: ['tournament_name'], required: true }),
    team: enteredTeam,
    stars: lines<SquadMember>({ max: 200, unique: ['star_profile_id'], fields: squadFields({ anyEnterprise: true }) }),
    is_enabled: flag(true),
    is_won: flag(false),
    is_lost: flag(false),
  },
  rules: [
    ({ is_won, is_lost }) => (is_won && is_lost ? { text: 'TOURNAMENTS.WON_AND_LOST', field: 'is_lost' } : undefined),
  ],
  parent: { core: tournament, by: 'tournament.tournament_id' },
  actions: { CREATE: unlessCancelled, ACTIVATE: { right: 'ACTIVATE' }, INACTIVATE: { right: 'INACTIVATE' } },
  unique: [['tournament.tournament_id', 'team.team_id']],
});
