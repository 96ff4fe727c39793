/*
 * Builds the table field that lists the teams of a tournament, for creating or editing. Editing
 * adds a link to each team's record, a sheet, and a right for deleting, and shows the short name
 * in place of the choice. On sending, rows are grouped by team id and the first of each group is
 * kept: rows for teams 4, 9 and 4 go out as 4 and 9.
 */
import { inject } from '@angular/core';
import type { ParticipantRow, Tournament } from '../../../domain/sports/tournaments/tournament.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import type { KindField } from '../../framework/forms/form-declaration.ts';
import { shown } from '../../framework/forms/form-field.ts';
import { lineTable } from '../../framework/lines/lines-declaration.ts';
import { teamChoice } from './team-choice.ts';

export const teamRecordPath = (teamId: number) => `/selvano/teams/${teamId}/view`;

/** The teams in a tournament's form. Those of a stored tournament link to their records. */
export const participantRows = (mode: 'create' | 'edit'): KindField<Tournament> => ({
  ...lineTable<ParticipantRow, Tournament>({
    label: 'COMMON_PAGE_TITLES.PARTICIPANTS',
    name: 'COMMON_PAGE_TITLES.TEAM',
    fields: {
      ...teamChoice<ParticipantRow>(),
      $shortName: {
        ...shown<ParticipantRow>('COMMON_PAGE_TITLES.TEAM', ({ values }) => values.team?.team_short_name),
        in: [],
      },
      is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
    },
    columns: ['$enterprise', mode === 'edit' ? '$shortName' : 'team', 'is_enabled'],
    phone: ['team', '$enterprise', 'is_enabled'],
    sameOnEdit: false,
    ...(mode === 'edit' && {
      sheet: true,
      // Actions other than DELETE pass at once; the right is looked up for DELETE alone.
      may: (action) => action !== 'DELETE' || inject(RightsService).can('TOURNAMENTS', 'DELETE'),
      link: {
        label: 'TOURNAMENTS.VIEW_TEAM',
        column: '$shortName',
        id: ({ team }) => `team_name${team.team_id}`,
        // Without the right to view teams the path is undefined. Rights are asked per call, in an
        // injection context.
        to: ({ team }) => (inject(RightsService).can('TEAM', 'VIEW') ? teamRecordPath(team.team_id) : undefined),
      },
    }),
  }),
  in: ['create', 'edit'],
  // A row may have been changed to a team that another row names already.
  send: ({ values }) => ({
    participants: [...Map.groupBy(values.participants ?? [], ({ team }) => team.team_id).values()].map(([row]) => row),
  }),
});
