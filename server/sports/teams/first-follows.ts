import { userProfile } from '../../../domain/admin/users/user-profile.ts';
import { follow } from '../../../domain/sports/teams/follow.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import { team } from '../../../domain/sports/teams/team.ts';
import { seed } from '../../engine/seeds/seed.ts';

const TEAMS = [
  ['Ridge Falcons', 'Falcons', 'BASKETBALL'],
  ['Ridge Rovers', 'Rovers', 'SOCCER'],
  ['Ridge First Eleven', 'First XI', 'CRICKET'],
] as const;
const FOLLOWED = ['ridge.athlete', 'leo.martins', 'aisha.khan', 'ben.okafor', 'ridge.coach'];

export default seed('teams and their fans', 30, async ({ addAll, enterprise, work }) => {
  const sports = await work.records.find(sport);
  const people = await work.records.find(userProfile, { path: 'enterprise.enterprise_id', is: 1 });
  const person = (account: string) => people.find(({ user_account }) => user_account === account)!;
  const teams = await addAll(
    team,
    TEAMS.map(([team_name, team_short_name, name]) => ({
      enterprise: enterprise(1),
      team_name,
      team_short_name,
      sport_id: sports.find(({ sport_name }) => sport_name === name)!._id,
    })),
  );
  const { _id: user_profile_id, f_name, l_name } = person('ridge.fan');
  const common = { enterprise: enterprise(1), follower: { user_profile_id, f_name, l_name } };
  await addAll(follow, [
    ...FOLLOWED.map((account) => ({ ...common, assettype: 'users' as const, user_profile_id: person(account)._id })),
    ...teams.map(({ _id }) => ({ ...common, assettype: 'teams' as const, team_id: _id })),
  ]);
});
