import { tournamentParticipant } from '../../../domain/sports/tournaments/tournament-participant.ts';
import { eventParticipant } from '../../../domain/sports/tournaments/event-participant.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { starIdOf } from '../../../domain/sports/teams/squad-member.ts';
import { team, type Team } from '../../../domain/sports/teams/team.ts';
import { inUse } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import type { Work } from '../../engine/work.ts';
import { checkSocialScripts } from './social-scripts.ts';
import { presentSquads } from './star-cards.ts';

/** Whoever is only one thing joins as that: a coach isn't listed among the players because no type was chosen. */
async function addUserTypes(members: Team['team_members'] = [], { records }: Work): Promise<void> {
  const untyped = members.filter(({ user_type_id }) => !user_type_id);
  if (!untyped.length) return;
  const profiles = await records.find(userProfile, { path: '_id', is: untyped.map(starIdOf) });
  for (const member of untyped) {
    const types = profiles.find(({ _id }) => _id === starIdOf(member))?.user_types ?? [];
    if (types.length !== 1) continue;
    const [{ user_type_id, user_type_name, user_type_display_name }] = types as [(typeof types)[0]];
    Object.assign(member, { user_type_id, user_type_name, user_type_display_name });
  }
}

export default collection(team, {
  // A child's teams play in its parent's tournaments.
  access: { fromParent: 'read', remove: 'nobody' },
  sort: 'team_name$1',
  pick: {
    fields: ['team_short_name', 'sport_id', 'team_image_path', 'team_image_name', 'enterprise'],
    by: ['status.lookup_name'],
  },
  filters: {
    sport_id: ({ value: is }) => (is ? { path: 'sport_id._id', is } : undefined),
    selectedstarid: ({ value: is }) => (is ? { path: 'team_members.star_profile_id', is } : undefined),
  },
  async beforeWrite({ draft, work, before }) {
    const { records } = work;
    checkSocialScripts(draft);
    await addUserTypes(draft.team_members, work);
    if (!before || !draft.sport_id || draft.sport_id._id === before.sport_id._id) return;
    const entered = { path: 'team.team_id', is: before._id };
    if ((await records.first(tournamentParticipant, entered)) ?? (await records.first(eventParticipant, entered)))
      throw inUse('A team that has been entered keeps its sport', 'REFUSALS.TEAM_KEEPS_SPORT');
  },
  present: ({ records: teams, work }) => presentSquads(teams, 'team_members', work),
});
