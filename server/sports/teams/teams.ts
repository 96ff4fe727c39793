import { tournamentParticipant } from '../../../domain/sports/tournaments/tournament-participant.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { team } from '../../../domain/sports/teams/team.ts';
import { inUse } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import { checkSocialScripts } from './social-scripts.ts';
import { presentSquads } from './star-cards.ts';

export default collection(team, {
  // A child's teams play in its parent's tournaments.
  access: { fromParent: 'read', remove: 'nobody' },
  sort: 'team_name$1',
  pick: {
    fields: ['team_short_name', 'sport_id', 'team_image_path', 'team_image_name', 'enterprise'],
    by: ['status.lookup_name'],
  },
  filters: {
    sport_id: (is) => (is ? { path: 'sport_id._id', is } : undefined),
    selectedstarid: (is) => (is ? { path: 'team_members.star_profile_id', is } : undefined),
  },
  async beforeWrite(draft, { records }, before) {
    checkSocialScripts(draft);
    if (!before || !draft.sport_id || draft.sport_id._id === before.sport_id._id) return;
    const entered = { path: 'team.team_id', is: before._id };
    if ((await records.first(tournamentParticipant, entered)) ?? (await records.first(eventParticipant, entered)))
      throw inUse('A team that has been entered keeps its sport');
  },
  present: (teams, work) => presentSquads(teams, 'team_members', work),
});
