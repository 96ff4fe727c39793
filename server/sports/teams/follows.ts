import { number, type ValuesOf } from '../../../domain/records/fields.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { sportspeople } from '../../../domain/sports/athletes/sportsperson.ts';
import { follow, type Follow } from '../../../domain/sports/teams/follow.ts';
import { team } from '../../../domain/sports/teams/team.ts';
import { notValid } from '../../engine/http/refusal.ts';
import { collection, type ActionRequest, action } from '../../engine/records/collection.ts';
import type { Present } from '../../engine/records/hooks.ts';
import { findReadable } from '../../engine/records/read-records.ts';
import { inCircle, isPlatform } from '../../engine/session/caller.ts';
import { accountIdOf, personOf } from '../../engine/session/sessions.ts';

async function addFollowed({ records: rows, work: { records } }: Present<Follow>): Promise<void> {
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

const TARGETS = {
  team_id: { assettype: 'teams', path: team.path },
  user_profile_id: { assettype: 'users', path: sportspeople.ATHLETES.path },
} as const;

const FOLLOWED = { team_id: number(), user_profile_id: number() };

/** The request names a team or a person. Asking twice changes nothing. */
const following =
  (isFollowing: boolean) =>
  async ({ work, values }: ActionRequest<Follow, ValuesOf<typeof FOLLOWED>>) => {
    const { caller, records, server, tx } = work;
    const key = 'team_id' in values ? 'team_id' : 'user_profile_id';
    const [id, { assettype, path }] = [values[key], TARGETS[key]];
    if (id === undefined) throw notValid(key);
    if (isFollowing) await findReadable(server.collection(path)!, id, work);
    await tx.query('select pg_advisory_xact_lock(hashtext($1))', [`follows/${caller.profileId}`]);
    const stored = await records.first(follow, {
      all: [
        { path: 'follower.user_profile_id', is: caller.profileId },
        { path: key, is: id },
      ],
    });
    const { user_profile_id, f_name, l_name } = caller.person;
    const follower = { user_profile_id, f_name, l_name };
    if (isFollowing && !stored)
      await records.insert(follow, { enterprise: caller.enterprise, follower, assettype, [key]: id });
    if (!isFollowing && stored) await records.remove(follow, stored._id);
    return { isFollowing };
  };

export default [
  collection(follow, {
    access: { write: 'nobody' },
    sort: '_id$1',
    filters: { assettype: ({ value: is }) => ({ path: 'assettype', is }) },
    // Fans don't learn whom other fans follow.
    visible: ({ work: { caller } }) =>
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
    actions: {
      follow: action({ openTo: 'external', takes: FOLLOWED, run: following(true) }),
      unfollow: action({ openTo: 'external', takes: FOLLOWED, run: following(false) }),
    },
  }),
];
