import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { teamMember } from '../../../domain/sports/teams/team-member.ts';
import { collection } from '../../engine/records/collection.ts';
import { starCards } from './star-cards.ts';

export default collection(teamMember, {
  sort: 'star.star_name$1',
  async present({ records: members, work }) {
    const ids = members.map(({ star }) => star.star_id);
    const profiles = await work.records.find(userProfile, { path: '_id', is: ids });
    const cards = await starCards(work, ids);
    for (const member of members) {
      const profile = profiles.find(({ _id }) => _id === member.star.star_id);
      member.user_role = profile?.user_role;
      member.user_type = profile?.user_types?.[0];
      member.star_profile = cards.get(member.star.star_id);
    }
  },
});
