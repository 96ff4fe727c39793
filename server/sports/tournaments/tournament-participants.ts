import { team } from '../../../domain/sports/teams/team.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import {
  tournamentParticipant,
  type TournamentParticipant,
} from '../../../domain/sports/tournaments/tournament-participant.ts';
import { tournament } from '../../../domain/sports/tournaments/tournament.ts';
import { inUse } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';
import { checkChosenFrom, presentEntries } from './squads.ts';

export async function refuseWhileInMatches(one: TournamentParticipant, { records }: Work): Promise<void> {
  const all = [
    { path: 'tournament.tournament_id', is: one.tournament.tournament_id },
    { path: 'team.team_id', is: one.team.team_id },
  ];
  if (await records.first(eventParticipant, { all }))
    throw inUse('The team is entered in a match', 'REFUSALS.TEAM_IN_MATCH');
}

/** The tournament's form sends all its teams: whoever has it open must learn that they are others now. */
const renewTournament = async ({ tournament: { tournament_id } }: TournamentParticipant, { records }: Work) =>
  void (await records.update(tournament, tournament_id, {}));

export default collection<TournamentParticipant>(tournamentParticipant, {
  sort: 'team.team_name$1',
  sortAs: { 'enterprise.short_name': 'team.enterprise.short_name' },
  pick: { fields: ['team'] },
  async beforeWrite({ draft, work, before }) {
    if (before) for (const name of ['tournament', 'team'] as const) delete draft[name];
    const { team_members = [] } = (await work.records.get(team, (before ?? draft).team!.team_id))!;
    checkChosenFrom(
      draft.stars,
      team_members.filter(({ is_active }) => is_active),
      before?.stars ?? [],
    );
  },
  afterWrite: ({ record, work }) => renewTournament(record, work),
  beforeRemove: ({ record, work }) => refuseWhileInMatches(record, work),
  afterRemove: ({ record, work }) => renewTournament(record, work),
  present: ({ records, work }) => presentEntries(records, work),
});
