import type { StarCard } from '../../../domain/sports/teams/squad-member.ts';
import type { Team, TeamMemberEntry } from '../../../domain/sports/teams/team.ts';
import type { PictureCard } from '../showcase/picture-cards.component.ts';
import { pictureAt } from '../teams/pictures.ts';

export const portraitOf = ({ user_image_path, user_image_name }: Partial<StarCard>) =>
  pictureAt(user_image_path, user_image_name);

export const personCard = (person: StarCard): PictureCard => ({
  title: `${person.f_name} ${person.l_name}`,
  picture: portraitOf(person),
});

export const athleteCard = (athlete: StarCard): PictureCard => ({
  title: `${athlete.l_name}, ${athlete.f_name}${athlete.nick_name ? ` (${athlete.nick_name})` : ''}`,
  picture: portraitOf(athlete),
  initialsOf: personCard(athlete).title,
});

/** In the team's kit, where there is such a picture. */
export function memberCard(member: TeamMemberEntry): PictureCard {
  const { title, picture } = personCard(member.star_profile_id as StarCard);
  const inKit = pictureAt(member.member_image_path, member.member_image_name);
  return { title, line: member.player_role, picture: inKit ?? picture };
}

export const teamCard = (team: Team): PictureCard => ({
  title: team.team_name,
  line: team.team_short_name,
  picture: pictureAt(team.team_image_path, team.team_image_name),
});
