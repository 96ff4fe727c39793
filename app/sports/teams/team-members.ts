/*
 * Declares the list, form and status pages for the plain members of a team, mounted under that
 * team. The parent supplies the team's id and name to a new member, and the form shows them
 * without letting them be edited. The list's cells turn stored values into display texts,
 * preferring the star's profile where the row has one and falling back to the name kept on the
 * member.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { userTypeText } from '../../../domain/admin/users/user-type.ts';
import { teamMember, type TeamMember } from '../../../domain/sports/teams/team-member.ts';
import { team } from '../../../domain/sports/teams/team.ts';
import { flagText } from '../../core/texts/flag-text.ts';
import { TextForms } from '../../core/texts/text-forms.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { under } from '../../framework/kinds/mount.ts';
import { pictureAt } from './pictures.ts';

/**
 * Titles the edit and view pages with the team's name, not the member's.
 */
const teamName = ({ team }: TeamMember) => team.team_name;

/**
 * List and create addresses name the team as :parentId, the others carry an :id. For a team with
 * _id 4 the parent's values start a new member with team_id 4 and that team's name, in the same
 * shape that the key team.team_id filters by.
 */
export const teamMembers = kind(teamMember, {
  title: 'COMMON_PAGE_TITLES.TEAM_MEMBERS',
  base: '/selvano/teams/:parentId/teammembers',
  paths: {
    create: '/selvano/teams/:parentId/teammember-create',
    edit: '/selvano/teams/:id/teammember-edit',
    view: '/selvano/teams/:id/teammember-view',
    status: '/selvano/teams/:id/teammember-status',
  },
  parent: under(team, { key: 'team.team_id', values: ({ _id, team_name }) => ({ team: { team_id: _id, team_name } }) }),
  module: 'teams',
  fields: {
    $team: shown<TeamMember>('COMMON_PAGE_TITLES.TEAM', ({ values }) => values.team?.team_name),
    $enterprise: shown<TeamMember>(
      'COMMON_PAGE_TITLES.ENTERPRISE',
      ({ record, enterprise }) => (record?.enterprise ?? enterprise).short_name,
    ),
    star: { label: 'COMMON_PAGE_TITLES.STAR' },
    status: { label: 'COMMON_FIELDS.STATUS', pick: 0 },
  },
  actions: { ACTIVATE: {}, EDIT: {}, INACTIVATE: {}, VIEW: {} },
  list: {
    columns: 'getTeamMembersColumnHeaders',
    cells: {
      'star_profile.displayName': ({ star_profile, star }) =>
        star_profile ? inject(TextForms).changeUserNameFormat(star_profile) : star.star_name,
      'user_type.user_type_display_name': ({ user_type }) => {
        // A member without a user type, or a type without a name, goes in as an empty string, so
        // the helper is never handed undefined.
        const texts = inject(TranslateService);
        return userTypeText(user_type?.user_type_display_name ?? '', (key) => texts.instant(key) as string);
      },
      // Only ACTIVE counts as enabled; whatever other status a member has reads as No.
      is_enabled_value: ({ status }) =>
        flagText(status.lookup_name === 'ACTIVE' ? 'Yes' : 'No', inject(TranslateService)),
    },
    lines: ['star.star_name', ['user_type.user_type_display_name', 'status']],
    // Without a profile both parts are undefined and so is the picture, though the line still has
    // the star's name.
    picture: ({ star_profile }) => pictureAt(star_profile?.user_image_path, star_profile?.user_image_name),
    empty: 'SPORT_PAGES.NO_MEMBERS',
  },
  create: { track: 'TEAM_MEMBER_CREATE' },
  edit: { track: 'TEAM_MEMBER_EDIT', title: teamName },
  view: { track: 'TEAM_MEMBER_VIEW', title: teamName },
  status: { statuses: 'USER_STATUSES', toast: 'TOAST_SUCCESS_EDIT', cancelLabel: 'COMMON_BUTTONS.BUTTON_CLOSE' },
});
