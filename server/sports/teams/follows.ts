import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { follow, type Follow } from '../../../domain/sports/teams/follow.ts';
import { team } from '../../../domain/sports/teams/team.ts';
import { collection } from '../../engine/records/collection.ts';
import { inCircle, isPlatform } from '../../engine/session/caller.ts';
import { accountIdOf, personOf } from '../../engine/session/sessions.ts';
import type { Work } from '../../engine/work.ts';

async function addFollowed(rows: Follow[], { records }: Work): Promise<void> {
  const people = await records.find(userProfile, { path: '_id', is: rows.flatMap((row) => row.user_profile_id ?? []) });
  const accounts = await records.find(userAccount, { path: '_id', is: people.map(accountIdOf) });
  const teams = await records.find(team, { path: '_id', is: rows.flatMap((row) => row.team_id ?? []) });
  for (const row of rows) {
    const profile = people.find(({ _id }) => _id === row.user_profile_id);
    if (profile) {
      const account = accounts.find(({ _id }) => _id === accountIdOf(profile));
      const { user_id: _, ...person } = personOf(profile, account);
      Object.assign(row, { user_profile_id: { ...person, sports: profile.sports ?? [] } });
    }
    const followed = teams.find(({ _id }) => _id === row.team_id);
    if (followed) {
      const { _id, team_name, team_short_name, team_image_path, team_image_name } = followed;
      const sport_id = followed.sport_id._id;
      Object.assign(row, { team_id: { _id, team_name, team_short_name, team_image_path, team_image_name, sport_id } });
    }
  }
}

export default [
  collection(follow, {
    access: { write: 'nobody' },
    sort: '_id$1',
    filters: { assettype: (is) => ({ path: 'assettype', is }) },
    // Fans don't learn whom other fans follow.
    visible: ({ caller }) =>
      isPlatform(caller)
        ? undefined
        : {
            any: [
              { path: 'follower.user_profile_id', is: caller.profileId },
              {
                path: 'enterprise.enterprise_id',
                is: [...caller.enterprises].filter((id) => inCircle(caller, 'members', id)),
              },
            ],
          },
    present: addFollowed,
  }),
];
