/*
 * Builds the table and dialog fields for a team's members. The choices form a chain: the role
 * narrows the user types, and both narrow the stars, together with the team's sport. Changing an
 * earlier choice clears the later ones, so a star that no longer fits can't stay selected.
 */
import type { StarCard } from '../../../domain/sports/teams/squad-member.ts';
import type { Team, TeamMemberEntry } from '../../../domain/sports/teams/team.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { pictureAt } from './pictures.ts';
import { chosenPicture, getStarRoles, squadPhoneLines, starName, starPicture, whoIsOffered } from './squad-lines.ts';

/** The picture in the team's kit, or else the star's own. */
function memberPicture(member: TeamMemberEntry) {
  // The folder's place holds the file while a picked photo is unsent.
  const picked: unknown = member.member_image_path;
  // A picked file is handed on as it is, since joining it with a name would turn it into a useless
  // string.
  const picture = picked instanceof Blob ? picked : pictureAt(member.member_image_path, member.member_image_name);
  // The star's picture and name come first and the member's picture is laid over them only if
  // there is one. A member without an image name thus keeps the star's picture, not an undefined
  // one.
  return { ...starPicture(member), ...(picture && { picture }) };
}

/** A team's members, in dialogs of this id. Stars are offered by role, user type and the team's sport. */
export const teamMemberLines = (dialog: string) =>
  lineTable<TeamMemberEntry, Team>({
    label: 'COMMON_PAGE_TITLES.TEAM_MEMBERS',
    name: 'SPORT_PAGES.MEMBER',
    ids: { ADD: { dialog }, EDIT: { dialog }, DELETE: { dialog }, VIEW: { dialog } },
    columns: ['user_role', 'user_type_id', 'star_profile_id', 'player_role', 'is_active'],
    phone: squadPhoneLines,
    picture: memberPicture,
    sheet: true,
    switches: 'is_active',
    fields: {
      user_role: {
        label: 'COMMON_PAGE_TITLES.USER_ROLE',
        options: getStarRoles,
        pick: 0,
        clears: ['user_type_id', 'star_profile_id'],
      },
      user_type_id: {
        label: 'USERS.USER_TYPE',
        // The role's id is undefined until a role has been chosen, which is why the field depends
        // on user_role.
        query: ({ values }) => [['user_role.lookup_id', values.user_role?.lookup_id]],
        dependsOn: ['user_role'],
        clears: ['star_profile_id'],
      },
      star_profile_id: {
        label: 'COMMON_PAGE_TITLES.STAR',
        // The parent is the team being edited, whose sport may still be unset. A null user type is
        // turned into undefined, so that it looks the same as one not chosen yet.
        query: ({ values, parent }) => [
          ['user_role.lookup_id', values.user_role?.lookup_id],
          ['user_types.user_type_id', values.user_type_id ?? undefined],
          ['sports.sport_id', (parent as Team).sport_id?._id],
        ],
        dependsOn: ['user_role', 'user_type_id'],
        view: { text: ({ values }) => starName(values as TeamMemberEntry) },
        // Only the image path and name are taken over from the star's card, which gives the new
        // line a picture at once.
        changed: ({ chosen }) => chosenPicture(chosen<StarCard>('star_profile_id')),
      },
      player_role: { label: 'COMMON_PAGE_TITLES.PLAYER_ROLE' },
      is_active: { label: 'COMMON_FIELDS.ENABLED' },
      member_image_path: { label: 'ENTERPRISES.PICTURE', subject: 'f_name' },
      $offered: whoIsOffered<TeamMemberEntry>('SPORT_PAGES.WHO_IS_OFFERED'),
    },
  });
