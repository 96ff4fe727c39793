import { team } from '../../../domain/sports/teams/team.ts';
import { tournamentParticipant } from '../../../domain/sports/tournaments/tournament-participant.ts';
import {
  isDefaultTournament,
  tournament,
  tournamentStatusOf,
  type Tournament,
} from '../../../domain/sports/tournaments/tournament.ts';
import { inviteEnterprises } from '../../admin/tenants/invitations/invite-enterprises.ts';
import { taken } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { AfterWrite } from '../../engine/records/hooks.ts';
import type { Work } from '../../engine/work.ts';
import { cancelOpenMatches } from './cancel-match.ts';
import { defaultTournamentOf } from './default-tournament.ts';
import { refuseWhileInMatches } from './tournament-participants.ts';

const participantsOf = ({ records }: Work, ids: readonly number[]) =>
  records.find(tournamentParticipant, { path: 'tournament.tournament_id', is: ids }, { sort: '_id$1' });

/** Turns the form's rows into participant records. A new one starts with the team's active members. */
async function storeParticipants({
  record: { _id, tournament_name, enterprise, participants },
  work,
}: AfterWrite<Tournament>) {
  if (!participants) return;
  const { records } = work;
  const stored = await participantsOf(work, [_id]);
  for (const old of stored) {
    const row = participants.find((one) => one.team.team_id === old.team.team_id);
    if (!row) {
      await refuseWhileInMatches(old, work);
      await records.remove(tournamentParticipant, old._id);
    } else if (row.is_enabled !== old.is_enabled)
      await records.update(tournamentParticipant, old._id, { is_enabled: row.is_enabled });
  }
  for (const row of participants.filter((one) => !stored.some((old) => old.team.team_id === one.team.team_id))) {
    const members = (await records.get(team, row.team.team_id))?.team_members ?? [];
    await records.insert(tournamentParticipant, {
      enterprise,
      tournament: { tournament_id: _id, tournament_name },
      team: row.team,
      stars: members
        .filter(({ is_active }) => is_active)
        .map(({ member_image_path, member_image_name, ...star }) => star),
      is_enabled: row.is_enabled,
      is_won: false,
      is_lost: false,
    });
  }
  await records.updateQuietly(tournament, _id, { participants: undefined });
}

export default collection(tournament, {
  access: { remove: 'nobody' },
  attributes: [{ changed: 'tournamentAttributes', added: 'newTournamentAttributes' }],
  follows: [tournamentParticipant],
  sort: 'start_date$-1',
  sortAs: { statusDisplay: 'end_date' },
  pick: { where: { is_canceled: false }, fields: ['start_date', 'end_date'], sort: 'end_date$-1' },
  async beforeWrite({ draft, work, before, enterpriseId }) {
    if (before && isDefaultTournament(before)) delete draft.tournament_name;
    if (isDefaultTournament(draft as Tournament) && (await defaultTournamentOf(work, enterpriseId)))
      throw taken('tournament_name');
  },
  afterWrite: storeParticipants,
  async present({ records: tournaments, work, request }) {
    for (const one of tournaments) {
      one.statusDisplay = tournamentStatusOf(one, { now: work.now, utcOffset: work.caller.utcOffset });
      if (request) continue;
      const participants = await participantsOf(work, [one._id]);
      one.participants = participants.map(({ _id, team, is_enabled }) => ({ _id, team, is_enabled }));
    }
  },
  actions: {
    invite: inviteEnterprises(tournament),
    cancel: {
      async run({ work, id }) {
        await cancelOpenMatches(work, id!);
        return work.records.update(tournament, id!, { is_canceled: true });
      },
    },
  },
});
