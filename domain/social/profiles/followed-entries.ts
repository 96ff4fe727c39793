import type { FollowRow } from '../../sports/teams/follow.ts';

export type SportsById = Readonly<Partial<Record<string, { NAME: string; sport: { sport_name: string } }>>>;

/** A followed person or team as a slide or a tile shows it. */
export interface FollowedEntry {
  readonly id: number;
  readonly name: string;
  readonly shortName?: string;
  readonly imageDisplay?: string;
  readonly row: FollowRow;
}

const pictureOf = (path?: string, name?: string) => (path && name ? `${path}/${name}` : undefined);

export function followedEntry(row: FollowRow): FollowedEntry {
  const { team_id: team, user_profile_id: user } = row;
  if (team) {
    const imageDisplay = pictureOf(team.team_image_path, team.team_image_name);
    return { id: team._id, name: team.team_name, shortName: team.team_short_name, imageDisplay, row };
  }
  const { _id, f_name, l_name, user_image_path, user_image_name } = user!;
  return { id: _id, name: `${f_name} ${l_name}`, imageDisplay: pictureOf(user_image_path, user_image_name), row };
}

/** The pages of an entry, best first: the view for its (first) sport when that is known, then the plain one. */
export function pagesOf({ team_id: team, user_profile_id: user }: FollowRow, sports: SportsById): string[] {
  const sport = sports[String(team ? team.sport_id : user?.sports?.[0]?.sport_id)]?.sport.sport_name;
  if (team) return [...(sport ? [`/teamview/view/${team._id}/${sport}`] : []), `/teams/teams/${team._id}/view`];
  return [...(sport ? [playerPath(user!._id, sport)] : []), `/users/users/${user!._id}/view`];
}

const playerPath = (id: number, sport: string) => `/playerview/view/${id}/${sport}`;

/** A followed person's known sports, in plain text order. */
export const sportChoices = ({ user_profile_id: user }: FollowRow, sports: SportsById) =>
  (user?.sports ?? [])
    .flatMap(({ sport_id }) => sports[sport_id] ?? [])
    .map(({ NAME, sport }) => ({ title: NAME, path: playerPath(user!._id, sport.sport_name) }))
    .sort((a, b) => (a.title < b.title ? -1 : Number(a.title > b.title)));
