/*
 * Declares the team record for the framework: form fields, row actions, list, and what differs
 * between creating, editing and viewing. The VIEW action and the list's links both ask TeamPages,
 * so a team opens at the same address either way. On a new team the members hang on the sport:
 * they are locked until one is chosen and emptied when it changes.
 */
import { inject } from '@angular/core';
import { team, type Team } from '../../../domain/sports/teams/team.ts';
import { LookupNames } from '../../core/configuration/lookup-names.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { pictureAt } from './pictures.ts';
import { socialScripts } from './social-script-fields.ts';
import { teamMemberLines } from './team-member-lines.ts';
import { fansTeamView, TeamPages } from './team-pages.ts';

export const teams = kind(team, {
  title: 'COMMON_PAGE_TITLES.TEAMS',
  recordTitle: 'COMMON_PAGE_TITLES.TEAM',
  base: '/teams/teams',
  paths: { list: '/teams/teams/list' },
  module: 'teams',
  fields: {
    sport_id: {
      label: 'COMMON_PAGE_TITLES.SPORT',
      control: 'select',
      // Narrows the choice to sports whose played value is true.
      query: () => [['played', true]],
      missing: 'SPORT_PAGES.NONE_PLAYED',
    },
    team_name: { label: 'COMMON_PAGE_TITLES.TEAM' },
    team_short_name: { label: 'ENTERPRISES.SHORT_NAME' },
    status: { label: 'COMMON_FIELDS.STATUS', pick: 0 },
    team_image_path: { label: 'ENTERPRISES.PICTURE' },
    team_members: teamMemberLines('teamMembersModal'),
    $lists: {
      // Creating and editing show the block without asking for a right; viewing needs the right to
      // edit teams. inject() is reached in view mode alone.
      when: ({ mode }) => mode !== 'view' || inject(RightsService).can('TEAM', 'EDIT'),
      block: () => import('./team-lists-note.component.ts').then((file) => file.TeamListsNoteComponent),
    },
    social_medias: socialScripts({ lowerCase: false }),
  },
  sortsSheet: true,
  actions: {
    ACTIVATE: {},
    EDIT: {},
    INACTIVATE: {},
    VIEW: { run: ({ _id, sport_id }, { menuQuery }) => inject(TeamPages).open(_id, sport_id?._id, menuQuery) },
    TEAM_VIEW: fansTeamView(({ _id }: Team) => _id),
  },
  list: {
    columns: 'getTeamsColumnHeaders',
    cells: {
      'status.lookup_display_name': ({ status }) => inject(LookupNames).lookupLanguageTranslations(status.lookup_id),
    },
    links: ['team_name'],
    // A team without a sport passes undefined here, which makes pathOf answer with the team's
    // record page.
    linkTo: ({ _id, sport_id }) => inject(TeamPages).pathOf(_id, sport_id?._id),
    lines: ['team_name', ['sport_id.display_name', 'status']],
    picture: ({ team_image_path, team_image_name }) => pictureAt(team_image_path, team_image_name),
    empty: 'SPORT_PAGES.NO_TEAMS',
    tiles: true,
  },
  create: {
    fields: {
      sport_id: { changed: () => ({ team_members: [] }) },
      team_members: {
        ...teamMemberLines('teamMembersCreateModal'),
        // Works together with the reset of team_members above: members can be added once a sport
        // stands, and a change of sport empties them, so lines picked for one sport are not
        // carried over to another.
        locked: ({ values }) => !values.sport_id,
        missing: 'SPORT_PAGES.SPORT_FIRST',
      },
    },
  },
  edit: {
    track: 'TEAM_EDIT',
    title: ({ team_name }) => team_name,
    codes: { 412: 'SPORT_PAGES.KEEPS_SPORT' },
    fields: { team_members: teamMemberLines('teamMembersModalEdit') },
  },
  view: { track: 'TEAM_VIEW' },
  status: { statuses: 'TEAM_STATUSES', cancelLabel: 'COMMON_BUTTONS.BUTTON_CLOSE' },
});
