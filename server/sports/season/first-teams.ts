/*
 * Sets up the teams of the stories with everybody in them, then the follows of one supporter and
 * the top players of the sports managers. People come first, as teams refer to their profiles:
 * known profiles are reused and newcomers get an account and a membership. Display names link
 * stories and profiles throughout, and a map from name to profile carries them from step to step.
 * The list of made teams keeps the order of the stories, which the last step relies on.
 */
import { enterprise as enterpriseCore } from '../../../domain/admin/tenants/enterprise.ts';
import { userAccount } from '../../../domain/admin/users/user-account.ts';
import { userProfile, type UserProfile } from '../../../domain/admin/users/user-profile.ts';
import { userType } from '../../../domain/admin/users/user-type.ts';
import { follow } from '../../../domain/sports/teams/follow.ts';
import { sport } from '../../../domain/sports/teams/sport.ts';
import { sportsManager } from '../../../domain/sports/teams/sports-manager.ts';
import { teamMember } from '../../../domain/sports/teams/team-member.ts';
import { team } from '../../../domain/sports/teams/team.ts';
import { addMember } from '../../admin/users/members.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { seed, type SeedWork } from '../../engine/seeds/seed.ts';
import { crestOf } from './crests.ts';
import { POSITIONS, TEAM_STORIES } from './team-stories.ts';

const FOLLOWED_PEOPLE = ['Arjun Nair', 'Leo Martins', 'Aisha Khan', 'Ben Okafor', 'Clara Bennett'];
/**
 * Counts from the start of the stories, so their order decides which teams are followed.
 */
const FOLLOWED_TEAMS = 3;
/** Stays in his team, but is not offered for its squads. */
const INJURED = { team: 'Falcons', name: 'Imran Sheikh' };

/** Everybody in the teams by name, each with the sports of their teams. Who is new joins the enterprise. */
async function athletesAndCoaches({ work, addAll, daysFromNow }: SeedWork): Promise<Map<string, UserProfile>> {
  const { records } = work;
  const createdAt = daysFromNow(-400);
  // A copy of the work whose clock stands 400 days back, so that members are added as of then and
  // not as of today.
  const lastYear = { ...work, now: new Date(createdAt) };
  const sports = await records.find(sport);
  const types = await records.find(userType);
  const people = new Map<string, UserProfile>();
  // The set takes each enterprise once, however many of its teams have a story.
  for (const id of new Set(TEAM_STORIES.map((story) => story.in))) {
    const home = (await records.get(enterpriseCore, id))!;
    const stories = TEAM_STORIES.filter((story) => story.in === id);
    const known = await records.find(userProfile, { path: 'enterprise.enterprise_id', is: id });
    // Somebody who plays or coaches in several teams gets an entry from each of them.
    const sportsOf = (name: string) =>
      stories
        .filter(({ coach, players }) => coach === name || players.includes(name))
        .map(({ sport: sport_name }) => ({
          sport_id: sports.find((one) => one.sport_name === sport_name)!._id,
          sport_name,
        }));
    const names = new Set(stories.flatMap(({ coach, players }) => [coach, ...players]));
    for (const profile of known) {
      people.set(profile.display_name, profile);
      // Deleting does two things: it tells whether the profile is in a story, and it leaves just
      // the newcomers in the set for the accounts below. Others stay in the map but are not
      // updated.
      if (!names.delete(profile.display_name)) continue;
      // Keyed by sport id, so a sport the profile already has isn't listed twice.
      const all = new Map(
        [...(profile.sports ?? []), ...sportsOf(profile.display_name)].map((one) => [one.sport_id, one]),
      );
      await records.updateQuietly(userProfile, profile._id, { sports: [...all.values()] });
    }
    const accounts = await addAll(
      userAccount,
      [...names].map((name, i) => {
        // Takes a first and a last name: Arjun Nair becomes arjun.nair. A third word would be
        // lost, and the name put together again below would no longer match the story.
        const [f_name, l_name] = name.split(' ') as [string, string];
        const user_account = `${f_name}.${l_name}`.toLowerCase();
        // Between one and nine days ago; index 10 gives two days.
        const last_active = daysFromNow(-1 - (i % 9));
        return { user_account, f_name, l_name, email: `${user_account}@example.org`, createdAt, last_active };
      }),
    );
    for (const [i, account] of accounts.entries()) {
      const name = `${account.f_name} ${account.l_name}`;
      const coaches = stories.some(({ coach }) => coach === name);
      const type = types.find(({ user_type_name }) => user_type_name === (coaches ? 'COACHES' : 'ATHLETES'))!;
      // Steps of 7 run through all 24 values before one repeats, so neighbours in the list differ
      // clearly: index 5 gives 171 and 63.
      const build = coaches ? {} : { height: 160 + ((i * 7) % 24), weight: 52 + ((i * 7) % 24) };
      // Newcomers go into the same map as known people, so the teams needn't tell them apart.
      people.set(name, await addMember(lastYear, account, home, type, { createdAt, sports: sportsOf(name), ...build }));
    }
  }
  return people;
}

export default seed('teams and their people', 32, async (seeding) => {
  const { work, add, addAll, enterprise, lookup } = seeding;
  const people = await athletesAndCoaches(seeding);
  const sports = await work.records.find(sport);
  const managers = await work.records.find(sportsManager);
  // Reserves all line ids at once. The 4 stands for the coach and up to three top players: a team
  // of 7 takes 8 ids for its members and 3 for the top players.
  const lineIds = await work.records.nextIds(TEAM_STORIES.reduce((sum, { players }) => sum + players.length + 4, 0));
  const named = (name: string) => {
    const { _id, f_name, l_name } = people.get(name)!;
    return { user_profile_id: _id, f_name, l_name };
  };

  const teams = [];
  for (const story of TEAM_STORIES) {
    const { _id, sport_name, display_name } = sports.find((one) => one.sport_name === story.sport)!;
    const crest = await keepFile(work, team, { public: true }, story.in, crestOf(story), 'svg');
    // Copies names, role and first user type from the profile into the team's line. The name has
    // to be in the map, or this throws.
    const member = (name: string, player_role = '') => {
      const { _id: star_profile_id, f_name, l_name, user_role, user_types } = people.get(name)!;
      // Compares team and name, so the same person would stay active in another team.
      const is_active = !(story.short === INJURED.team && name === INJURED.name);
      return {
        _id: lineIds.pop(),
        user_role,
        ...user_types[0],
        star_profile_id,
        f_name,
        l_name,
        player_role,
        is_active,
      };
    };
    const made = await add(team, {
      enterprise: enterprise(story.in),
      team_name: story.name,
      team_short_name: story.short,
      sport_id: { _id, sport_name, display_name },
      status: lookup('TEAM_STATUSES', story.isResting ? 'INACTIVE' : 'ACTIVE'),
      team_image_path: crest.folder,
      team_image_name: crest.file,
      team_members: [
        member(story.coach, 'Head coach'),
        ...story.players.map((name, i) => member(name, POSITIONS[story.sport][i])),
      ],
    });
    teams.push(made);
    // Repeats each line of the team as a record of its own, the coach included, with a status that
    // follows is_active.
    await addAll(
      teamMember,
      made.team_members.map(({ star_profile_id, f_name, l_name, is_active }) => ({
        enterprise: made.enterprise,
        team: { team_id: made._id, team_name: made.team_name },
        star: { star_id: Number(star_profile_id), star_name: `${f_name} ${l_name}` },
        status: lookup('USER_STATUSES', is_active ? 'ACTIVE' : 'INACTIVE'),
      })),
    );
  }

  const common = { enterprise: enterprise(1), follower: named('Felix Moreau') };
  // People and teams are followed through the same kind of record; assettype tells which of the
  // two ids is filled.
  await addAll(follow, [
    ...FOLLOWED_PEOPLE.map((name) => ({
      ...common,
      assettype: 'users' as const,
      user_profile_id: people.get(name)!._id,
    })),
    ...teams.slice(0, FOLLOWED_TEAMS).map(({ _id }) => ({ ...common, assettype: 'teams' as const, team_id: _id })),
  ]);
  // Runs after all teams are made and finds each team by the index of its story. A manager is
  // matched by enterprise and sport together, and one has to exist for each pair.
  for (const [i, { in: id, players }] of TEAM_STORIES.entries()) {
    const sportId = teams[i]!.sport_id._id;
    const manager = managers.find((one) => one.enterprise.enterprise_id === id && one.sport_id === sportId)!;
    // The first three players of the story, so its order decides who is shown. The ids come from
    // the stock reserved above.
    const top_players = players.slice(0, 3).map((name) => ({ _id: lineIds.pop(), ...named(name), is_enabled: true }));
    await work.records.updateQuietly(sportsManager, manager._id, { top_players });
  }
});
